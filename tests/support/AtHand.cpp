/*
 * Finds out whether the player could use a thing from a given place, and what lid keeps him from
 * it. IsAtHand puts the one shared player's body there, looks for a part in plain sight and lets
 * the game's own search for usables confirm it. FindLid traces from wherever that body was left,
 * so the body has to be placed before it is called.
 */
#include "support/AtHand.h"

#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/Kinds.h"
#include "objects/brushes/SwitchableWall.h"
#include "player/Gaze.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "player/PlayerMove.h"
#include "support/player/PlayersBody.h"
#include "support/player/PlayersHands.h"
#include "support/player/Surroundings.h"
#include "world/collision/CollisionWorld.h"

#include <array>
#include <string>

namespace {

TraceResult Look(Vector3 eyes, Vector3 place, int32_t hiddenBy) {
    return Collision().Trace(eyes, place, &PlayersBody(), hiddenBy);
}

bool AnswersAt(PlayersHands& hands, Vector3 part, const Entity& usable) {
    // The gaze must be turned before the search, whose result is then read from the commands.
    hands.LookAt(part);
    Commands().LookForUsable(PlayersBody());
    const bool isInDoor = Look(EyesOf(PlayersBody()), part, ContentMask::Solid).startSolid; // which has shut since
    return Commands().Usable() == &usable && !isInDoor;
}

// Straight ahead, as far as he gets on that floor.
Vector3 StepUpTo(const Entity& thing, Vector3 place) {
    const auto go = [](Vector3 from, Vector3 way) {
        return Collision().Trace(from, BodyMins, BodyMaxs, from + way, &PlayersBody(), ContentMask::Player);
    };
    // The way is flat, with the full body box, and stops at the first obstacle. A drop of one step
    // must then meet a floor; over a ledge he stays where he was.
    const Vector3 way = thing.Middle() - place, closest = go(place, {way.x, way.y, 0}).endPosition;
    return go(closest, {0, 0, -PlayerStep}).fraction < 1 ? closest : place;
}

bool IsMovedBy(const Entity& usable, const Entity& thing) {
    // Empty labels don't count as equal, or any two unlabelled things would seem linked.
    const auto areSame = [](const std::string& one, const std::string& other) { return !one.empty() && one == other; };
    return areSame(thing.label, usable.labels.target) || areSame(thing.labels.second, usable.labels.second);
}

bool Opens(const Entity& thing) {
    const bool hasAppeared =
        thing.kindId == Kinds::SwitchableWall && thing.spawnOptions & SwitchableWallOption::Switchable; // for good
    const bool isOpening = thing.velocity != ZeroVector;
    return !hasAppeared && !isOpening &&
           (thing.kindId == Kinds::Lift || thing.kindId == Kinds::SwitchableWall ||
            thing.kindId == Kinds::SlidingBridge || thing.IsDoor());
}

// What an arm of that width meets on its way to the middle of the thing.
const Entity& FindBefore(Entity& usable, float width) {
    const Vector3 arm{width, width, width};
    // Unlinked, the usable can't stop the trace to its own middle. It has to be linked again
    // before any return.
    Collision().UnlinkEntity(usable);
    const TraceResult way =
        Collision().Trace(EyesOf(PlayersBody()), -arm, arm, usable.Middle(), &PlayersBody(), ContentMask::Solid);
    Collision().LinkEntity(usable);
    return *way.entity;
}

bool Encloses(const Entity& lid, const Entity& thing) {
    // Touching bounds still count as enclosed.
    for (int axis = 0; axis < 3; ++axis)
        if (lid.absBoundsMin[axis] > thing.absBoundsMin[axis] || lid.absBoundsMax[axis] < thing.absBoundsMax[axis])
            return false;
    return lid.collisionKind == CollisionKind::Brush;
}

} // namespace

void StandAt(PlayersHands& hands, const PlacesOnFoot::Place& place) {
    constexpr int32_t standingEyes = 36, crouchedEyes = 18;
    hands.PutAt(place.at);
    PlayersBody().eyeHeight = place.isCrouched ? crouchedEyes : standingEyes;
}

bool IsAtHand(PlayersHands& hands, const Entity& usable, const PlacesOnFoot::Place& place, HandReach reach) {
    constexpr float longestStep = 60;
    const bool isOpen = reach == HandReach::Open;
    // A cheap refusal before anything is moved; unless the reach is Open, 60 units are allowed for
    // the step closer.
    if (Distance(place.at, usable.Middle()) > Gaze::Reach + (isOpen ? 0 : longestStep)) return false;
    StandAt(hands, place);
    if (isOpen) return AnswersAt(hands, usable.Middle(), usable);
    // When no step is possible, both places are the same and the second round repeats the first.
    for (const Vector3 at : {place.at, StepUpTo(usable, place.at)}) {
        hands.PutAt(at);
        const auto part = FindOpenPart(usable, EyesOf(PlayersBody()), Gaze::Reach, ContentMask::Solid);
        if (part && AnswersAt(hands, *part, usable)) return true;
    }
    return false;
}

const Entity* FindLid(Entity& usable, HandReach reach) {
    const bool isPast = reach == HandReach::Past;
    // A lid that the usable itself moves is no obstacle, except when the way past is asked for.
    const auto isLid = [&](const Entity& thing) { return Opens(thing) && (isPast || !IsMovedBy(usable, thing)); };
    constexpr float sight = 0, arm = 4.5f;
    // First a thin line, then a box 9 units wide, for a gap can let the gaze through but not an
    // arm.
    for (const float width : {sight, arm})
        if (const Entity& thing = FindBefore(usable, width); isLid(thing)) return &thing;
    const auto isAround = [&](const Entity& thing) {
        return &thing != &usable && isLid(thing) && Encloses(thing, usable);
    };
    return isPast ? FindEntity(isAround) : nullptr;
}

std::optional<Vector3> FindOpenPart(const Entity& thing, Vector3 eyes, float range, int32_t hiddenBy) {
    // Five steps on three axes give up to 125 points, the middle first.
    constexpr std::array<float, 5> steps{0, -1, 1, -0.5f, 0.5f}; // from its middle to its sides
    constexpr Vector3 rim{1.5f, 1.5f, 1.5f};
    // Points keep 1.5 units inside the bounds: a side 64 long reaches 32 - 1.5 = 30.5 from the
    // middle.
    const Vector3 toSides = (thing.absBoundsMax - thing.absBoundsMin) / 2 - rim;
    // No point lies farther from the middle than this length, so beyond it every trace can be
    // spared.
    if (Distance(eyes, thing.Middle()) > range + Length(toSides)) return {};
    for (const float x : steps)
        for (const float y : steps)
            for (const float z : steps) {
                const Vector3 part = thing.Middle() + Vector3{x * toSides.x, y * toSides.y, z * toSides.z};
                const bool isNear = Distance(eyes, part) <= range;
                if (isNear && Look(eyes, part, hiddenBy).entity == &thing) return part;
            }
    return {};
}
