#pragma once

#include <cstdint>

// Whose side somebody is on: Entity::side. Every higher number is a side of its own.
namespace Side {
inline constexpr int32_t None = 0;   // bystanders
inline constexpr int32_t Player = 1; // and his companions
inline constexpr int32_t Watch = 2;  // whoever keeps order or holds a place
inline constexpr int32_t Court = 3;  // the tanners of the first chapter's city, who obey no watch
} // namespace Side

// Who can speak and come apart, and which of the two sets of voices says the lines: Voice::set.
namespace VoiceSet {
inline constexpr int32_t None = 0; // beasts and things
inline constexpr int32_t Plain = 1;
inline constexpr int32_t Rough = 2;
} // namespace VoiceSet
