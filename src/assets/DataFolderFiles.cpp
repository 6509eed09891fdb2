/*
 * Reads, writes and sets aside files in one folder, which is the override when given and else the
 * machine's own. Writing goes in stages: each new file is put on the disk under a `.tmp` name, and
 * only when all are there are they renamed over the old ones. A single file takes the same path as
 * a group of one. Failures are reported by return values rather than exceptions from the file
 * calls.
 */
#include "assets/DataFolderFiles.h"

#include "engine/Application.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Whole and on the disk, or false with the reason in errno. Always a new file: a link of that name, which may have come
// with somebody else's saves, would lead anywhere.
bool WriteToDisk(const std::string& path, std::span<const std::byte> content) {
    // It doesn't matter when there is nothing to unlink. Should the name still be taken
    // afterwards, O_EXCL makes open fail instead of using what is there.
    unlink(path.c_str());
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644);
    if (file < 0) return false;
    bool good = true;
    while (good && !content.empty()) {
        ssize_t written = write(file, content.data(), content.size());
        // One write may take only a part: of 10 bytes with 4 written, the last 6 go into the next
        // round. A call interrupted by a signal is simply repeated, and any other failure ends the
        // loop.
        if (written > 0) content = content.subspan(static_cast<size_t>(written));
        else good = written < 0 && errno == EINTR;
    }
    // The content has to reach the disk before the rename, or a power cut could leave the final
    // name on an incomplete file.
    good = good && fsync(file) == 0;
    // close stands first so that the file is closed after a failure, too; its own error also
    // counts as one.
    return close(file) == 0 && good;
}

// A new name lasts through a power cut only when its folder is on the disk, too. Some file systems can't, and needn't.
void SyncFolder(const fs::path& folder) {
    const int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (opened < 0) return;
    fsync(opened);
    close(opened);
}

} // namespace

std::string DataFolderFiles::GetSaveFolder() const {
    return folderOverride.empty() ? engine::Application::PersistentDataPath() : folderOverride;
}

bool DataFolderFiles::WriteFile(std::string_view fileName, std::span<const std::byte> content) {
    const NewFile file{std::string(fileName), content};
    return WriteTogether({&file, 1});
}

bool DataFolderFiles::WriteTogether(std::span<const NewFile> files) {
    const auto pathOf = [this](const NewFile& file) { return PathOf(file.name); };
    const auto unfinishedPathOf = [&](const NewFile& file) { return pathOf(file) + ".tmp"; };
    std::error_code ignored; // the writing tells what is wrong
    // The list must not be empty, and the first file's folder stands for that of the whole group.
    const fs::path folder = fs::path(pathOf(files.front())).parent_path();
    // True only when a folder was really made; then its parent is synced so that the new entry
    // lasts.
    if (fs::create_directories(folder, ignored)) SyncFolder(folder.parent_path());

    const auto isWritten = [&](const NewFile& file) { return WriteToDisk(unfinishedPathOf(file), file.content); };
    const auto putInPlace = [&](const NewFile& file) {
        return std::rename(unfinishedPathOf(file).c_str(), pathOf(file).c_str()) == 0;
    };
    bool good = std::ranges::all_of(files, isWritten);
    if (good) {
        // With a save and its picture, the old picture goes first, then the new save is put in
        // place, then the new picture. A crash between these steps can leave a save without a
        // picture, but no mixed pair.
        for (const NewFile& companion : files.subspan(1))
            fs::remove(pathOf(companion), ignored);
        good = std::ranges::all_of(files, putInPlace);
    }
    if (good) {
        SyncFolder(folder);
        return true;
    }
    // Logged before the clean-up, because removing files may change errno.
    LogError("{} can't be written: {}", pathOf(files.front()), std::strerror(errno));
    for (const NewFile& file : files)
        fs::remove(unfinishedPathOf(file), ignored);
    return false;
}

bool DataFolderFiles::Exists(std::string_view fileName) const {
    std::error_code missing;
    return fs::is_regular_file(PathOf(fileName), missing);
}

std::optional<std::vector<std::byte>> DataFolderFiles::ReadFile(std::string_view fileName) const {
    return engine::Resources::ReadFromDisk(PathOf(fileName));
}

void DataFolderFiles::PutAside(std::string_view fileName) {
    const std::string path = PathOf(fileName);
    std::string aside = path + ".bad";
    std::error_code ignored;
    // The first free name is taken: `x.bad`, then `x.bad2`, `x.bad3` and so on, so that files put
    // aside earlier are kept.
    for (int number = 2; fs::exists(aside, ignored); ++number)
        aside = fmt::format("{}.bad{}", path, number);
    fs::rename(path, aside, ignored);
}
