#include "engine/Resources.h"

#include "engine/drawing/Texture2D.h"
#include "engine/Packing.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

namespace engine {

namespace {

std::shared_ptr<RawFile> ReadRawFile(const std::string& path) {
    auto bytes = Resources::ReadFile(path + ".bytes");
    return bytes ? std::make_shared<RawFile>(std::move(*bytes)) : nullptr;
}

struct Shelf {
    std::map<std::string, std::weak_ptr<void>> loaded;
    std::map<std::string, std::shared_ptr<void>> added;
};

std::string contentFolder;
std::map<std::type_index, Shelf> shelves;

auto& Readers() {
    static std::map<std::type_index, std::shared_ptr<void> (*)(const std::string&)> readers = {
        {typeid(RawFile), [](const std::string& path) -> std::shared_ptr<void> { return ReadRawFile(path); }},
        {typeid(Texture2D), [](const std::string& path) -> std::shared_ptr<void> { return Texture2D::Load(path); }}};
    return readers;
}

// Paths come from maps and models too: only plain ways downwards count.
bool StaysInside(std::string_view path) {
    if (path.empty() || path.find_first_of(std::string_view("\\:\0", 3)) != path.npos) return false;
    for (size_t start = 0; start <= path.size();) {
        size_t end = std::min(path.find('/', start), path.size());
        std::string_view part = path.substr(start, end - start);
        if (part.empty() || part == "." || part == "..") return false;
        start = end + 1;
    }
    return true;
}

std::optional<std::vector<std::byte>> TryToRead(const std::string& path, size_t most) {
    std::error_code missing;
    if (!std::filesystem::is_regular_file(path, missing)) return {};
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file || file.tellg() < 0) return {};
    std::vector<std::byte> bytes(std::min(static_cast<size_t>(file.tellg()), most));
    file.seekg(0);
    if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()))) return {};
    return bytes;
}

} // namespace

// Twice, since a disk or a network folder may fail for a moment.
std::optional<std::vector<std::byte>> Resources::ReadFromDisk(const std::string& path, size_t most) {
    auto bytes = TryToRead(path, most);
    if (!bytes) bytes = TryToRead(path, most);
    return bytes;
}

std::optional<std::vector<std::byte>> Resources::ReadFile(std::string_view path, size_t most) {
    if (!StaysInside(path)) return {};
    auto bytes = ReadFromDisk(contentFolder + "/" + std::string(path), most);
    if (!bytes || most != SIZE_MAX) return bytes;
    try {
        return Unpack(std::move(*bytes));
    } catch (const std::runtime_error& error) {
        LogError("{}: {}", path, error.what());
        return {};
    }
}

const std::string& Resources::ContentFolder() {
    return contentFolder;
}

void Resources::SetContentFolder(std::string folder) {
    contentFolder = std::move(folder);
}

std::shared_ptr<void> Resources::LoadAny(std::type_index type, std::string_view wanted) {
    std::string path = ToLower(wanted);
    Shelf& shelf = shelves[type];
    if (auto found = shelf.added.find(path); found != shelf.added.end()) return found->second;
    if (auto found = shelf.loaded.find(path); found != shelf.loaded.end())
        if (auto object = found->second.lock()) return object;

    auto reader = Readers().find(type);
    if (reader == Readers().end()) return nullptr;
    try {
        auto object = reader->second(path);
        if (object) shelf.loaded[path] = object;
        return object;
    } catch (const std::exception& error) {
        LogError("{}: {}", path, error.what());
        return nullptr;
    }
}

void Resources::RegisterAny(std::type_index type, Reader read) {
    Readers()[type] = read;
}

void Resources::AddAny(std::type_index type, std::string_view path, std::shared_ptr<void> object) {
    shelves[type].added[ToLower(path)] = std::move(object);
}

void Resources::Reset() {
    shelves.clear();
}

} // namespace engine
