/*
 * Watches those who fight the player and tells which counts go up. Look takes one character at a
 * time and remembers about each whether he fought and has come into sight, so that it notices the
 * change. The places of comings and deaths are shared by all of them, and Follows compares a new
 * one with those before. CountSecond adds what is counted by the second, for those without a
 * blade.
 */
#include "support/FightersConduct.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>

namespace {

// Judged from his side: if he couldn't see the player with his eyes at kneeling height, he counts
// as hidden.
bool WouldHideOnHisKnees(const Character& character, Vector3 place) {
    constexpr int32_t kneelingEyes = 20;
    return !CanSeeFrom(character, place, kneelingEyes, *Player());
}

// He could go straight there, and kneel.
bool CouldHideAt(const Character& character, Vector3 place) {
    // A character's box begins 24 below his position. This one begins 6 below, so what is no
    // higher than 18 units above the floor doesn't spoil a place.
    constexpr Vector3 knees{-16, -16, -6}, head{16, 16, CrouchedHeight};
    return WouldHideOnHisKnees(character, place) && IsBoxFree(place, knees, head, &character, ContentMask::AllClips) &&
           NavigationGraph::CanWalkBetween(character.position, place, false, 32);
}

// Tries twelve directions at each of four distances, the nearest first, and stops at the first
// that will do. In the open that makes 48 places, so it should be asked seldom.
bool CouldHideCloseBy(const Character& character) {
    for (const float distance : {64.0f, 112.0f, 160.0f, 208.0f})
        for (float yaw = 0; yaw < 360; yaw += 30)
            if (CouldHideAt(character, character.position + GameMath::AnglesToAxes({0, yaw, 0}).forward * distance))
                return true;
    return false;
}

} // namespace

std::vector<FightersConduct::Count> FightersConduct::Look(const Character& character) {
    constexpr float justNow = 10, lately = 60;
    std::vector<Count> counts;
    const Character* player = Player();
    if (!player || !player->IsAlive()) return counts;
    Fighter& fighter = fighters[&character];
    // `fights` still holds what the last look found. It is cleared below, so a death counts once,
    // and only if he was fighting at that last look. It counts out of the player's sight too, as
    // sight is checked later.
    if (fighter.fights && !character.IsAlive()) {
        counts.push_back(Dies);
        if (Follows(deaths, character.position, lately)) counts.push_back(OnHeap);
    }
    fighter.fights = character.IsAlive() && character.enemy == player;
    if (!fighter.fights || !IsInFront(*player, character) || !CanSee(*player, character)) return counts;
    // Never reset, so one who is lost from sight and returns doesn't come a second time.
    if (!fighter.hasCome) {
        fighter.hasCome = true;
        counts.push_back(Comes);
        if (Follows(comings, character.position, justNow)) counts.push_back(SameWay);
    }
    if (!HasBlade(character)) CountSecond(character, fighter, counts);
    return counts;
}

void FightersConduct::CountSecond(const Character& character, Fighter& fighter, std::vector<Count>& counts) const {
    constexpr float aMoment = 2, step = 48;
    const float now = Level().levelTime;
    // The clock starts anew when he is more than 48 units from where it last started, or isn't
    // upright. Small steps to and fro still count as standing.
    if (Distance(character.position, fighter.place) > step || !IsUpright(character)) {
        fighter.place = character.position;
        fighter.standsSince = now;
    }
    if (now < fighter.nextSecond) return;
    // Counted from this look and not from the last mark: with a look every 0.4 seconds from 0 on,
    // the marks fall at 0, 1.2 and 2.4.
    fighter.nextSecond = now + 1;
    counts.push_back(InSight);
    const bool stands = now - fighter.standsSince > aMoment && !WouldHideOnHisKnees(character, character.position);
    if (stands && CouldHideCloseBy(character)) counts.push_back(InOpen);
}

bool FightersConduct::Follows(std::vector<Print>& prints, Vector3 place, float memory) {
    constexpr float twoMetres = 80;
    const float now = Level().levelTime;
    const bool isTrodden = std::ranges::any_of(prints, [&](const Print& print) {
        return now - print.time < memory && Distance(print.place, place) < twoMetres;
    });
    // Added after the search, or each would find his own print. It is added even if another was
    // close, so a row of them can each follow the last.
    prints.push_back({place, now});
    return isTrodden;
}
