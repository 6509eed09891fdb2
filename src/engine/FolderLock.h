#pragma once

#include <string>

namespace engine {

// Keeps a folder for this program alone: two games on one data folder would write over each other's saves.
class FolderLock {
public:
    // Throws std::runtime_error, with a text for the user, when another program has it.
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int opened = -1; // below 0: the folder can't be opened, nor written then
};

} // namespace engine
