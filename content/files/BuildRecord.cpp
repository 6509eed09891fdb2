#include "files/BuildRecord.h"

#include "files/Digest.h"

#include <optional>
#include <sstream>

#include <fmt/format.h>

std::string BuildRecord::Write(const std::map<std::string, std::string>& digests) const {
    std::string record = tools + '\n';
    for (const auto& [file, digest] : digests)
        record += fmt::format("{} {}\n", digest, std::filesystem::path(file).lexically_relative(folder).string());
    return record;
}

// Which files a level reads follows from what is in them: as long as none has changed, there are no others.
bool BuildRecord::IsCurrent(const std::string& record) const {
    std::istringstream lines(record);
    std::string line, digest, name;
    if (!std::getline(lines, line) || line != tools) return false;
    int files = 0;
    for (; lines >> digest && std::getline(lines >> std::ws, name); ++files) {
        const std::optional<std::string> text = ReadWholeFile(folder / name);
        if (!text || DigestOf(*text) != digest) return false;
    }
    return files > 0;
}
