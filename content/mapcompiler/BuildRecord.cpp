/*
 * Tells whether a build is still good by comparing digests of the files it read. Write puts down
 * the tools line, then a digest and a relative path for each file; IsCurrent reads these back and
 * digests the files anew. Both rely on the same `folder` and line format.
 */
#include "mapcompiler/BuildRecord.h"

#include "foundation/Md4Digest.h"

#include <fstream>
#include <iterator>
#include <span>
#include <sstream>

#include <fmt/format.h>
#include <fmt/ranges.h>

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    // Nothing means that it couldn't be opened; an empty file gives an empty string.
    if (!in) return {};
    return std::string(std::istreambuf_iterator<char>(in), {});
}

std::string DigestOf(std::string_view text) {
    Md4Digest digest;
    digest.Update(std::as_bytes(std::span(text)));
    return fmt::format("{:02x}", fmt::join(digest.Final(), ""));
}

std::string DigestOf(const std::vector<std::filesystem::path>& folders) {
    std::string digests;
    for (const std::filesystem::path& folder : folders) {
        std::map<std::string, std::string> files; // in the same order everywhere
        // Paths go in beside digests, so a renamed file changes the result too. A file that can't
        // be read counts as empty, while a missing folder throws.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(folder).string()] =
                    DigestOf(ReadWholeFile(entry.path()).value_or(""));
        digests += fmt::format("{} {}\n", folder.filename().string(), fmt::join(files, " "));
    }
    return DigestOf(digests);
}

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
    // `tools` has to be a single line, or it would never match.
    if (!std::getline(lines, line) || line != tools) return false;
    int files = 0;
    // The name is the rest of the line, so it may hold spaces.
    for (; lines >> digest && std::getline(lines >> std::ws, name); ++files) {
        const std::optional<std::string> text = ReadWholeFile(folder / name);
        if (!text || DigestOf(*text) != digest) return false;
    }
    // A record that names no files is never current.
    return files > 0;
}
