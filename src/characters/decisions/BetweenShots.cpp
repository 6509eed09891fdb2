/*
 * Between two bursts a character with a gun looks for something better than standing still.
 * MoveBetweenShots first asks whether it is free to move and has just fired, then tries to come
 * closer, to duck behind something or to find another firing place, and kneels when none of that
 * works. The first attempt that succeeds ends the search. A run leaves its marker in hunt.place,
 * and while that is set ShootsFreely says no, so no second place is chosen on the way.
 */
#include "characters/decisions/CharacterDecisions.h"
#include "characters/markers/PlacesToGo.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "foundation/RandomNumbers.h"
#include "foundation/Temporarily.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

// What somebody with a gun does between two bursts, instead of standing there as a target.

namespace {

// Behind what stands before it or beside it.
bool Duck(Character& character, Character& enemy) {
    constexpr float withinReach = 72;
    if (!IsInLineOfFire(character, enemy)) return false;
    const std::optional<Vector3> place = Navigation().FindShelter(character, enemy, withinReach);
    if (!place) return false;
    // Cover depends on hunt.whom: when it is empty, Actor::ForgetWhoIsGone clears takesCover and
    // staysInCover at the next think.
    character.hunt.whom = &enemy;
    LoseRoute(character);
    if (!GoIntoCover(character, *place)) return false;
    StartRole(character, MoveRole::Run);
    return true;
}

bool RunTo(Character& character, Vector3 place) {
    auto* marker = World().Create<Outlook>();
    // Without a marker nothing about the character has been changed yet, so the caller can go on
    // to its next choice.
    if (!marker) return false;
    marker->Start(place);
    marker->stateFlags |= StateFlag::IsUrgent;
    character.hunt.place = marker;
    LoseRoute(character);
    StartRole(character, MoveRole::Run);
    return true;
}

// To where it can go on shooting.
bool ChangePlace(Character& character, const Character& enemy) {
    const std::optional<Vector3> place = NavigationGraph::FindFiringPlace(character, enemy);
    return place && RunTo(character, *place);
}

bool ComeCloser(Character& character, Character& enemy) {
    // Somebody with a post doesn't leave it just to get nearer.
    if (character.post || !IsFarFrom(character, enemy)) return false;
    const std::optional<Vector3> place = Navigation().FindPlaceAhead(character, enemy);
    return place && RunTo(character, *place);
}

// Where there is nowhere to go. It shoots from there.
bool Kneel(Character& character, const Character& enemy) {
    // The shot is judged from kneeling height before the character kneels. The eye height is
    // changed for this test alone, so a failed one leaves the character as it was.
    const Temporarily<int32_t> kneeling(character.eyeHeight, KneelingEyes);
    if (!HasClearShot(character, enemy)) return false;
    SetCrouched(character, true);
    StartRole(character, MoveRole::CrouchDown);
    return true;
}

bool ShootsFreely(const Character& character) {
    return character.enemy && !HasBlade(character) && !character.leader && !character.hunt.place &&
           !HasErrand(character);
}

// Somebody on a ride, or who ignores ways, isn't sent to another place, but may still kneel.
bool IsBound(const Character& character) {
    return character.travel.ignoresWays || RideOf(character);
}

// While a comrade fires, who may keep the enemy busy.
void AskForCover(Character& character) {
    constexpr float silence = 8, justNow = 1;
    const Lines lines = LinesOf(character, Occasion::WantsCover);
    // The comrade must be somebody else, have the same enemy and have fired within the last
    // second.
    const bool isHeard = Relations().HasParticipant([&](const Character& comrade) {
        return &comrade != &character && comrade.enemy == character.enemy && HasFiredWithin(comrade, justNow);
    });
    // At time 100 the lines must have been played last before 92, or the character keeps quiet.
    if (isHeard && VoiceLines().GetLastPlayed(lines) < Level().levelTime - silence)
        VoiceLines().Say(character, character.enemy, lines);
}

bool LeavesPlace(Character& character, Character& enemy) {
    // Tried in this order, and a success skips the rest: nearer if the enemy is far, then shelter,
    // then another firing place.
    const bool leaves = ComeCloser(character, enemy) || Duck(character, enemy) || ChangePlace(character, enemy);
    if (leaves && enemy.isPlayer) AskForCover(character);
    return leaves;
}

} // namespace

bool MoveBetweenShots(Character& character) {
    constexpr float justNow = 1.5f;
    constexpr int32_t burstsFromOnePlace = 2; // more or less
    if (!ShootsFreely(character) || !HasFiredWithin(character, justNow)) return false;
    Character& enemy = *character.enemy;
    if (IsCrowdedBy(character, enemy)) return false;
    const bool isInRow = NavigationGraph::StandsInRow(character, enemy);
    // Somebody standing in a row goes on without a draw. Anybody else goes on only when the draw
    // is 0, and otherwise stays for this time.
    if (!isInRow && Random().RandomInt(burstsFromOnePlace) != 0) return false;
    // Getting up takes the whole turn. Somebody who knelt here before must rise first and can
    // change place only at a later call.
    if (IsCrouched(character)) return RiseToFeet(character);
    return (!IsBound(character) && LeavesPlace(character, enemy)) || Kneel(character, enemy);
}
