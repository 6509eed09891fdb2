#include "files/Digest.h"

#include "foundation/Md4Digest.h"

#include <fstream>
#include <iterator>
#include <map>
#include <span>

#include <fmt/format.h>
#include <fmt/ranges.h>

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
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
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(folder).string()] =
                    DigestOf(ReadWholeFile(entry.path()).value_or(""));
        digests += fmt::format("{} {}\n", folder.filename().string(), fmt::join(files, " "));
    }
    return DigestOf(digests);
}
