#pragma once

#include "entities/Entity.h"

// Numbers of the kinds that rooms below their own have to know. KindTable.cpp has them all.
namespace Kinds {
inline constexpr int32_t PortalSwitch = 28;
inline constexpr int32_t BreakableWall = 29;
inline constexpr int32_t WallSwitch = 33;
inline constexpr int32_t SlidingDoor = 34;
inline constexpr int32_t TurningDoor = 35;
inline constexpr int32_t Lift = 36;
inline constexpr int32_t SlidingBridge = 38;
inline constexpr int32_t WalkingCreature = 89;
inline constexpr int32_t UseRelay = 182;
inline constexpr int32_t WorldEntity = 185;
} // namespace Kinds

inline bool IsDoor(const Entity& entity) {
    return entity.kindId == Kinds::SlidingDoor || entity.kindId == Kinds::TurningDoor ||
           entity.kindId == Kinds::SlidingBridge;
}
