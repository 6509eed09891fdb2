/*
 * Drives the weapon in hand as a state machine over numbered frames. ThinkWeapon limits the pace
 * and calls the weapon's own think; RunWeaponFrames and RunMagazineWeapon then move the frame on
 * according to the state and the weapon's row. A request in newWeapon turns into lowering, and at
 * the end of lowering ChangeWeapon swaps the weapons. Reloading borrows frames from the firing
 * range, so the state and not the frame alone decides whether a shot is fired.
 */
#include "assets/sounds/WeaponSounds.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/sound/SoundSystem.h"

// The frames of the weapon in hand: raised, idle, firing, reloading, lowered.

void WeaponSystem::ThinkWeapon(Character& player) {
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    if (record.nextWeaponThink > Level().levelTime) return;
    record.nextWeaponThink = Level().levelTime + 0.1f;
    // Cleared at each think, so the flag shows a shot for one think unless it is set again.
    player.renderFlags &= ~RenderFlag::Firing;

    // The dead lose the weapon at once, without the frames for lowering it.
    if (!player.IsAlive()) {
        carried.newWeapon = nullptr;
        ChangeWeapon(player);
        return;
    }
    if (Level().isInn) return;
    if (!carried.weapon) {
        bool attacks = (record.buttons | record.latchedButtons) & UserButton::Attack;
        if (!carried.holsteredWeapon || !attacks) return;
        record.latchedButtons &= ~UserButton::Attack; // this press only draws
        carried.newWeapon = std::exchange(carried.holsteredWeapon, nullptr);
        ChangeWeapon(player);
        return;
    }
    // Copied before the think, which may change the kick; only a difference afterwards starts the
    // 0.3 seconds.
    Vector3 angles = record.kickAngles, origin = record.kickOrigin;
    carried.weapon->WeaponThink(player);
    if (!Identical(angles, record.kickAngles) || !Identical(origin, record.kickOrigin))
        record.weaponKickTime = Level().levelTime + 0.3f;
}

// At most one click a second, although an empty weapon may ask for it at every think. The timer is
// the player's painDebounceUntil, so anything else that sets it silences the click too.
void WeaponSystem::ClickEmpty(Character& player) {
    if (Level().levelTime < player.painDebounceUntil) return;
    Sound().Play(WeaponSound::Empty, &player);
    player.painDebounceUntil = Level().levelTime + 1;
}

namespace {

// The test is for equality, so the frame must enter the range at or below lastFrame. The pipe
// rises from 0 to 5 in five thinks, and the sixth ends the state with idle frame 14.
void AdvanceUntil(HeldWeapon& held, int32_t lastFrame, int32_t idleFrame) {
    if (held.frame == lastFrame) held.EndAttack(idleFrame);
    else ++held.frame;
}

bool Holds(const WeaponRow& row, int32_t frame) {
    for (int32_t pause : row.pauseFrames)
        if (pause != 0 && pause == frame && Random().RandomBits(15) != 0) return true;
    return false;
}

} // namespace

void WeaponSystem::RunWeaponFrames(Character& player, const WeaponRow& row, FireStep fireStep) {
    HeldWeapon held(player);
    // These states return before the request is looked at, so raising and reloading finish first.
    // From Ready or Firing a request starts the lowering at once.
    switch (held.State()) {
    case WeaponState::AlternateReload: return AdvanceUntil(held, row.reload.endFrame, row.FirstIdle());
    case WeaponState::Reloading: return AdvanceUntil(held, row.fireLast, row.FirstIdle());
    case WeaponState::Activating: return AdvanceUntil(held, row.activateLast, row.FirstIdle());
    case WeaponState::WeaponDriven: ++held.frame; return;
    case WeaponState::Deactivating: return Lower(held, row);
    default: break;
    }

    if (held.record.carried.newWeapon) {
        held.record.reloadRequested = false;
        held.SetState(WeaponState::Deactivating);
        held.frame = row.idleLast + 1;
        return;
    }
    if (held.State() == WeaponState::Ready) {
        if (held.IsAttackHeld()) {
            held.PullTrigger();
            if (!held.CanFire()) {
                ClickEmpty(player);
                SwitchToBestWeapon(player);
                return;
            }
            // Falls through to RunFireFrame in the same think. The pistol's first firing frame, 6,
            // is also a fire frame, so it shoots without delay.
            held.frame = row.FirstFire();
            held.SetState(WeaponState::Firing);
        } else {
            if (held.frame == row.idleLast) held.frame = row.FirstIdle();
            else if (!Holds(row, held.frame)) ++held.frame;
            return;
        }
    }
    if (held.State() == WeaponState::Firing) RunFireFrame(held, row, fireStep);
}

// A weapon that is still carried is down just before thrownAwayFirst; one that is used up plays on
// to deactivateLast. Without such a range the pipe goes from 32 to 36 and is then swapped.
void WeaponSystem::Lower(HeldWeapon& held, const WeaponRow& row) {
    const bool isThrownAway = row.thrownAwayFirst != 0 && !held.Carries(row.item);
    const bool isDown = held.frame == row.deactivateLast || (!isThrownAway && held.frame + 1 == row.thrownAwayFirst);
    if (isDown) ChangeWeapon(held.player);
    else if (!isThrownAway && held.frame <= row.idleLast) held.frame = row.idleLast + 1;
    else ++held.frame;
}

void WeaponSystem::RunFireFrame(HeldWeapon& held, const WeaponRow& row, FireStep fireStep) {
    bool isFireFrame =
        held.frame != 0 && std::find(row.fireFrames.begin(), row.fireFrames.end(), held.frame) != row.fireFrames.end();
    // The frame isn't advanced here on a fire frame: the fire step has to do that, or it would run
    // again at the next think.
    if (isFireFrame) (this->*fireStep)(held);
    else ++held.frame;
    // The fire step can take the weapon out of the hand, and then its frame and state must be left
    // alone.
    if (!held.IsStillHeld()) return;

    constexpr int32_t afterFirstBlow = 9;
    bool strikes = row.item == ItemIndex::Pipe || row.item == ItemIndex::Knife;
    // The blows fall on frames 8 and 11. At 9 a held trigger goes on to the second blow, and a
    // released one skips to idle frame 14.
    if (strikes && held.frame == afterFirstBlow) {
        if (held.IsAttackHeld()) held.PullTrigger();
        else held.frame = row.FirstIdle();
    }
    if (held.frame == row.FirstIdle()) held.SetState(WeaponState::Ready);
}

void WeaponSystem::ReloadWhenIdle(HeldWeapon& held, const ReloadRow& row) {
    if (held.State() == WeaponState::Deactivating) return;
    bool isIdle = held.frame >= row.firstFrame && held.frame <= row.lastFrame;
    // A requested reload needs only a gap in the magazine; an unrequested one waits until it is
    // empty and there is a reserve.
    bool wants =
        held.record.reloadRequested ? held.rounds < held.item->magazineSize : held.rounds == 0 && held.reserve != 0;
    if (isIdle && wants) {
        // The pistol starts at frame 10, which is also a fire frame, but fires nothing because the
        // state is no longer Firing. It runs on to 28 and then idles.
        held.frame = row.startFrame;
        held.SetState(row.state);
        held.Fill(held.item->magazineSize);
        if (row.sound != 0) Sound().Play(row.sound, &held.player);
    }
    // A request made outside the idle frames is kept until they come; within them it is dropped,
    // even if the magazine was full.
    if (isIdle) held.record.reloadRequested = false;
}

void WeaponSystem::RunMagazineWeapon(Character& player, const WeaponRow& row, FireStep fireStep) {
    HeldWeapon held(player);
    // Lowering is left out, or every think of it would click and replace the request.
    if (held.IsEmpty() && held.State() != WeaponState::Deactivating) {
        ClickEmpty(player);
        SwitchToBestWeapon(player);
    } else {
        // Must come before RunWeaponFrames, which advances the new state and frame in this same
        // think.
        ReloadWhenIdle(held, row.reload);
    }
    RunWeaponFrames(player, row, fireStep);
}

bool WeaponSystem::StopUnderWater(HeldWeapon& held, int32_t idleFrame) {
    if (held.player.liquidLevel < LiquidLevel::Waist) return false;
    if (held.State() == WeaponState::Firing) held.EndAttack(idleFrame);
    return true;
}

// When the last round is gone, a remaining reserve leads to a reload request, which ReloadWhenIdle
// picks up once the frame is idle; otherwise another weapon is requested.
void WeaponSystem::TakeRound(HeldWeapon& held, int32_t idleFrame) {
    held.Take();
    if (!held.IsStillHeld() || held.rounds != 0) return;
    if (held.reserve == 0) SwitchToBestWeapon(held.player);
    else held.record.reloadRequested = true;
    held.frame = idleFrame;
}
