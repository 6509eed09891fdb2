#pragma once

#include <array>
#include <compare>
#include <cstdint>

// Names a sound event of the sound bank; all zero means none.
struct SoundEventId {
    std::array<uint32_t, 4> parts{};

    constexpr bool IsSet() const { return (parts[0] | parts[1] | parts[2] | parts[3]) != 0; }
    friend constexpr auto operator<=>(const SoundEventId&, const SoundEventId&) = default;
};
