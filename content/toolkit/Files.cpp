/*
 * Reads whole files into memory, and writes bytes, text, packed data and pictures to disk. Text
 * and packed data go through the writer for bytes, which makes the folder and reports a failure
 * for them.
 */
#include "toolkit/Files.h"

#include "engine/Packing.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) return {};
    return std::string(std::istreambuf_iterator<char>(in), {});
}

void SaveFile(std::span<const std::byte> bytes, const std::filesystem::path& path) {
    std::filesystem::create_directories(path.parent_path());
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // Bytes may still wait in the stream's buffer; without the flush, a full disk would show only
    // in the destructor, which tells nobody.
    if (!out.flush()) throw std::runtime_error(path.string() + " can't be written");
}

void SaveText(const std::string& text, const std::filesystem::path& path) {
    SaveFile(std::as_bytes(std::span(text)), path);
}

void SavePacked(std::span<const std::byte> bytes, const std::filesystem::path& path) {
    SaveFile(engine::Pack(bytes), path);
}

void SaveFile(const engine::Picture& picture, const std::filesystem::path& path) {
    std::filesystem::create_directories(path.parent_path());
    bool isOpaque = true; // a picture that says so for each texel takes a ninth more
    // Alpha is the fourth byte of each texel, hence 3, 7, 11 and so on.
    for (size_t i = 3; i < picture.texels.size(); i += 4)
        isOpaque = isOpaque && picture.texels[i] == 255;
    if (!picture.Save(path.string(), !isOpaque)) throw std::runtime_error(path.string() + " can't be written");
}
