#pragma once

#include "foundation/Service.h"

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The data folder: settings, profile and saves.
class DataFolderFiles {
public:
    std::string folderOverride; // instead of the machine's own place for such files

    std::string GetSaveFolder() const;
    struct NewFile {
        std::string name;
        std::span<const std::byte> content;
    };
    // Beside the old file and then over it, so that a crash or a full disk leaves the old one whole. False, and a line
    // in the log, when it could not be written.
    bool WriteFile(std::string_view fileName, std::span<const std::byte> content);
    // The same for files that belong together. After a crash the first may stand without the others, but never with
    // older ones.
    bool WriteTogether(std::span<const NewFile> files);
    // Renames a file that can't be read, so that a new one doesn't destroy it.
    void PutAside(std::string_view fileName);
    bool Exists(std::string_view fileName) const;
    // None when there is no such file.
    std::optional<std::vector<std::byte>> ReadFile(std::string_view fileName) const;

private:
    std::string PathOf(std::string_view fileName) const { return GetSaveFolder() + "/" + std::string(fileName); }
};

inline DataFolderFiles& DataFolder() {
    return The<DataFolderFiles>();
}
