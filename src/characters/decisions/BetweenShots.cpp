#include "characters/decisions/CharacterDecisions.h"
#include "characters/markers/PlacesToGo.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/Temporarily.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// What somebody with a gun does between two bursts, instead of standing there as a target.

namespace {

// Behind what stands before it or beside it.
bool Duck(Character& character, Character& enemy) {
    constexpr float withinReach = 72;
    Vector3 place;
    if (!IsInLineOfFire(character, enemy) || !Navigation().FindShelter(character, enemy, withinReach, place))
        return false;
    character.hunt.whom = &enemy;
    LoseRoute(character);
    if (!Decisions().GoIntoCover(character, place)) return false;
    StartRole(character, MoveRole::Run);
    return true;
}

bool RunTo(Character& character, Vector3 place) {
    auto* marker = World().Create<Outlook>();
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
    Vector3 place;
    return NavigationGraph::FindFiringPlace(character, enemy, place) && RunTo(character, place);
}

bool ComeCloser(Character& character, Character& enemy) {
    Vector3 place;
    return !character.post && IsFarFrom(character, enemy) && Navigation().FindPlaceAhead(character, enemy, place) &&
           RunTo(character, place);
}

// Where there is nowhere to go. It shoots from there.
bool Kneel(Character& character, const Character& enemy) {
    const Temporarily<int32_t> kneeling(character.eyeHeight, ToInt32(CrouchedHeight) - 4);
    if (!HasClearShot(character, enemy)) return false;
    SetStance(character, true);
    StartRole(character, MoveRole::CrouchDown);
    return true;
}

} // namespace

bool CharacterDecisions::MoveBetweenShots(Character& character) {
    constexpr float justNow = 1.5f, stepBack = -64;
    constexpr int32_t burstsFromOnePlace = 2; // more or less
    if (!character.enemy || HasBlade(character) || character.leader || HasErrand(character)) return false;
    if (character.hunt.place || !HasFiredWithin(character, justNow)) return false;
    Character& enemy = *character.enemy;
    const bool isBound = character.travel.ignoresWays || RideOf(character);
    if (IsCrowdedBy(character, enemy))
        return !isBound && !CanStep(character, stepBack) && ChangePlace(character, enemy);
    const bool isInRow = NavigationGraph::StandsInRow(character, enemy);
    if (!isInRow && Random().RandomInt(burstsFromOnePlace) != 0) return false;
    if (IsCrouched(character)) return RiseToFeet(character);
    const bool leaves =
        !isBound && (ComeCloser(character, enemy) || Duck(character, enemy) || ChangePlace(character, enemy));
    return leaves || Kneel(character, enemy);
}
