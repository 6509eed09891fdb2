/*
 * Moves the weapon in hand through its states, one step for each call of RunFrames.
 * LoadAndRunFrames goes before it for weapons with a magazine, since a reload or a change asked
 * for there is then taken up in the same call. On fire frames the weapon's own function takes over
 * and has to move the frame itself; the HeldWeapon methods below are its tools. Reaching the first
 * idle frame ends the firing.
 */
#include "combat/weapons/HeldWeapon.h"

#include "assets/sounds/WeaponSounds.h"
#include "combat/weapons/EjectedCase.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/RandomNumbers.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

// The frames of the weapon in hand: raised, idle, firing, loading, lowered.

namespace {

void AdvanceUntil(HeldWeapon& held, int32_t lastFrame) {
    if (held.frame == lastFrame) held.Rest();
    else ++held.frame;
}

// A pause frame is held until the random draw comes out as 0; zeros in the table are passed over.
bool Holds(const WeaponDef& weapon, int32_t frame) {
    for (int32_t pause : weapon.pauseFrames)
        if (pause != 0 && pause == frame && PictureRandom().RandomBits(15) != 0) return true;
    return false;
}

void Lower(HeldWeapon& held) {
    const WeaponDef& weapon = held.weapon;
    const bool isThrownAway = weapon.thrownAwayFirst != 0 && !held.Carries(held.item->index);
    // A weapon still carried stops short of the frames for throwing away: if those start at 54, it
    // is down at 53, while a thrown one runs on to deactivateLast.
    const bool isDown =
        held.frame == weapon.deactivateLast || (!isThrownAway && held.frame + 1 == weapon.thrownAwayFirst);
    if (isDown) HoldRequestedWeapon(held.player);
    else if (!isThrownAway && held.frame <= weapon.idleLast) held.frame = weapon.idleLast + 1;
    else ++held.frame;
}

void RunFireFrame(HeldWeapon& held) {
    const auto& fireFrames = held.weapon.fireFrames;
    // Frame 0 never fires, even if the table contains a 0.
    const bool fires = held.frame != 0 && std::ranges::find(fireFrames, held.frame) != fireFrames.end();
    if (fires) held.weapon.fire(held);
    else ++held.frame;
    // The fire function may have changed the weapon, hence the first test.
    if (held.IsStillHeld() && held.frame == held.weapon.FirstIdle()) held.SetState(WeaponState::Ready);
}

} // namespace

void RunFrames(HeldWeapon& held) {
    const WeaponDef& weapon = held.weapon;
    switch (held.State()) {
    case WeaponState::Reloading:
        return AdvanceUntil(held, weapon.reload.last != 0 ? weapon.reload.last : weapon.fireLast);
    case WeaponState::Activating: return AdvanceUntil(held, weapon.activateLast);
    case WeaponState::WeaponDriven: ++held.frame; return;
    case WeaponState::Deactivating: return Lower(held);
    default: break;
    }

    // Raising and loading have returned above, so a change waits for them, but it cuts firing
    // short. A reload asked for earlier is dropped with the old weapon.
    if (held.record.carried.requestedWeapon) {
        held.record.reloadRequested = false;
        held.SetState(WeaponState::Deactivating);
        held.frame = weapon.idleLast + 1;
        return;
    }
    if (held.State() == WeaponState::Ready) {
        if (held.IsAttackHeld()) {
            held.PullTrigger();
            if (!held.CanFire()) return held.GiveWay();
            held.frame = weapon.FirstFire();
            held.SetState(WeaponState::Firing);
        } else {
            if (held.frame == weapon.idleLast) held.frame = weapon.FirstIdle();
            else if (!Holds(weapon, held.frame)) ++held.frame;
            return;
        }
    }
    // A trigger pulled in the ready state falls through to here, so the first fire frame runs in
    // the same call.
    if (held.State() == WeaponState::Firing) RunFireFrame(held);
}

void LoadAndRunFrames(HeldWeapon& held) {
    if (held.item->magazineSize != 0) {
        if (held.IsEmpty() && held.State() != WeaponState::Deactivating) held.GiveWay();
        else held.LoadWhenIdle();
    }
    RunFrames(held);
}

void HeldWeapon::LoadWhenIdle() {
    if (State() == WeaponState::Deactivating) return;
    const ReloadFrames& reload = weapon.reload;
    const int32_t idleFrom = reload.idleFrom != 0 ? reload.idleFrom : weapon.FirstIdle();
    if (frame < idleFrom || frame > weapon.idleLast) return;
    // With 7 of 10 rounds it loads only on request; unasked, it waits until the magazine is empty.
    const bool wants = record.reloadRequested ? rounds < item->magazineSize : rounds == 0 && reserve != 0;
    // Cleared only once an idle frame is reached, so a request made while firing is kept until
    // then.
    record.reloadRequested = false;
    if (!wants) return;
    frame = reload.first;
    SetState(WeaponState::Reloading);
    // The rounds are in from the start of the loading frames, not from their end.
    Fill();
    if (reload.sound != 0) Sound().Play(reload.sound, &player);
}

void HeldWeapon::GiveWay() {
    // Spaces out the sound: after one at 12.0 the next comes at 13.0 at the earliest, though the
    // change of weapon is requested each time.
    if (Level().levelTime >= player.vitals.painUntil) {
        Sound().Play(WeaponSound::Empty, &player);
        player.vitals.painUntil = Level().levelTime + 1;
    }
    RequestBestWeapon(player);
}

bool HeldWeapon::StopUnderWater() {
    if (player.liquid.level < LiquidLevel::Waist) return false;
    if (State() == WeaponState::Firing) Rest();
    return true;
}

Vector3 HeldWeapon::PlaceOfMuzzle(Vector3 muzzle, const Axes& aim) const {
    muzzle.z += static_cast<float>(player.eyeHeight);
    return GameMath::OffsetByAxes(player.position, muzzle, aim.forward, aim.right);
}

void HeldWeapon::KickView(Vector3 forward, float back, float pitch) {
    record.weaponKick.origin = forward * -back;
    record.weaponKick.angles.x = -pitch;
}

void HeldWeapon::Flash(float light, int32_t sound, float distance) {
    if (sound != 0) Sound().PlayAt(sound, player.position, {.distance = distance});
    if (light != 0) ShowEffect(Effect::WeaponFlash{player.position, light, weapon.kick});
}

void HeldWeapon::Alarm() {
    MakeNoise(player, NoiseOf::Shot);
    record.lastShotNoisy = true;
}

void HeldWeapon::ThrowOutCase(int32_t kind) {
    if (auto* piece = World().Create<EjectedCase>(kind)) piece->Launch(player);
}

void HeldWeapon::FinishShot() {
    Take();
    if (!IsStillHeld() || rounds != 0) return;
    // The idle frame set below matters to this request, as LoadWhenIdle acts on idle frames alone.
    if (reserve == 0) RequestBestWeapon(player);
    else record.reloadRequested = true;
    frame = weapon.FirstIdle();
}

void HeldWeapon::FireLauncher(void (*launch)(HeldWeapon&, const Axes&)) {
    // Any fire frame after the first only closes the cycle, asking for a reload if the magazine is
    // empty and there is a reserve.
    if (frame != weapon.FirstFire()) {
        if (reserve != 0 && rounds == 0) record.reloadRequested = true;
        frame = weapon.FirstIdle();
        return;
    }
    if (StopUnderWater()) return;
    launch(*this, GameMath::AnglesToAxes(record.lookAngles));
    Alarm();
    ++frame;
    Take();
    if (!IsEmpty()) return;
    RequestBestWeapon(player);
    frame = weapon.FirstIdle();
}
