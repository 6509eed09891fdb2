/*
 * Reads a file whole, and gives the MD4 digest of a text as hexadecimal digits.
 */
#include "files/Digest.h"

#include "foundation/Md4Digest.h"

#include <fstream>
#include <iterator>
#include <span>

#include <fmt/format.h>
#include <fmt/ranges.h>

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    // An empty file gives an empty text; one that can't be opened gives nothing.
    if (!in) return {};
    return std::string(std::istreambuf_iterator<char>(in), {});
}

std::string DigestOf(std::string_view text) {
    Md4Digest digest;
    digest.Update(std::as_bytes(std::span(text)));
    return fmt::format("{:02x}", fmt::join(digest.Final(), ""));
}
