#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// Names that say what is heard, for those who write levels. All other events are called after their number.
struct SoundEventName {
    int32_t entry;
    std::string_view name;
};

extern const std::span<const SoundEventName> SoundEventNames;
