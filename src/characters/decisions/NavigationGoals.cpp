/*
 * Sends characters to places and answers what their present goals mean. A goal is a reference in
 * the character, mostly walk.target for walks and hunt.place for cover, with flags such as
 * isErrand and takesCover beside it that settle which goal wins. Most walks to a nearby spot go
 * through SendTo, which creates a marker entity and makes it the walk target. The decisions of a
 * standing character then read these references and choose its moves, so a reference and its flags
 * have to be changed together.
 */
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/DecisionMemory.h"
#include "characters/decisions/StepToward.h"
#include "characters/markers/HuntMarker.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/places/FightingPlaces.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <array>

// Where characters are sent, and the references that lead them.

bool IsOnRound(const Character& character) {
    // A patrol point that is the goal of an errand doesn't count, so MakeWay won't hold up a
    // character on its way there.
    const Entity* point = character.walk.target;
    return point && point->kindId == Kinds::PatrolPoint && !character.walk.isErrand;
}

const Entity* RideOf(const Entity& entity) {
    const Entity* ground = entity.standingOn;
    // Null in the air as well as on ground that doesn't answer use, so callers can't tell the two
    // apart.
    return ground && ground->answersUse ? ground : nullptr;
}

bool IsMakingWay(const Character& character) {
    const Entity* goal = character.walk.target;
    // Goes by the kind of the goal, so any walk that SendTo started counts. Getting an enemy ends
    // it even while the goal is still set.
    return goal && goal->kindId == PlaceAside::Kind && !character.enemy;
}

bool BelongsAtMarker(const Character& character) {
    const Entity* hunted = character.hunt.whom;
    // Only cover from something that is no actor keeps it from the marker; cover from an actor
    // doesn't.
    const bool isFree = !character.hunt.takesCover || !hunted || hunted->IsActor();
    return character.orders.isToWait && !character.enemy && character.orders.waitMarker && isFree &&
           !IsMakingWay(character);
}

bool IsAtPost(const Character& character) {
    // The post must be set: ReturnToPost checks that before it asks.
    const Entity& post = *character.post;
    return Distance(character.position, post.position) <= static_cast<float>(post.asGoal.postRadius);
}

bool HasErrand(const Character& character) {
    // The flag alone isn't enough, as the target can be cleared while isErrand stays true.
    return character.walk.target && character.walk.isErrand;
}

bool HideFrom(Character& character, Entity* target) {
    if (!target || character.travel.ignoresWays || HasErrand(character)) return false;
    // An actor calls for the farthest cover, anything else for any cover at all.
    const Cover kind = target->IsActor() ? Cover::Farthest : Cover::Anywhere;
    const auto place = FindCoverNode(character, target, kind);
    if (!place) return false;
    character.hunt.place = HuntMarker::Create(Kinds::SentPoint, character, *place);
    // Set only once a place is found, so a failed search leaves the character as it was. While
    // takesCover holds, walks to a target, to the post and after a leader are put off.
    character.hunt.takesCover = character.gait.hurries = true;
    // A crouched character keeps its present move and is only given the place and the flags.
    if (IsUpright(character)) StartRole(character, MoveRole::Run);
    return true;
}

bool StayHiddenFrom(Character& character, Entity* target) {
    if (!HideFrom(character, target)) return false;
    // Comes after success only: without cover, an earlier value of staysInCover remains.
    character.hunt.staysInCover = true;
    return true;
}

void SendToAlarm(Character& character) {
    Entity* alarm = World().FindByLabel(character.plan.alarmLabel);
    if (!alarm) return;
    character.walk.target = alarm;
    // As an errand the walk makes HideFrom refuse, so the character isn't drawn into cover on the
    // way.
    character.walk.isErrand = true;
    alarm->stateFlags |= StateFlag::DrawsRunners;
}

static PlaceAside* SendTo(Character& character, Vector3 place, float nearEnough) {
    auto* target = World().Create<PlaceAside>();
    // Null means that no marker could be created; the character's old goal and pause are then
    // untouched.
    if (!target) return nullptr;
    target->Start(&character, place);
    target->asGoal.nearEnough = nearEnough;
    character.walk.target = target;
    // Ends a pause, which would otherwise keep Stand in its waiting branch, where walk targets
    // aren't looked at.
    character.gait.pauseUntil = 0;
    // Whoever has no walk runs instead.
    RestartRole(character, HasRole(character, MoveRole::Walk) ? MoveRole::Walk : MoveRole::Run);
    return target;
}

void SendWalking(Character& character, Vector3 place, float nearEnough) {
    SendTo(character, place, nearEnough);
}

void RunOutOf(Character& character, const Entity& volume) {
    constexpr float margin = 40;
    constexpr float nearEnough = 32;
    constexpr float overSteps = 18;
    const Vector3 here = character.position, low = volume.absBoundsMin, high = volume.absBoundsMax;
    const float height = here.z + overSteps;
    // One point beyond each side of the box, 40 units out and 18 above the character's origin. For
    // a box from (0, 0) to (200, 100) and a character at (30, 50), these are x -40, x 240, y -40
    // and y 140.
    std::array ways{Vector3{low.x - margin, here.y, height}, Vector3{high.x + margin, here.y, height},
                    Vector3{here.x, low.y - margin, height}, Vector3{here.x, high.y + margin, height}};
    // Nearest first, so the search below stops at the shortest way that has a floor. In the
    // example x -40 comes first, as it is only 70 units off to the side.
    std::ranges::sort(ways, {}, [&](Vector3 way) { return Distance(here, way); });
    const auto way = std::ranges::find_if(
        ways, [&](Vector3 there) { return NavigationGraph::HasFloorBetween(here, there, false, LongestStep); });
    // With no way out the character keeps its goal, cover and route.
    if (way == ways.end()) return;
    SendWalking(character, *way, nearEnough);
    if (character.walk.target) character.walk.target->stateFlags |= StateFlag::DrawsRunners;
    character.hunt.place = nullptr;
    // These come after SendWalking, which sets neither. The errand keeps HideFrom from sending it
    // elsewhere, and takesCover has to go because GoToWalkTarget does nothing while it is set.
    character.walk.isErrand = character.gait.hurries = true;
    character.hunt.takesCover = false;
    // The route still led to the former goal.
    LoseRoute(character);
    // SendTo prefers a walk where there is one; here it has to be the run.
    StartRole(character, MoveRole::Run);
}

void CrouchFor(Character& character, float seconds) {
    const float until = Level().levelTime + seconds;
    // While the time still runs, the new end replaces the old one, even an earlier one: with five
    // seconds left and two asked for, two remain.
    if (IsCrouched(character) && character.stance.crouchesUntil > Level().levelTime)
        character.stance.crouchesUntil = until;
    if (!IsUpright(character) || !IsStanding(character) || !HasRole(character, MoveRole::CrouchDown)) return;
    StartRole(character, MoveRole::CrouchDown);
    SetCrouched(character, true);
    // GetUp reads this and lets the character rise once the time is over and there is room.
    character.stance.crouchesUntil = until;
}

void GoHome(Character& character) {
    constexpr float farFromHome = 256;
    // The enemy is forgotten even if the character then stays where it is.
    character.enemy = nullptr;
    const Entity* home = character.home;
    // Cover, a walk under way or a leader each outweigh going home, and so does being within 256
    // units of it.
    bool isFree = !character.hunt.takesCover && !character.walk.target && !character.leader;
    if (!isFree || !home || Distance(character.position, home->position) <= farFromHome) return;
    character.walk.target = character.home;
    character.walk.isErrand = false; // of his last errand: this is none
}

// A step aside, or where there is no room for two, ahead of him to where there is.
void MakeWay(Character& character, const Entity& passer) {
    // Half the width of each and 4 units between them: two boxes that reach 16 from their middle
    // need 36.
    const float roomForTwo = character.boundsMax.x + passer.boundsMax.x + 4;
    constexpr float outOfTouch = 12;
    constexpr float nearEnough = 2;
    constexpr int32_t patience = 3;
    constexpr Vector2 elbowRoom{40, 40};
    const bool isOnRound = IsOnRound(character);
    // A step aside under way doesn't count as an errand, so a new one may replace it.
    const bool hasErrand = character.walk.target && character.walk.target->kindId != PlaceAside::Kind && !isOnRound;
    // Has to come before the next test, which turns away whoever has an enemy.
    if (IsHarmless(character)) character.enemy = nullptr; // whom it is afraid of
    if (character.enemy || hasErrand || !character.IsAlive() || !(isOnRound || IsStanding(character))) return;
    Axes heading = GameMath::AnglesToAxes({0, passer.eulerAngles.y, 0});
    // How far the character already is to the passer's right; negative on the left.
    float offset = Dot(character.position - passer.position, heading.right);
    float nearSide = offset < 0 ? -1 : 1;
    const auto stepTo = [&](Vector3 place) {
        if (PlaceAside* aside = SendTo(character, place, nearEnough)) aside->returns = patience;
    };
    // The side it is already on comes first, as that step is the shorter one.
    for (float side : {nearSide, -nearSide}) {
        // Measured from the passer's line, not from the character. With room for two at 36 and an
        // offset of 10, the right side takes 26 units and the left one 46, both with 12 ahead.
        Vector3 way = heading.right * (side * roomForTwo - offset) + heading.forward * outOfTouch;
        // CanStep takes the angle relative to the character's own yaw.
        float angle = GameMath::VectorToYaw(way) - character.eulerAngles.y;
        if (CanStep(character, Length(way), angle)) return stepTo(character.position + way);
    }
    const Vector2 here(character.position);
    // Without such a place either, the character stays where it is.
    if (const auto place = Navigation().FindStepOffNode(character, here - elbowRoom, here + elbowRoom)) stepTo(*place);
}

// Whoever has gone farther meanwhile has his reasons.
bool ReturnToPlace(Character& character, int32_t attempts) {
    constexpr float closeBy = 160, there = 16, nearEnough = 8;
    const Entity* home = character.home;
    const bool isIdle = home && character.IsAlive() && IsStanding(character) && !character.enemy && !character.leader &&
                        !character.walk.target && !character.hunt.place;
    // True means that there is nothing left to try, also for a character that is busy, dead or
    // without a home.
    if (!isIdle) return true;
    const float distance = Distance(character.position, home->position);
    if (distance < there) FaceAsBefore(character);
    // From 16 to 160 units it walks back: at 100 it sets out, at 10 it only turns, at 200 it
    // stays.
    if (distance < there || distance > closeBy) return true;
    if (!HasRoomAt(character, home->position, character.boundsMax.z)) return false;
    // This try is used up, so the marker carries one fewer.
    if (PlaceAside* place = SendTo(character, home->position, nearEnough)) place->returns = attempts - 1;
    return true;
}

void FaceAsBefore(Character& character) {
    constexpr float armsLength = 64;
    auto* ahead = World().Create<PlaceAside>();
    if (!ahead) return;
    // Needs a home; ReturnToPlace has made sure of one.
    const Vector3 forward = GameMath::AnglesToAxes({0, character.home->eulerAngles.y, 0}).forward;
    // Started for no character and not made a walk target: it is only something to look at, 64
    // units ahead in the direction that home faces.
    ahead->Start(nullptr, character.position + forward * armsLength);
    KeepFacing(character, *ahead);
}

void SteerClearOf(Character& character, const Entity& other) {
    float now = Level().levelTime;
    DecisionMemory::Steer& last = The<DecisionMemory>().lastSteer;
    // Only the last question is kept. If nobody has moved and no time has passed, desiredYaw keeps
    // the first answer, and no new random angle is drawn.
    bool isAsked = last.character == &character && last.other == &other && last.time == now &&
                   Identical(last.from, character.position) && Identical(last.to, other.position);
    if (isAsked) return;
    // Stored before the search, so that both ways out below are covered.
    last = {&character, &other, character.position, other.position, now};
    if (const auto direction = Navigation().FindSteerDirection(character, other)) {
        character.gait.desiredYaw = GameMath::VectorToYaw(*direction);
        return;
    }
    float away = GameMath::YawToward(other.position, character.position);
    // Taking 45 from a roll scaled to 90 centres the spread on the direction away: at 100 degrees
    // a roll of 60 gives 115.
    character.gait.desiredYaw = GameMath::AngleMod(away + Random().RandomScaled(90) - 45);
}

// Shows the reference that the code names to somebody.
template <class Visit> static void VisitReference(Character& character, TargetCode code, const Visit& visit) {
    // The references differ in type, so the visitor is a generic lambda. For None and LastSeen it
    // isn't called at all.
    switch (code) {
    case TargetCode::Enemy: return visit(character.enemy);
    case TargetCode::TurnsTo: return visit(character.attention.to);
    case TargetCode::Hunted: return visit(character.hunt.whom);
    case TargetCode::WaitMarker: return visit(character.orders.waitMarker);
    case TargetCode::Leader: return visit(character.leader);
    case TargetCode::Post: return visit(character.post);
    case TargetCode::WalkTarget: return visit(character.walk.target);
    case TargetCode::Burner: return visit(character.burning.by);
    case TargetCode::NavGoal: return visit(character.hunt.place);
    default: return;
    }
}

void ForgetTarget(Character& character, TargetCode code) {
    // Clears the reference alone; flags such as isErrand and takesCover keep their values.
    VisitReference(character, code, [](auto& reference) { reference = nullptr; });
}

bool HasForgotten(Character& character, TargetCode code) {
    // Stays false for codes without a reference, so those never count as forgotten.
    bool isEmpty = false;
    VisitReference(character, code, [&](const auto& reference) { isEmpty = !reference; });
    return isEmpty;
}

// Counts as a player, so that routes lead to it as they do to him.
EntityRef PointAt(Vector3 position) {
    auto& points = The<DecisionMemory>().points;
    // A point is free again once no reference names it, so the caller has to keep the returned one
    // for as long as it needs the place.
    auto isFree = [](const std::unique_ptr<Entity>& point) { return !point->IsReferenced(); };
    auto found = std::ranges::find_if(points, isFree);
    if (found == points.end()) {
        // Each point has its own allocation, so references to it stay valid when the vector grows.
        points.push_back(std::make_unique<Entity>());
        // push_back may have invalidated the iterator.
        found = points.end() - 1;
    }
    Entity& point = **found;
    point.isPlayer = true;
    point.position = position;
    point.boundsMin = point.boundsMax = {};
    // A reused point would otherwise keep the route data of its former place.
    point.routeState = {};
    return EntityRef(&point);
}
