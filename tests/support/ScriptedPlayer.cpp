#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/decisions/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "engine/input/InputSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveFiles.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

const ItemDef* ItemOf(const Entity& thing) {
    return ItemTable::FindByKind(thing.kindId);
}

} // namespace

int ScriptedPlayer::ToFrames(float seconds) {
    return static_cast<int>(seconds * FramesPerSecond);
}

void ScriptedPlayer::HoldMouse(bool isDown) {
    engine::InputSystem::Feed(*engine::InputSystem::Mouse().Find("left"), isDown ? 1 : 0);
}

PlayerEntity& ScriptedPlayer::Body() {
    return *LocalPlayer();
}

bool ScriptedPlayer::IsPlaying() {
    return ::IsPlaying() && !IsFilmRunning();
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
    PlayerRecord& record = Body().Record();
    record.lookAngles = record.viewState.viewAngles = {pitch, yaw, 0};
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
    const ItemDef* wanted = ItemTable::Find(item);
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
    while (Entity* thing = IsPlaying() && Body().IsAlive() ? FindNearest(inSight, isWorthIt) : nullptr) {
        tried.push_back(thing->slotIndex);
        TakeThing(*thing, patience);
    }
}

// First aid that would heal less than half of what it can.
bool ScriptedPlayer::LeavesForLater(const Entity& thing) {
    const PlayerEntity& body = Body();
    const ItemDef& item = *ItemOf(thing);
    const float heals = std::min(static_cast<float>(item.heals), body.maxHealth);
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
    const CharacterRef partner(FindPerson(name));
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
