/*
 * Runs the shotgun, whose loading is a loop of frames with one round per pass. The progress lives
 * in the player's record, as the request, the weapon state and the frame, because HeldWeapon is
 * built anew in each think. ShotgunFrames first lets GoOnLoading steer these three, then
 * RunWeaponFrames works with the result and calls FireShotgun for the fire frames.
 */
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

// Loading two rounds runs from 17 to 29, goes back to 21, and ends when it reaches 29 again.
constexpr int32_t LoadingStart = 17;
constexpr int32_t LoadingPass = 21; // where a pass begins again for the next round
constexpr int32_t RoundIn = 29;

void StartLoading(HeldWeapon& held) {
    held.record.reloadRequested = true;
    held.SetState(WeaponState::WeaponDriven);
    held.frame = LoadingStart;
}

// Clearing the request matters as much as the frame: while it is set, ShotgunFrames goes back to
// GoOnLoading in the next think.
void StopLoading(HeldWeapon& held, WeaponState state, int32_t frame) {
    held.record.reloadRequested = false;
    held.SetState(state);
    held.frame = frame;
}

// The order of the cases is their priority: an attack with a round in the magazine breaks off
// loading, then a change of weapon does, and only then does loading go on.
void GoOnLoading(HeldWeapon& held, const WeaponRow& row) {
    bool isIdle = held.frame >= row.FirstIdle() && held.frame <= row.idleLast;
    if (held.IsAttackHeld() && held.rounds >= 1 && held.State() != WeaponState::Firing) {
        StopLoading(held, WeaponState::Ready, row.FirstIdle());
    } else if (held.record.carried.newWeapon) {
        StopLoading(held, WeaponState::Deactivating, row.FirstIdle());
    } else if (held.frame == RoundIn) {
        // If the reserve runs out while there is still room, one more pass is played; canLoad is
        // then false at its end, and loading stops.
        bool canLoad = held.rounds < held.item->magazineSize && held.reserve != 0;
        if (canLoad) held.LoadOne();
        if (canLoad && held.rounds < held.item->magazineSize) held.frame = LoadingPass;
        else StopLoading(held, WeaponState::Reloading, RoundIn);
    } else if (isIdle && held.rounds < held.item->magazineSize && held.reserve != 0) {
        held.SetState(WeaponState::WeaponDriven);
        held.frame = LoadingStart;
    }
}

} // namespace

void WeaponSystem::ShotgunFrames(Character& player) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Shotgun);
    HeldWeapon held(player);
    if (held.frame >= 6 && held.frame <= 9) held.record.kickAngles.x = -12;

    if (held.State() != WeaponState::Deactivating) {
        if (held.record.reloadRequested) {
            GoOnLoading(held, row);
        } else if (held.rounds == 0 && !held.IsAttackHeld()) {
            // Begun before the reserve is looked at; with nothing in reserve, StopLoading below
            // takes it back.
            StartLoading(held);
            if (held.reserve == 0) {
                ClickEmpty(player);
                SwitchToBestWeapon(player);
                StopLoading(held, WeaponState::Ready, row.FirstIdle());
            }
        }
    }
    // Has to come before RunWeaponFrames, which may move the frame on.
    if (held.frame == LoadingPass) Sound().Play(WeaponSound::LoadShell, &player, {.distance = 190});
    RunWeaponFrames(player, row, &WeaponSystem::FireShotgun);
}

void WeaponSystem::FireShotgun(HeldWeapon& held) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Shotgun);
    if (held.frame == row.FirstFire()) {
        if (held.rounds == 0) StartLoading(held);
        else FireShotgunPellets(held);
        return;
    }
    // Past the first fire frame the shot is over: idle with rounds left, load from the reserve, or
    // change weapons when both are gone.
    if (held.rounds != 0) {
        held.frame = row.FirstIdle();
    } else if (held.reserve != 0) {
        StartLoading(held);
    } else {
        ClickEmpty(held.player);
        SwitchToBestWeapon(held.player);
    }
}

void WeaponSystem::FireShotgunPellets(HeldWeapon& held) {
    if (StopUnderWater(held, WeaponRowOf(ItemIndex::Shotgun).FirstIdle())) return;
    Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    Vector3 offset{0, 0, static_cast<float>(held.player.eyeHeight) - 2};
    Vector3 start = GameMath::OffsetByAxes(held.player.position, offset, aim.forward, aim.right);
    bool isClassic = Options().general.classicRules;
    // If every pellet strikes, classic rules give 6 x 8 = 48 damage, the others 12 x 5 = 60 over a
    // wider but flatter spread.
    FirePellets(held.player, start, aim.forward,
                {.damage = isClassic ? 8 : 5,
                 .knockback = 50,
                 .spread = isClassic ? Spread{500, 500} : Spread{600, 420},
                 .cause = DamageCause::ShotgunShot,
                 .style = ShotStyle::Shotgun},
                isClassic ? 6 : 12);
    held.record.kickOrigin = aim.forward * -2;
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = FlashOf::Shotgun});
    ShowEffect({.kind = EffectKind::HeldWeaponFire, .subKind = 3, .frame = 7});
    RecordShotNoise(held.player, ShotNoise::Shot);
    held.Take();
    // The frame belongs to the player's view, not to this weapon; stepping it after a change would
    // disturb the next weapon.
    if (held.IsStillHeld()) ++held.frame;
    EjectPiece(held.player, Kinds::ShotgunCase);
    held.record.lastShotNoisy = true;
}
