/*
 * Keeps files in the save folder so that a failed write leaves the old content in place. New
 * content goes to a temporary name, is forced to the disk and only then renamed over the old file,
 * after which the folder is synced too. Reading gives the whole content or nothing.
 */
#include "assets/SaveFileManager.h"

#include "engine/Application.h"
#include "foundation/Log.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace {

// Whole and on the disk, or false with the reason in errno.
bool WriteToDisk(const std::string& path, std::span<const std::byte> content) {
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return false;
    bool good = true;
    while (good && !content.empty()) {
        // May take only a part, say 3000 of 8192 bytes; the loop goes on with the rest, and tries
        // again after a signal.
        ssize_t written = write(file, content.data(), content.size());
        if (written > 0) content = content.subspan(static_cast<size_t>(written));
        else good = written < 0 && errno == EINTR;
    }
    good = good && fsync(file) == 0;
    // `close` stands first so that it runs even when writing has failed.
    return close(file) == 0 && good;
}

// A new name lasts through a power cut only when its folder is on the disk, too. Some file systems can't, and needn't.
void SyncFolder(const std::filesystem::path& folder) {
    const int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (opened < 0) return;
    fsync(opened);
    close(opened);
}

} // namespace

std::string SaveFileManager::GetSaveFolder() const {
    return folderOverride.empty() ? engine::Application::PersistentDataPath() : folderOverride;
}

bool SaveFileManager::WriteFile(std::string_view fileName, std::span<const std::byte> content) {
    std::string path = GetSaveFolder() + "/" + std::string(fileName), unfinished = path + ".tmp";
    std::error_code ignored; // the write below tells what is wrong
    const std::filesystem::path folder = std::filesystem::path(path).parent_path();
    // True only when a folder was made; its name is kept in the parent, so that is what gets
    // synced.
    if (std::filesystem::create_directories(folder, ignored)) SyncFolder(folder.parent_path());
    if (WriteToDisk(unfinished, content) && std::rename(unfinished.c_str(), path.c_str()) == 0) {
        SyncFolder(folder);
        return true;
    }
    // Comes before the removal, which could change errno.
    LogError("{} can't be written: {}", path, std::strerror(errno));
    std::filesystem::remove(unfinished, ignored);
    return false;
}

std::optional<std::vector<std::byte>> SaveFileManager::ReadFile(std::string_view fileName) const {
    const std::string path = GetSaveFolder() + "/" + std::string(fileName);
    std::error_code missing;
    if (!std::filesystem::is_regular_file(path, missing)) return {};
    // Opened at its end, so that `tellg` gives the size.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file || file.tellg() < 0) return {};
    std::vector<std::byte> content(static_cast<size_t>(file.tellg()));
    file.seekg(0);
    // An empty file gives an empty vector, not the missing value.
    if (!file.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()))) return {};
    return content;
}

void SaveFileManager::PutAside(std::string_view fileName) {
    const std::string path = GetSaveFolder() + "/" + std::string(fileName);
    std::error_code ignored;
    // An earlier `.bad` file of that name is replaced.
    std::filesystem::rename(path, path + ".bad", ignored);
}
