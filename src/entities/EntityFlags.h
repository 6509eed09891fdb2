#pragma once

#include <cstdint>

// What stands in the fields of an `Entity` that hold flags or one of a few kinds.

namespace WorldFlag {
inline constexpr int32_t Hidden = 1; // not drawn
inline constexpr int32_t Body = 2;   // traces meet it only when they ask for bodies
inline constexpr int32_t Actor = 4;
inline constexpr int32_t OwnSurface = 8; // shots take the surface from the entity; never touches triggers
} // namespace WorldFlag

// What drawing shows of an entity.
namespace DrawKind {
inline constexpr int32_t Nothing = 0;
inline constexpr int32_t Model = 1;
inline constexpr int32_t AnimatedModel = 2;
inline constexpr int32_t Slots = 3; // all models in its slots
inline constexpr int32_t AnimatedSlots = 4;
inline constexpr int32_t Character = 5;
inline constexpr int32_t Brushes = 6;
} // namespace DrawKind

namespace DrawFlag {
inline constexpr int32_t StyledAlpha = 0x8;
inline constexpr int32_t LetsShotsThrough = 0x200;
inline constexpr int32_t LitByLamps = 0x400; // of the level; where none is near, by what falls on the floor
inline constexpr int32_t Firing = 0x800;     // fired in this step
inline constexpr int32_t Translucent = 0x1000;
inline constexpr int32_t NoLightSampling = 0x2000;
inline constexpr int32_t OnlyLitByLamps = 0x4000; // dim where none is near
} // namespace DrawFlag

// What an entity leaves behind itself on its way, unless it is translucent.
enum class Trail { None, Blood, BurningShot, Rocket, BurningView };

namespace StateFlag {
inline constexpr int32_t Flying = 0x1;
inline constexpr int32_t Swimming = 0x2;
inline constexpr int32_t InLiquid = 0x8;
inline constexpr int32_t Invulnerable = 0x10;
inline constexpr int32_t Untargetable = 0x20;    // characters don't notice the player
inline constexpr int32_t PartlyOnGround = 0x100; // its next step may lead over an edge
inline constexpr int32_t TeamFollower = 0x400;
inline constexpr int32_t Killed = 0x800;
inline constexpr int32_t KeepsWalkers = 0x2000; // whose way leads here stays on it after he has arrived
inline constexpr int32_t DrawsRunners = 0x4000; // whose way leads here runs
inline constexpr int32_t StaysLevel = 0x8000;   // climbs no steps
inline constexpr int32_t IsUrgent = 0x10000;    // whoever is in a hurry runs faster toward it
// Its blood has run out. A load doesn't bring blood back, so it runs anew then.
inline constexpr int32_t LiesInBlood = 0x20000;
inline constexpr int32_t SmallAnimal = 0x40000; // the level holds it back where it holds back people
} // namespace StateFlag

// What the player's use button does to an entity.
namespace InteractFlag {
inline constexpr int32_t TakesUseButton = 1;
inline constexpr int32_t Used = 2; // passed on along a chain of uses
} // namespace InteractFlag

namespace DamageMode {
enum : int32_t { None, Takes, DrawsAim };
} // namespace DamageMode
namespace DeathState {
enum : int32_t { Alive, Dying, Dead };
} // namespace DeathState

enum class CollisionKind : int32_t { None = 0, Trigger = 1, Box = 2, Brush = 3 };

enum class MoveKind : int32_t {
    None = 0,
    NoClip = 1,
    Push = 2,
    Stop = 3,
    Walk = 4, // driven by player commands, not by the physics pass
    Step = 5,
    Fly = 6,
    Toss = 7,
    FlyMissile = 8,
    Bounce = 9,
    HeavyBounce = 10,
    SpecialBounce = 11,
};
