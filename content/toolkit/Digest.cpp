/*
 * Hashes a text with MD4 and writes the 16 bytes as 32 lowercase hexadecimal letters.
 */
#include "toolkit/Digest.h"

#include "foundation/Md4Digest.h"

#include <span>

#include <fmt/format.h>
#include <fmt/ranges.h>

std::string DigestOf(std::string_view text) {
    Md4Digest digest;
    digest.Update(std::as_bytes(std::span(text)));
    return fmt::format("{:02x}", fmt::join(digest.Final(), ""));
}
