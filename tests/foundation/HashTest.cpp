/*
 * Known results hold the text hash and the MD4 digest to their exact values, down to the bit. The
 * hash is checked at compile time too. The digest is computed from two parts for each text, so
 * that its result is seen not to depend on how the input was cut.
 */
#include "foundation/Md4Digest.h"
#include "foundation/TextHash.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

// Also proves that the hash can be computed by the compiler; a change of the algorithm stops the
// build here.
static_assert(TextHash("abc") == 0x1A47E90B);

TEST(TextHash, RunsOverUtf16Units) {
    // Empty text gives the start value. For single ASCII letters the results equal those of 32-bit
    // FNV-1a over bytes.
    EXPECT_EQ(TextHash(""), 0x811C9DC5u);
    EXPECT_EQ(TextHash("a"), 0xE40C292Cu);
    EXPECT_EQ(TextHash("A"), 0xC40BF6CCu);
    EXPECT_EQ(TextHash("\u20AC"), 0xA93E2C4Bu);
    // U+1F600 counts as its two surrogates
    uint32_t expected = ((0x811C9DC5u ^ 0xD83D) * 16777619 ^ 0xDE00) * 16777619;
    // Each 16-bit unit is mixed in whole and followed by one multiplication, not byte by byte.
    EXPECT_EQ(TextHash("\U0001F600"), expected);
    // damaged text still has a hash
    EXPECT_EQ(TextHash("\xE2\x82"), TextHash("\uFFFD\uFFFD"));
}

TEST(Md4Digest, MatchesTheStandard) {
    // With a first part of 0 the first Update gets no bytes at all, which must leave the state as
    // it is.
    auto digest = [](std::string_view text, size_t firstPart) {
        Md4Digest md4;
        md4.Update(std::as_bytes(std::span(text.substr(0, firstPart))));
        md4.Update(std::as_bytes(std::span(text.substr(firstPart))));
        std::string hex;
        for (uint8_t byte : md4.Final())
            hex += fmt::format("{:02x}", byte);
        return hex;
    };
    struct Case {
        std::string text;
        const char* digest;
    };
    // MD4 works in blocks of 64 bytes and appends one byte and an 8-byte length. 55 letters just
    // fit, 55 + 1 + 8 = 64, while 56 need a second block. 63 to 65 lie around a full block.
    for (const Case& c : {
             Case{"", "31d6cfe0d16ae931b73c59d7e0c089c0"},
             {"abc", "a448017aaf21d8525fc10ae87aa6729d"},
             {"abcdefghijklmnopqrstuvwxyz", "d79e1c308aa5bbcdeea8ed63df412da9"},
             {"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789", "043f8582f241db351ce627e153e7f0e4"},
             {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
              "e33b4ddc9c38f2199c3e7b164fcc0536"},
             {std::string(55, 'a'), "c889c81dd86c4d2e025778944ea02881"},
             {std::string(56, 'a'), "d5f9a9e9257077a5f08b0b92f348b0ad"},
             {std::string(63, 'a'), "7ea3da77432d44c323671097d1348fc8"},
             {std::string(64, 'a'), "52f5076fabd22680234a3fa9f9dc5732"},
             {std::string(65, 'a'), "330e377bf231f3cacfecc2c182fe7e5b"},
         }) {
        EXPECT_EQ(digest(c.text, 0), c.digest) << c.text.size();
        EXPECT_EQ(digest(c.text, c.text.size() / 2), c.digest) << c.text.size();
    }
    // The checksum is the four little-endian words of the digest joined by exclusive or: E0CFD631
    // ^ 31E96AD1 ^ D7593CB7 ^ C089C0E0 = C6F640B7 for no input.
    EXPECT_EQ(Md4Digest::BlockChecksum({}), 0xC6F640B7u);
    EXPECT_EQ(Md4Digest::BlockChecksum(std::as_bytes(std::span("abc", 3))), 0x5DA10E2Eu);
}
