/*
 * Takes a message in pieces of any size, cuts it into blocks of 64 bytes and folds each block into
 * four running words. Update keeps what fills no block in the buffer until more arrives. Final
 * sends the padding through the same Update and then reads the words out, so it changes the
 * object, which serves for one message.
 */
#include "foundation/Md4Digest.h"

#include <algorithm>
#include <bit>

namespace {

// Lowest byte first, whatever the machine: the bytes 01 02 00 00 give 0x0201.
uint32_t ReadWord(const std::byte* from) {
    uint32_t word = 0;
    for (int i = 3; i >= 0; --i)
        word = word << 8 | std::to_integer<uint32_t>(from[i]);
    return word;
}

} // namespace

void Md4Digest::Update(std::span<const std::byte> bytes) {
    size_t filled = count % buffer.size();
    count += bytes.size();
    if (filled > 0) {
        size_t taken = std::min(bytes.size(), buffer.size() - filled);
        std::copy_n(bytes.begin(), taken, buffer.begin() + filled);
        // Without this return the copy at the end would overwrite the start of the buffer.
        if (filled + taken < buffer.size()) return;
        Transform(buffer.data());
        bytes = bytes.subspan(taken);
    }
    for (; bytes.size() >= buffer.size(); bytes = bytes.subspan(buffer.size()))
        Transform(bytes.data());
    std::copy(bytes.begin(), bytes.end(), buffer.begin());
}

std::array<uint8_t, 16> Md4Digest::Final() {
    // Taken before the padding, which Update counts too.
    uint64_t bits = count * 8;
    std::array<std::byte, 72> tail{std::byte{0x80}};
    size_t filled = count % 64;
    // Ends 8 bytes short of a block, where the length goes: 3 waiting bytes get 53 of padding; 60
    // get 60 and spill into a second block.
    size_t padding = filled < 56 ? 56 - filled : 120 - filled;
    for (int i = 0; i < 8; ++i)
        tail[padding + i] = static_cast<std::byte>(bits >> (8 * i));
    Update(std::span(tail).first(padding + 8));

    std::array<uint8_t, 16> digest;
    for (size_t i = 0; i < digest.size(); ++i)
        digest[i] = static_cast<uint8_t>(state[i / 4] >> (8 * (i % 4)));
    return digest;
}

uint32_t Md4Digest::BlockChecksum(std::span<const std::byte> bytes) {
    Md4Digest md4;
    md4.Update(bytes);
    // Called for what the padding does to the state.
    md4.Final();
    return md4.state[0] ^ md4.state[1] ^ md4.state[2] ^ md4.state[3];
}

void Md4Digest::Transform(const std::byte* block) {
    uint32_t words[16];
    for (int i = 0; i < 16; ++i)
        words[i] = ReadWord(block + 4 * i);

    auto [a, b, c, d] = state;
    auto step = [&](uint32_t mixed, uint32_t word, uint32_t constant, int shift) {
        uint32_t turned = std::rotl(a + mixed + word + constant, shift);
        a = d, d = c, c = b, b = turned;
    };
    constexpr int shifts[3][4] = {{3, 7, 11, 19}, {3, 5, 9, 13}, {3, 9, 11, 15}};
    constexpr int order3[16] = {0, 8, 4, 12, 2, 10, 6, 14, 1, 9, 5, 13, 3, 11, 7, 15};
    for (int i = 0; i < 16; ++i)
        step((b & c) | (~b & d), words[i], 0, shifts[0][i % 4]);
    for (int i = 0; i < 16; ++i)
        step((b & c) | (b & d) | (c & d), words[i % 4 * 4 + i / 4], 0x5A827999, shifts[1][i % 4]);
    for (int i = 0; i < 16; ++i)
        step(b ^ c ^ d, words[order3[i]], 0x6ED9EBA1, shifts[2][i % 4]);

    state[0] += a, state[1] += b, state[2] += c, state[3] += d;
}
