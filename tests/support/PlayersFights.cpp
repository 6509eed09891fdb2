/*
 * Lets the scripted player fight frame by frame: Fight picks an enemy, aims and sets the keys for
 * one frame, and HoldOut, FightOn or the walking code move on to the next. On the harder skills it
 * hands over to the expert when the conditions for that hold. Attacker, victim, post and the frame
 * counters carry a fight from one frame to the next. Keys stay held between frames, so whoever
 * stops calling Fight has to call LetGo.
 */
#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/Foes.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

// How the scripted player fights.

void ScriptedPlayer::Shoot(float seconds) {
    // DrawGun may find nothing to draw, and then he attacks with what he has in his hand.
    if (!IsPlayerWithGun(Body())) {
        DrawGun();
        Wait(1);
    }
    HoldMouse(true);
    Wait(seconds);
    HoldMouse(false);
}

void ScriptedPlayer::HoldOut(float seconds) {
    // Remembered so that a weapon drawn just for this defence is put away again at the end.
    const bool hadWeapon = IsArmedPlayer(Body());
    // While this is set, Fight presses none of the walking keys, so he keeps his place.
    stands = true;
    for (int end = frame + ToFrames(seconds); frame < end; Frame())
        if (IsPlaying()) Fight();
    stands = false;
    LetGo();
    if (!hadWeapon && IsPlaying() && IsArmedPlayer(Body())) Order(CommandWord::Holster);
}

bool ScriptedPlayer::FightOn(float seconds) {
    // The fight is over after three seconds without an attacker. An attack after two quiet seconds
    // sets the count back to zero.
    constexpr int peace = 3 * FramesPerSecond;
    int quiet = 0;
    for (int end = frame + ToFrames(seconds); frame < end && quiet < peace; Frame()) {
        if (!IsPlaying() || !Body().IsAlive()) break;
        quiet = Fight() ? 0 : quiet + 1;
    }
    LetGo();
    return !IsPlaying() || Body().IsAlive(); // a film may have ended it
}

// The dead don't count, which is what ends the loop in Attack below.
Character* ScriptedPlayer::FindPerson(std::string_view name) {
    const int32_t number = CharacterNames::Find(name);
    return FindActor([&](const Character& actor) { return actor.person == number && actor.IsAlive(); });
}

// True as well when nobody of that name is alive. Each person found gets the full time.
bool ScriptedPlayer::Attack(std::string_view name, float seconds) {
    while (Character* person = FindPerson(name)) // the level may put another in his place
        if (!Attack(*person, seconds)) return false;
    return true;
}

bool ScriptedPlayer::Attack(Character& somebody, float seconds) {
    constexpr float near = 300, nearer = 60, pause = 1;
    // Makes FindAttacker accept him even if he is no enemy.
    victim = &somebody;
    // The victim may die, be freed by the level or be cleared by ForgetFight during a frame, so
    // all three are asked anew each time.
    const auto lives = [&] { return victim && victim->isActive && victim->IsAlive(); };
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().IsAlive() && lives();) {
        // Walks and fights in turns of about a second. A victim in sight is approached to 300
        // units, one out of sight to 60, which brings him around corners.
        GoTo(victim->position, pause, CanSee(EyesOf(Body()), victim->position, victim) ? near : nearer);
        FightOn(pause);
    }
    // Must be asked before the victim is cleared, since without one lives() is false.
    const bool isFelled = !lives();
    victim = nullptr;
    return isFelled;
}

bool ScriptedPlayer::HasPutAway() {
    return Body().Record().carried.holsteredWeapon;
}

// With a pipe one hits nobody on another floor.
bool ScriptedPlayer::CanReach(const Entity& target) {
    // With a pipe, a target 80 units higher is ignored and one 40 units higher is not. A gun in
    // his hand or a holstered weapon lifts this limit.
    constexpr float sameFloor = 60;
    return IsPlayerWithGun(Body()) || HasPutAway() || std::abs(target.position.z - Body().position.z) < sameFloor;
}

// Its chest, or its head when only that shows over a crate. None when he sees neither.
static std::optional<Vector3> FindMark(const Entity& target) {
    const PlayerEntity& body = ScriptedPlayer::Body();
    const Vector3 marks[] = {target.position + Vector3{0, 0, 12}, EyesOf(target, 2)};
    std::optional<Vector3> seen;
    for (const Vector3 mark : marks) {
        if (!CanSee(EyesOf(body), mark, &target)) continue;
        // Seeing a mark isn't enough, since something may stop the shot. A mark with a free line
        // of fire, or with an actor in it, wins at once; otherwise the first one he merely sees is
        // used. So a chest behind a railing gives way to a head with a clear line.
        const TraceResult shot = Collision().Trace(EyesOf(body), {}, {}, mark, &body, ContentMask::LineOfFire);
        if (shot.fraction == 1 || shot.entity->IsActor()) return mark;
        if (!seen) seen = mark;
    }
    return seen;
}

Entity* ScriptedPlayer::FindAttacker() const {
    constexpr float inRange = 2000;
    const auto isTarget = [&](const Entity& entity) {
        const Character* actor = entity.AsActor();
        return actor && actor->IsAlive() && (actor == victim || IsAfterHim(*actor)) && CanReach(entity) &&
               FindMark(entity);
    };
    // Stays with the present attacker as long as he is still a target, even if another comes
    // nearer. Otherwise the aim would swing between two enemies and the reaction time would start
    // again with each change.
    Entity* same = FindEntity([&](const Entity& entity) { return &entity == attacker && isTarget(entity); });
    return same ? same : FindNearest(inRange, isTarget);
}

// Which the game puts into his hand when another one has no more rounds: he'd blow himself up.
static bool HoldsLauncher() {
    const ItemDef* weapon = ScriptedPlayer::Body().Record().carried.weapon;
    return weapon && (weapon->index == ItemIndex::GrenadeLauncher || weapon->index == ItemIndex::RocketLauncher);
}

void ScriptedPlayer::Wield(std::string_view weapon) {
    Order(std::string(CommandWord::Wield) + ' ' + std::string(weapon));
}

// In place of a pipe, a knife or a gun without rounds.
void ScriptedPlayer::DrawGun() {
    const PlayerBelongings& carried = Body().Record().carried;
    const bool hasGun = IsPlayerWithGun(Body());
    const bool isContent = hasGun && Rounds(*carried.weapon) > 0 && !HoldsLauncher();
    // Changes nothing when he should be quiet, has no weapon in his hand, or holds a loaded gun
    // that is no launcher.
    if (isQuiet || !IsArmedPlayer(Body()) || isContent) return;
    // In order of preference: the first gun he owns with rounds left is taken. With an empty
    // machine pistol, no rifle and five shotgun rounds he takes the shotgun.
    for (const char* name : {"machine_pistol", "rifle", "shotgun", "pistol"}) {
        const ItemDef& gun = *ItemTable::Find(name);
        if (carried.inventory[gun.index] == 0 || Rounds(gun) == 0) continue;
        if (carried.weapon != &gun) Wield(name);
        return;
    }
    // No gun has rounds, so the pipe replaces the useless one; a knife or pipe stays in his hand.
    if (hasGun) Wield("pipe");
}

// True while somebody attacks him.
bool ScriptedPlayer::Fight() {
    if (IsExpert()) return FightAsExpert();
    const Entity* found = fights ? FindAttacker() : nullptr;
    if (!found) {
        // The exchange makes this happen once, in the first frame without an attacker.
        if (std::exchange(attacker, nullptr)) EndFight();
        return false;
    }
    // Checked at the start of a fight and then once a second, so he changes guns when one runs
    // dry. Against a chosen victim he keeps the weapon he has.
    if (!victim && (!attacker || frame % FramesPerSecond == 0)) DrawGun();
    if (HasPutAway()) Order(CommandWord::Holster); // which draws it
    // Counts the frames spent on the same attacker. AimAt takes its reaction time from it, and
    // FightsOnTheWay its patience.
    framesSinceSeen = found == attacker ? framesSinceSeen + 1 : 0;
    attacker = found;
    next = nullptr; // it leads him off his way
    AimAt(*attacker);
    constexpr float stride = 30;
    // Draws a new side every 45 frames, 1 for right and -1 for left, and turns it around at once
    // when there is no room.
    if (frame % 45 == 0) sidestep = random() % 2 == 0 ? 1 : -1;
    if (!CanRun(0, -stride * static_cast<float>(sidestep))) sidestep = -sidestep;
    const float distance = Distance(attacker->position, Body().position);
    const bool strikes = !IsPlayerWithGun(Body()), dodges = !stands && !strikes;
    // Without a gun he closes in to 50 units; with one he sidesteps, and backs off when the enemy
    // is nearer than 120.
    game.Hold("w", !stands && strikes && distance > 50 && CanRun(stride, 0));
    game.Hold("space", Body().liquid.level >= LiquidLevel::Waist); // or he drowns
    game.Hold("a", dodges && sidestep < 0 && CanRun(0, stride));
    game.Hold("d", dodges && sidestep > 0 && CanRun(0, -stride));
    game.Hold("s", !stands && !strikes && distance < 120 && CanRun(-stride, 0));
    return true;
}

bool ScriptedPlayer::IsHardGame() {
    return Game().skill >= GameState::HardSkill;
}

// With empty hands or a knife he picks no quarrel.
bool ScriptedPlayer::IsExpert() const {
    const bool isAtPeace = !IsPlayerWithGun(Body()) && !isInGunfight && !victim && !FindAttacker();
    // Once the rounds are gone this is false, and Fight goes on in the ordinary way, with a pipe
    // if need be.
    return IsHardGame() && fights && !isAverageShot && !isQuiet && !isAtPeace && Expert::HasRounds();
}

bool ScriptedPlayer::FightAsExpert() {
    const bool swims = Body().liquid.level >= LiquidLevel::Waist; // no gun fires there
    // Stores the new state and hands back the old one, so the end of a gunfight is noticed in
    // exactly one frame.
    const bool wasInGunfight = std::exchange(isInGunfight, !swims && expert.Fight(victim));
    if (wasInGunfight && !isInGunfight) EndFight();
    if (swims) game.Hold("space", true);
    if (!isInGunfight) return false;
    // Keeps the first place of the fight, for ComeBack. It must be on the level's own ground,
    // since a lift may have moved by the time he returns.
    if (!post && Body().standingOn == World().GetWorldEntity()) post = Body().position;
    if (HasPutAway()) Order(CommandWord::Holster); // which draws it
    next = nullptr;
    return true;
}

// The keys are released first, because afterFight may steer him itself.
void ScriptedPlayer::EndFight() {
    LetGo();
    if (IsHardGame() && afterFight) afterFight();
}

// Needed when the level changes: these refer to people and places of the one he has left.
void ScriptedPlayer::ForgetFight() {
    attacker = nullptr;
    victim = nullptr;
    isInGunfight = stands = false;
    post.reset();
    expert.Forget();
}

void ScriptedPlayer::ComeBack() {
    constexpr float patience = 40, near = 16;
    if (!post) return;
    // Copied because a fight on the way back may touch post. It is cleared after the walk, whether
    // or not he arrived.
    const Vector3 place = *post;
    if (Distance(place, Body().position) > near) GoTo(place, patience, near);
    post.reset();
}

// Whom he can't beat he leaves behind for a while.
bool ScriptedPlayer::FightsOnTheWay() {
    constexpr int patience = 15 * FramesPerSecond, hurry = 10 * FramesPerSecond;
    // While he hurries Fight isn't called at all, so he walks on under fire. True means that this
    // frame belonged to the fight and not to the way.
    if (frame < hurriesUntil || !Fight()) return false;
    if (framesSinceSeen > patience) {
        LetGo();
        framesSinceSeen = 0;
        hurriesUntil = frame + hurry;
    }
    return true;
}

void ScriptedPlayer::AimAt(const Entity& target) {
    constexpr float turn = 5;                      // degrees in a frame
    const float spread = isAverageShot ? 4.5f : 2; // degrees
    const int reaction = ToFrames(isAverageShot ? 0.6f : 0.3f);
    // One error is kept for 12 frames, so the aim is off to one side for a while instead of
    // trembling.
    if (frame % 12 == 0) {
        std::normal_distribution<float> miss(0, spread);
        missedYaw = miss(random);
        missedPitch = miss(random);
    }
    // Has to be read before LookAt, which overwrites the angles with the exact ones.
    const float yaw = Body().Record().lookAngles.y;
    LookAt(FindMark(target).value_or(target.position));
    const Vector3 wanted = Body().Record().lookAngles;
    // Wrapped to at most half a turn either way: from 350 to 10 degrees this gives 20 and not
    // -340, so the view moves 5 degrees on to 355. The pitch isn't slowed down.
    const float missing = std::remainder(wanted.y + missedYaw - yaw, 360.0f);
    Look(wanted.x + missedPitch, yaw + std::clamp(missing, -turn, turn));
    // Fires in bursts of 10 out of 16 frames, after the reaction time and with less than 6 degrees
    // left to turn.
    const bool isReady = framesSinceSeen > reaction && std::abs(missing) < turn + 1 && frame % 16 < 10;
    HoldMouse(isReady && !HoldsLauncher() && !IsFriendBefore(target, EyesOf(Body()), target.position));
}
