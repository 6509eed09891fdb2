/*
 * Walks, leaps, swims and crawls the player to a place by setting his view and holding keys, frame
 * by frame, until he arrives or gives up. GoTo and TravelTo follow the navigation graph: SetOut
 * notes the goal and its nearest node, then Steer picks the next node through ChooseNext and
 * presses the keys towards it. Once a second HelpHimself measures his progress, and the
 * idleSeconds it counts tell Steer to stand, jump or step aside. SendLift can run a second GoTo
 * inside the first, then sets out again for the old goal.
 */
#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "objects/movers/DoorMover.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <cmath>
#include <utility>

// How the scripted player gets from place to place.

bool ScriptedPlayer::GoTo(Vector3 place, float seconds, float near) {
    constexpr float sameFloor = 80;
    const std::string map = Level().mapName;
    SetOut(place);
    // Without a node near the goal last is null, so the loop never starts and the answer is false.
    // The continue below runs Frame() too, so films and fights use up the time.
    for (int end = frame + ToFrames(seconds); last && frame < end; Frame()) {
        if (!::IsPlaying() || Level().mapName != map || !Body().IsAlive()) break;
        if (!IsPlaying() || FightsOnTheWay()) continue;
        const Vector3 way = place - Body().position;
        if (Length(Vector2(way)) < near && std::abs(way.z) < sameFloor) return post.reset(), LetGo(), true;
        Steer();
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::WalkStraight(Vector2 place, float seconds) {
    constexpr float near = 20, upward = -45, patience = 2;
    constexpr int stall = FramesPerSecond / 2;
    const std::string map = Level().mapName;
    lastPlace = {};
    for (int end = frame + ToFrames(seconds); frame < end; Frame()) {
        // True also when a film begins or the map changes on the way, so a caller that must know
        // he arrived measures the distance itself, as CrawlTo does.
        if (!IsPlaying() || Level().mapName != map || Length(place - Vector2(Body().position)) < near)
            return LetGo(), true;
        if (frame % stall == 0 && Distance(std::exchange(lastPlace, Body().position), Body().position) < near &&
            IsAttacked())
            HoldOut(patience); // somebody bars his way
        const bool swims = Body().liquid.level > 0;
        Look(swims ? upward : 0, GameMath::YawToward(Body().position, {place.x, place.y, 0}));
        game.Hold("w", true);
        game.Hold("space", swims);
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::LeapTo(Vector3 place, float seconds) {
    constexpr float near = 20, edge = 16, sameFloor = 40;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().IsAlive(); Frame()) {
        const Vector3 way = place - Body().position;
        const bool isThere = Length(Vector2(way)) < near;
        if (isThere && Body().standingOn) return LetGo(), std::abs(way.z) < sameFloor;
        Look(0, GameMath::YawToward(Body().position, place));
        game.Hold("w", !isThere);
        game.Hold("space", !isThere && !HasFloor(edge, 0));
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::SwimTo(Vector3 place, float seconds) {
    constexpr float near = 24;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().IsAlive(); Frame()) {
        if (Distance(Body().position, place) < near) return LetGo(), true;
        LookAt(place);
        game.Hold("w", true);
        game.Hold("space", place.z > Body().position.z);
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::CrawlTo(Vector3 place, float seconds) {
    ShippedGame::Hold("c", true);
    WalkStraight(Vector2(place), seconds);
    return Length(Vector2(place - Body().position)) < 24;
}

bool ScriptedPlayer::TravelTo(const std::string& map, float seconds) {
    for (int end = frame + ToFrames(seconds); !::IsPlaying() && frame < end;)
        Frame(); // between two maps
    if (!::IsPlaying()) return false;
    if (map == Level().mapName) return true; // a film has brought him there
    const Entity* exit = FindEntity([&](const Entity& entity) {
        return entity.mapKeys && entity.mapKeys->Text("map").find(map) != std::string_view::npos;
    });
    if (!exit) return false;
    // A name such as "a$b" is sought whole among the exits, but the level that loads is compared
    // as "a"; without a $ the whole name stays.
    const std::string level = map.substr(0, map.find('$'));
    const bool endsGame = level == "ending_0"; // no map
    SetOut(exit->position);
    for (int end = frame + ToFrames(seconds); last && frame < end; Frame()) {
        if (!IsPlaying()) {
            LetGo();
            if (endsGame) return true;
        } else if (Level().mapName == level) {
            LetGo();
            Wait(0.2f); // the game saves
            return true;
        } else if (!Body().IsAlive()) {
            break;
        } else if (!FightsOnTheWay()) {
            Steer();
        }
    }
    LetGo();
    return false;
}

// Neither a person nor a thing is in his way there.
static bool IsFirstStepFree(Vector3 place) {
    constexpr float stride = 40;
    constexpr Vector3 stair{0, 0, 18};
    const PlayerEntity& body = ScriptedPlayer::Body();
    const Vector3 way = place - body.position, step = Length(way) > stride ? Normalized(way) * stride : way;
    // The box starts 18 higher and is 18 shorter at the top, so its head stays where it was while
    // stairs up to that height pass beneath it.
    const Vector3 from = body.position + stair;
    return Collision()
               .Trace(from, body.boundsMin, body.boundsMax - stair, from + step, &body, ContentMask::Player)
               .fraction == 1;
}

// The nearest one in sight to which no pit and no fire lies in between, if there is any.
const NavNode* ScriptedPlayer::NodeAt(Vector3 place, bool isWalkedTo) {
    constexpr float farthest = 600, corner = 200;
    constexpr float hidden = 2000, risky = 1000;
    const bool isHere = place == Body().position;
    const NavNode* best = nullptr;
    // A hidden node costs at least 2000, so one at 190 units passes with 2190, below this start of
    // 2200, while a hidden one beyond a pit comes to 3190 and is refused. A seen but risky one at
    // 500 costs 1500 and beats both.
    float least = hidden + corner;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const float distance = Distance(node.position, place);
        if (distance >= std::min(farthest, least)) continue;
        const bool isSeen = CanSee(place, node.position);
        if (!isSeen && (isWalkedTo || distance >= corner)) continue;
        if (isWalkedTo && !(NavigationGraph::IsNodeReachable(place, node.position, NavHull::Body, node.IsLow()) &&
                            IsFirstStepFree(node.position)))
            continue;
        const float cost = distance + (isSeen ? 0 : hidden) + (isHere && !HasFloorUpTo(node.position) ? risky : 0);
        if (cost >= least) continue;
        least = cost;
        best = &node;
    }
    return best;
}

bool ScriptedPlayer::HasWayTo(Vector3 place) {
    const NavNode *here = NodeAt(Body().position), *there = NodeAt(place);
    // A negative nextNode means that the graph has no route. One shared node is enough, as Steer
    // heads straight for the goal from the last node.
    return here && there && (here == there || here->nextHop[there->index].nextNode >= 0);
}

void ScriptedPlayer::SetOut(Vector3 place) {
    goal = place;
    last = NodeAt(goal);
    next = nullptr;
    idleSeconds = secondsToNext = detours = 0;
}

void ScriptedPlayer::Steer() {
    const Vector3 here = Body().position;
    ChooseNext(here);
    const Vector3 place = next && next != last ? next->position : goal;
    Look(0, GameMath::YawToward(here, place));
    // This may clear next, so the lines below test it again.
    if (frame % FramesPerSecond == 0) HelpHimself();

    // WaitsForLift has set the keys itself by then; going on would overwrite them.
    if (WaitsForLift()) return;
    if (!Body().standingOn) isInAir = true;
    else if (std::exchange(isInAir, false)) leaps = false;  // or he circles round where he wanted to land
    const int side = idleSeconds > 0 ? FindSideRound() : 0; // of what is in the way
    const bool stepsAside = idleSeconds == 3 && side == 0;
    // A standstill goes through stages of a second each: at 1 he stops while he uses what is
    // there, at 2 he jumps while walking on, at 3 he steps aside or back. A side to go round by
    // keeps him walking in all of them.
    game.Hold("w", (idleSeconds != 1 && !stepsAside) || side != 0);
    const bool toLeft = side > 0 || (stepsAside && frame % 600 < 300);
    const bool toRight = side < 0 || (stepsAside && frame % 600 >= 300);
    const auto mayStep = [](float ahead, float aside) {
        return Body().liquid.level > 0 || IsGround(PlaceBeside(ahead, aside));
    };
    constexpr float stride = 50;
    game.Hold("s", stepsAside && frame % 60 < 20 && mayStep(-stride, 0));
    game.Hold("a", toLeft && mayStep(0, stride));
    game.Hold("d", toRight && mayStep(0, -stride));
    game.Hold("c", next && next->IsLow());
    game.Hold("space", Body().liquid.level >= 2 || (leaps && frame % 10 < 5) || idleSeconds == 2);
}

// 1 to the left of whoever or whatever stands in the way, -1 to the right, 0 when neither helps.
int ScriptedPlayer::FindSideRound() const {
    constexpr float armsLength = 30, elbowRoom = 44;
    const PlayerEntity& body = Body();
    const float yaw = GameMath::DegToRad(body.Record().lookAngles.y);
    const Vector3 ahead{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    const auto trace = [&](Vector3 from, Vector3 way) {
        return Collision().Trace(from, body.boundsMin, body.boundsMax, from + way, &body, ContentMask::Player);
    };
    const TraceResult blocked = trace(body.position, ahead * armsLength);
    const bool isSomebody = blocked.fraction < 1 && blocked.entity->IsActor() && blocked.entity->IsAlive();
    const bool isCorner = blocked.fraction < 1 && frame % 900 < 300; // or he'd walk to and fro before a wall
    if (!isSomebody && !isCorner) return 0;
    // Frames 0 to 299 try a wall's left side first, and the next such span, 900 to 1199, its
    // right, since 900 % 600 is 300.
    const int first = frame % 600 < 300 ? 1 : -1;
    for (const int side : {first, -first}) {
        const Vector3 aside = left * (elbowRoom * static_cast<float>(side));
        if (trace(body.position, aside).fraction == 1 && trace(body.position + aside, ahead * elbowRoom).fraction == 1)
            return side;
    }
    // A living person gives a side even when both are blocked, so he keeps pushing past; a wall
    // gives 0.
    return isSomebody ? first : 0;
}

// Before its shaft, and on its way.
bool ScriptedPlayer::WaitsForLift() {
    const Entity* lift = next && (next->flags & NavNodeFlag::Lift) ? next->device.Get() : nullptr;
    if (!lift) return false;
    const Vector3 foot = next->position - Vector3{0, 0, 30};
    const bool isThere = lift->velocity == ZeroVector &&
                         Collision().Trace(next->position, {}, {}, foot, &Body(), ContentMask::Solid).entity == lift;
    if (isThere && Body().standingOn == lift) return false;
    // Reset each frame while he waits or boards, or HelpHimself would take the standstill for
    // being stuck and drop the node.
    idleSeconds = secondsToNext = 0;
    if (isThere) return false;
    LetGo();
    if (lift->velocity == ZeroVector) SendLift(*lift);
    const Vector3 here = Body().position;
    const auto isBeside = [&](int axis) {
        constexpr float elbowRoom = 22;
        return here[axis] < lift->absBoundsMin[axis] - elbowRoom || here[axis] > lift->absBoundsMax[axis] + elbowRoom;
    };
    game.Hold("s", Body().standingOn != lift && !isBeside(0) && !isBeside(1)); // or it couldn't come down
    return true;
}

// By the nearest switch on his floor, or on the platform below him.
void ScriptedPlayer::SendLift(const Entity& lift) {
    constexpr float sameFloor = 80, start = 1;
    // Use may walk to the switch with GoTo, whose Steer can come back here; the flag stops that
    // from nesting further.
    if (lift.label.empty() || std::exchange(sendsLift, true)) return;
    const Entity* nearest = FindNearest(Anywhere, [&](const Entity& entity) {
        return entity.kindId == Kinds::WallSwitch && entity.labels.target == lift.label &&
               std::abs(entity.Middle().z - Body().position.z) < sameFloor;
    });
    const Vector3 place = goal;
    // Gives the lift a second to start moving, as WaitsForLift sends it again while its velocity
    // is zero.
    if (nearest && Use(nearest->Middle())) Wait(start);
    if (goal != place) SetOut(place); // he has walked to the switch
    sendsLift = false;
}

void ScriptedPlayer::ChooseNext(Vector3 here) {
    constexpr float reached = 16, sameFloor = 60;
    bool goesOn = false;
    if (!next) {
        // Even detours, 0 among them, start from where he stands; odd ones start beside it, where
        // 0 to 199 becomes -100 to 99 on each axis.
        const auto step = [&] { return detours % 2 == 0 ? 0 : static_cast<float>(random() % 200) - 100; };
        const float x = step(), y = step();
        next = NodeAt(here + Vector3{x, y, 0}, detours > 0);
        if (!next) next = NodeAt(here);
        // Flips at each fresh choice, so every second time he goes on at once to the node after
        // the one chosen.
        goesOn = skipsNode = !skipsNode; // somebody may stand there
    }
    if (!next || next == last) return;
    if (!goesOn && Length(Vector2(next->position - here)) >= reached) return;
    // On a lift he may be far above or below the node, so being near it in plan isn't enough until
    // he is within 60 units in height.
    if ((next->flags & NavNodeFlag::Lift) && std::abs(next->position.z - here.z) > sameFloor) return;
    const NavNode* from = next;
    next = Navigation().GetNodes()->At(from->nextHop[last->index].nextNode);
    // The graph marks the hop to leapNode as a jump, and Steer then taps space until he has
    // landed.
    leaps = next && from->leapNode == next->index;
}

// He may have come up beside it.
static const Entity* FindShutDoor() {
    constexpr float armsLength = 90;
    return FindNearest(armsLength, [](const Entity& entity) {
        return entity.IsDoor() && static_cast<const DoorMover&>(entity).IsShut();
    });
}

// Whoever doesn't get on uses what is there, then jumps, then steps aside and tries it from elsewhere.
void ScriptedPlayer::HelpHimself() {
    constexpr int patience = 6; // who steps to and fro before somebody isn't idle
    secondsToNext = next == lastNext ? secondsToNext + 1 : 0;
    lastNext = next;
    // Seven seconds towards one node, or the third idle stage, makes him give it up; ChooseNext
    // then picks afresh, and detours decides from where.
    if (idleSeconds == 3 || secondsToNext > patience) {
        secondsToNext = 0;
        next = nullptr;
        ++detours;
    }
    idleSeconds = idleSeconds < 3 && Distance(lastPlace, Body().position) < 24 ? idleSeconds + 1 : 0;
    lastPlace = Body().position;
    if (idleSeconds != 1) return;
    if (const Entity* door = FindShutDoor()) LookAt(door->Middle());
    Order(CommandWord::Interact);
}

// No pit, no deep water and no turning rolls in between.
bool ScriptedPlayer::HasFloorUpTo(Vector3 place) {
    constexpr float step = 40;
    const Vector3 here = Body().position, way = place - here;
    const float length = Length(way);
    // A way of 100 units is tested at 40 and 80 and then at its end, which alone counts when the
    // way is no longer than a step.
    for (float gone = step; gone < length; gone += step)
        if (!IsFloor(here + way * (gone / length))) return false;
    return IsFloor(place);
}

// At yaw 0 forward is +x and left is +y, so a negative ahead lies behind him and a negative aside
// to his right. Pitch plays no part, and the height stays his own.
Vector3 ScriptedPlayer::PlaceBeside(float ahead, float aside) {
    const float yaw = GameMath::DegToRad(Body().Record().lookAngles.y);
    const Vector3 forward{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    return Body().position + forward * ahead + left * aside;
}

bool ScriptedPlayer::HasFloor(float ahead, float aside) {
    return IsFloor(PlaceBeside(ahead, aside));
}

bool ScriptedPlayer::CanRun(float ahead, float aside) {
    constexpr float glide = 0.2f; // seconds until he stands
    const Vector3 place = PlaceBeside(ahead, aside);
    // At 300 units a second he slides 60 further, so there must be floor there as well as at the
    // place itself.
    return IsFloor(place) && IsFloor(place + Vector3{Body().velocity.x, Body().velocity.y, 0} * glide);
}
