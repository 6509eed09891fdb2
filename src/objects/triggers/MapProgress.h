#pragma once

#include "entities/Kinds.h"

// Used by the living player, it takes him to the map that it names.
class MapExit : public Entity {
public:
    static constexpr int32_t Kind = Kinds::MapExit;

    MapExit(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
};

// What the maps of one chapter tell each other; each chapter has these eight bits for itself.
namespace MapFlag {
inline constexpr int32_t All = 0xFF;
// The harbour town
inline constexpr int32_t RefusedAtLanding = 0x4;
inline constexpr int32_t SignetTaken = 0x8;
// The abbey
inline constexpr int32_t CryptSeen = 0x1;
inline constexpr int32_t BellFallen = 0x2;
inline constexpr int32_t RiddleRead = 0x4;
// The desert
inline constexpr int32_t CisternFlooded = 0x1;
} // namespace MapFlag

// Sets flags that later maps can wait for, until the player leaves the chapter.
class FlagSetter : public Entity {
public:
    static constexpr int32_t Kind = Kinds::FlagSetter;

    FlagSetter(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
};

// Fires its targets once its flags have all been set.
class FlagWatcher : public Entity {
public:
    static constexpr int32_t Kind = Kinds::FlagWatcher;

    FlagWatcher(const MapKeys& keys);
    void Think();

    void ListSaved(SavedFields& saved) override;
};
