/*
 * Keeps a stream of fire going while the trigger is held and the reserve lasts. Fire runs on each
 * frame from 6 to 13 and moves the frame on itself, so it must set the frame on every way out.
 * Water, a released trigger and an empty reserve all end in StopStream, which also takes the
 * Firing flag off the player.
 */
#include "assets/settings/FightSettings.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/GameState.h"

// A short stream of fire, straight from the tank.

namespace {

constexpr int32_t LoopStart = 6; // the stream repeats the frames from here to the last fire frame

void StopStream(HeldWeapon& held, int32_t frame) {
    held.frame = frame;
    held.player.drawn.flags &= ~DrawFlag::Firing;
}

void Fire(HeldWeapon& held) {
    const int32_t idle = held.weapon.FirstIdle();
    if (held.StopUnderWater()) return StopStream(held, held.frame);
    if (!held.IsAttackHeld()) {
        Sound().Play(WeaponSound::FlamesEnd, &held.player);
        return StopStream(held, idle);
    }
    // After 13 comes the first idle frame, 14, which is turned back to 6 while the trigger is
    // held.
    if (++held.frame == idle) held.frame = LoopStart;
    if (held.reserve < 1) {
        held.GiveWay();
        return StopStream(held, LoopStart);
    }
    const Axes aim = GameMath::AnglesToAxes(held.record.lookAngles + held.record.weaponKick.angles);
    Shots().SprayFire(held.player, aim.forward, FightOptions().classicRules ? 2 : 8);
    held.Alarm();
    held.player.drawn.flags |= DrawFlag::Firing;
    Sound().Play(WeaponSound::Flames[held.frame % std::size(WeaponSound::Flames)], &held.player);
    // A shot may cost more than is left, and the reserve then stops at 0 instead of going below.
    held.reserve = std::max(held.reserve - held.item->roundsOfShot, 0);
}

} // namespace

// The fire frames must cover the whole loop: on a frame missing from them, Fire wouldn't run to
// keep the stream up.
extern constinit const WeaponDef FlamethrowerInHand{.activateLast = 5,
                                                    .fireLast = 13,
                                                    .idleLast = 25,
                                                    .deactivateLast = 31,
                                                    .pauseFrames = {18, 24},
                                                    .fireFrames = {LoopStart, 7, 8, 9, 10, 11, 12, 13},
                                                    .fire = Fire,
                                                    .partCount = 2,
                                                    .humSound = WeaponSound::PilotFlame,
                                                    .isAutomatic = true,
                                                    .isFeared = true};
