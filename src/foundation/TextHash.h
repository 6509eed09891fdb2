#pragma once

#include <cstdint>
#include <string_view>

namespace TextHashing {

// The code point that begins at `at`, which moves past it. A byte that begins no whole character counts as U+FFFD.
constexpr char32_t NextCodePoint(std::string_view text, size_t& at) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(at++);
    if (first < 0x80) return first;
    size_t more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4 || at + more > text.size()) return 0xFFFD;
    char32_t point = first & (0x3F >> more);
    for (size_t i = 0; i < more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80) return 0xFFFD;
        point = point << 6 | (byte(at + i) & 0x3F);
    }
    at += more;
    return point;
}

} // namespace TextHashing

// 32-bit FNV-1a over the UTF-16 units of a UTF-8 text. Whoever ignores letter case lowers the text before.
constexpr uint32_t TextHash(std::string_view text) {
    uint32_t hash = 0x811C9DC5;
    auto mix = [&](uint32_t unit) { hash = (hash ^ unit) * 16777619; };
    for (size_t at = 0; at < text.size();) {
        char32_t point = TextHashing::NextCodePoint(text, at);
        if (point < 0x10000) {
            mix(point);
        } else {
            mix(0xD800 + ((point - 0x10000) >> 10));
            mix(0xDC00 + (point & 0x3FF));
        }
    }
    return hash;
}
