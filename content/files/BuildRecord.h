#pragma once

#include <filesystem>
#include <map>
#include <string>

// What a level was built from, as a text to keep beside it: each file that was read for it with the digest of what was
// in it, and whatever else the result depends on. As long as all of that is as it was, the level needn't be built
// again.
class BuildRecord {
public:
    // `tools` stands for the program and all that it brings with it. Files are named as seen from `folder`.
    BuildRecord(std::string tools, std::filesystem::path folder) : tools(std::move(tools)), folder(std::move(folder)) {}

    std::string Write(const std::map<std::string, std::string>& digests) const;
    bool IsCurrent(const std::string& record) const;

private:
    std::string tools;
    std::filesystem::path folder;
};
