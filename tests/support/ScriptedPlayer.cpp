#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/decisions/Hostility.h"
#include "characters/decisions/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "engine/input/InputSystem.h"
#include "entities/CharacterNames.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveFiles.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ActiveEntities.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int FramesPerSecond = 60;

int ToFrames(float seconds) {
    return static_cast<int>(seconds * FramesPerSecond);
}

bool CanSee(Vector3 eye, Vector3 place, const Entity* target = nullptr) {
    const TraceResult sight = Collision().Trace(eye, {}, {}, place, &ScriptedPlayer::Body(), ContentMask::Solid);
    return sight.fraction == 1 || (target && sight.entity == target);
}

void HoldMouse(bool isDown) {
    engine::InputSystem::Feed(*engine::InputSystem::Mouse().Find("left"), isDown ? 1 : 0);
}

template <class Fits> Entity* FindEntity(Fits fits) {
    for (Entity* entity : ActiveEntities())
        if (fits(*entity)) return entity;
    return nullptr;
}

constexpr float Anywhere = 100000;

template <class Fits> Entity* FindNearest(float within, Fits fits) {
    Entity* nearest = nullptr;
    for (Entity* entity : ActiveEntities()) {
        const float distance = Distance(entity->Middle(), ScriptedPlayer::Body().position);
        if (distance >= within || !fits(*entity)) continue;
        nearest = entity;
        within = distance;
    }
    return nearest;
}

const ItemDef* ItemOf(const Entity& thing) {
    return ItemTable::GetByIndex(thing.kindId, true);
}

} // namespace

PlayerEntity& ScriptedPlayer::Body() {
    return *LocalPlayer();
}

bool ScriptedPlayer::IsPlaying() {
    return ::IsPlaying() && !Body().Client().inSequence;
}

void ScriptedPlayer::Frame() {
    if (isInvulnerable && ::IsPlaying()) Body().stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
    game.Frames(1);
    ++frame;
}

void ScriptedPlayer::Wait(float seconds) {
    for (int i = 0; i < ToFrames(seconds); ++i)
        Frame();
}

void ScriptedPlayer::Shoot(float seconds) {
    if (!IsPlayerWithGun(Body())) {
        DrawGun();
        Wait(1);
    }
    HoldMouse(true);
    Wait(seconds);
    HoldMouse(false);
}

void ScriptedPlayer::KeepSave(const std::string& name) {
    const int32_t slot = Game().saveSlot;
    if (auto save = SaveFiles::Read(slot, SaveFiles::FindNewest(slot))) SaveFiles::Write(slot, name, std::move(*save));
}

bool ScriptedPlayer::StartOver(const std::string& save) {
    constexpr float patience = 60;
    LetGo();
    if (!Flow().LoadFromSlot(save)) return false;
    next = nullptr;
    attacker = nullptr;
    lurksUntil = 0;
    Wait(0.1f);
    return SitThroughFilms(patience, false);
}

void ScriptedPlayer::Order(std::string_view line) {
    UserCommand command;
    Commands().Execute(Body(), command, line);
}

void ScriptedPlayer::PutAt(Vector3 place) {
    Body().position = place;
    Body().velocity = {};
    Collision().LinkEntity(Body());
    next = nullptr;
}

void ScriptedPlayer::Look(float pitch, float yaw) {
    PlayerClient& client = Body().Client();
    client.lookAngles = client.viewState.viewAngles = {pitch, yaw, 0};
}

void ScriptedPlayer::LookAt(Vector3 place) {
    const Vector3 way = place - EyesOf(Body());
    Look(GameMath::RadToDeg(-std::atan2(way.z, Length(Vector2(way)))), GameMath::YawToward(Body().position, place));
}

void ScriptedPlayer::LetGo() {
    for (const char* key : {"w", "a", "s", "d", "c", "space"})
        ShippedGame::Hold(key, false);
    HoldMouse(false);
}

bool ScriptedPlayer::GoTo(Vector3 place, float seconds, float near) {
    constexpr float sameFloor = 80;
    const std::string map = Level().mapName;
    SetOut(place);
    for (int end = frame + ToFrames(seconds); last && frame < end; Frame()) {
        if (!::IsPlaying() || Level().mapName != map || Body().health < 1) break;
        if (!IsPlaying() || FightsOnTheWay()) continue;
        const Vector3 way = place - Body().position;
        if (Length(Vector2(way)) < near && std::abs(way.z) < sameFloor) return LetGo(), true;
        Steer();
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::WalkStraight(Vector2 place, float seconds) {
    constexpr float near = 20, upward = -45;
    const std::string map = Level().mapName;
    for (int end = frame + ToFrames(seconds); frame < end; Frame()) {
        if (!IsPlaying() || Level().mapName != map || Length(place - Vector2(Body().position)) < near)
            return LetGo(), true;
        const bool swims = Body().liquidLevel > 0;
        Look(swims ? upward : 0, GameMath::YawToward(Body().position, {place.x, place.y, 0}));
        game.Hold("w", true);
        game.Hold("space", swims);
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::LeapTo(Vector3 place, float seconds) {
    constexpr float near = 20, edge = 16, sameFloor = 40;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().health >= 1; Frame()) {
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
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().health >= 1; Frame()) {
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
    if (map == Level().mapName) return true; // a film has brought him there
    const Entity* exit =
        FindEntity([&](const Entity& entity) { return entity.targetMapName.find(map) != std::string::npos; });
    if (!exit) return false;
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
        } else if (Body().health < 1) {
            break;
        } else if (!FightsOnTheWay()) {
            Steer();
        }
    }
    LetGo();
    return false;
}

void ScriptedPlayer::HoldOut(float seconds) {
    const bool hadWeapon = IsArmedPlayer(Body());
    stands = true;
    for (int end = frame + ToFrames(seconds); frame < end; Frame())
        if (IsPlaying()) Fight();
    stands = false;
    LetGo();
    if (!hadWeapon && IsPlaying() && IsArmedPlayer(Body())) Order(CommandWord::Holster);
}

bool ScriptedPlayer::FightOn(float seconds) {
    constexpr int peace = 3 * FramesPerSecond;
    int quiet = 0;
    for (int end = frame + ToFrames(seconds); frame < end && quiet < peace; Frame()) {
        if (!IsPlaying() || Body().health < 1) break;
        quiet = Fight() ? 0 : quiet + 1;
    }
    LetGo();
    return !IsPlaying() || Body().health >= 1; // a film may have ended it
}

Entity* ScriptedPlayer::FindPerson(std::string_view name) {
    const int32_t number = CharacterNames::Find(name);
    return FindEntity(
        [&](const Entity& entity) { return entity.IsActor() && entity.characterId == number && entity.health >= 1; });
}

bool ScriptedPlayer::Attack(std::string_view name, float seconds) {
    constexpr float near = 300, nearer = 60, pause = 1;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().health >= 1;) {
        victim = FindPerson(name);
        if (!victim) return true;
        GoTo(victim->position, pause, CanSee(EyesOf(Body()), victim->position, victim) ? near : nearer);
        FightOn(pause);
    }
    victim = nullptr;
    return false;
}

bool ScriptedPlayer::Use(Vector3 place) {
    constexpr float armsLength = 70, reach = 90, patience = 60, shortPatience = 4, step = 40;
    constexpr Vector3 steps[] = {{}, {step, 0, 0}, {-step, 0, 0}, {0, step, 0}, {0, -step, 0}};
    const auto isWithin = [&](float far) { return Length(Vector2(place - Body().position)) < far; };
    if (!isWithin(armsLength)) GoTo(place, isWithin(reach) ? shortPatience : patience, armsLength - 20);
    if (!isWithin(reach)) return false;
    for (const Vector3 aside : steps) { // something may be between them
        if (aside != ZeroVector && HasFloorUpTo(place + aside)) WalkStraight(Vector2(place + aside), 1);
        if (UseAhead(place)) break;
    }
    return true; // when nothing answers, it may have been used before
}

// False when nothing there answers.
bool ScriptedPlayer::UseAhead(Vector3 place) {
    Wait(0.3f); // until he has come to a stand
    while (IsPlaying() && Level().doorReadyTime > Level().levelTime)
        Frame();
    LookAt(place);
    Wait(0.05f);
    Order(CommandWord::Interact);
    const bool isAnswered = Level().doorReadyTime > Level().levelTime;
    Wait(0.5f);
    return isAnswered || !IsPlaying();
}

void ScriptedPlayer::Strike(Vector3 place) {
    constexpr float reach = 45, atHand = 120;
    constexpr int duration = 2 * FramesPerSecond;
    if (IsPlayerWithGun(Body()) && Length(Vector2(place - Body().position)) < atHand) {
        Wield("pipe");
        Wait(1);
    }
    for (int i = 0; i < duration; ++i) {
        LookAt(place);
        HoldMouse(true);
        game.Hold("w", Length(Vector2(place - Body().position)) > reach);
        Frame();
    }
    LetGo();
}

bool ScriptedPlayer::TakeThing(Entity& found, float seconds) {
    constexpr float near = 50, reach = 2, corner = 200; // where no way is marked
    const EntityRef thing(&found);                      // it may be gone when he arrives
    const int32_t kind = found.kindId;
    const Vector3 place = found.position;
    const auto lies = [&] { return IsPlaying() && thing && thing->isActive && thing->kindId == kind; };
    if (!GoTo(place, seconds, near) && IsPlaying() && Distance(place, Body().position) > corner) return false;
    for (int end = frame + ToFrames(reach); frame < end && lies(); Frame()) {
        Look(0, GameMath::YawToward(Body().position, place));
        game.Hold("w", HasFloor(30, 0));
        game.Hold("space", frame % 30 > 20 && place.z > Body().position.z + 20);
    }
    LetGo();
    return !lies();
}

bool ScriptedPlayer::Take(int32_t item) {
    constexpr float patience = 60;
    const ItemDef* wanted = ItemTable::GetByIndex(item);
    Entity* nearest = FindNearest(Anywhere, [&](const Entity& thing) { return ItemOf(thing) == wanted; });
    return nearest && TakeThing(*nearest, patience);
}

void ScriptedPlayer::Gather() {
    constexpr float inSight = 600, sameFloor = 40, patience = 6;
    std::vector<int32_t> tried;
    const auto isWorthIt = [&](const Entity& thing) {
        return ItemOf(thing) && !(thing.worldFlags & WorldFlag::Hidden) &&
               std::abs(thing.position.z - Body().position.z) <= sameFloor &&
               std::ranges::find(tried, thing.slotIndex) == tried.end() &&
               CanSee(EyesOf(Body()), thing.position, &thing) && HasFloorUpTo(thing.position) && !LeavesForLater(thing);
    };
    while (Entity* thing = IsPlaying() && Body().health >= 1 ? FindNearest(inSight, isWorthIt) : nullptr) {
        tried.push_back(thing->slotIndex);
        TakeThing(*thing, patience);
    }
}

// First aid that would heal less than half of what it can.
bool ScriptedPlayer::LeavesForLater(const Entity& thing) {
    const PlayerEntity& body = Body();
    const ItemDef& item = *ItemOf(thing);
    const float heals = item.amount != 0 ? static_cast<float>(item.amount) : body.maxHealth;
    if (item.behaviour != ItemBehaviour::Health || body.health + heals / 2 <= body.maxHealth) return false;
    firstAid.emplace(Level().mapName, thing.slotIndex);
    return true;
}

void ScriptedPlayer::HealUp() {
    constexpr float hurt = 65, patience = 40;
    const auto isKnown = [&](const Entity& thing) {
        return ItemOf(thing) && firstAid.contains({Level().mapName, thing.slotIndex});
    };
    while (Entity* thing = IsPlaying() && Body().health < hurt ? FindNearest(Anywhere, isKnown) : nullptr) {
        firstAid.erase({Level().mapName, thing->slotIndex});
        TakeThing(*thing, patience);
    }
}

bool ScriptedPlayer::Talk(std::string_view name, std::string_view word) {
    constexpr float patience = 60, arrival = 10;
    constexpr float distances[] = {140, 140, 110, 80, 70, 50}; // nearer when something is between them
    const EntityRef partner(FindPerson(name));
    if (!partner) return false;
    const auto isReached = [&](float distance) {
        const TraceResult ahead =
            Collision().Trace(EyesOf(Body()), {}, {}, EyesOf(*partner), &Body(), ContentMask::Shot);
        return Distance(partner->position, Body().position) < distance && ahead.entity == partner;
    };
    for (const float distance : distances) {
        if (!isReached(distance) && !GoTo(partner->position, patience, distance - arrival) && !IsPlaying())
            return false;
        if (isReached(distance)) break;
    }
    if (!isReached(distances[0])) return false;
    const auto waitFor = [&](float seconds, auto isReady) {
        for (int end = frame + ToFrames(seconds); IsPlaying() && frame < end && !isReady(); Frame()) {
        }
    };
    constexpr float pause = 2.2f, longestSpeech = 10, longestThought = 6;
    waitFor(longestSpeech, [&] { return Level().levelTime > partner->speechEndTime + pause; });
    LookAt(EyesOf(*partner));
    Wait(0.05f);
    const float asked = Level().levelTime;
    Order(word);
    waitFor(longestThought, [&] { return partner->speechEndTime > asked; });
    Wait(1);
    return true;
}

void ScriptedPlayer::Buy(int category, int place) {
    constexpr float hisAnswer = 2.5f;
    const auto press = [&](std::string_view key, int count) {
        for (; count > 0; --count) {
            Order(key);
            Wait(0.1f);
        }
    };
    press(CommandWord::MoveBack, category - 1);
    press(CommandWord::MoveRight, 1);
    press(CommandWord::MoveBack, place - 1);
    press(CommandWord::UseItem, 1);
    Wait(hisAnswer);
    press(CommandWord::TalkFirst, 1);
    Wait(hisAnswer);
    press(CommandWord::MoveLeft, 1);
    press(CommandWord::MoveForward, category - 1);
}

bool ScriptedPlayer::LeaveShop() {
    constexpr int patience = 10;
    const std::string shop = Level().mapName;
    Order(CommandWord::MoveForward); // from the first category to the door
    for (int second = 0; second < patience && !(IsPlaying() && Level().mapName != shop); ++second) {
        Wait(1);
        if (::IsPlaying() && Level().mapName == shop) Order(CommandWord::UseItem);
    }
    return IsPlaying() && Level().mapName != shop;
}

bool ScriptedPlayer::SitThroughFilms(float seconds, bool skips) {
    for (int end = frame + ToFrames(seconds); frame < end; Frame()) {
        if (IsPlaying()) return LetGo(), true;
        ShippedGame::Hold("space", skips && ::IsPlaying());
    }
    return false;
}

bool ScriptedPlayer::HasPutAway() {
    return Body().Client().persistent.holsteredWeapon;
}

// The nearest one in sight.
const NavNode* ScriptedPlayer::NodeAt(Vector3 place, bool isWalkedTo) {
    const NavNode* nearest = nullptr;
    float best = 600;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const float distance = Distance(node.position, place);
        if (distance >= best || !CanSee(place, node.position)) continue;
        if (isWalkedTo && !NavigationGraph::IsNodeReachable(place, node.position, NavHull::Body, node.IsLow()))
            continue;
        best = distance;
        nearest = &node;
    }
    return nearest;
}

void ScriptedPlayer::SetOut(Vector3 place) {
    goal = place;
    last = NodeAt(goal);
    next = nullptr;
    idleSeconds = detours = 0;
}

void ScriptedPlayer::Steer() {
    const Vector3 here = Body().position;
    ChooseNext(here);
    const Vector3 place = next && next != last ? next->position : goal;
    Look(0, GameMath::YawToward(here, place));
    if (frame % FramesPerSecond == 0) HelpHimself();

    if (WaitsForLift()) return;
    if (!Body().standingOn) isInAir = true;
    else if (std::exchange(isInAir, false)) leaps = false;  // or he circles round where he wanted to land
    const int side = idleSeconds > 0 ? FindSideRound() : 0; // of what is in the way
    const bool stepsAside = idleSeconds == 3 && side == 0;
    game.Hold("w", (idleSeconds != 1 && !stepsAside) || side != 0);
    game.Hold("s", stepsAside && frame % 60 < 20);
    game.Hold("a", side > 0 || (stepsAside && frame % 600 < 300));
    game.Hold("d", side < 0 || (stepsAside && frame % 600 >= 300));
    game.Hold("c", next && next->IsLow());
    game.Hold("space", Body().liquidLevel >= 2 || (leaps && frame % 10 < 5) || idleSeconds == 2);
}

// 1 to the left of whoever or whatever stands in the way, -1 to the right, 0 when neither helps.
int ScriptedPlayer::FindSideRound() const {
    constexpr float armsLength = 30, elbowRoom = 44;
    const PlayerEntity& body = Body();
    const float yaw = GameMath::DegToRad(body.Client().lookAngles.y);
    const Vector3 ahead{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    const auto trace = [&](Vector3 from, Vector3 way) {
        return Collision().Trace(from, body.boundsMin, body.boundsMax, from + way, &body, ContentMask::Player);
    };
    const TraceResult blocked = trace(body.position, ahead * armsLength);
    const bool isSomebody = blocked.fraction < 1 && blocked.entity->IsActor() && blocked.entity->health >= 1;
    const bool isCorner = blocked.fraction < 1 && frame % 900 < 300; // or he'd walk to and fro before a wall
    if (!isSomebody && !isCorner) return 0;
    const int first = frame % 600 < 300 ? 1 : -1;
    for (const int side : {first, -first}) {
        const Vector3 aside = left * (elbowRoom * static_cast<float>(side));
        if (trace(body.position, aside).fraction == 1 && trace(body.position + aside, ahead * elbowRoom).fraction == 1)
            return side;
    }
    return isSomebody ? first : 0;
}

// Before its shaft, and on its way.
bool ScriptedPlayer::WaitsForLift() {
    const Entity* lift = next && (next->flags & NavNodeFlag::Lift) ? next->linkedEntity.Get() : nullptr;
    if (!lift) return false;
    const Vector3 foot = next->position - Vector3{0, 0, 30};
    const bool isThere = lift->velocity == ZeroVector &&
                         Collision().Trace(next->position, {}, {}, foot, &Body(), ContentMask::Solid).entity == lift;
    if (isThere && Body().standingOn == lift) return false;
    idleSeconds = 0;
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
    if (lift.label.empty() || std::exchange(sendsLift, true)) return;
    const Entity* nearest = FindNearest(Anywhere, [&](const Entity& entity) {
        return entity.kindId == Kinds::WallSwitch && entity.targetLabel == lift.label &&
               std::abs(entity.Middle().z - Body().position.z) < sameFloor;
    });
    const Vector3 place = goal;
    if (nearest && Use(nearest->Middle())) Wait(start);
    if (goal != place) SetOut(place); // he has walked to the switch
    sendsLift = false;
}

void ScriptedPlayer::ChooseNext(Vector3 here) {
    constexpr float reached = 16, sameFloor = 60;
    bool goesOn = false;
    if (!next) {
        const auto step = [&] { return detours % 2 == 0 ? 0 : static_cast<float>(random() % 200) - 100; };
        const float x = step(), y = step();
        next = NodeAt(here + Vector3{x, y, 0}, detours > 0);
        if (!next) next = NodeAt(here);
        goesOn = skipsNode = !skipsNode; // somebody may stand there
    }
    if (!next || next == last) return;
    if (!goesOn && Length(Vector2(next->position - here)) >= reached) return;
    if ((next->flags & NavNodeFlag::Lift) && std::abs(next->position.z - here.z) > sameFloor) return;
    const NavNode* from = next;
    next = Navigation().GetNodes()->At(from->nextHop[last->index].nextNode);
    leaps = next && from->linkNode == next->index;
}

// Whoever doesn't get on uses what is there, then jumps, then steps aside and tries it from elsewhere.
void ScriptedPlayer::HelpHimself() {
    if (idleSeconds == 3) {
        next = nullptr;
        ++detours;
    }
    idleSeconds = idleSeconds < 3 && Distance(lastPlace, Body().position) < 24 ? idleSeconds + 1 : 0;
    lastPlace = Body().position;
    if (idleSeconds == 1) Order(CommandWord::Interact);
}

// With a pipe one hits nobody on another floor.
bool ScriptedPlayer::CanReach(const Entity& target) {
    constexpr float sameFloor = 60;
    return IsPlayerWithGun(Body()) || HasPutAway() || std::abs(target.position.z - Body().position.z) < sameFloor;
}

Entity* ScriptedPlayer::FindAttacker() const {
    constexpr float inRange = 2000, sureOfHitting = 900;
    const bool shootsFirst = IsHardGame() && IsPlayerWithGun(Body()) && !isQuiet;
    const auto isFoe = [&](const Entity& entity) {
        if ((entity.enemy == &Body() && !IsHarmless(entity)) || &entity == victim) return true;
        return shootsFirst && entity.team > Team::Player && !(entity.worldFlags & WorldFlag::Hidden) &&
               Distance(entity.position, Body().position) < sureOfHitting;
    };
    const auto isTarget = [&](const Entity& entity) {
        return entity.IsActor() && entity.health >= 1 && isFoe(entity) && CanReach(entity) &&
               CanSee(EyesOf(Body()), entity.position + Vector3{0, 0, 10}, &entity);
    };
    Entity* same = FindEntity([&](const Entity& entity) { return &entity == attacker && isTarget(entity); });
    return same ? same : FindNearest(inRange, isTarget);
}

void ScriptedPlayer::Wield(std::string_view weapon) {
    Order(std::string(CommandWord::Wield) + ' ' + std::string(weapon));
}

// In place of a pipe, a knife or a gun without rounds.
void ScriptedPlayer::DrawGun() {
    const PlayerPersistent& carried = Body().Client().persistent;
    const auto isLoaded = [&](const ItemDef& gun) {
        return carried.magazine[gun.weaponSlot] > 0 ||
               carried.inventory[ItemTable::FindByPickupName(gun.ammoName)->index] > 0;
    };
    const bool hasGun = IsPlayerWithGun(Body());
    if (isQuiet || !IsArmedPlayer(Body()) || (hasGun && isLoaded(*carried.weapon))) return;
    for (const char* name : {"rifle", "machine pistol", "shotgun", "pistol"}) {
        const ItemDef& gun = *ItemTable::FindByPickupName(name);
        if (carried.inventory[gun.index] > 0 && isLoaded(gun)) return Wield(name);
    }
    if (hasGun) Wield("pipe");
}

// True while somebody attacks him.
bool ScriptedPlayer::Fight() {
    constexpr int ambush = 5 * FramesPerSecond;
    const Entity* found = fights ? FindAttacker() : nullptr;
    if (!found) {
        if (std::exchange(attacker, nullptr)) {
            LetGo();
            if (IsHardGame()) lurksUntil = frame + ambush;
            if (IsHardGame() && afterFight) afterFight();
        }
        return frame < lurksUntil; // whoever comes after him walks into his fire
    }
    if (!attacker) healthBefore = Body().health;
    if (!victim && (!attacker || frame % FramesPerSecond == 0)) DrawGun();
    if (HasPutAway()) Order(CommandWord::Holster); // which draws it
    framesSinceSeen = found == attacker ? framesSinceSeen + 1 : 0;
    attacker = found;
    AimAt(*attacker);
    if (IsHardGame() && FallsBack()) return true;
    constexpr float stride = 60;
    if (frame % 45 == 0) sidestep = random() % 2 == 0 ? 1 : -1;
    if (!HasFloor(0, -stride * static_cast<float>(sidestep))) sidestep = -sidestep;
    const float distance = Distance(attacker->position, Body().position);
    const bool strikes = !IsPlayerWithGun(Body()), dodges = !stands && !strikes && !IsHardGame();
    game.Hold("w", !stands && strikes && distance > 50 && HasFloor(stride, 0));
    game.Hold("space", false);
    game.Hold("a", dodges && sidestep < 0 && HasFloor(0, stride));
    game.Hold("d", dodges && sidestep > 0 && HasFloor(0, -stride));
    game.Hold("s", !stands && !strikes && distance < 120 && HasFloor(-stride, 0));
    return true;
}

bool ScriptedPlayer::IsHardGame() {
    return Game().skill >= GameState::HardSkill;
}

// Once he is hurt. False when there is no cover, or he is there.
bool ScriptedPlayer::FallsBack() {
    constexpr float wound = 10, elbowRoom = 20;
    const NavNode* cover = Body().health <= healthBefore - wound ? FindCover() : nullptr;
    if (!cover) return false;
    StepTowards(cover->position);
    return Distance(cover->position, Body().position) > elbowRoom;
}

// The nearest place where nobody who attacks him sees him.
const NavNode* ScriptedPlayer::FindCover() {
    constexpr float near = 400;
    const PlayerEntity& body = Body();
    const auto isSeen = [&](Vector3 place) {
        return FindEntity([&](const Entity& entity) {
            return entity.IsActor() && entity.health >= 1 && entity.enemy == &body && CanSee(entity.position, place);
        });
    };
    const NavNode* cover = nullptr;
    float best = near;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const float distance = Distance(node.position, body.position);
        if (distance >= best || isSeen(node.position) || !HasFloorUpTo(node.position)) continue;
        if (!NavigationGraph::IsNodeReachable(body.position, node.position, NavHull::Body, node.IsLow())) continue;
        cover = &node;
        best = distance;
    }
    return cover;
}

// Without looking there.
void ScriptedPlayer::StepTowards(Vector3 place) {
    const float yaw = GameMath::YawToward(Body().position, place) - Body().Client().lookAngles.y;
    const float way = std::remainder(yaw, 360.0f); // positive to the left
    constexpr float diagonal = 45 / 2.0f;          // from there on two keys are held
    const auto isToSide = [](float angle) { return angle > diagonal && angle < 180 - diagonal; };
    ShippedGame::Hold("w", std::abs(way) < 90 - diagonal);
    ShippedGame::Hold("s", std::abs(way) > 90 + diagonal);
    ShippedGame::Hold("a", isToSide(way));
    ShippedGame::Hold("d", isToSide(-way));
}

// Whom he can't beat he leaves behind for a while.
bool ScriptedPlayer::FightsOnTheWay() {
    constexpr int patience = 15 * FramesPerSecond, hurry = 6 * FramesPerSecond;
    if (frame < hurriesUntil || !Fight()) return false;
    if (framesSinceSeen > patience) {
        LetGo();
        framesSinceSeen = 0;
        hurriesUntil = frame + hurry;
    }
    return true;
}

// Somebody who does him no harm stands in the line of fire, or close to it.
static bool IsFriendBefore(const Entity& target) {
    constexpr Vector3 elbowRoom{10, 10, 10};
    const PlayerEntity& body = ScriptedPlayer::Body();
    const TraceResult line =
        Collision().Trace(EyesOf(body), -elbowRoom, elbowRoom, target.position, &body, ContentMask::Shot);
    return line.fraction < 1 && line.entity != &target && line.entity->IsActor() && line.entity->health >= 1 &&
           line.entity->enemy != &body && line.entity->team <= Team::Player;
}

void ScriptedPlayer::AimAt(const Entity& target) {
    constexpr float turn = 5; // degrees in a frame
    const float spread = IsHardGame() ? 0.8f : 2;
    constexpr int reaction = FramesPerSecond * 3 / 10;
    if (frame % 12 == 0) {
        std::normal_distribution<float> miss(0, spread);
        missedYaw = miss(random);
        missedPitch = miss(random);
    }
    const float yaw = Body().Client().lookAngles.y;
    LookAt(target.position + Vector3{0, 0, 12});
    const Vector3 wanted = Body().Client().lookAngles;
    const float missing = std::remainder(wanted.y + missedYaw - yaw, 360.0f);
    Look(wanted.x + missedPitch, yaw + std::clamp(missing, -turn, turn));
    const bool isReady = framesSinceSeen > reaction && std::abs(missing) < turn + 1 && frame % 16 < 10;
    HoldMouse(isReady && !IsFriendBefore(target));
}

// Between turning rolls, in flames and the like, or on the way out of the map.
static bool IsOutOfBounds(Vector3 place) {
    constexpr float elbowRoom = 16, doorstep = 110;
    return FindEntity([&](const Entity& entity) {
        if (entity.kindId == Kinds::MapExit) return Distance(entity.position, place) < doorstep;
        const bool hurts = entity.kindId == Kinds::DamageVolume || entity.kindId == Kinds::BurningVolume;
        if (!hurts || entity.collisionKind != CollisionKind::Trigger) return false;
        for (int axis = 0; axis < 3; ++axis)
            if (place[axis] < entity.absBoundsMin[axis] - elbowRoom ||
                place[axis] > entity.absBoundsMax[axis] + elbowRoom)
                return false;
        return true;
    });
}

static bool IsFloor(Vector3 place) {
    constexpr float depth = 52;
    return !CanSee(place, place - Vector3{0, 0, depth}) && !IsOutOfBounds(place);
}

// No pit and no turning rolls in between.
bool ScriptedPlayer::HasFloorUpTo(Vector3 place) {
    constexpr float step = 40;
    const Vector3 here = Body().position, way = place - here;
    const float length = Length(way);
    for (float gone = step; gone < length; gone += step)
        if (!IsFloor(here + way * (gone / length))) return false;
    return true;
}

bool ScriptedPlayer::HasFloor(float ahead, float aside) const {
    const float yaw = GameMath::DegToRad(Body().Client().lookAngles.y);
    const Vector3 forward{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    const Vector3 place = Body().position + forward * ahead + left * aside;
    return IsFloor(place);
}
