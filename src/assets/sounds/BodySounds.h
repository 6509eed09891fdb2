#pragma once

#include <cstdint>

// What the player's body sounds like: entries of the sound catalogue.
namespace BodySound {
inline constexpr int32_t Jump = 764;
inline constexpr int32_t Death = 743;
inline constexpr int32_t PainWhenWell = 787, PainWhenHurt = 790, PainWhenWeak = 789, PainNearDeath = 788;
inline constexpr int32_t IntoLava = 737, IntoWater = 824, OutOfLiquid = 825;
inline constexpr int32_t Breath = 756, Gasp = 755;
inline constexpr int32_t Drowning = 757, LastBreath = 744;
// As long as it lasts
inline constexpr int32_t Burning = 753, UnderWater = 1577;
} // namespace BodySound

// What other people's bodies sound like, where they have no words for it.
namespace PeopleSound {
inline constexpr int32_t Pains[] = {551, 554, 553, 552}; // the weaker, the later
inline constexpr int32_t RoughPains[] = {161, 162, 163, 164};
inline constexpr int32_t Death = 236;
} // namespace PeopleSound

// Anybody's steps.
namespace StepSound {
inline constexpr int32_t Stone = 839, Cloth = 843, Soil = 831, Metal = 835, Grate = 837, SheetMetal = 845, Glass = 833;
inline constexpr int32_t Wood = 853, Water = 849;
} // namespace StepSound
