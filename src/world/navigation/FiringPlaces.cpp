/*
 * Finds somewhere to go on shooting from, clear of comrades who fight the same enemy. Spots on
 * three rings round the character are sieved by range, clear shot and elbow room, then priced and
 * sorted. The cheapest one that he can walk to straight is written to the caller's place; if there
 * is none, the result is false and that place stays untouched.
 */
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "foundation/Temporarily.h"
#include "world/CharacterRelations.h"
#include "world/navigation/NavigationGraph.h"
#include "world/navigation/WalkTests.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <vector>

// Where somebody who shoots at his enemy may go on with it.

namespace {

// Nearer than he likes to be, or farther than he hits.
float OutOfRange(float distance) {
    constexpr float nearest = 260, farthest = 360;
    // 230 gives 30, 360 gives 0 and 500 gives 140.
    return std::max({nearest - distance, distance - farthest, 0.0f});
}

// From the place to the line on which a comrade looks at the enemy, or to himself if he is nearer to that one.
float RoomBesideComrade(const Character& comrade, Vector3 place, const Entity& enemy) {
    const Vector3 heading = Normalized(comrade.position - enemy.position), way = place - enemy.position;
    // Behind the comrade the line ends at him: if he is 300 from the enemy, a place 80 farther
    // back has 80 of room, not 0.
    const float along = std::min(Dot(way, heading), Distance(comrade.position, enemy.position));
    return Length(way - heading * along);
}

// Beside and behind all who fight the same enemy.
bool HasElbowRoom(const Character& character, Vector3 place, const Entity& enemy) {
    constexpr float elbowRoom = 72;
    return !Relations().HasParticipant([&](const Character& comrade) {
        if (&comrade == &character || comrade.side != character.side || !comrade.IsAlive()) return false;
        const Entity* goal = comrade.hunt.place;
        // Where a comrade is heading counts even if he fights somebody else.
        return (goal && Distance(goal->position, place) < elbowRoom) ||
               (comrade.enemy == &enemy && RoomBesideComrade(comrade, place, enemy) < elbowRoom);
    });
}

} // namespace

bool NavigationGraph::StandsInRow(const Character& character, const Entity& enemy) {
    return !HasElbowRoom(character, character.position, enemy);
}

bool NavigationGraph::FindFiringPlace(Character& character, const Entity& enemy, Vector3& place) {
    constexpr float inTheOpen = 100;
    constexpr int32_t kneelingEyes = 20;
    const float outOfRangeNow = OutOfRange(Distance(character.position, enemy.position));
    const Temporarily<int32_t> upright(character.eyeHeight, UprightEyes(character));
    struct Candidate {
        Vector3 place;
        float cost;
    };
    std::vector<Candidate> candidates;
    for (const float way : {80.0f, 130.0f, 180.0f}) {
        for (float yaw = Random().RandomUnit() * 30; yaw < 360; yaw += 30) {
            const Vector3 there = character.position + GameMath::AnglesToAxes({0, yaw, 0}).forward * way;
            const float outOfRange = OutOfRange(Distance(there, enemy.position));
            // An equal value passes, so within the range he can move about freely, but he never
            // gives up a good distance for a worse one.
            if (outOfRange > outOfRangeNow) continue;
            if (!HasClearShotFrom(character, there, enemy) || !HasElbowRoom(character, there, enemy)) continue;
            const float exposure = CanSeeFrom(character, there, kneelingEyes, enemy) ? inTheOpen : 0;
            // A covered spot in range costs 40 at 80 away, an open one 190 at 180 away. Half the
            // way counts, so cover outweighs any difference between the rings.
            candidates.push_back({there, outOfRange + exposure + way / 2});
        }
    }
    std::ranges::sort(candidates, {}, &Candidate::cost);
    // The walking tests run from the cheapest spot on and end with the first that passes all
    // three.
    const auto free = std::ranges::find_if(candidates, [&](const Candidate& candidate) {
        const Vector3 there = candidate.place;
        return IsNodeReachable(character.position, there, NavHull::Body, false) &&
               TraceStep(character, there, nullptr) &&
               CanWalkBetween(character.position, there, LiquidLevel::Dry, LiquidLevel::Dry, false,
                              GetWalkTestStep(character));
    });
    if (free == candidates.end()) return false;
    place = free->place;
    return true;
}
