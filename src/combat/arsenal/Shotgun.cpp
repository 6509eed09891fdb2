/*
 * Fires pellets and loads the shotgun in passes that can be broken off. Fire shoots or finds the
 * gun empty and starts loading. From then on the reloadRequested flag makes Think call
 * GoOnLoading, which puts in a round at the end of each pass and repeats it or stops. StartLoading
 * and StopLoading change flag, state and frame together, so that the three agree.
 */
#include "assets/settings/FightSettings.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"

// A spread of pellets. It is loaded round by round, until it is full or the player has to shoot.

namespace {

constexpr int32_t FirstShot = 6, KickEnd = 9;
constexpr int32_t LoadingStart = 17;
constexpr int32_t LoadingPass = 21; // where a pass begins again for the next round
constexpr int32_t RoundIn = 29;

void StartLoading(HeldWeapon& held) {
    held.record.reloadRequested = true;
    held.SetState(WeaponState::WeaponDriven);
    held.frame = LoadingStart;
}

void StopLoading(HeldWeapon& held, WeaponState state, int32_t frame) {
    // With the flag cleared, Think no longer calls GoOnLoading, and a gun left on RoundIn isn't
    // given a further round.
    held.record.reloadRequested = false;
    held.SetState(state);
    held.frame = frame;
}

void GoOnLoading(HeldWeapon& held) {
    const int32_t firstIdle = held.weapon.FirstIdle();
    bool isIdle = held.frame >= firstIdle && held.frame <= held.weapon.idleLast;
    // One round is enough to break off the loading for a shot. An empty gun goes on loading even
    // while the trigger is held.
    if (held.IsAttackHeld() && held.rounds >= 1 && held.State() != WeaponState::Firing) {
        StopLoading(held, WeaponState::Ready, firstIdle);
    } else if (held.record.carried.requestedWeapon) {
        StopLoading(held, WeaponState::Deactivating, firstIdle);
    } else if (held.frame == RoundIn) {
        // Tested before LoadOne changes the count, then used again below. With room for two rounds
        // and two in reserve, the frames run from 17 to 29, go back to 21, reach 29 again and then
        // play out.
        bool canLoad = held.rounds < held.item->magazineSize && held.reserve != 0;
        if (canLoad) held.LoadOne();
        if (canLoad && held.rounds < held.item->magazineSize) held.frame = LoadingPass;
        else StopLoading(held, WeaponState::Reloading, RoundIn);
    } else if (isIdle && held.rounds < held.item->magazineSize && held.reserve != 0) {
        // A reload asked for while the gun was idle begins here, with the flag already set.
        held.SetState(WeaponState::WeaponDriven);
        held.frame = LoadingStart;
    }
}

void FirePellets(HeldWeapon& held) {
    if (held.StopUnderWater()) return;
    const Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    const bool isClassic = FightOptions().classicRules;
    // If all of them hit, the classic rules give 6 times 8, or 48, and the others 12 times 5, or
    // 60.
    Shots().FirePellets(held.player, held.PlaceOfMuzzle({0, 0, -2}, aim), aim.forward,
                        {.damage = isClassic ? 8 : 5,
                         .knockback = 50,
                         .spread = isClassic ? Spread{500, 500} : Spread{600, 420},
                         .cause = DamageCause::ShotgunShot,
                         .style = ShotStyle::Shotgun},
                        isClassic ? 6 : 12);
    held.record.weaponKick.origin = aim.forward * -2;
    held.Flash(500, WeaponSound::Shotgun, 300);
    Sound().PlayAt(WeaponSound::Pump, held.player.position, {.distance = 190, .delay = 0.2f});
    ShowEffect(Effect::HeldWeaponFire{HeldFire::Shotgun});
    held.Alarm();
    held.Take();
    // The frame belongs to the shotgun only while it is still in hand.
    if (held.IsStillHeld()) ++held.frame;
    held.ThrowOutCase(Kinds::ShotgunCase);
}

void Fire(HeldWeapon& held) {
    if (held.frame == FirstShot) {
        // The trigger can be pulled on an empty gun, which then loads instead of shooting.
        if (held.rounds == 0) StartLoading(held);
        else FirePellets(held);
    } else if (held.rounds != 0) {
        // The second fire frame, 16, comes just before the loading frames. Going to idle here
        // keeps a gun with rounds left out of them.
        held.frame = held.weapon.FirstIdle();
    } else if (held.reserve != 0) {
        StartLoading(held);
    } else {
        held.GiveWay();
    }
}

void Think(HeldWeapon& held) {
    if (held.frame >= FirstShot && held.frame <= KickEnd) held.record.weaponKick.angles.x = -12;

    if (held.State() != WeaponState::Deactivating) {
        if (held.record.reloadRequested) {
            // Has to run before RunFrames, which might otherwise move the gun past RoundIn before
            // its round is put in.
            GoOnLoading(held);
        } else if (held.rounds == 0 && !held.IsAttackHeld()) {
            // With the trigger held, an empty gun is left to Fire.
            StartLoading(held);
            if (held.reserve == 0) {
                held.GiveWay();
                // Undoes StartLoading when there is nothing to load. It comes after GiveWay, so
                // Ready and the idle frame are what remain.
                StopLoading(held, WeaponState::Ready, held.weapon.FirstIdle());
            }
        }
    }
    // Comes after GoOnLoading, which may just have set this frame, so a repeated pass is heard as
    // well.
    if (held.frame == LoadingPass) Sound().Play(WeaponSound::LoadShell, &held.player, {.distance = 190});
    RunFrames(held);
}

} // namespace

// Loading lies within the fire stretch, which ends at 32, so the frames after RoundIn close the
// gun's loading before idle begins.
extern constinit const WeaponDef ShotgunInHand{.activateLast = 5,
                                               .fireLast = 32,
                                               .idleLast = 40,
                                               .deactivateLast = 45,
                                               .fireFrames = {FirstShot, 16},
                                               .reload = {.first = LoadingStart},
                                               .fire = Fire,
                                               .think = Think,
                                               .partCount = 2,
                                               .kick = 1.8f,
                                               .painChance = 0.2f};
