/*
 * Runs rats and fish on a shared base that handles walking, turning, biting and dying. Each think
 * moves the creature a little ahead; if it is stuck, it turns a bit and tries again, and may bite
 * if that fails too. Bites from a think and from a touch draw on the same pause, so they can't add
 * up. A creature that came from a spawner carries its target label, by which its death finds the
 * way back to the count.
 */
#include "objects/creatures/SmallCreature.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "assets/settings/FightSettings.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/DamageSystem.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr Vector3 MiddleHeight{0, 0, 8};

} // namespace

void SmallCreature::SetUp(int32_t kind, MoveKind movement, std::string_view modelName) {
    kindId = kind;
    collisionKind = CollisionKind::Box;
    moveKind = movement;
    worldFlags |= WorldFlag::OwnSurface;
    boundsMin = {-8, -8, 0};
    boundsMax = {8, 8, 10};
    // The slots must exist before the first one is given its model.
    model.MakeSlots();
    drawn.kind = DrawKind::AnimatedSlots;
    ModelSlot& body = (*model.slots)[0];
    body.model = Models().Load(modelName);
    model.slotCount = 1;
    TakeModelBounds(*this, body.model.get());
    drawn.flags |= DrawFlag::LitByLamps;
    heading = Random().RandomInt(360);
    // Drawn once, so that a creature keeps turning the same way along an obstacle instead of
    // swinging to and fro.
    turnsLeft = Random().RandomInt(2) != 0;
    damageMode = DamageMode::Takes;
    stateFlags |= StateFlag::StaysLevel | StateFlag::SmallAnimal;
    surfaceFlags = SurfaceFlag::Cloth;
    if (damage == 0) damage = 2;
    if (health < 1) health = 10;
    Collision().LinkEntity(*this);
}

// A save makes it anew from the same keys as a map would.
void SmallCreature::PlaceAtSpot(const Entity& spawner, Vector3 place) {
    constexpr float belowPoint = 6;
    // The previous position is set as well, since Walk compares the two to see whether it moved.
    position = previousPosition = place - Vector3{0, 0, belowPoint};
    // Die looks for the spawner by this label.
    label = spawner.labels.target;
    damage = spawner.damage;
    health = spawner.health;
    const std::string_view detail = spawner.mapKeys ? spawner.mapKeys->Text("detail", "0") : "0";
    mapKeys = std::make_shared<MapKeys>(std::vector<MapKeys::Pair>{{"label", label},
                                                                   {"damage", std::to_string(damage)},
                                                                   {"health", fmt::format("{}", health)},
                                                                   {"detail", std::string(detail)}});
    // The constructor linked it before it had this place.
    Collision().LinkEntity(*this);
}

bool SmallCreature::Walk(float distance) {
    WalkMove(*this, static_cast<float>(heading), distance);
    // Success is read from the position, not from what WalkMove reports.
    return position != previousPosition;
}

void SmallCreature::TurnBy(int32_t degrees) {
    // Adding 360 keeps the result from 0 to 359 for small turns to the right as well: 5 - 16 + 360
    // = 349.
    heading = (heading + degrees + 360) % 360;
    eulerAngles.y = static_cast<float>(heading);
}

bool SmallCreature::WalkPast(float distance, int32_t turn) {
    TurnBy(turnsLeft ? turn : -turn);
    return Walk(distance);
}

// Says whether a bite is due and, if so, uses it up at once. After a bite at 10.0 s the next is
// possible at 10.5 s. Callers must therefore ask this last, when they mean to act.
bool SmallCreature::TakeBiteTurn() {
    constexpr float pause = 0.5f;
    if (nextBiteTime > Level().levelTime) return false;
    nextBiteTime = Level().levelTime + pause;
    isBiting = true;
    return true;
}

bool SmallCreature::TryBite() {
    constexpr float reach = 32;
    constexpr float mouth = 16; // ahead of it
    // As far up as ahead, so the trace rises at 45 degrees from the ground towards a standing
    // player.
    Vector3 end = position + GameMath::AnglesToAxes(eulerAngles).forward * reach + Vector3{0, 0, reach};
    TraceResult ahead = Collision().Trace(position, end, this, ContentMask::Shot);
    // The turn is taken only after the trace has met the player; a miss costs nothing.
    if (!ahead.entity || !ahead.entity->isPlayer || !TakeBiteTurn()) return false;
    Vector3 direction = ahead.entity->position - position;
    GameMath::NormalizeInPlace(direction);
    Shots().Bite(*this, position + direction * mouth, direction, damage);
    return true;
}

// Needs no trace, because the touch has already shown that the player is there. The caller has
// taken the bite turn.
void SmallCreature::BiteToucher(Entity& player) {
    Damage().ApplyDamage(player, {.inflictor = this,
                                  .attacker = this,
                                  .point = player.position,
                                  .damage = static_cast<float>(damage),
                                  .knockback = damage,
                                  .cause = DamageCause::Bite});
}

void SmallCreature::Die(const Hit&) {
    ShowDeath(position + MiddleHeight);
    // The first spawner with this target gets one back, and no other, or a single death would
    // allow several new creatures. One without a label belongs to no spawner.
    for (Entity* spawner : EntitiesOfKind(SpawnerKind())) {
        if (label.empty() || spawner->labels.target != label) continue;
        ++static_cast<CreatureSpawner*>(spawner)->remaining;
        break;
    }
    World().Free(*this);
}

void SmallCreature::ListSaved(SavedFields& saved) {
    saved.Record(kindId, frame, isBiting, stepsRun, runLength, heading, nextBiteTime, thinkDueTime);
}

// --- Fish

Fish::Fish() {
    Init();
}

Fish::Fish(const MapKeys& keys) : SmallCreature(keys) {
    Init();
}

void Fish::Init() {
    SetUp(Kind, MoveKind::Fly, "models/creatures/swimmer.trx");
    stateFlags |= StateFlag::Flying;
    liquid.level = LiquidLevel::Under;
    answersTouch = true;
    ScheduleThink<&Fish::Think>(2 * StepSeconds);
}

void Fish::Think() {
    constexpr int32_t lastFrame = 2;
    constexpr float distance = 1.6f;
    liquid.level = LiquidLevel::Under;
    // Runs through frames 0, 1 and 2, whether it gets ahead or not.
    frame = frame < lastFrame ? frame + 1 : 0;
    // If the way is blocked, it turns by 8 degrees and tries once more in the same think; a free
    // way then gives a run length of 12 to 19.
    if (Walk(distance)) {
        if (stepsRun++ >= runLength) Drift();
    } else if (WalkPast(distance, 8)) {
        runLength = 12 + Random().RandomInt(8);
    } else {
        TryBite();
    }
    ScheduleThink<&Fish::Think>(0.1f);
}

// Up or down, as long as there is water.
void Fish::Drift() {
    auto isWater = [this](float height) {
        return (Collision().PointContents(position + Vector3{0, 0, height}) & ContentFlag::Liquids) != 0;
    };
    runLength = Random().RandomInt(8);
    // One draw settles both: 0 to 3 rises, 4 to 7 sinks.
    bool sinks = runLength > 3;
    // Downwards the water is tested 4 units below the body, upwards 2 units below its top, so it
    // doesn't settle on the ground or climb far out of the water.
    if (isWater(sinks ? boundsMin.z - 4 : boundsMax.z - 2)) position.z += sinks ? -0.5f : 0.5f;
    TurnBy(Random().RandomInt(8) - 4);
}

void Fish::Touch(Entity* other, const Contact&) {
    if (other->isPlayer && TakeBiteTurn()) BiteToucher(*other);
}

void Fish::ShowDeath(Vector3 place) {
    ShowEffect(Effect::BloodSpray{.position = place, .drops = 15});
}

// --- Rat

Rat::Rat() {
    Init();
}

Rat::Rat(const MapKeys& keys) : SmallCreature(keys) {
    Init();
}

void Rat::Init() {
    SetUp(Kind, MoveKind::Step, "models/creatures/walker.trx");
    answersTouch = true;
    ScheduleThink<&Rat::Think>(2 * StepSeconds);
}

void Rat::Think() {
    constexpr float distance = 5.0f / 3;
    constexpr int32_t attackChance = 128;
    // The attack has its own frames and pace, and the rat stands still for it.
    if (isBiting) return PlayAttack();
    if (Walk(distance)) {
        // Frames 0 to 4 are for walking, 4 to 8 for being stuck. A frame from outside the range,
        // such as 17 after an attack, falls back to its beginning.
        frame = frame <= 3 ? frame + 1 : 0;
        if (stepsRun++ >= 2 * runLength) {
            runLength = Random().RandomInt(8);
            TurnBy(Random().RandomInt(32) - 16);
        }
        // About one step in 128 starts the attack frames without a bite, for show.
        if (Random().RandomInt(attackChance) == 0) isBiting = true;
    } else {
        frame = frame >= 4 && frame <= 7 ? frame + 1 : 4;
        if (WalkPast(distance, 16)) runLength = 6 + Random().RandomInt(4);
        else if (FightOptions().classicRules) TryBite();
    }
    ScheduleThink<&Rat::Think>(StepSeconds);
}

void Rat::PlayAttack() {
    constexpr int32_t firstFrame = 8, lastFrame = 17;
    // Plays 8 to 17 at ten frames a second. Reaching 17 clears the flag, so the next think walks
    // again.
    frame = frame >= firstFrame && frame < lastFrame ? frame + 1 : firstFrame;
    if (frame == lastFrame) isBiting = false;
    ScheduleThink<&Rat::Think>(0.1f);
}

void Rat::Touch(Entity* other, const Contact&) {
    constexpr float treadingSpeed = 5;
    constexpr int32_t crunch = 947;
    const PlayerCharacter* player = other->AsPlayer();
    // Outside the classic rules too this takes the turn, so a player who touches the rat is tested
    // for treading at most twice a second, and the rat plays its attack even if he is too slow.
    if (!player || !TakeBiteTurn()) return;
    if (FightOptions().classicRules) return BiteToucher(*other);
    const float speed =
        std::max(Length(player->velocity), Length(player->Record().oldVelocity)); // it may have stopped him
    if (speed < treadingSpeed) return;
    Sound().Play(crunch, other);
    // Far more than the usual health of 10, with the player as attacker, so that the death comes
    // through the ordinary damage path.
    Damage().ApplyDamage(*this, {.inflictor = other,
                                 .attacker = other,
                                 .point = other->position,
                                 .damage = 999,
                                 .knockback = 999,
                                 .cause = DamageCause::Crush});
}

void Rat::ShowDeath(Vector3 place) {
    ThrowBodyChunks({.position = place});
    ShowEffect(Effect::BloodSpray{.position = place, .drops = 50});
}
