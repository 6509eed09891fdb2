#pragma once

#include "foundation/Service.h"

#include <array>
#include <cstdint>

// What options change about fights.
struct FightSettings {
    bool classicRules = false; // no prompts, no talk panel, older rules of damage
    int32_t debrisLevel = 5;   // 0: no blood, debris or damage skins

    static constexpr std::array DebrisFactors{0.0f, 0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.5f, 2.0f}; // by level
    // How many pieces break off things.
    float DebrisFactor() const { return DebrisFactors.at(debrisLevel); }

    friend bool operator==(const FightSettings&, const FightSettings&) = default;
};

inline const FightSettings& FightOptions() {
    return The<const FightSettings>();
}
