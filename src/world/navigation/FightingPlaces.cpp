/*
 * Searches the surroundings of a character for a shelter from a threat or for a place to fire at
 * an enemy. Both searches gather spots at the character's own height, sieve them by distance and
 * lines of sight and give each a cost. Only then are they sorted and, from the cheapest on, set on
 * the floor and tested for room and a way there, so that these tests stop at the first spot that
 * will do. An empty result means that no spot passed.
 */
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "foundation/Temporarily.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/navigation/WalkTests.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>
#include <vector>

// Places close by to hide at and to shoot from, which no node knows of.

namespace {

struct Shelter {
    Vector3 place;
    float cost = 0; // the way there, and more the farther one has to come out to shoot
};

// On the floor below, no deeper than a stair.
bool SetDown(Vector3& place, const Entity& character) {
    constexpr Vector3 overSteps{0, 0, 20}, underSteps{0, 0, 44};
    // The trace starts above the place, so that a floor a little higher is found too. Starting in
    // something solid or meeting no floor fails and leaves the place as it was.
    const TraceResult floor = Collision().Trace(place + overSteps, place - underSteps, &character, WalkTest::FloorMask);
    if (floor.startSolid || floor.fraction == 1) return false;
    // The place is the character's origin, not his feet: with a lower bound of -24 and a floor at
    // 0 it comes to 25, one unit clear of the floor.
    place.z = floor.endPosition.z - character.boundsMin.z + 1;
    return true;
}

// Both shoulders and the knees of whoever kneels there.
bool IsHidden(const Character& character, Vector3 place, const Entity& threat) {
    constexpr float shoulder = 12;
    const Vector3 way = threat.position - place;
    // At right angles to the line to the threat, and level: a threat 300 along x gives 12 along y.
    const Vector3 aside = Normalized(Vector3{-way.y, way.x, 0}) * shoulder;
    return !CanSeeFrom(character, place, KneelingEyes, threat) &&
           !CanSeeFrom(character, place + aside, KneelingEyes, threat) &&
           !CanSeeFrom(character, place - aside, KneelingEyes, threat) && !CanSeeFrom(character, place, 0, threat);
}

// With a step aside.
bool CanPeepOut(const Character& character, Vector3 place, const Entity& threat) {
    constexpr float step = 48;
    const Vector3 way = threat.position - place;
    const Vector3 aside = Normalized(Vector3{-way.y, way.x, 0}) * step;
    // One open side is enough.
    return HasClearShotFrom(character, place + aside, threat) || HasClearShotFrom(character, place - aside, threat);
}

bool IsTaken(const Character& character, Vector3 place) {
    constexpr float elbowRoom = 48;
    return Relations().HasParticipant([&](const Character& other) {
        const Entity* goal = other.hunt.place;
        // A place that somebody has chosen counts as taken before he gets there, so two don't head
        // for the same one.
        return &other != &character && other.IsAlive() &&
               (Distance(other.position, place) < elbowRoom || (goal && Distance(goal->position, place) < elbowRoom));
    });
}

bool LeavesPost(const Character& character, Vector3 place) {
    const Entity* post = character.post;
    // Whoever has no post may go anywhere.
    return post && Distance(post->position, place) > static_cast<float>(post->asGoal.postRadius);
}

// Nearer than somebody with a gun likes it, or farther than he hits.
float OutOfRange(float distance) {
    constexpr float nearest = 260, farthest = 360;
    // 0 between 260 and 360, otherwise what is missing or too much: 200 gives 60 and 400 gives 40.
    return std::max({nearest - distance, distance - farthest, 0.0f});
}

// From the place to the line on which the enemy sees a comrade, or to himself if he is nearer to the enemy.
float RoomBeside(const Character& comrade, Vector3 place, const Entity& enemy) {
    const Vector3 heading = Normalized(comrade.position - enemy.position), way = place - enemy.position;
    // With the enemy at 0,0 and the comrade at 300,0, a place at 200,50 is 50 from the line. One
    // at 400,50 is measured from the comrade himself, since 400 is cut to 300, which makes about
    // 112.
    const float along = std::min(Dot(way, heading), Distance(comrade.position, enemy.position));
    return Length(way - heading * along);
}

// Neither beside nor behind somebody who fights the same enemy.
bool HasElbowRoom(const Character& character, Vector3 place, const Entity& enemy) {
    constexpr float elbowRoom = 72;
    // Looks for one comrade who is in the way and turns the answer round. The place he is heading
    // for counts whomever he fights; the line to the enemy counts only if it is the same enemy.
    return !Relations().HasParticipant([&](const Character& comrade) {
        if (&comrade == &character || comrade.side != character.side || !comrade.IsAlive()) return false;
        const Entity* goal = comrade.hunt.place;
        return (goal && Distance(goal->position, place) < elbowRoom) ||
               (comrade.enemy == &enemy && RoomBeside(comrade, place, enemy) < elbowRoom);
    });
}

bool HasRoom(const Character& character, Vector3 place) {
    // The upright height is used even for somebody who kneels, so that he can stand up there. The
    // trace goes nowhere; only whether it starts in something solid matters.
    const Vector3 top{character.boundsMax.x, character.boundsMax.y, character.stance.uprightHeight};
    return !Collision().Trace(place, character.boundsMin, top, place, &character, WalkTest::BodyMask).startSolid;
}

} // namespace

bool NavigationGraph::WalksStraightTo(const Character& character, Vector3 place) {
    return CanWalkBetween(character.position, place, false, GetWalkTestStep(character)) &&
           TraceStep(character, place, nullptr);
}

bool NavigationGraph::IsAroundTheCorner(Character& character, Vector3 place) {
    constexpr float longestWay = 400;
    if (WalksStraightTo(character, place)) return true;
    // Otherwise the way leads over a node near the place, with a last straight stretch from there.
    // Route and stretch together must stay below the limit: 310 and 80 pass, 350 and 60 don't.
    return std::ranges::any_of(nodes->Near(place), [&](int16_t index) {
        const NavNode& node = nodes->nodes[index];
        NavNextHop hop;
        return !(node.flags & NavNodeFlag::Lift) && CanEnter(character, node) &&
               CanWalkBetween(node.position, place, false, GetWalkTestStep(character)) &&
               RouteToNode(character, node, hop) != RouteResult::None &&
               static_cast<float>(hop.distance) + Distance(node.position, place) < longestWay;
    });
}

std::optional<Vector3> NavigationGraph::FindShelter(Character& character, const Entity& threat, float farthest) {
    constexpr float spacing = 24;
    constexpr float corner = 120, wall = 240;
    // Keeps 200 away from the threat, or, if he is nearer already, at least as far as he is now:
    // from 120 he may go to places 120 away.
    const float tooClose = std::min(200.0f, Distance(character.position, threat.position));
    // Standing eyes hold for the whole search, whatever his stance is now.
    const Temporarily<int32_t> upright(character.eyeHeight, UprightEyes(character));
    std::vector<Shelter> shelters;
    const auto consider = [&](Vector3 there, float distance) {
        // Plain distances come first, to spare the lines of sight for spots that are out of the
        // question.
        if (distance > farthest || Distance(there, threat.position) < tooClose) return;
        if (LeavesPost(character, there) || CanSeeFrom(character, there, KneelingEyes, threat)) return;
        const bool isLow = HasClearShotFrom(character, there, threat);
        // Cover that he can shoot over costs nothing extra. A spot 100 away where he must step
        // aside costs 220, so a low one 200 away is taken before it.
        const float wayOut = isLow ? 0 : CanPeepOut(character, there, threat) ? corner : wall;
        shelters.push_back({there, distance + wayOut});
    };
    // Staying where he is competes too, with no way to pay for.
    consider(character.position, 0);
    const float shift = Random().RandomUnit() * spacing; // another search may find what this one misses
    // The grid is a square, but consider drops what is farther than the limit, so a circle is
    // left. A limit of 240 makes about 400 spots.
    for (float x = shift - farthest; x < farthest; x += spacing)
        for (float y = shift - farthest; y < farthest; y += spacing)
            consider(character.position + Vector3{x, y, 0}, std::hypot(x, y));
    std::ranges::sort(shelters, {}, &Shelter::cost);
    // Counts only spots that passed all the other tests and then had no way to them.
    int attempts = 5; // to find a way there
    for (const Shelter& shelter : shelters) {
        Vector3 place = shelter.place;
        // The full test for hiding has to follow SetDown, because the floor changes the height
        // from which the threat is seen.
        if (!SetDown(place, character) || !HasRoom(character, place) || !IsHidden(character, place, threat)) continue;
        if (IsTaken(character, place)) continue;
        if (IsAroundTheCorner(character, place)) return place;
        if (--attempts == 0) break;
    }
    return {};
}

bool NavigationGraph::StandsInRow(const Character& character, const Entity& enemy) {
    return !HasElbowRoom(character, character.position, enemy);
}

std::optional<Vector3> NavigationGraph::FindFiringPlace(Character& character, const Entity& enemy) {
    constexpr float inTheOpen = 100;
    // He may not get farther out of range than he is: from 450, which is 90 too far, he may go to
    // 400 but not to 480.
    const float outOfRangeNow = OutOfRange(Distance(character.position, enemy.position));
    const Temporarily<int32_t> upright(character.eyeHeight, UprightEyes(character));
    struct FiringPlace {
        Vector3 place;
        float cost;
    };
    std::vector<FiringPlace> places;
    for (const float way : {80.0f, 130.0f, 180.0f}) {
        // Directions 30 degrees apart, with a new random start for each of the three rings.
        for (float yaw = Random().RandomUnit() * 30; yaw < 360; yaw += 30) {
            const Vector3 there = character.position + GameMath::AnglesToAxes({0, yaw, 0}).forward * way;
            const float outOfRange = OutOfRange(Distance(there, enemy.position));
            if (outOfRange > outOfRangeNow || LeavesPost(character, there)) continue;
            if (!HasClearShotFrom(character, there, enemy) || !HasElbowRoom(character, there, enemy)) continue;
            const float exposure = CanSeeFrom(character, there, KneelingEyes, enemy) ? inTheOpen : 0;
            // A spot 130 away, 40 out of range and without cover to kneel behind costs 40 + 100 +
            // 65 = 205; with cover it would be 105.
            places.push_back({there, outOfRange + exposure + way / 2});
        }
    }
    std::ranges::sort(places, {}, &FiringPlace::cost);
    for (auto [place, cost] : places)
        if (SetDown(place, character) && HasRoom(character, place) && WalksStraightTo(character, place)) return place;
    return {};
}
