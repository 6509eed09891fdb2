/*
 * Sets the player up for a new game or level and carries out his movement commands. RunCommand
 * copies the entity's position and velocity into a PlayerCommandState, lets PlayerMove work on
 * that copy and takes the result back in TakeOver. Only then is he linked at his new place, so
 * that triggers, touched things and usable ones are looked up from there. BeginLevel drops times
 * that belong to another map's clock and ends in BeginView.
 */
#include "player/PlayerEntity.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/BodySounds.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/items/ItemTable.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "foundation/Numbers.h"
#include "objects/trader/Trader.h"
#include "player/PlayerCommands.h"
#include "player/PlayerMove.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/EntityPhysics.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

namespace {

// True when the same entity already stands at a smaller index: with the hits A, B, A it is false
// for 0 and 1 and true for 2.
bool WasTouchedBefore(const PlayerCommandState& moved, int32_t index) {
    auto begin = moved.touched.begin();
    return std::find(begin, begin + index, moved.touched[index]) != begin + index;
}

} // namespace

PlayerEntity::PlayerEntity() {
    slotIndex = EntityTable::PlayerSlot;
    kindId = Kinds::Player;
    kindName = "player";
    boundsMin = BodyMins;
    boundsMax = BodyMaxs;
    person = -1;
    damageMode = DamageMode::DrawsAim;
    moveKind = MoveKind::Walk;
    eyeHeight = 40;
    mass = 200;
    side = Side::Player;
    territory.side = -1;
    stateFlags |= StateFlag::DrawsRunners; // whoever comes to him runs
    stance.uprightHeight = BodyMaxs.z;
}

// He begins hurt, with 68 of 100 health, and owns nothing but the pipe, which is counted in the
// inventory, selected and still holstered. The item table has to know the pipe by then, as its
// entry is read at once.
void PlayerEntity::ResetForNewGame() {
    PlayerBelongings& carried = Record().carried;
    carried = {};
    maxHealth = 100;
    health = 68;
    const ItemDef* firstWeapon = ItemTable::Find(ItemIndex::Pipe);
    carried.holsteredWeapon = firstWeapon;
    carried.selectedItem = firstWeapon->index;
    carried.inventory[firstWeapon->index] = 1;

    collisionKind = CollisionKind::Box;
    contentMask = ContentMask::Player;
    drawn.flags = DrawFlag::LitByLamps;
}

// In a shop he stays in one place.
static void HoldView(PlayerViewState& view) {
    view.moveState.moveType = PlayerMoveType::Frozen;
    view.heldModel = nullptr;
    view.blend.a = view.hurtBlend.a = 0;
}

// Every map has its own clock, so whatever is due at some time on the last one is forgotten here.
void PlayerEntity::BeginLevel() {
    LevelRecord& level = Level();
    PlayerRecord& record = Record();
    float now = level.levelTime;
    felt = {};
    record.weaponKick = {};
    // ApplyFallingDamage compares with this speed, so a fall on the last map must not count as an
    // impact here.
    record.oldVelocity = {};
    record.taken = {};
    record.said = {};
    record.nextWeaponThink = now + 0.1f;
    record.respawnTime = 0;
    vitals.airUntil = now + Vitals::AirSupply;
    orders.last.time = now;
    // Zero is over at once on the new clock; an old painUntil of 900 could keep him from crying
    // for fifteen minutes.
    burning.time = voice.spokeUntil = vitals.painUntil = vitals.liquidHurtsAgainAt = footsteps.lastTime = 0;
    noise = {};
    record.lastNoisyShotTime = -1;
    territory = {.border = {}, .side = -1}; // nobody's ground reaches into another map
    dialogue.warnings = 0;                  // nor do his insults, whose timer stays behind
    level.talkReadyTime = 0;
    // Otherwise LevelFadeAlpha would go on giving 1 after the fade is over, and the new level
    // would stay black.
    level.fadesToBlack = false;

    if (level.isShop) {
        HoldView(record.viewState);
        record.viewState.viewOffset = {0, 0, static_cast<float>(eyeHeight)}; // whatever the last step bobbed
        Entity* trader = World().FindByKind(Trader::Kind);
        if (trader) static_cast<Trader*>(trader)->BeginVisit();
    } else if (level.KeepsWeaponsAway()) {
        Commands().PutWeaponAway(*this);
        Story().Now().NoteUnarmed();
    }
    BeginView();
}

void PlayerEntity::BeginView() {
    PlayerRecord& record = Record();
    // Both origins are the same, so the picture doesn't glide over from his last place; eye height
    // and trailed angles are set outright for the same reason.
    record.viewState.moveState.origin = record.prevMoveState.origin = position;
    shownEyeHeight = static_cast<float>(eyeHeight);
    trailedAngles = record.lookAngles;
    UpdateView();
}

void PlayerEntity::RunCommand(const UserCommand& command) {
    constexpr int32_t pairsInAStep = 16; // of characters who take a look at each other
    if (IsHeldByLevel()) return;
    PlayerRecord& record = Record();
    PlayerCommandState moving;
    moving.state = record.viewState.moveState;
    moving.state.moveType = ChooseMoveType();
    moving.state.gravity = static_cast<int16_t>(EntityPhysics::Gravity);
    record.prevMoveState = moving.state;
    record.prevMoveState.origin = position - pushedBy; // the picture slides along with a lift
    // The entity's own position and velocity count, not those that the last command left, since
    // lifts and the like may have moved him in between.
    moving.state.origin = position;
    moving.state.velocity = velocity;
    moving.command = command;
    moving.runActive = Game().runActive;
    PlayerMovement().Run(moving, *this);
    TakeOver(moving);

    Collision().LinkEntity(*this);
    if (moveKind != MoveKind::NoClip) World().TouchTriggers(*this);
    if (IsFilmRunning()) return; // since he touched a trigger
    RunTouches(moving);
    if ((record.latchedButtons | record.buttons) & UserButton::Use) PushNearbyObject();
    LatchButtons(command.buttons);
    Commands().LookForUsable(*this);
    LookRound(pairsInAStep);
}

// Films and shops hold the player still.
bool PlayerEntity::IsHeldByLevel() {
    LevelRecord& level = Level();
    PlayerMoveType& moveType = Record().viewState.moveState.moveType;
    // Copied only until he freezes, so his body keeps facing where he looked in the last free
    // step.
    if (moveType != PlayerMoveType::Frozen) renderSnapshot.angles = Record().viewState.viewAngles;

    if (IsFilmRunning()) {
        moveType = PlayerMoveType::Frozen;
        World().TouchTriggers(*this);
        return true;
    }
    if (!level.isShop) return false;
    moveType = PlayerMoveType::Frozen;
    Record().prevMoveState = Record().viewState.moveState; // so that the picture stands still
    return true;
}

PlayerMoveType PlayerEntity::ChooseMoveType() const {
    if (moveKind == MoveKind::NoClip) return PlayerMoveType::Flying;
    return deathState != DeathState::Alive ? PlayerMoveType::Dead : PlayerMoveType::Walking;
}

void PlayerEntity::TakeOver(const PlayerCommandState& moved) {
    Record().viewState.moveState = moved.state;
    position = moved.state.origin;
    velocity = moved.state.velocity;
    boundsMin = moved.mins;
    boundsMax = moved.maxs;

    // Has to be read before standingOn is cleared below. Walking off a ledge makes no sound here:
    // it takes a jump command, and no liquid around him.
    bool leftGround = standingOn && !moved.groundEntity;
    if (leftGround && moved.command.Jumps() && moved.liquidLevel == LiquidLevel::Dry) {
        Sound().Play(BodySound::Jump, this);
        MakeNoise(*this, NoiseOf::Movement);
    }
    eyeHeight = ToInt32(moved.viewHeight);
    liquid.level = moved.liquidLevel;
    liquid.kind = moved.liquidKind;
    standingOn = nullptr;
    if (!moved.groundEntity) return;
    StandOn(*moved.groundEntity);
    if (Character* actor = standingOn->AsActor()) ThrowOff(*this, *actor);
}

// Somebody who stands in a doorway doesn't bar it for good.
void PlayerEntity::PushPast(Character& actor, const UserCommand& command) {
    constexpr float stopped = 40;
    constexpr float patience = 0.3f;
    float now = Level().levelTime;
    bool pushes = (command.forwardMove != 0 || command.sideMove != 0) && Length(velocity) < stopped;
    if (!pushes || now > felt.pushedLast + patience) felt.pushesSince = now;
    felt.pushedLast = now;
    if (now - felt.pushesSince > patience) MakeWay(actor, *this);
}

void PlayerEntity::RunTouches(const PlayerCommandState& moved) {
    for (int32_t i = 0; i < moved.touchCount; ++i) {
        Entity& other = *moved.touched[i];
        // Runs for repeated hits too; its count goes by the clock and not by the number of calls.
        if (Character* actor = other.AsActor()) PushPast(*actor, moved.command);
        if (!other.isActive || !other.answersTouch || WasTouchedBefore(moved, i)) continue;
        other.BeTouched(this);
    }
}

void PlayerEntity::PushNearbyObject() {
    constexpr float reach = 48, armsLength = 64;
    Entity* chosen = nullptr;
    float nearest = 9999;
    for (Entity* other : EntitiesWithin(position, reach)) {
        float distance = Distance(other->position, position);
        if (!other->pushing.isPossible || (distance > nearest && distance > armsLength)) continue;
        chosen = other;
        nearest = distance;
    }
    if (!chosen) return;
    chosen->BeTouched(this, {.isPull = true});
    // Pulling slows him to an eighth along the ground, 160 to 20; his fall is left alone.
    velocity.x /= 8;
    velocity.y /= 8;
}
