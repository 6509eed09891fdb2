/*
 * Arms a gunner with one weapon, chosen once from its spawn options, and lets that choice steer
 * its model, its attack moves and part of its idle behaviour. Both constructors run Init before
 * they start the character, and Init settles arm first, because Weapon, Attacks and Carries all
 * read it. DecideAttack then picks a move, and the frames of that move call back through
 * ActOnFrame to fire, load or go on to the next move.
 */
#include "characters/gunners/VariantGunner.h"

#include "assets/sounds/WeaponSounds.h"
#include "characters/decisions/Talk.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/MoveActions.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "foundation/RandomNumbers.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

namespace {

// Weapon() looks rows up by arm, so they must stand in the order of GunnerArm. The order also
// settles which weapon wins when the spawn options name several.
constexpr std::array<GunnerWeapon, GunnerArm::Count> ArmTable{{
    {.spawnOption = GunnerOption::MachinePistol,
     .item = ItemIndex::MachinePistol,
     .magazine = 40,
     .reloadSound = WeaponSound::ReloadRapid},
    {.spawnOption = GunnerOption::Shotgun, .item = ItemIndex::Shotgun, .magazine = 0, .reloadSound = 0},
    {.spawnOption = GunnerOption::Rifle,
     .item = ItemIndex::Rifle,
     .magazine = 30,
     .reloadSound = WeaponSound::ReloadAimed},
    {.spawnOption = GunnerOption::RocketLauncher,
     .item = ItemIndex::RocketLauncher,
     .magazine = 3,
     .reloadSound = WeaponSound::ReloadRockets},
    {.spawnOption = GunnerOption::Flamethrower, .item = ItemIndex::Flamethrower, .magazine = 0, .reloadSound = 0},
    {.spawnOption = GunnerOption::GrenadeLauncher,
     .item = ItemIndex::GrenadeLauncher,
     .magazine = 2,
     .reloadSound = WeaponSound::ReloadGrenades},
}};

// The first row whose bit is set wins: with the bits of both shotgun and rifle it gets the
// shotgun. Without any of the bits it gets the shotgun too.
GunnerArm::Index ArmOf(int32_t spawnOptions) {
    for (size_t arm = 0; arm < ArmTable.size(); ++arm)
        if (spawnOptions & ArmTable[arm].spawnOption) return static_cast<GunnerArm::Index>(arm);
    return GunnerArm::Shotgun;
}

} // namespace

VariantGunner::VariantGunner(const GunnerKind& kind, const MapKeys& keys)
    : ArmedCharacter(kind.character, keys), gunner(kind) {
    Init();
    StartAtSpawn(keys.Text("item"));
}

VariantGunner::VariantGunner(const GunnerKind& kind, const CompanionRecord& record)
    : ArmedCharacter(kind.character, record), gunner(kind) {
    Init();
    StartAsCompanion(record);
}

// A level may have given a trooper somebody's name.
void VariantGunner::ListSaved(SavedFields& saved) {
    ArmedCharacter::ListSaved(saved);
    if (kindId == Kinds::Trooper) saved.Record(Kinds::Trooper, person, givenName);
}

void VariantGunner::Init() {
    // Has to come first, since the weapon model, the range and the moves below depend on it.
    arm = ArmOf(spawnOptions);
    InitBody();
    LoadModel(BodySlot::Weapon, std::string(ItemTable::Find(Weapon().item)->name));
    if (Carries(GunnerArm::Flamethrower)) attack.range = FlameReach;
    if (Carries(GunnerArm::GrenadeLauncher)) travel.leavesHeights = true;
    if (spawnOptions & GunnerOption::Strolls) roleMoves[MoveRole::Walk] = gunner.strollingWalk;
    // A shotgunStand of 0 means that the kind has no stance of its own for the shotgun. It then
    // keeps the usual stand and gestures.
    if (!Carries(GunnerArm::Shotgun) || gunner.shotgunStand == 0) return;
    roleMoves[MoveRole::Stand] = gunner.shotgunStand;
    gestures = gunner.shotgunGestures;
}

const GunnerWeapon& VariantGunner::Weapon() const {
    return ArmTable[arm];
}

void VariantGunner::EndIdleMove() {
    if (PlaysRole(*this, MoveRole::CrouchStand)) return;
    // Never stretches twice running, and then only with the right weapon, three times in ten.
    bool stretches =
        currentMove.id != gunner.stretching && Carries(gunner.stretchesWith) && Random().RandomUnit() < 0.3f;
    SetMove(stretches ? gunner.stretching : MoveOfRole(*this, MoveRole::Stand));
    FindTalkPartner(*this);
}

bool VariantGunner::DecideAttack() {
    constexpr float holdTime = 2;
    if (IsCrouched(*this)) return StartAttack(gunner.crouchedAttack);
    if (Carries(GunnerArm::RapidGun) && BackOffFromFire(gunner.backingAttack)) return true;
    // Keeps its ground until two seconds after holdsOutUntil: with 9 there, it stands and fires at
    // 10 and may move again from 11.
    const bool isFree = hunt.holdsOutUntil <= Level().levelTime - holdTime;
    if (isFree && (StepAside() || AttackWalking())) return true;
    TurnToward(*this, enemy->position);
    return StartAttack(Attacks().standing);
}

bool VariantGunner::StepAside() {
    return StepToFreeSide(128, Attacks().stepRight, Attacks().stepLeft);
}

bool VariantGunner::AttackWalking() {
    constexpr float closeBy = 256;
    constexpr float farAway = 800;
    if (TakeStepBlocked()) return false; // by a wall, or the edge of its tower
    TurnToward(*this, enemy->position);
    float distance = Distance(position, enemy->position);
    // When this says no, DecideAttack falls back to the standing attack.
    if (distance <= closeBy || !IsFacingTarget(*this, *enemy)) return false;
    if (!CanStep(*this, 32)) return false;
    // With the shotgun it advances at a distance of 500 but walks at 900. Other weapons walk at
    // both.
    bool hurries = Carries(GunnerArm::Shotgun) && distance <= farAway;
    return StartAttack(hurries ? Attacks().advancing : Attacks().walking);
}

void VariantGunner::PickUprightMove() {
    if (!IsCrouched(*this)) SetMove(Attacks().advancing);
}

void VariantGunner::ActOnFrame(int32_t action) {
    switch (action) {
    case FrameAction::FireWeapon: return FireWeapon();
    case FrameAction::FireVolley: return FireVolley();
    case FrameAction::LeaveOrRest: return GoOnAfterAttack(gunner.leaving);
    case FrameAction::Rest: return GoOnAfterAttack(gunner.resting);
    case FrameAction::FinishShot: return FinishShot();
    case FrameAction::ReloadSound: return PlayReloadSound();
    case FrameAction::RepeatFire: return RepeatFire();
    case FrameAction::FireAside: return FireAside();
    case FrameAction::LeaveEnemy: return GiveWay(enemy);
    default: return;
    }
}

void VariantGunner::GoOnAfterAttack(int32_t firstMove) {
    int32_t attack = currentMove.id;
    // Picks one of three moves with consecutive ids: after a walking attack, a firstMove of 40
    // gives 41. An attack that is neither standing nor walking counts as 2.
    int32_t pace = attack == Attacks().standing ? 0 : attack == Attacks().walking ? 1 : 2;
    SetMove(firstMove + pace);
}
