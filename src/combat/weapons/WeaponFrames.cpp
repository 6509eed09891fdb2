#include "assets/sounds/WeaponSounds.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "foundation/GameMath.h"
#include "world/sound/SoundSystem.h"

// The frames of the weapon in hand: raised, idle, firing, reloading, lowered.

void WeaponSystem::ThinkWeapon(Character& player) {
    PlayerClient& client = player.Client();
    PlayerPersistent& carried = client.persistent;
    if (client.nextWeaponThink > Level().levelTime) return;
    client.nextWeaponThink = Level().levelTime + 0.1f;
    player.renderFlags &= ~RenderFlag::Firing;

    if (!player.IsAlive()) {
        carried.newWeapon = nullptr;
        ChangeWeapon(player);
        return;
    }
    if (Level().isInn) return;
    if (!carried.weapon) {
        bool attacks = (client.buttons | client.latchedButtons) & UserButton::Attack;
        if (!carried.holsteredWeapon || !attacks) return;
        client.latchedButtons &= ~UserButton::Attack; // this press only draws
        carried.newWeapon = std::exchange(carried.holsteredWeapon, nullptr);
        ChangeWeapon(player);
        return;
    }
    Vector3 angles = client.kickAngles, origin = client.kickOrigin;
    carried.weapon->WeaponThink(player);
    if (!Identical(angles, client.kickAngles) || !Identical(origin, client.kickOrigin))
        client.weaponKickTime = Level().levelTime + 0.3f;
}

void WeaponSystem::ClickEmpty(Character& player) {
    if (Level().levelTime < player.painDebounceUntil) return;
    Sound().Play(WeaponSound::Empty, &player);
    player.painDebounceUntil = Level().levelTime + 1;
}

namespace {

void AdvanceUntil(HeldWeapon& gun, int32_t lastFrame, int32_t idleFrame) {
    if (gun.frame == lastFrame) gun.EndAttack(idleFrame);
    else ++gun.frame;
}

bool Holds(const WeaponRow& row, int32_t frame) {
    for (int32_t pause : row.pauseFrames)
        if (pause != 0 && pause == frame && Random().RandomBits15(15) != 0) return true;
    return false;
}

} // namespace

void WeaponSystem::RunWeaponFrames(Character& player, const WeaponRow& row, FireStep fireStep) {
    HeldWeapon gun(player);
    switch (gun.State()) {
    case WeaponState::AlternateReload: return AdvanceUntil(gun, row.reload.endFrame, row.FirstIdle());
    case WeaponState::Reloading: return AdvanceUntil(gun, row.fireLast, row.FirstIdle());
    case WeaponState::Activating: return AdvanceUntil(gun, row.activateLast, row.FirstIdle());
    case WeaponState::WeaponDriven: ++gun.frame; return;
    case WeaponState::Deactivating: return Lower(gun, row);
    default: break;
    }

    if (gun.client.persistent.newWeapon) {
        gun.client.reloadRequested = false;
        gun.SetState(WeaponState::Deactivating);
        gun.frame = row.idleLast + 1;
        return;
    }
    if (gun.State() == WeaponState::Ready) {
        if (gun.IsAttackHeld()) {
            gun.PullTrigger();
            if (!gun.CanFire()) {
                ClickEmpty(player);
                SwitchToBestWeapon(player);
                return;
            }
            gun.frame = row.FirstFire();
            gun.SetState(WeaponState::Firing);
        } else {
            if (gun.frame == row.idleLast) gun.frame = row.FirstIdle();
            else if (!Holds(row, gun.frame)) ++gun.frame;
            return;
        }
    }
    if (gun.State() == WeaponState::Firing) RunFireFrame(gun, row, fireStep);
}

void WeaponSystem::Lower(HeldWeapon& gun, const WeaponRow& row) {
    const bool isThrownAway = row.thrownAwayFirst != 0 && !gun.Carries(row.item);
    const bool isDown = gun.frame == row.deactivateLast || (!isThrownAway && gun.frame + 1 == row.thrownAwayFirst);
    if (isDown) ChangeWeapon(gun.player);
    else if (!isThrownAway && gun.frame <= row.idleLast) gun.frame = row.idleLast + 1;
    else ++gun.frame;
}

void WeaponSystem::RunFireFrame(HeldWeapon& gun, const WeaponRow& row, FireStep fireStep) {
    bool isFireFrame =
        gun.frame != 0 && std::find(row.fireFrames.begin(), row.fireFrames.end(), gun.frame) != row.fireFrames.end();
    if (isFireFrame) (this->*fireStep)(gun);
    else ++gun.frame;
    if (!gun.IsStillHeld()) return;

    constexpr int32_t afterFirstBlow = 9;
    bool strikes = row.item == ItemIndex::Pipe || row.item == ItemIndex::Knife;
    if (strikes && gun.frame == afterFirstBlow) {
        if (gun.IsAttackHeld()) gun.PullTrigger();
        else gun.frame = row.FirstIdle();
    }
    if (gun.frame == row.FirstIdle()) gun.SetState(WeaponState::Ready);
}

void WeaponSystem::ReloadWhenIdle(HeldWeapon& gun, const ReloadRow& row) {
    if (gun.State() == WeaponState::Deactivating) return;
    bool isIdle = gun.frame >= row.firstFrame && gun.frame <= row.lastFrame;
    bool wants = gun.client.reloadRequested ? gun.rounds < gun.item->magazineSize : gun.rounds == 0 && gun.reserve != 0;
    if (isIdle && wants) {
        gun.frame = row.startFrame;
        gun.SetState(row.state);
        gun.Fill(gun.item->magazineSize);
        if (row.sound != 0) Sound().Play(row.sound, &gun.player);
    }
    if (isIdle) gun.client.reloadRequested = false;
}

void WeaponSystem::RunMagazineWeapon(Character& player, const WeaponRow& row, FireStep fireStep) {
    HeldWeapon gun(player);
    if (gun.IsEmpty() && gun.State() != WeaponState::Deactivating) {
        ClickEmpty(player);
        SwitchToBestWeapon(player);
    } else {
        ReloadWhenIdle(gun, row.reload);
    }
    RunWeaponFrames(player, row, fireStep);
}

bool WeaponSystem::StopUnderWater(HeldWeapon& gun, int32_t idleFrame) {
    if (gun.player.liquidLevel < 2) return false;
    if (gun.State() == WeaponState::Firing) gun.EndAttack(idleFrame);
    return true;
}

void WeaponSystem::TakeRound(HeldWeapon& gun, int32_t idleFrame) {
    gun.Take();
    if (!gun.IsStillHeld() || gun.rounds != 0) return;
    if (gun.reserve == 0) SwitchToBestWeapon(gun.player);
    else gun.client.reloadRequested = true;
    gun.frame = idleFrame;
}
