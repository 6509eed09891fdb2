/*
 * Keeps a character in hiding, or leads it from cover to cover, while it hunts somebody. Think
 * checks the hunt at intervals: it ends it, lets the character look around once it stands at its
 * place, or has MoveOn shift the marker to a new one. The marker's owner must have this marker as
 * its hunt.place; when it no longer does, the marker goes and leaves that hunt alone. standsSince
 * holds the last look at which the character wasn't standing there.
 */
#include "characters/markers/HuntMarker.h"

#include "characters/decisions/Standing.h"
#include "characters/decisions/TakingCover.h"
#include "characters/places/FightingPlaces.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/SavedFields.h"
#include "entities/Sides.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <optional>

namespace {

bool LosesPatience(Character& character, Entity& hunted) {
    constexpr int32_t shortWay = 256;
    if (character.hunt.staysInCover) return false;
    bool isSeen = IsInFront(hunted, character);
    if (HasBlade(character)) {
        if (isSeen && IsPlayerWithGun(hunted)) return false;
        NavNextHop hop;
        // The straight distance is asked first: at 200 no route is sought, while at 300 a blade
        // bearer stays if there is no route or its way is longer than 256.
        if (Distance(hunted.position, character.position) > shortWay &&
            (Navigation().RouteToEntity(character, hunted, hop) == RouteResult::None || hop.distance > shortWay))
            return false;
    }
    if (isSeen && character.side == Side::None) return false;
    return character.health > HealthNeeded(character, ThreatOf(hunted, character));
}

// Away from the threat or toward it. None: it stays.
std::optional<Cover> NextCover(const Character& character) {
    // With 50 needed, 40 sends it away, 60 sends it closer unless it is timid, and exactly 50
    // keeps it there. A blade bearer goes away whatever his health.
    float needed = HealthNeeded(character, Threat::Looks);
    if (HasBlade(character) || character.health < needed) return Cover::Farthest;
    if (!character.IsTimid() && character.health > needed) return Cover::Nearest;
    return {};
}

} // namespace

HuntMarker::HuntMarker(int32_t kind) : standsSince(Level().levelTime) {
    kindId = kind;
    stateFlags = StateFlag::DrawsRunners;
    if (kind == Kinds::SentPoint) stateFlags |= StateFlag::IsUrgent;
    ScheduleThink<&HuntMarker::Think>(1);
}

// The character's hunt.place must be set to the result before the first Think, a second later, or
// that Think ends the hunt.
HuntMarker* HuntMarker::Create(int32_t kind, Character& character, Vector3 place) {
    auto* helper = World().Create<HuntMarker>(kind);
    if (!helper) return nullptr;
    helper->position = place;
    helper->ownerEntity = &character;
    return helper;
}

void HuntMarker::Think() {
    Character* character = ToCharacter(ownerEntity);
    Character* hunted = character ? ToCharacter(character->hunt.whom) : nullptr;
    if (!hunted || !character->IsAlive() || character->hunt.place != this || IsHuntOver(*character, *hunted))
        return EndHunt();
    if (PlaysRole(*character, MoveRole::BackOff)) {
        StartRole(*character, MoveRole::Run);
        return ScheduleThink<&HuntMarker::Think>(1);
    }
    constexpr float arrived = 128;
    if (!HasRoomFor(*character)) return EndHunt();
    bool stands = IsStanding(*character) && Distance(position, character->position) < arrived;
    if (!stands) standsSince = Level().levelTime;
    // LookAround returns false only after EndHunt has freed the marker, so MoveOn must not run
    // then.
    if (!stands || LookAround(*character, *hunted)) MoveOn(*character, *hunted);
}

bool HuntMarker::IsHuntOver(const Character& character, const Character& hunted) const {
    // Of the noise that somebody made who isn't the character's enemy.
    constexpr float silence = 5;
    bool isThere = hunted.isActive && hunted.relationPlace >= 0;
    // Noise until 10 keeps the hunt going up to 15; the character's own enemy may be silent for
    // longer.
    bool isSilent = &hunted != character.enemy && hunted.noise.until < Level().levelTime - silence;
    return !isThere || isSilent || !character.hunt.takesCover;
}

bool HuntMarker::HasRoomFor(const Character& character) const {
    constexpr float closeBy = 256;
    // From more than 256 away the room isn't checked, so a place that is taken for now doesn't end
    // the hunt.
    return Distance(character.position, position) > closeBy || HasRoomAt(character, position, HidingHeight);
}

bool HuntMarker::LookAround(Character& character, Character& hunted) {
    constexpr float rest = 1.2f; // or he needn't have come
    WatchFor(character, hunted);
    EvaluatePair(character, hunted, Distance(character.position, hunted.position));
    if (CanSee(hunted, character)) {
        if (!HasBlade(character)) character.hunt.holdsOutUntil = HoldsOutUntilAttack;
        character.hunt.staysInCover = false;
    } else if (Level().levelTime - standsSince > rest && LosesPatience(character, hunted)) {
        character.hunt.holdsOutUntil = HoldsOutUntilAttack;
    } else {
        return true;
    }
    EndHunt();
    return false;
}

void HuntMarker::MoveOn(Character& character, Entity& hunted) {
    constexpr float farthestHunt = 2000;
    constexpr float nearPlace = 384;
    constexpr float searchPause = 2;
    constexpr float samePlace = 96;
    // Scheduled before the tests below, so that an early return keeps the watch going.
    ScheduleThink<&HuntMarker::Think>(0.2f);
    if (Distance(character.position, hunted.position) >= farthestHunt) return;
    if (Distance(position, character.position) >= nearPlace) return;
    if (character.travel.navQueryTime >= Level().levelTime - searchPause) return;
    std::optional<Cover> cover = NextCover(character);
    // Kept to be put back when the place found is turned down, so that the character stays on its
    // old way.
    const int16_t wayThere = character.routeState.nextNode;
    const auto place = cover ? FindCoverNode(character, &hunted, *cover) : std::nullopt;
    if (!place) return;
    // Who steals up on somebody doesn't go back, or he'd run to and fro between two corners.
    const bool goesBack =
        *cover == Cover::Nearest && Distance(*place, hunted.position) >= Distance(position, hunted.position);
    // Going nearer from a place 500 from the hunted, one at 520 is refused as a way back, and one
    // at 450 is refused too if it lies only 80 from the old.
    if (goesBack || Distance(*place, position) <= samePlace) {
        character.routeState.nextNode = wayThere;
        return;
    }

    position = *place;
    // Without takesCover the next Think would end the hunt.
    character.hunt.takesCover = character.gait.hurries = true;
    StartRole(character, MoveRole::Run);
    character.travel.routeUntil = -1;
    ScheduleThink<&HuntMarker::Think>(1);
}

// Who gives up a cover fights for a while before he looks for the next, or he'd run to and fro.
void HuntMarker::EndHunt() {
    constexpr float coverPause = 4;
    if (Character* character = ToCharacter(ownerEntity); character && character->hunt.place == this) {
        character->hunt.GiveUpPlace();
        // The later time wins, so a longer hold set in LookAround isn't cut short: at 30, a hold
        // until 20 becomes 34.
        character->hunt.holdsOutUntil = std::max(character->hunt.holdsOutUntil, Level().levelTime + coverPause);
        if (character->standingOn) LoseRoute(*character);
    }
    World().Free(*this);
}

void HuntMarker::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::CoverPoint, ownerEntity, thinkDueTime, standsSince);
}
