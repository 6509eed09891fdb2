#include "assets/SettingsRecord.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "foundation/GameMath.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

// The shotgun: a spread of pellets. It is loaded round by round, until it is full or the player has to shoot.

namespace {

constexpr int32_t LoadingStart = 17;
constexpr int32_t LoadingPass = 21; // where a pass begins again for the next round
constexpr int32_t RoundIn = 29;

void StartLoading(HeldWeapon& gun) {
    gun.client.reloadRequested = true;
    gun.SetState(WeaponState::WeaponDriven);
    gun.frame = LoadingStart;
}

void StopLoading(HeldWeapon& gun, WeaponState state, int32_t frame) {
    gun.client.reloadRequested = false;
    gun.SetState(state);
    gun.frame = frame;
}

void GoOnLoading(HeldWeapon& gun, const WeaponRow& row) {
    bool isIdle = gun.frame >= row.FirstIdle() && gun.frame <= row.idleLast;
    if (gun.IsAttackHeld() && gun.rounds >= 1 && gun.State() != WeaponState::Firing) {
        StopLoading(gun, WeaponState::Ready, row.FirstIdle());
    } else if (gun.client.persistent.newWeapon) {
        StopLoading(gun, WeaponState::Deactivating, row.FirstIdle());
    } else if (gun.frame == RoundIn) {
        bool canLoad = gun.rounds < gun.item->magazineSize && gun.reserve != 0;
        if (canLoad) gun.LoadOne();
        if (canLoad && gun.rounds < gun.item->magazineSize) gun.frame = LoadingPass;
        else StopLoading(gun, WeaponState::Reloading, RoundIn);
    } else if (isIdle && gun.rounds < gun.item->magazineSize && gun.reserve != 0) {
        gun.SetState(WeaponState::WeaponDriven);
        gun.frame = LoadingStart;
    }
}

} // namespace

void WeaponSystem::ShotgunFrames(Character& player) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Shotgun);
    HeldWeapon gun(player);
    if (gun.frame >= 6 && gun.frame <= 9) gun.client.kickAngles.x = -12;

    if (gun.State() != WeaponState::Deactivating) {
        if (gun.client.reloadRequested) {
            GoOnLoading(gun, row);
        } else if (gun.rounds == 0 && !gun.IsAttackHeld()) {
            StartLoading(gun);
            if (gun.reserve == 0) {
                ClickEmpty(player);
                SwitchToBestWeapon(player);
                StopLoading(gun, WeaponState::Ready, row.FirstIdle());
            }
        }
    }
    if (gun.frame == LoadingPass) Sound().Play(WeaponSound::LoadShell, &player, {.distance = 190});
    RunWeaponFrames(player, row, &WeaponSystem::FireShotgun);
}

void WeaponSystem::FireShotgun(HeldWeapon& gun) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Shotgun);
    if (gun.frame == row.FirstFire()) {
        if (gun.rounds == 0) StartLoading(gun);
        else FireShotgunPellets(gun);
        return;
    }
    if (gun.rounds != 0) {
        gun.frame = row.FirstIdle();
    } else if (gun.reserve != 0) {
        StartLoading(gun);
    } else {
        ClickEmpty(gun.player);
        SwitchToBestWeapon(gun.player);
    }
}

void WeaponSystem::FireShotgunPellets(HeldWeapon& gun) {
    if (StopUnderWater(gun, WeaponRowOf(ItemIndex::Shotgun).FirstIdle())) return;
    Axes aim = GameMath::AnglesToAxes(gun.client.lookAngles);
    Vector3 offset{0, 0, static_cast<float>(gun.player.eyeHeight) - 2};
    Vector3 start = GameMath::OffsetByAxes(gun.player.position, offset, aim.forward, aim.right);
    bool isClassic = Options().general.classicRules;
    FirePellets(gun.player, start, aim.forward,
                {.damage = isClassic ? 8 : 5,
                 .knockback = 50,
                 .spread = isClassic ? Spread{500, 500} : Spread{600, 420},
                 .cause = DamageCause::ShotgunShot,
                 .style = ShotStyle::Shotgun},
                isClassic ? 6 : 12);
    gun.client.kickOrigin = aim.forward * -2;
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = gun.player.position, .subKind = FlashOf::Shotgun});
    ShowEffect({.kind = EffectKind::HeldWeaponFire, .subKind = 3, .frame = 7});
    RecordShotNoise(gun.player, ShotNoise::Shot);
    gun.Take();
    if (gun.IsStillHeld()) ++gun.frame;
    EjectPiece(gun.player, Kinds::ShotgunCase);
    gun.client.lastShotNoisy = true;
}
