/*
 * Drives the pistol by the frame its model is on. Fire acts on two frames: on the first it shoots,
 * on the second it goes back to idle or, with nothing loaded, begins a reload. Think runs the
 * frames and then fits the loading hand and the sounds to the frame that came out. Both steer by
 * the frame number in HeldWeapon, and the definition at the end hands them to the weapon system.
 */
#include "assets/settings/FightSettings.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "world/sound/SoundSystem.h"

// Ten rounds, one bullet for each pull of the trigger.

namespace {

namespace Frame {
// Fire leaves RecoilEnd by adding one and so lands on MagazineOut. These two have to stay
// neighbours.
enum : int32_t { Raised = 1, Shot = 6, RecoilEnd = 10, MagazineOut = 11, Slide = 18, HandComes = 21, HandGoes = 26 };
} // namespace Frame

void FireRound(HeldWeapon& held) {
    const Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    const bool isClassic = FightOptions().classicRules;
    const bool isStrong = held.Carries(ItemIndex::LongBarrel);
    held.KickView(aim.forward, 2, 4);
    // A long barrel doubles the damage, from 10 to 20 under the classic rules and from 17 to 34
    // otherwise. The classic spread is about three times as wide.
    Shots().FireBullet(held.player, held.PlaceOfMuzzle({}, aim), aim.forward,
                       {.damage = (isClassic ? 10 : 17) * (isStrong ? 2 : 1),
                        .knockback = 2,
                        .spread = isClassic ? Spread{300, 500} : Spread{99, 165},
                        .cause = DamageCause::PistolShot,
                        .style = ShotStyle::Pistol});
    if (isStrong) held.Flash(500, WeaponSound::LongBarrel, 300);
    else held.Flash(400, WeaponSound::Pistol, 300);
    held.Alarm();
    held.Take();
}

void Fire(HeldWeapon& held) {
    if (held.StopUnderWater()) return;
    if (held.frame == Frame::Shot) {
        // The snapshot keeps the frame of the shot, 6. The next line moves on to 7, or to 8 with a
        // hair trigger, and the effect is given that later frame.
        held.player.renderSnapshot.heldFrame = held.frame;
        held.frame += held.Carries(ItemIndex::HairTrigger) ? 2 : 1;
        ShowEffect(Effect::HeldWeaponFire{held.Carries(ItemIndex::LongBarrel) ? HeldFire::LongBarrel : HeldFire::Pistol,
                                          held.frame});
        FireRound(held);
        held.ThrowOutCase(Kinds::PistolCase);
    } else if (held.rounds != 0) {
        held.frame = held.weapon.FirstIdle();
    } else {
        // The frame moves on whether or not Fill found bullets. Rounds still at zero afterwards
        // mean there were none to load.
        held.Fill();
        ++held.frame;
        if (held.rounds == 0) held.GiveWay();
    }
}

void Think(HeldWeapon& held) {
    held.LoadWhenIdle();
    RunFrames(held);
    // The pistol may have left the player's hand during RunFrames, and the parts and sounds below
    // are only for a weapon that is still held.
    if (!held.IsStillHeld()) return;

    // Goes from 21 straight to 26 and leaves out the frames between. It comes before the test for
    // the hand, so the hand still shows on 26.
    if (held.Carries(ItemIndex::QuickLoader) && held.frame == Frame::HandComes) held.frame = Frame::HandGoes;
    const bool showsHand = held.frame >= Frame::HandComes && held.frame <= Frame::HandGoes;
    held.record.viewState.heldParts[1].Show(showsHand);
    if (held.frame == Frame::Raised) Sound().Play(WeaponSound::Raise, &held.player);
    if (held.frame == Frame::MagazineOut) Sound().Play(WeaponSound::Magazine, &held.player);
    if (held.frame == Frame::Slide) Sound().Play(WeaponSound::Slide, &held.player);
}

} // namespace

// A const at namespace scope is private to its file unless it is declared extern. The stretch up
// to fireLast holds the shot and the reload, which begins on the frame where the recoil ends.
extern constinit const WeaponDef PistolInHand{.activateLast = 5,
                                              .fireLast = 28,
                                              .idleLast = 44,
                                              .deactivateLast = 49,
                                              .fireFrames = {Frame::Shot, Frame::RecoilEnd},
                                              .reload = {.first = Frame::RecoilEnd, .idleFrom = 28},
                                              .fire = Fire,
                                              .think = Think,
                                              .partCount = 4,
                                              .upgradeItem = ItemIndex::LongBarrel,
                                              .painChance = 0.25f,
                                              .isHandgun = true};
