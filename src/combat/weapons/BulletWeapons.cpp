/*
 * Runs the weapons that fire single bullets, each through a frame function and a fire function.
 * The frame function hands the fire function on as a callback, which reads held.frame to tell
 * whether to shoot, end the recoil or load. A shot aims first, then sends the bullet, shows the
 * flash and takes the round. Shooting or switching can end the hold on the weapon, so IsStillHeld
 * is asked before more is done with it.
 */
#include "assets/SettingsRecord.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/items/ItemTable.h"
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

// Pistols, machine pistol and rifle, whose shots are single bullets.

namespace {

struct Muzzle {
    Vector3 start;
    Axes aim;
};

// Starts on the middle line of the view, without a shift to the side: with an eye height of 22 and
// belowEyes 1, the muzzle lies 21 above the player's position.
Muzzle AimFrom(const HeldWeapon& held, Vector3 angles, float belowEyes) {
    Axes aim = GameMath::AnglesToAxes(angles);
    Vector3 offset{0, 0, static_cast<float>(held.player.eyeHeight) - belowEyes};
    return {GameMath::OffsetByAxes(held.player.position, offset, aim.forward, aim.right), aim};
}

// Sets the kick and doesn't add to it, so quick shots don't pile up. With back 2 and pitch 4 the
// view goes 2 units against the aim and its pitch kick is -4.
void KickView(HeldWeapon& held, Vector3 forward, float back, float pitch) {
    held.record.kickOrigin = forward * -back;
    held.record.kickAngles.x = -pitch;
}

} // namespace

// --- Pistol: ten rounds, one bullet for each pull of the trigger.

namespace PistolFrame {
// Compared with held.frame for equality below, so a jump over one of these frames also leaves out
// what belongs to it.
enum : int32_t { Raised = 1, MagazineOut = 11, Slide = 18, HandComes = 21, HandGoes = 26 };
} // namespace PistolFrame

void WeaponSystem::PistolFrames(Character& player) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Pistol);
    HeldWeapon held(player);
    ReloadWhenIdle(held, row.reload);
    RunWeaponFrames(player, row, &WeaponSystem::FirePistol);
    // The frames just run may have brought another weapon into the hand, to which these frame
    // numbers don't apply.
    if (!held.IsStillHeld()) return;

    // The quick loader leaps from frame 21 to 26. The three sounds below belong to frames 1, 11
    // and 18, so none is lost, and the hand is still shown on 26.
    if (held.Carries(ItemIndex::QuickLoader) && held.frame == PistolFrame::HandComes)
        held.frame = PistolFrame::HandGoes;
    const bool showsHand = held.frame >= PistolFrame::HandComes && held.frame <= PistolFrame::HandGoes;
    held.record.viewState.heldParts[1].Show(showsHand);
    if (held.frame == PistolFrame::Raised) Sound().Play(WeaponSound::Raise, &player);
    if (held.frame == PistolFrame::MagazineOut) Sound().Play(WeaponSound::Magazine, &player);
    if (held.frame == PistolFrame::Slide) Sound().Play(WeaponSound::Slide, &player);
}

// The first fire frame shoots; on any other frame that calls this, the recoil is over and the
// magazine decides how to go on.
void WeaponSystem::FirePistol(HeldWeapon& held) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Pistol);
    if (StopUnderWater(held, row.FirstIdle())) return;
    if (held.frame == row.FirstFire()) {
        held.player.renderSnapshot.heldFrame = held.frame;
        bool skips = held.Carries(ItemIndex::HairTrigger);
        bool isStrong = held.Carries(ItemIndex::LongBarrel);
        // With the hair trigger the frame moves on by 2, which shortens the recoil by one frame.
        held.frame += skips ? 2 : 1;
        ShowEffect({.kind = EffectKind::HeldWeaponFire, .subKind = isStrong ? 2 : 1, .frame = held.frame});
        // The long barrel doubles the damage: 17 becomes 34, or 10 becomes 20 by the classic
        // rules.
        FirePistolRound(held, (Options().general.classicRules ? 10 : 17) * (isStrong ? 2 : 1));
        EjectPiece(held.player, Kinds::PistolCase);
        return;
    }
    if (held.rounds != 0) { // end of the recoil
        held.frame = row.FirstIdle();
        return;
    }
    // The magazine is empty here. If filling it brings rounds, the next frames show the loading;
    // if it is still at 0, there is nothing left to load and another weapon is chosen.
    held.Fill(held.item->magazineSize);
    ++held.frame;
    if (held.rounds != 0) return;
    ClickEmpty(held.player);
    SwitchToBestWeapon(held.player);
}

// The bullet follows lookAngles alone, so the kick set here doesn't turn it aside. Outside the
// classic rules the spread is about a third of the wide one: 99 for 300 and 165 for 500.
void WeaponSystem::FirePistolRound(HeldWeapon& held, int32_t damage) {
    Muzzle muzzle = AimFrom(held, held.record.lookAngles, 0);
    KickView(held, muzzle.aim.forward, 2, 4);
    bool isWide = Options().general.classicRules;
    bool isStrong = held.Carries(ItemIndex::LongBarrel);
    FireBullet(held.player, muzzle.start, muzzle.aim.forward,
               {.damage = damage,
                .knockback = 2,
                .spread = isWide ? Spread{300, 500} : Spread{99, 165},
                .cause = DamageCause::PistolShot,
                .style = ShotStyle::Pistol});
    ShowEffect({.kind = EffectKind::WeaponFlash,
                .position = held.player.position,
                .subKind = isStrong ? FlashOf::LongBarrel : FlashOf::Pistol});
    RecordShotNoise(held.player, ShotNoise::Shot);
    held.Take();
    held.record.lastShotNoisy = true;
}

// --- Quiet pistol: loaded with the same bullets. It wears out and is thrown away.

namespace QuietPistolFrame {
enum : int32_t {
    Raised = 1,
    HandGoes = 20,
    Shot = 21,
    RecoilEnd = 25,
    HandLoads = 26,
    MagazineIn = 38,
    HandLoadsLast = 42,
    Worn = 43, // after its last shot
    ThrowAway = 44
};
} // namespace QuietPistolFrame

namespace {

// The hand and the magazine have ranges of their own: on frame 30 both are shown, on frame 40 only
// the hand, on frame 22 neither. A holstered weapon hides both, whatever the frame.
void ShowQuietPistolParts(HeldWeapon& held) {
    using namespace QuietPistolFrame;
    const int32_t frame = held.frame;
    const bool isPutAway = held.record.carried.holsteredWeapon;
    const bool showsHand = frame < HandGoes || (frame >= HandLoads && frame <= HandLoadsLast);
    const bool showsMagazine = frame >= HandLoads && frame <= MagazineIn;
    ModelSlots& parts = held.record.viewState.heldParts;
    if (isPutAway) parts[2].Hide();
    parts[1].Show(showsHand && !isPutAway);
    parts[3].Show(showsMagazine && !isPutAway);
}

} // namespace

void WeaponSystem::QuietPistolFrames(Character& player) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::QuietPistol);
    HeldWeapon held(player);
    PlayerBelongings& carried = held.record.carried;
    ShowQuietPistolParts(held);
    // Being on the last fire frame with none left in the inventory is what tells a thrown pistol
    // from a lowered one. The next weapon is chosen before the state changes, and loading is
    // passed over.
    if (held.frame == row.fireLast && !held.Carries(ItemIndex::QuietPistol)) { // it has been thrown away
        if (held.Carries(ItemIndex::Bullets) && held.Carries(ItemIndex::Pistol))
            carried.newWeapon = ItemTable::Find(ItemIndex::Pistol);
        else SwitchToBestWeapon(player);
        // Otherwise the holster would still point to the pistol that is gone.
        if (carried.holsteredWeapon == held.item) carried.holsteredWeapon = nullptr;
        held.frame = row.thrownAwayFirst;
        held.SetState(WeaponState::Deactivating);
    } else {
        ReloadWhenIdle(held, row.reload);
    }
    RunWeaponFrames(player, row, &WeaponSystem::FireQuietPistol);
    if (held.frame == QuietPistolFrame::Raised) Sound().Play(WeaponSound::RaiseSpare, &player);
}

void WeaponSystem::FireQuietPistol(HeldWeapon& held) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::QuietPistol);
    if (StopUnderWater(held, row.FirstIdle())) return;
    // The inventory count of this weapon is its number of shots left, and being a reference, it is
    // lowered in place.
    int32_t& usesLeft = held.record.carried.inventory[ItemIndex::QuietPistol];
    switch (held.frame) {
    case QuietPistolFrame::Shot:
        held.frame += held.Carries(ItemIndex::HairTrigger) ? 2 : 1;
        FireQuietPistolRound(held, held.Carries(ItemIndex::LongBarrel) ? 20 : 10);
        // If the hold ended with the shot, no case flies out and no use is counted.
        if (!held.IsStillHeld()) return;
        EjectPiece(held.player, Kinds::PistolCase);
        // With one use left, this shot brings it to 0 and the frame jumps to 43, past the recoil
        // and the loading.
        if (--usesLeft == 0) held.frame = QuietPistolFrame::Worn;
        return;
    case QuietPistolFrame::RecoilEnd:
        if (held.rounds != 0) {
            held.frame = row.FirstIdle();
            return;
        }
        held.Fill(held.item->magazineSize);
        ++held.frame;
        Sound().Play(WeaponSound::Magazine, &held.player);
        if (held.rounds != 0) return;
        ClickEmpty(held.player);
        SwitchToBestWeapon(held.player);
        return;
    // The frames after loading lead here as well: a pistol with uses left goes back to idle, a
    // worn one goes on to frame 45.
    case QuietPistolFrame::ThrowAway: held.frame = usesLeft != 0 ? row.FirstIdle() : held.frame + 1; return;
    }
}

// Unlike the ordinary pistol, it keeps the spread of 300 and 500 under either set of rules, and it
// records no shot noise.
void WeaponSystem::FireQuietPistolRound(HeldWeapon& held, int32_t damage) {
    Muzzle muzzle = AimFrom(held, held.record.lookAngles, 0);
    KickView(held, muzzle.aim.forward, 2, 4);
    FireBullet(held.player, muzzle.start, muzzle.aim.forward,
               {.damage = damage,
                .knockback = 2,
                .spread = {300, 500},
                .cause = DamageCause::QuietPistolShot,
                .style = ShotStyle::QuietPistol});
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = FlashOf::QuietPistol});
    held.Take();
    if (!held.IsStillHeld()) return;
    if (held.IsEmpty()) {
        ClickEmpty(held.player);
        SwitchToBestWeapon(held.player);
    }
    held.record.lastShotNoisy = false;
}

// --- Machine pistol: a bullet with every think while the trigger is held.

void WeaponSystem::MachinePistolFrames(Character& player) {
    RunMagazineWeapon(player, WeaponRowOf(ItemIndex::MachinePistol), &WeaponSystem::FireMachinePistol);
}

void WeaponSystem::FireMachinePistol(HeldWeapon& held) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::MachinePistol);
    const int32_t idle = row.FirstIdle();
    if (StopUnderWater(held, idle)) return;
    // Letting go of the trigger is what ends the burst, by a return to the idle frame.
    if (!held.IsAttackHeld()) {
        held.frame = idle;
        return;
    }
    if (held.IsEmpty()) return;
    // Swings between the first two fire frames, so a held trigger never reaches the end of the
    // firing frames.
    held.frame = held.frame == row.FirstFire() ? row.FirstFire() + 1 : row.FirstFire();

    GameMath& random = Random();
    Vector3& origin = held.record.kickOrigin;
    Vector3& angles = held.record.kickAngles;
    for (int i = 0; i < 3; ++i) {
        origin[i] = random.RandomSigned() * 0.22f;
        angles[i] = random.RandomSigned() * 0.6f;
    }
    origin.x = random.RandomSigned() * 0.22f;

    // The random kick must be drawn before this line, as it is added to the look angles: the
    // bullet goes where the shaken view points, and its own spread comes on top.
    Muzzle muzzle = AimFrom(held, held.record.lookAngles + angles, 1);
    bool isWide = Options().general.classicRules;
    FireBullet(held.player, muzzle.start, muzzle.aim.forward,
               {.damage = isWide ? 8 : 10,
                .knockback = 2,
                .spread = isWide ? Spread{300, 500} : Spread{198, 330},
                .cause = DamageCause::MachinePistolShot,
                .style = ShotStyle::MachinePistol});
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = FlashOf::RapidGun});
    RecordShotNoise(held.player, ShotNoise::Shot);
    TakeRound(held, idle);
    EjectPiece(held.player, Kinds::RifleCase);
    held.record.lastShotNoisy = true;
}

// --- Rifle: three aimed bullets for each pull of the trigger.

void WeaponSystem::RifleFrames(Character& player) {
    RunMagazineWeapon(player, WeaponRowOf(ItemIndex::Rifle), &WeaponSystem::FireRifle);
}

// Frames before 12 shoot. At 12 the plain rifle goes on through its recoil to 19, while the
// upgraded one returns to idle at once and can fire again sooner.
void WeaponSystem::FireRifle(HeldWeapon& held) {
    constexpr int32_t shotsEnd = 12, recoilEnd = 19;
    int32_t idle = WeaponRowOf(ItemIndex::Rifle).FirstIdle();
    int32_t& upgrades = held.record.carried.inventory[ItemIndex::RifleDrum];
    bool isUpgraded = upgrades != 0;
    if (held.frame == recoilEnd || (held.frame == shotsEnd && isUpgraded)) {
        held.frame = idle;
        return;
    }
    if (held.frame == shotsEnd) {
        ++held.frame;
        return;
    }
    FireAimedShot(held);
    if (!held.IsStillHeld()) return;
    // Each shot with the drum uses up one of its count. isUpgraded was read before the shot, so
    // the one that brings the count from 1 to 0 still belongs to the upgrade.
    if (isUpgraded && --upgrades == 0) {
        // Drawn again at once, without the upgrade.
        held.record.carried.newWeapon = held.item;
        if (held.IsEmpty()) SwitchToBestWeapon(held.player);
        else ChangeWeapon(held.player);
    }
    ++held.frame;
}

void WeaponSystem::FireAimedShot(HeldWeapon& held) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Rifle);
    const int32_t idle = row.FirstIdle();
    if (StopUnderWater(held, idle)) return;
    Muzzle muzzle = AimFrom(held, held.record.lookAngles, 1);
    KickView(held, muzzle.aim.forward, 3, 3);
    // No spread is given, so it stays at 0 and the bullet follows the aim exactly.
    FireBullet(held.player, muzzle.start, muzzle.aim.forward,
               {.damage = 25, .knockback = 50, .cause = DamageCause::RifleShot, .style = ShotStyle::Rifle});
    // The first bullet of a burst has another flash than those that follow.
    ShowEffect({.kind = EffectKind::WeaponFlash,
                .position = held.player.position,
                .subKind = held.frame == row.FirstFire() ? FlashOf::Rifle : FlashOf::RifleAgain});
    RecordShotNoise(held.player, ShotNoise::Shot);
    TakeRound(held, idle);
    EjectPiece(held.player, Kinds::RifleCase);
    held.record.lastShotNoisy = true;
}
