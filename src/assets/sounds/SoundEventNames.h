#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// A sound that has a name, which says what is heard. Levels add ".snd" to it.
struct SoundEventName {
    std::string_view name;
    int32_t entry = 0; // its number; 0: it gets one by itself
};

inline constexpr auto SoundEventNames = [] {
    auto names = std::to_array<SoundEventName>({
        // music
        {"music_calm", 1338},
        {"music_dark", 1339},
        {"music_chase", 1340},
        {"music_lane", 891},
        {"music_harbour", 892},
        {"music_iron_steps", 893},
        {"music_title", 894},
        {"music_cellar", 895},
        {"music_morning", 896},
        // what a place sounds like
        {"wind", 1532},
        {"rain", 1533},
        {"machines", 1534},
        {"fire", 1535},
        {"drips", 1536},
        {"crickets", 1537},
        {"hum", 1538},
        {"waves", 1539},
        {"voices", 1540},
        {"steam", 1541},
        {"gulls", 1542},
        {"bell", 1543},
        {"clock", 1544},
        {"fan", 1545},
        {"night", 1546},
        {"rumble", 1547},
        {"fountain", 1568},
        {"birds", 1569},
        {"snore", 1576},
        {"saw", 1578},
        {"propellers", 1579},
        {"blow", 1278},
        {"shot", 1288},
        // signals
        {"alarm_bell"},
        {"chime"},
        {"horn"},
        {"whistle"},
        {"siren"},
        {"knock"},
        // things that move
        {"train_loop", 1565},
        {"cart_loop", 1566},
        {"lift_loop", 1567},
        // more music
        {"music_caravan"},
        {"music_knell"},
        {"music_sandstorm"},
        {"music_whiteout"},
    });
    int32_t next = 2000;
    for (SoundEventName& row : names)
        if (row.entry == 0) row.entry = next++;
    return names;
}();

// SoundNamed("bell") is what code plays. A name that isn't there doesn't compile.
consteval int32_t SoundNamed(std::string_view name) {
    for (const SoundEventName& row : SoundEventNames)
        if (row.name == name) return row.entry;
    throw "this name needs a row in SoundEventNames";
}
