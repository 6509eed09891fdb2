/*
 * Decides once per call whether a fighter leaves the attack, and gives it a goal to run to if so.
 * TakeCover first lets MayEvaluate rule out those who are busy, led or have looked too recently,
 * then tries for cover near a gun that sees the character. Without such cover, its nerve, its
 * health and the company of its side decide whether it stays, flees or merely steps back. The
 * outcome is kept in the character's hunt and travel fields, which MayEvaluate reads again on the
 * next call.
 */
#include "characters/decisions/TakingCover.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/markers/HuntMarker.h"
#include "characters/places/FightingPlaces.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

// Whether a fighter seeks cover or falls back instead of pressing on.

namespace {

constexpr float SearchPause = 1;

bool MayEvaluate(const Character& character) {
    float now = Level().levelTime;
    // An order to wait frees a follower to look for cover, except on the player's side, where
    // having a leader is enough to rule it out.
    bool isOnLeash = character.leader && (!character.orders.isToWait || character.side == Side::Player);
    // A goal in hunt.place blocks further searches until it is cleared, so a character under way
    // to cover doesn't choose again.
    return character.enemy && !IsHarmless(character) && !character.hunt.place && !HasErrand(character) &&
           !character.travel.ignoresWays && !isOnLeash && character.hunt.holdsOutUntil <= now &&
           now - SearchPause >= character.travel.navQueryTime;
}

// Somebody of its side, beside whom it stands its ground. Gunners want gunners, who aren't far.
bool HasCompany(Character& character) {
    constexpr float farthest = 2048;
    constexpr float busyDistance = 384;
    constexpr int32_t longestWay = 1000;
    const RelationTable& table = *Relations().GetTable();
    for (int32_t place = 0; place < table.participantCount; ++place) {
        Character* member = table.participants[place];
        if (!member || member == &character || !member->isActive || !member->IsAlive()) continue;
        float distance = Distance(character.position, member->position);
        // A comrade close by who has an enemy himself is no support; one farther off than
        // busyDistance still counts, even if he fights.
        if (member->side != character.side || (distance < busyDistance && member->enemy)) continue;
        // Stands before the distance check, so a player of the same side counts however far away
        // he is.
        if (member->isPlayer) return true;
        if (distance > farthest) continue;
        if (HasBlade(character)) return true;
        if (HasBlade(*member)) continue;
        NavNextHop hop;
        // The way is measured along the route: a gunner 300 units off behind a wall doesn't count
        // if the walk to him is 1200.
        if (Navigation().RouteToEntity(character, *member, hop) != RouteResult::None && hop.distance <= longestWay)
            return true;
    }
    return false;
}

// The enemy has a gun, looks that way and sees it.
bool IsInLineOfFire(const Character& character, Character& enemy) {
    bool isArmed = !enemy.attack.isClose && (!enemy.isPlayer || IsPlayerWithGun(enemy));
    return isArmed && IsInFront(enemy, character) && CanSee(enemy, character);
}

// Blades think twice before they run into a gun.
bool Presses(const Character& character, const Entity& enemy) {
    constexpr float caution = 0.3f;
    // Beyond arm's length a blade never presses on against a player's gun; within it, it does so
    // about seven times in ten.
    return !HasBlade(character) || !IsPlayerWithGun(enemy) ||
           (Random().RandomUnit() >= caution && Distance(enemy.position, character.position) <= Character::ArmsLength);
}

std::optional<Vector3> FindRefuge(Character& character, Entity& enemy, bool presses) {
    const auto flee = [&] { return FindCoverNode(character, &enemy, Cover::Farthest); };
    // One that presses skips this first search and flees only if it turns out to be alone.
    if (const auto place = presses ? std::nullopt : flee()) return place;
    if (character.side == Side::None || !HasCompany(character)) return flee();
    character.hunt.whom = &enemy;
    // Staying with its comrades sets no goal, so this time stamp is what keeps MayEvaluate from
    // repeating the search before SearchPause is over.
    character.travel.navQueryTime = character.hunt.coverSearchTime = Level().levelTime;
    return {};
}

// A healthy one that is aimed at steps back now and then.
void BackOff(Character& character, Character& enemy, bool hasGoal) {
    constexpr float pause = 4;
    float now = Level().levelTime;
    if (character.lastActivityTime >= now - pause) return;
    // With a goal the step back needs no luck; without one, a draw above 2 ends it.
    if (!hasGoal && Random().RandomInt(10) > 2) return;
    if (!character.IsTimid() || !HasRole(character, MoveRole::BackOff) || !IsUpright(character)) return;
    if (!IsFacingTarget(enemy, character) || !CanSee(character, enemy)) return;
    if (character.health <= character.maxHealth / 2) return;
    // Set only once every check has passed, so a refused attempt doesn't use up the pause.
    character.lastActivityTime = now;
    StartRole(character, MoveRole::BackOff);
    if (character.side == Side::None) VoiceLines().Say(character, &enemy, Occasion::CallForHelp);
    else character.SayAlertLine(&enemy);
}

// It runs there, and comes out again by itself. False when the level is full.
bool GoIntoCover(Character& character, Vector3 place) {
    Entity* goal = HuntMarker::Create(Kinds::CoverPoint, character, place);
    // Nothing has been changed yet, so the character simply carries on as before.
    if (!goal) return false;
    character.hunt.place = goal;
    character.hunt.takesCover = character.gait.hurries = true;
    character.travel.routeUntil = -1;
    return true;
}

} // namespace

Threat ThreatOf(const Entity& enemy, const Character& character) {
    if (!IsInFront(enemy, character)) return Threat::LooksAway;
    return IsFacingTarget(enemy, character) ? Threat::Aims : Threat::Looks;
}

float HealthNeeded(const Character& character, Threat threat) {
    // With temperament 3, an enemy who aims asks for (7 - 3) * 18 = 72 health, one who looks away
    // for 32. From temperament 7 on, nothing is needed.
    return static_cast<float>((7 - character.temperament) * static_cast<int32_t>(threat));
}

bool TakeCover(Character& character) {
    if (!MayEvaluate(character)) return false;
    Character& enemy = *character.enemy;
    constexpr float tooLateToHide = 128;
    const bool mayHide = !HasBlade(character) && Distance(character.position, enemy.position) > tooLateToHide &&
                         IsInLineOfFire(character, enemy);
    auto place = mayHide ? FindCoverNode(character, &enemy, Cover::Anywhere) : std::nullopt;
    const bool takesCover = place.has_value();
    if (!takesCover) {
        const bool presses = Presses(character, enemy);
        // Cover within reach is taken at any health; this test counts only when there is none.
        // Having exactly the health needed isn't enough to stay.
        if (presses && character.health > HealthNeeded(character, ThreatOf(enemy, character))) return false;
        place = FindRefuge(character, enemy, presses);
    }
    const bool hasGoal = place && GoIntoCover(character, *place);
    if (!takesCover) BackOff(character, enemy, hasGoal);
    return hasGoal;
}
