#pragma once

#include "toolkit/ContentCache.h"

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>

// One part of what the game ships, such as all sounds. It is made piece by piece: each has a few files, which stay as
// they are until something that they are made from changes.
class ContentPart {
public:
    // Its files get to `output`, where `name` tells its record from others. `tool` is a digest of the code that makes
    // them.
    ContentPart(std::filesystem::path output, const std::string& name, std::string tool, const ContentCache& cache);

    // `inputs` is all that the piece depends on. `make` writes its files into the folder that it is given, if nobody on
    // this machine has done so before. Several threads may bring pieces at once.
    void Bring(std::string_view inputs, const std::function<void(const std::filesystem::path& folder)>& make);
    // Removes the files that no piece has any more: the game would still find them by their names.
    void Finish();

    const std::filesystem::path output;

private:
    void BeginChange();

    const ContentCache& cache;
    std::filesystem::path recordFile;
    std::string tool;
    std::multimap<std::string, std::string> before, now; // the files of each piece, by its digest
    std::set<std::string> filesBefore;
    bool changes = false;
    std::mutex mutex;
};
