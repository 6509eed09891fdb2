#pragma once

#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/MoveActions.h"

// What decisions do to a character's body. The dead aren't moved any more: a step may have led them into a trap.

// False once something it set off has killed or freed the character; whoever decides for it stops then.
inline bool CanGoOn(const Character& character) {
    return character.isActive && character.IsAlive();
}

inline int32_t MoveOfRole(const Character& character, MoveRole::Index role) {
    return character.roleMoves[role];
}
inline bool HasRole(const Character& character, MoveRole::Index role) {
    return MoveOfRole(character, role) != 0;
}
inline bool PlaysRole(const Character& character, MoveRole::Index role) {
    return character.currentMove.id == MoveOfRole(character, role);
}
// Nothing when the kind has no such move.
void StartRole(Character& character, MoveRole::Index role);
// Also when it shows a frame that the move contains.
void RestartRole(Character& character, MoveRole::Index role);
// Its move is one of those in which it stands about.
inline bool IsStanding(const Character& character) {
    return character.FirstFrame().decision == Decision::Stand;
}

inline bool IsCrouched(const Character& character) {
    return character.stance.uprightHeight > character.boundsMax.z;
}
inline bool IsUpright(const Character& character) {
    return character.stance.uprightHeight == character.boundsMax.z;
}
void SetCrouched(Character& character, bool crouched);
bool HasRoomToStand(const Character& character);
// False where there is no room for it.
bool RiseToFeet(Character& character);
// As high as its eyes are when it stands.
int32_t UprightEyes(const Character& character);
// Under a head of that height, or a stair above the place: on stairs the nodes of ways lie as low as their edges.
bool HasRoomAt(const Character& character, Vector3 place, float head);

inline Vector3 EyesOf(const Entity& entity, float lowering = 0) {
    return entity.position + Vector3{0, 0, static_cast<float>(entity.eyeHeight) - lowering};
}

// From where the player sees the level: his eyes with the bobbing of his steps, or the camera of a film.
Vector3 ViewpointOf(const PlayerCharacter& player);

// It looks for another way with its next step, and first for where it is: that no node was near is no answer then.
inline void LoseRoute(Character& character) {
    character.routeState.node = -1;
    character.routeState.nodeTime = 0;
    character.routeState.nextNode = 0;
}

// It has no gun.
inline bool HasBlade(const Character& character) {
    return character.attack.isClose;
}
// What it holds in its hands.
void ShowWeapons(Character& character, bool areShown = true);
inline void HideWeapons(Character& character) {
    ShowWeapons(character, false);
}

// Where it will turn to, step by step.
void WantToFace(Character& character, Vector3 point);
void TurnToward(Character& character, Vector3 point);
// For a while, wherever the other goes.
void KeepFacing(Character& character, Entity& other);
