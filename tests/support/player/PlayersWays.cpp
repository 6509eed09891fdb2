/*
 * Brings the scripted player to places along the navigation nodes, and works the doors, switches
 * and lifts on his way. GoTo and TravelTo set out for a goal and then steer frame by frame:
 * ChooseNext picks the node to head for, Steer holds the keys, and HelpHimself checks once a
 * second whether he is stuck. WalkStraight, LeapTo and SwimTo do without nodes. There is one route
 * at a time, kept in goal, last, next and the idle counters, so a walk begun within another
 * replaces it and the outer one must set out again.
 */
#include "support/player/PlayersWays.h"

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
#include "support/player/PlayersBody.h"
#include "support/player/PlayersFights.h"
#include "support/player/PlayersHands.h"
#include "support/player/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <cmath>
#include <utility>

bool PlayersWays::GoTo(Vector3 place, float seconds, float near) {
    constexpr float sameFloor = 80;
    const std::string map = Level().mapName;
    SetOut(place);
    // Without a node near the goal last is null, and he gives up at once.
    for (const int end = hands.In(seconds); last && hands.Now() < end; hands.NextFrame()) {
        if (!IsPlaying() || Level().mapName != map || !PlayersBody().IsAlive()) break;
        // The frame still passes here, so a fight or a film uses up the time he was given.
        if (!IsInPlay() || IsKeptByFight()) continue;
        const Vector3 way = place - PlayersBody().position;
        if (Length(Vector2(way)) < near && std::abs(way.z) < sameFloor) return fights.post.reset(), hands.LetGo(), true;
        Steer();
    }
    hands.LetGo();
    return false;
}

// True also when play stops or the map changes, so a caller who must know where he is has to
// measure it, as CrawlTo does.
bool PlayersWays::WalkStraight(Vector2 place, float seconds) {
    constexpr float near = 20, upward = -45, patience = 2;
    constexpr int stall = PlayersHands::FramesPerSecond / 2;
    const std::string map = Level().mapName;
    lastPlace = {};
    for (const int end = hands.In(seconds); hands.Now() < end; hands.NextFrame()) {
        if (!IsInPlay() || Level().mapName != map || Length(place - Vector2(PlayersBody().position)) < near)
            return hands.LetGo(), true;
        // Twice a second he compares his place with the last one noted. Less than 20 units in
        // between means that he is held up, and if he is attacked too, he fights for two seconds.
        if (hands.Now() % stall == 0 &&
            Distance(std::exchange(lastPlace, PlayersBody().position), PlayersBody().position) < near &&
            fights.IsAttacked())
            fights.HoldOut(patience); // somebody bars his way
        const bool swims = PlayersBody().liquid.level > 0;
        hands.Look(swims ? upward : 0, GameMath::YawToward(PlayersBody().position, {place.x, place.y, 0}));
        hands.Hold("w", true);
        hands.Hold("space", swims);
    }
    hands.LetGo();
    return false;
}

// Runs and jumps where the floor ends 16 units ahead, and lets go of the key above the place so as
// not to overshoot it. It counts once he stands: landing 40 or more above or below the place is a
// failure.
bool PlayersWays::LeapTo(Vector3 place, float seconds) {
    constexpr float near = 20, edge = 16, sameFloor = 40;
    for (const int end = hands.In(seconds); hands.Now() < end && IsInPlay() && PlayersBody().IsAlive();
         hands.NextFrame()) {
        const Vector3 way = place - PlayersBody().position;
        const bool isThere = Length(Vector2(way)) < near;
        if (isThere && PlayersBody().standingOn) return hands.LetGo(), std::abs(way.z) < sameFloor;
        hands.Look(0, GameMath::YawToward(PlayersBody().position, place));
        hands.Hold("w", !isThere);
        hands.Hold("space", !isThere && !HasFloor(edge, 0));
    }
    hands.LetGo();
    return !IsInPlay();
}

bool PlayersWays::SwimTo(Vector3 place, float seconds) {
    constexpr float near = 24;
    for (const int end = hands.In(seconds); hands.Now() < end && IsInPlay() && PlayersBody().IsAlive();
         hands.NextFrame()) {
        if (Distance(PlayersBody().position, place) < near) return hands.LetGo(), true;
        hands.LookAt(place);
        hands.Hold("w", true);
        // With keys he swims where he looks, and space helps him up.
        const bool dives = place.z <= PlayersBody().position.z;
        hands.Hold("space", !dives);
        if (!hands.HasGamepad()) continue;
        hands.Look(0, GameMath::YawToward(PlayersBody().position, place)); // its buttons take him down and up
        hands.Hold("c", dives);
    }
    hands.LetGo();
    return !IsInPlay();
}

bool PlayersWays::CrawlTo(Vector3 place, float seconds) {
    hands.Hold("c", true);
    WalkStraight(Vector2(place), seconds);
    // WalkStraight has let go of the crouch key by now. It stops within 20 units, so 24 leaves him
    // a little room to slide.
    return Length(Vector2(place - PlayersBody().position)) < 24;
}

// The wait for a map to begin and the walk to the exit have their own limits, so it may take twice
// the given time.
bool PlayersWays::TravelTo(const std::string& map, float seconds) {
    for (const int end = hands.In(seconds); !IsPlaying() && hands.Now() < end;)
        hands.NextFrame(); // between two maps
    if (!IsPlaying()) return false;
    if (map == Level().mapName) return true; // a film has brought him there
    // The exit is found by the whole text, its start point included, while arrival is judged by
    // the part before the '$': for "town$gate" he looks for an exit with that text and has arrived
    // in "town".
    const Entity* exit = FindEntity([&](const Entity& entity) {
        return entity.mapKeys && entity.mapKeys->Text("map").find(map) != std::string_view::npos;
    });
    if (!exit) return false;
    const std::string level = map.substr(0, map.find('$')), start = Level().mapName;
    const bool endsGame = level == "ending_0"; // no map
    SetOut(exit->position);
    for (const int end = hands.In(seconds); last && hands.Now() < end; hands.NextFrame()) {
        if (!IsInPlay()) {
            hands.LetGo();
            // No level will follow, so the end of play is itself the arrival.
            if (endsGame) return true;
        } else if (Level().mapName == level) {
            hands.LetGo();
            hands.Wait(0.2f); // the game saves
            return true;
        } else if (!PlayersBody().IsAlive() || Level().mapName != start) { // he is led astray
            // Dead, or on a map that he wasn't sent to.
            break;
        } else if (!IsKeptByFight()) {
            Steer();
        }
    }
    hands.LetGo();
    return false;
}

// Neither a person nor a thing is in his way there.
static bool IsFirstStepFree(Vector3 place) {
    constexpr float stride = 40;
    constexpr Vector3 stair{0, 0, 18};
    const PlayerEntity& body = PlayersBody();
    // At most 40 units, and less when the node is nearer, so that what stands behind it doesn't
    // count.
    const Vector3 way = place - body.position, step = Length(way) > stride ? Normalized(way) * stride : way;
    // The box begins 18 higher and loses as much in height, so its top stays where it was and a
    // stair doesn't count as an obstacle.
    const Vector3 from = body.position + stair;
    return Collision()
               .Trace(from, body.boundsMin, body.boundsMax - stair, from + step, &body, ContentMask::Player)
               .fraction == 1;
}

// The nearest node by cost, or null when none will do. For a node to be walked to, his body must
// fit all the way and the first step must be free; otherwise sight is enough, and within 200 units
// not even that is needed.
const NavNode* PlayersWays::NodeAt(Vector3 place, bool isWalkedTo) {
    constexpr float farthest = 600, corner = 200;
    constexpr float hidden = 2000, risky = 1000;
    const bool isHere = place == PlayersBody().position;
    const NavNode* best = nullptr;
    // A node in sight 500 away costs 500 and beats a hidden one 10 away, which costs 2010. One in
    // sight without floor up to it costs 1000 more but still beats the hidden one. From his own
    // place, a hidden node without floor costs over 3000 and is never taken.
    float least = hidden + corner;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const float distance = Distance(node.position, place);
        if (distance >= std::min(farthest, least)) continue;
        const bool isSeen = CanSee(place, node.position);
        if (!isSeen && (isWalkedTo || distance >= corner)) continue;
        if (isWalkedTo && !(NavigationGraph::IsWayFree(place, node.position, NavHull::Body, node.IsLow()) &&
                            IsFirstStepFree(node.position)))
            continue;
        const float cost = distance + (isSeen ? 0 : hidden) + (isHere && !HasFloorUpTo(node.position) ? risky : 0);
        if (cost >= least) continue;
        least = cost;
        best = &node;
    }
    return best;
}

bool PlayersWays::HasWayTo(Vector3 place) {
    const NavNode *here = NodeAt(PlayersBody().position), *there = NodeAt(place);
    // Asks for the way there only, not for the way back.
    return here && there && (here == there || here->nextHop[there->index].nextNode >= 0);
}

void PlayersWays::SetOut(Vector3 place) {
    goal = place;
    last = NodeAt(goal);
    // Makes ChooseNext look for a node to start from, wherever he stands now.
    next = nullptr;
    idleSeconds = secondsToNext = detours = 0;
}

bool PlayersWays::IsKeptByFight() {
    if (!fights.FightOnTheWay()) return false;
    next = nullptr; // it leads him off his way
    return true;
}

void PlayersWays::Steer() {
    const Vector3 here = PlayersBody().position;
    ChooseNext(here);
    // The last node is merely close to the goal, so for the final stretch he heads for the goal
    // itself.
    const Vector3 place = next && next != last ? next->position : goal;
    hands.Look(0, GameMath::YawToward(here, place));
    const int now = hands.Now();
    if (now % PlayersHands::FramesPerSecond == 0) HelpHimself();
    // The order given in HelpHimself may have taken frames, so the place and the node from above
    // may no longer hold.
    if (hands.Now() != now) return; // he may be elsewhere by now

    if (WaitsForLift()) return;
    if (!PlayersBody().standingOn) isInAir = true;
    else if (std::exchange(isInAir, false)) leaps = false;  // or he circles round where he wanted to land
    const int side = idleSeconds > 0 ? FindSideRound() : 0; // of what is in the way
    const bool stepsAside = idleSeconds == 3 && side == 0;
    // While he gets nowhere, the idle seconds decide: in the first he stands still and uses what
    // is there, in the second he jumps, in the third he steps aside. A free side lets him walk on
    // in any of them.
    hands.Hold("w", (idleSeconds != 1 && !stepsAside) || side != 0);
    // Five seconds to the left, then five to the right.
    const bool toLeft = side > 0 || (stepsAside && hands.Now() % 600 < 300);
    const bool toRight = side < 0 || (stepsAside && hands.Now() % 600 >= 300);
    // Ground may lie at his level or 28 or 56 below, so he steps off a crate but not into an
    // abyss. In liquid there is no such danger.
    const auto mayStep = [](float ahead, float aside) { // down from what he has leapt onto, too
        const Vector3 beside = PlaceBeside(ahead, aside);
        const auto isGround = [&](float below) { return IsGround(beside - Vector3{0, 0, below}); };
        return PlayersBody().liquid.level > 0 || isGround(0) || isGround(28) || isGround(56);
    };
    constexpr float stride = 50;
    hands.Hold("s", stepsAside && hands.Now() % 60 < 20 && mayStep(-stride, 0));
    hands.Hold("a", toLeft && mayStep(0, stride));
    hands.Hold("d", toRight && mayStep(0, -stride));
    hands.Hold("c", next && next->IsLow());
    // For a leap the key goes down afresh six times a second; in deep liquid it stays down to keep
    // him up.
    hands.Hold("space", PlayersBody().liquid.level >= 2 || (leaps && hands.Now() % 10 < 5) || idleSeconds == 2);
}

// 1 to the left of whoever or whatever stands in the way, -1 to the right, 0 when neither helps.
int PlayersWays::FindSideRound() const {
    constexpr float armsLength = 30, elbowRoom = 44;
    const PlayerEntity& body = PlayersBody();
    const float yaw = GameMath::DegToRad(body.Record().lookAngles.y);
    const Vector3 ahead{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    const auto trace = [&](Vector3 from, Vector3 way) {
        return Collision().Trace(from, body.boundsMin, body.boundsMax, from + way, &body, ContentMask::Player);
    };
    const TraceResult blocked = trace(body.position, ahead * armsLength);
    const bool isSomebody = blocked.fraction < 1 && blocked.entity->IsActor() && blocked.entity->IsAlive();
    // A wall counts for 5 of every 15 seconds, a living person at any time.
    const bool isCorner = blocked.fraction < 1 && hands.Now() % 900 < 300; // or he'd walk to and fro before a wall
    if (!isSomebody && !isCorner) return 0;
    // The side tried first changes every five seconds, so he doesn't stay on one that leads
    // nowhere.
    const int first = hands.Now() % 600 < 300 ? 1 : -1;
    for (const int side : {first, -first}) {
        const Vector3 aside = left * (elbowRoom * static_cast<float>(side));
        // There must be room for 44 units aside, and from there for 44 ahead, or he'd stand before
        // the same obstacle again.
        if (trace(body.position, aside).fraction == 1 && trace(body.position + aside, ahead * elbowRoom).fraction == 1)
            return side;
    }
    // Before a person he pushes to one side anyway, as people may move; before a wall that is no
    // use.
    return isSomebody ? first : 0;
}

// Before its shaft, and on its way.
bool PlayersWays::WaitsForLift() {
    const Entity* lift = next && (next->flags & NavNodeFlag::Lift) ? next->device.Get() : nullptr;
    if (!lift) return false;
    const Vector3 foot = next->position - Vector3{0, 0, 30};
    // It has come when it rests and is the first thing within 30 units below the node.
    const bool isThere = lift->velocity == ZeroVector &&
                         Collision().Trace(next->position, foot, &PlayersBody(), ContentMask::Solid).entity == lift;
    if (isThere && PlayersBody().standingOn == lift) return false;
    // Waiting isn't being stuck, so HelpHimself mustn't count these seconds.
    idleSeconds = secondsToNext = 0;
    if (isThere) return false;
    hands.LetGo();
    // One that moves is already on its way.
    if (lift->velocity == ZeroVector) SendLift(*lift);
    const Vector3 here = PlayersBody().position;
    // Clear of the lift by more than 22 units along this axis. If he is clear along neither, he is
    // under it and backs away.
    const auto isBeside = [&](int axis) {
        constexpr float elbowRoom = 22;
        return here[axis] < lift->absBoundsMin[axis] - elbowRoom || here[axis] > lift->absBoundsMax[axis] + elbowRoom;
    };
    hands.Hold("s",
               PlayersBody().standingOn != lift && !isBeside(0) && !isBeside(1)); // or it couldn't come down
    return true;
}

// By the nearest switch on his floor, or on the platform below him.
void PlayersWays::SendLift(const Entity& lift) {
    constexpr float sameFloor = 80, start = 1;
    // Use walks to the switch through Steer, which may end up here again; the flag stops that
    // circle. The label is tested first, so that a lift without one doesn't leave the flag set.
    if (lift.label.empty() || std::exchange(sendsLift, true)) return;
    const Entity* nearest = FindNearest(Anywhere, [&](const Entity& entity) {
        return entity.kindId == Kinds::WallSwitch && entity.labels.target == lift.label &&
               std::abs(entity.Middle().z - PlayersBody().position.z) < sameFloor;
    });
    // Kept because the walk to the switch sets a goal of its own.
    const Vector3 place = goal;
    if (nearest && Use(nearest->Middle())) hands.Wait(start);
    if (goal != place) SetOut(place); // he has walked to the switch
    sendsLift = false;
}

void PlayersWays::ChooseNext(Vector3 here) {
    constexpr float reached = 16, sameFloor = 60;
    bool goesOn = false;
    if (!next) {
        // After an odd number of detours he looks from a spot up to 100 units off in x and y, so
        // as to find another node than the one that failed. The numbers come from the seeded
        // generator, so the same run repeats.
        const auto step = [&] { return detours % 2 == 0 ? 0 : static_cast<float>(hands.random() % 200) - 100; };
        const float x = step(), y = step();
        next = NodeAt(here + Vector3{x, y, 0}, detours > 0);
        // Rather a doubtful node than none.
        if (!next) next = NodeAt(here);
        // Every other time he passes over the node just picked and heads for the one after it.
        goesOn = skipsNode = !skipsNode; // somebody may stand there
    }
    if (!next || next == last) return;
    if (!goesOn && Length(Vector2(next->position - here)) >= reached) return;
    // The node is at the other height, so he stays on the lift until it has brought him within 60
    // units of it.
    if ((next->flags & NavNodeFlag::Lift) && std::abs(next->position.z - here.z) > sameFloor) return;
    const NavNode* from = next;
    // When no node follows, next is null and Steer heads straight for the goal.
    next = Navigation().GetNodes()->At(from->nextHop[last->index].nextNode);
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
void PlayersWays::HelpHimself() {
    constexpr int patience = 6; // who steps to and fro before somebody isn't idle
    secondsToNext = next == lastNext ? secondsToNext + 1 : 0;
    lastNext = next;
    // Either all the tricks have failed or he has been heading for one node for seven seconds,
    // moving but not arriving. Dropping it makes ChooseNext look again, and the count of detours
    // moves the spot it looks from.
    if (idleSeconds == 3 || secondsToNext > patience) {
        secondsToNext = 0;
        next = nullptr;
        ++detours;
    }
    // Less than 24 units in a second is idle. Standing still gives 1, 2, 3 and then 0, with which
    // it all begins again from another node.
    idleSeconds = idleSeconds < 3 && Distance(lastPlace, PlayersBody().position) < 24 ? idleSeconds + 1 : 0;
    lastPlace = PlayersBody().position;
    // One use for each time he gets stuck: a second might undo the first.
    if (idleSeconds != 1) return;
    if (const Entity* door = FindShutDoor()) hands.LookAt(door->Middle());
    hands.Order(CommandWord::Interact);
}

// False when he can't get within reach. True says that he has tried, not that anything answered.
bool PlayersWays::Use(Vector3 place) {
    constexpr float armsLength = 70, reach = 90, sameFloor = 150, patience = 60, shortPatience = 4, step = 40;
    constexpr Vector3 steps[] = {{}, {step, 0, 0}, {-step, 0, 0}, {0, step, 0}, {0, -step, 0}};
    const auto isWithin = [&](float far) { return Length(Vector2(place - PlayersBody().position)) < far; };
    // By gamepad he tries it from here first: nearer to a mirror he climbs its rail, where it doesn't answer.
    if (hands.HasGamepad() && !isWithin(armsLength) && isWithin(reach) && UseAhead(place)) return true;
    // From 80 units away he gets 4 seconds to come closer, from 500 a whole minute. He stops at
    // 50, well within arm's length.
    if (!isWithin(armsLength)) GoTo(place, isWithin(reach) ? shortPatience : patience, armsLength - 20);
    if (!isWithin(reach) && isWithin(2 * reach)) WalkStraight(Vector2(place), 0.3f); // where no way is marked
    if (!isWithin(reach) || std::abs(place.z - PlayersBody().position.z) > sameFloor) return false;
    const Vector3 foot{place.x, place.y, PlayersBody().position.z};
    // From where he stands first, then from 40 units to each side of the place, where floor leads
    // there.
    for (const Vector3 aside : steps) { // something may be between them
        if (aside != ZeroVector && HasFloorUpTo(foot + aside)) WalkStraight(Vector2(foot + aside), 1);
        if (UseAhead(place)) break;
    }
    return true; // when nothing answers, it may have been used before
}

// False when nothing there answers.
bool PlayersWays::UseAhead(Vector3 place) {
    hands.Wait(0.3f); // until he has come to a stand
    // An earlier use may still be running, and its time would pass for an answer to this one.
    while (IsInPlay() && Level().doorReadyTime > Level().levelTime)
        hands.NextFrame();
    hands.LookAt(place);
    // Three frames for the new gaze to reach the game before he uses what he looks at.
    hands.Wait(0.05f);
    hands.Order(CommandWord::Interact);
    // A use that works sets the ready time ahead of the clock. It is read before the half second
    // below, in which it might run out.
    const bool isAnswered = Level().doorReadyTime > Level().levelTime;
    hands.Wait(0.5f);
    // When play has stopped, by a film or a change of map, that is taken for an answer too.
    return isAnswered || !IsInPlay();
}
