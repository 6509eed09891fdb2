#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

// The MD4 message digest of RFC 1320. It tells whether a map file is the one that was expected and protects nothing.
class Md4Digest {
public:
    void Update(std::span<const std::byte> bytes);
    std::array<uint8_t, 16> Final();

    // The four words of the digest, combined by exclusive or.
    static uint32_t BlockChecksum(std::span<const std::byte> bytes);

private:
    void Transform(const std::byte* block);

    std::array<uint32_t, 4> state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    uint64_t count = 0; // bytes absorbed
    std::array<std::byte, 64> buffer{};
};
