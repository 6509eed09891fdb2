#pragma once

#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <cstdint>

// Where characters are sent, and the references that lead them.

inline constexpr float WaitingArea = 140; // around a companion's marker, and around its leader

// Where a character keeps whom it may walk to: each code but the first and the last names one of its references.
enum class TargetCode : int32_t {
    None,
    Enemy,
    TurnsTo,
    Hunted,
    WaitMarker,
    Leader,
    Post,
    WalkTarget,
    Burner,
    NavGoal,
    LastSeen, // a place, not a reference
};

// Sends the character to a place from which it can deal with the target, mostly out of its sight.
bool HideFrom(Character& character, Entity* target);
// The same, and it doesn't come out before it sees the target.
bool StayHiddenFrom(Character& character, Entity* target);
// To the place that its level names, before it thinks of a fight.
void SendToAlarm(Character& character);
// To a place close by; it has three seconds. 0: as near as usual.
void SendWalking(Character& character, Vector3 place, float nearEnough);
// Whatever it fights.
void RunOutOf(Character& character, const Entity& volume);
// Where it stands, if it has nothing else to do.
void CrouchFor(Character& character, float seconds);
// When whom it fought or hunted is dead or gone, a character that has nothing else to do goes back to where it started.
void GoHome(Character& character);
// For somebody who wants to get past.
void MakeWay(Character& character, const Entity& passer);
// To its place again, which is close by; it tries that so often. False while somebody stands there.
bool ReturnToPlace(Character& character, int32_t attempts);
// At its place again, not with its nose to the wall.
void FaceAsBefore(Character& character);
// Its next steps lead out of the other's way.
void SteerClearOf(Character& character, const Entity& other);
void ForgetTarget(Character& character, TargetCode code);
bool HasForgotten(Character& character, TargetCode code);
// Stands for a place where an entity is asked for. It belongs to no level and lasts as long as a reference names it.
EntityRef PointAt(Vector3 position);

// It walks from patrol point to patrol point, and can be held up.
bool IsOnRound(const Character& character);
// The lift it stands on, or whatever else somebody sets going.
const Entity* RideOf(const Entity& entity);
// A step aside for somebody, or out of danger.
bool IsMakingWay(const Character& character);
// It was told to wait by its marker, and nothing keeps it from there.
bool BelongsAtMarker(const Character& character);
// No farther from its post than that allows.
bool IsAtPost(const Character& character);
// It goes somewhere first, whoever is in its way, and doesn't hide.
bool HasErrand(const Character& character);
