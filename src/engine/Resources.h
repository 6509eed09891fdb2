#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine {

// The game's files as objects, found by type and path: `Load<Texture2D>("textures/wall")`. Paths have no ending and
// ignore letter case; the files themselves are named in lower case. As long as somebody holds an object, the same path
// gives the same one.
class Resources {
public:
    // None when there is no such file, or when it is damaged, which the log then tells.
    template <class T> static std::shared_ptr<T> Load(std::string_view path) {
        return std::static_pointer_cast<T>(LoadAny(typeid(T), path));
    }

    // Tells how a type is read: `Register<Texture2D, &ReadTexture>()`. It gets the path in lower case, answers none
    // when it finds no file and throws when the file is damaged.
    template <class T, std::shared_ptr<T> (*read)(const std::string& path)> static void Register() {
        RegisterAny(typeid(T), [](const std::string& path) -> std::shared_ptr<void> { return read(path); });
    }
    // Puts an object made by code at a path for the rest of the run.
    template <class T> static void Add(std::string_view path, std::shared_ptr<T> object) {
        AddAny(typeid(T), path, std::move(object));
    }

    // What is in a file of the content folder, named with its ending, or only its first bytes. None when there is none;
    // never leaves the folder.
    static std::optional<std::vector<std::byte>> ReadFile(std::string_view path, size_t most = SIZE_MAX);
    // The same of any file, just as it is on the disk.
    static std::optional<std::vector<std::byte>> ReadFromDisk(const std::string& path, size_t most = SIZE_MAX);
    static const std::string& ContentFolder();
    static void SetContentFolder(std::string folder);

    // Forgets all objects, keeps the registered types.
    static void Reset();

private:
    using Reader = std::shared_ptr<void> (*)(const std::string& path);
    static std::shared_ptr<void> LoadAny(std::type_index type, std::string_view path);
    static void RegisterAny(std::type_index type, Reader read);
    static void AddAny(std::type_index type, std::string_view path, std::shared_ptr<void> object);
};

// A file taken as it is: `maps/unit1` is `maps/unit1.bytes`.
struct RawFile {
    std::vector<std::byte> bytes;
};

} // namespace engine
