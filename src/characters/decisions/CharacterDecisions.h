#pragma once

#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <cstdint>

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

// What an enemy does, and how much health somebody needs to stand up to it: so much for each degree of boldness that he
// lacks.
enum class Threat : int32_t { LooksAway = 8, Looks = 13, Aims = 18 };
Threat ThreatOf(const Entity& enemy, const Character& character);
float HealthNeeded(const Character& character, Threat threat);

// What characters decide, whatever their kind.
//
// Any walk may lead a character into a trap that kills it, so what decides for it stops when CanGoOn says no.

inline constexpr float LongestStep = 32;  // that a character takes at once
inline constexpr float WaitingArea = 140; // around a companion's marker, and around its leader
// For Hunt::holdsOutUntil: looks for no cover any more until it has attacked.
inline constexpr float HoldsOutUntilAttack = 99999;

// --- Steps (StepToward.cpp)
// Straight at the target if possible, else past what is in the way. False when it got nowhere, or only aside.
bool MoveTowardEntity(Character& character, Entity& target, float distance);
// Aside, past a comrade or a post that only just hides the enemy from its gun (ApproachTarget.cpp).
bool StepIntoView(Character& character, const Entity& enemy);
// In a frame of a landing: waits for the ground, and feels a long fall (WalkDecisions.cpp).
void CheckLanding(Character& character);

// --- Goals (NavigationGoals.cpp)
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
bool StepBack(Character& character, int32_t attempts);
// At its place again, not with its nose to the wall.
void FaceAsBefore(Character& character);
// Faces its enemy, or where he may come from: not the wall between them (Standing.cpp).
void WatchFor(Character& character, const Entity& enemy);
// Its next steps lead out of the other's way.
void SteerClearOf(Character& character, const Entity& other);
void ForgetTarget(Character& character, TargetCode code);
bool HasForgotten(Character& character, TargetCode code);
// Stands for a place where an entity is asked for. It belongs to no level and lasts as long as a reference names it.
EntityRef PointAt(Vector3 position);

// --- What several decisions share
// Whether the character takes cover or gathers with others instead of attacking; it has a goal then
// (TakingCover.cpp).
bool TakeCover(Character& character);
// What sets it going when nothing holds it up (SettingOff.cpp).
void DecideWhileStanding(Character& character);
bool ShouldFollow(const Character& character, const Entity& leader);
void StartRunOrLowMove(Character& character);
// Whom an idle character talks to (TalkPartner.cpp).
bool FindTalkPartner(Character& character);
// Says what the character has to say to its talk partner (Talk.cpp).
void Talk(Character& character);

// --- Ends of moves (EndActions.cpp, Corpse.cpp)
void EndActionResume(Character& character);
void EndActionReconsider(Character& character);
void EndActionSettleCorpse(Character& character);
void StandOnGround(Character& character);
void RunOrCrouch(Character& character);
void ChooseFollowMove(Character& character);

// --- What is so
// It walks from patrol point to patrol point, and can be held up.
bool IsOnRound(const Character& character);
// The lift it stands on, or whatever else somebody sets going.
const Entity* RideOf(const Entity& entity);
// It was told to wait by its marker, and nothing keeps it from there.
bool BelongsAtMarker(const Character& character);
// No farther from its post than that allows.
bool IsAtPost(const Character& character);
// The enemy has a gun, looks that way and sees it.
bool IsInLineOfFire(const Character& character, Character& enemy);
// It goes somewhere first, whoever is in its way, and doesn't hide.
bool HasErrand(const Character& character);
