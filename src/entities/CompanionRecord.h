#pragma once

#include "entities/CharacterParts.h"
#include "entities/ModelSlot.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>

class Character;
class MapKeys;

inline constexpr int32_t LargestParty = 2; // companions at a time
template <class Companion> using Party = std::array<Companion, LargestParty>;

// What is left of a companion between two maps: he is made anew from it.
struct CompanionRecord {
    CompanionRecord() = default;
    explicit CompanionRecord(const Character& companion);

    int32_t kindId = 0; // 0: nobody
    std::string givenName;
    int32_t person = 0;
    Outfit outfit;
    float health = 0;
    float maxHealth = 0;
    std::array<std::array<ModelSlotLayer, 8>, 8> wear{}; // of his models
    float scale = 1;
    int32_t spawnOptions = 0;
    std::string dropItemName;
    std::shared_ptr<const MapKeys> mapKeys;
};
