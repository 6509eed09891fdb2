/*
 * Holds an flock on the folder's descriptor while the object lives.
 */
#include "engine/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <sys/file.h>
#include <unistd.h>

namespace engine {

FolderLock::FolderLock(const std::string& folder) {
    std::error_code ignored; // whoever writes there will tell
    std::filesystem::create_directories(folder, ignored);
    opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Only a lock held elsewhere goes on to throw.
    if (opened < 0 || flock(opened, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    // A constructor that throws gets no destructor call, so the descriptor is closed here.
    close(opened);
    throw std::runtime_error("The game is already running: it keeps its saves in " + folder + ".");
}

FolderLock::~FolderLock() {
    if (opened >= 0) close(opened);
}

} // namespace engine
