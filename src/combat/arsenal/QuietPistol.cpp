/*
 * Runs a pistol whose count in the inventory is its remaining wear, less by one for each shot.
 * Fire shoots, reloads or, after the last use, sends the frames on to the throwing away. Think
 * shows the parts, then either lets go of a worn pistol or loads it when idle, and runs the frames
 * last. LetGo picks the next weapon and starts the putting away.
 */
#include "assets/sounds/WeaponSounds.h"
#include "combat/items/ItemTable.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "world/sound/SoundSystem.h"

// Loaded with the pistol's bullets, and heard by nobody. It wears out and is thrown away.

namespace {

namespace Frame {
enum : int32_t {
    Raised = 1,
    HandGoes = 20,
    Shot = 21,
    RecoilEnd = 25,
    HandLoads = 26,
    MagazineIn = 38,
    HandLoadsLast = 42,
    Loaded = 43,
    // Shares its number with Loaded, as both lead on to ThrowAway. Fire decides there, by the uses
    // left, whether the pistol stays.
    Worn = 43, // after its last shot
    ThrowAway = 44
};
} // namespace Frame

// The hand shows before frame 20 and again from 26 to 42, the magazine from 26 to 38. On frame 40,
// for example, the hand is there without the magazine.
void ShowParts(HeldWeapon& held) {
    const int32_t frame = held.frame;
    const bool isPutAway = held.record.carried.holsteredWeapon;
    const bool showsHand = frame < Frame::HandGoes || (frame >= Frame::HandLoads && frame <= Frame::HandLoadsLast);
    const bool showsMagazine = frame >= Frame::HandLoads && frame <= Frame::MagazineIn;
    ModelSlots& parts = held.record.viewState.heldParts;
    // Part 2 is only ever hidden here, while parts 1 and 3 are set either way each time.
    if (isPutAway) parts[2].Hide();
    parts[1].Show(showsHand && !isPutAway);
    parts[3].Show(showsMagazine && !isPutAway);
}

void FireRound(HeldWeapon& held) {
    const Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    held.KickView(aim.forward, 2, 4);
    Shots().FireBullet(held.player, held.PlaceOfMuzzle({}, aim), aim.forward,
                       {.damage = held.Carries(ItemIndex::LongBarrel) ? 20 : 10,
                        .knockback = 2,
                        .spread = {300, 500},
                        .cause = DamageCause::QuietPistolShot,
                        .style = ShotStyle::QuietPistol,
                        .isQuiet = true});
    held.Flash(250, WeaponSound::QuietPistol);
    held.Take();
    if (!held.IsStillHeld()) return;
    // Asked after Take, so that the shot just fired counts.
    if (held.IsEmpty()) held.GiveWay();
    held.record.lastShotNoisy = false;
}

void Fire(HeldWeapon& held) {
    if (held.StopUnderWater()) return;
    // A reference into the inventory, so the countdown below changes what the player carries.
    int32_t& usesLeft = held.record.carried.inventory[ItemIndex::QuietPistol];
    switch (held.frame) {
    case Frame::Shot:
        held.frame += held.Carries(ItemIndex::HairTrigger) ? 2 : 1;
        FireRound(held);
        // When the shot has cost the player his hold on the pistol, no case is thrown and no use
        // is counted.
        if (!held.IsStillHeld()) return;
        held.ThrowOutCase(Kinds::PistolCase);
        // Overrides the step made above: the last shot goes to 43 instead of 22 or 23 and skips
        // the reload.
        if (--usesLeft == 0) held.frame = Frame::Worn;
        return;
    case Frame::RecoilEnd:
        if (held.rounds != 0) {
            held.frame = held.weapon.FirstIdle();
            return;
        }
        held.Fill();
        ++held.frame;
        // Played here because the frame has just gone from 25 to 26, and Think has no sound for
        // that frame.
        Sound().Play(WeaponSound::Magazine, &held.player);
        if (held.rounds == 0) held.GiveWay();
        return;
    // With no uses left the frame goes on to 45 and so towards fireLast, where Think lets go.
    case Frame::ThrowAway: held.frame = usesLeft != 0 ? held.weapon.FirstIdle() : held.frame + 1; return;
    }
}

void LetGo(HeldWeapon& held) {
    PlayerBelongings& carried = held.record.carried;
    // The ordinary pistol takes the same bullets, so it comes first if the player has both it and
    // something to load.
    if (held.Carries(ItemIndex::Bullets) && held.Carries(ItemIndex::Pistol))
        carried.requestedWeapon = ItemTable::Find(ItemIndex::Pistol);
    else RequestBestWeapon(held.player);
    // The pistol is gone for good, so it must not stay noted as the weapon to take out again.
    if (carried.holsteredWeapon == held.item) carried.holsteredWeapon = nullptr;
    // Starts at 71, inside the stretch that ends with deactivateLast.
    held.frame = held.weapon.thrownAwayFirst;
    held.SetState(WeaponState::Deactivating);
}

void Think(HeldWeapon& held) {
    ShowParts(held);
    // Also when he travelled, or saved, while he threw it away.
    const bool isAtEnd = held.frame == held.weapon.fireLast || held.State() == WeaponState::Activating;
    // Loading is left out once the pistol is let go, since LetGo has already set the frame and the
    // state.
    if (isAtEnd && !held.Carries(ItemIndex::QuietPistol)) LetGo(held);
    else held.LoadWhenIdle();
    RunFrames(held);
    if (held.frame == Frame::Raised) Sound().Play(WeaponSound::RaiseSpare, &held.player);
}

} // namespace

extern constinit const WeaponDef QuietPistolInHand{.activateLast = 20,
                                                   .fireLast = 49,
                                                   .idleLast = 65,
                                                   .deactivateLast = 75,
                                                   .thrownAwayFirst = 71,
                                                   .fireFrames = {Frame::Shot, Frame::RecoilEnd, Frame::ThrowAway},
                                                   .reload = {.first = Frame::RecoilEnd, .last = Frame::Loaded},
                                                   .fire = Fire,
                                                   .think = Think,
                                                   .partCount = 4,
                                                   .upgradeItem = ItemIndex::LongBarrel,
                                                   .kick = 0.6f,
                                                   .painChance = 0.15f,
                                                   .isHandgun = true};
