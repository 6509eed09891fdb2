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

constexpr uint8_t Shown = 0;
constexpr uint8_t Hidden = 3;

struct Muzzle {
    Vector3 start;
    Axes aim;
};

Muzzle AimFrom(const HeldWeapon& gun, Vector3 angles, float belowEyes) {
    Axes aim = GameMath::AnglesToAxes(angles);
    Vector3 offset{0, 0, static_cast<float>(gun.player.eyeHeight) - belowEyes};
    return {GameMath::OffsetByAxes(gun.player.position, offset, aim.forward, aim.right), aim};
}

void KickView(HeldWeapon& gun, Vector3 forward, float back, float pitch) {
    gun.client.kickOrigin = forward * -back;
    gun.client.kickAngles.x = -pitch;
}

} // namespace

// --- Pistol: ten rounds, one bullet for each pull of the trigger.

namespace PistolFrame {
enum : int32_t { Raised = 1, MagazineOut = 11, Slide = 18, HandComes = 21, HandGoes = 26 };
} // namespace PistolFrame

void WeaponSystem::PistolFrames(Character& player) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Pistol);
    HeldWeapon gun(player);
    ReloadWhenIdle(gun, row.reload);
    RunWeaponFrames(player, row, &WeaponSystem::FirePistol);
    if (!gun.IsStillHeld()) return;

    if (gun.Carries(ItemIndex::QuickLoader) && gun.frame == PistolFrame::HandComes) gun.frame = PistolFrame::HandGoes;
    const bool showsHand = gun.frame >= PistolFrame::HandComes && gun.frame <= PistolFrame::HandGoes;
    gun.client.viewState.gunParts[1].hiddenMeshMask = showsHand ? Shown : Hidden;
    if (gun.frame == PistolFrame::Raised) Sound().Play(WeaponSound::Raise, &player);
    if (gun.frame == PistolFrame::MagazineOut) Sound().Play(WeaponSound::Magazine, &player);
    if (gun.frame == PistolFrame::Slide) Sound().Play(WeaponSound::Slide, &player);
}

void WeaponSystem::FirePistol(HeldWeapon& gun) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Pistol);
    if (StopUnderWater(gun, row.FirstIdle())) return;
    if (gun.frame == row.FirstFire()) {
        gun.player.renderSnapshot.viewModelFrame = gun.frame;
        bool skips = gun.Carries(ItemIndex::HairTrigger);
        bool isStrong = gun.Carries(ItemIndex::LongBarrel);
        gun.frame += skips ? 2 : 1;
        ShowEffect({.kind = EffectKind::HeldWeaponFire, .subKind = isStrong ? 2 : 1, .frame = gun.frame});
        FirePistolRound(gun, (Options().general.classicRules ? 10 : 17) * (isStrong ? 2 : 1));
        EjectPiece(gun.player, Kinds::PistolCase);
        return;
    }
    if (gun.rounds != 0) { // end of the recoil
        gun.frame = row.FirstIdle();
        return;
    }
    gun.Fill(gun.item->magazineSize);
    ++gun.frame;
    if (gun.rounds != 0) return;
    ClickEmpty(gun.player);
    SwitchToBestWeapon(gun.player);
}

void WeaponSystem::FirePistolRound(HeldWeapon& gun, int32_t damage) {
    Muzzle muzzle = AimFrom(gun, gun.client.lookAngles, 0);
    KickView(gun, muzzle.aim.forward, 2, 4);
    bool isWide = Options().general.classicRules;
    bool isStrong = gun.Carries(ItemIndex::LongBarrel);
    FireBullet(gun.player, muzzle.start, muzzle.aim.forward,
               {.damage = damage,
                .knockback = 2,
                .spread = isWide ? Spread{300, 500} : Spread{99, 165},
                .cause = DamageCause::PistolShot,
                .style = ShotStyle::Pistol});
    ShowEffect({.kind = EffectKind::WeaponFlash,
                .position = gun.player.position,
                .subKind = isStrong ? FlashOf::LongBarrel : FlashOf::Pistol});
    RecordShotNoise(gun.player, ShotNoise::Shot);
    gun.Take();
    gun.client.lastShotNoisy = true;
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

void ShowQuietPistolParts(HeldWeapon& gun) {
    using namespace QuietPistolFrame;
    const int32_t frame = gun.frame;
    const bool isPutAway = gun.client.persistent.holsteredWeapon;
    const bool showsHand = frame < HandGoes || (frame >= HandLoads && frame <= HandLoadsLast);
    const bool showsMagazine = frame >= HandLoads && frame <= MagazineIn;
    ModelSlots& parts = gun.client.viewState.gunParts;
    if (isPutAway) parts[2].hiddenMeshMask = Hidden;
    parts[1].hiddenMeshMask = showsHand && !isPutAway ? Shown : Hidden;
    parts[3].hiddenMeshMask = showsMagazine && !isPutAway ? Shown : Hidden;
}

} // namespace

void WeaponSystem::QuietPistolFrames(Character& player) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::QuietPistol);
    HeldWeapon gun(player);
    PlayerPersistent& carried = gun.client.persistent;
    ShowQuietPistolParts(gun);
    if (gun.frame == row.fireLast && !gun.Carries(ItemIndex::QuietPistol)) { // it has been thrown away
        if (gun.Carries(ItemIndex::Bullets) && gun.Carries(ItemIndex::Pistol))
            carried.newWeapon = ItemTable::Find(ItemIndex::Pistol);
        else SwitchToBestWeapon(player);
        if (carried.holsteredWeapon == gun.item) carried.holsteredWeapon = nullptr;
        gun.frame = row.thrownAwayFirst;
        gun.SetState(WeaponState::Deactivating);
    } else {
        ReloadWhenIdle(gun, row.reload);
    }
    RunWeaponFrames(player, row, &WeaponSystem::FireQuietPistol);
    if (gun.frame == QuietPistolFrame::Raised) Sound().Play(WeaponSound::RaiseSpare, &player);
}

void WeaponSystem::FireQuietPistol(HeldWeapon& gun) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::QuietPistol);
    if (StopUnderWater(gun, row.FirstIdle())) return;
    int32_t& usesLeft = gun.client.persistent.inventory[ItemIndex::QuietPistol];
    switch (gun.frame) {
    case QuietPistolFrame::Shot:
        gun.frame += gun.Carries(ItemIndex::HairTrigger) ? 2 : 1;
        FireQuietPistolRound(gun, gun.Carries(ItemIndex::LongBarrel) ? 20 : 10);
        if (!gun.IsStillHeld()) return;
        EjectPiece(gun.player, Kinds::PistolCase);
        if (--usesLeft == 0) gun.frame = QuietPistolFrame::Worn;
        return;
    case QuietPistolFrame::RecoilEnd:
        if (gun.rounds != 0) {
            gun.frame = row.FirstIdle();
            return;
        }
        gun.Fill(gun.item->magazineSize);
        ++gun.frame;
        Sound().Play(WeaponSound::Magazine, &gun.player);
        if (gun.rounds != 0) return;
        ClickEmpty(gun.player);
        SwitchToBestWeapon(gun.player);
        return;
    case QuietPistolFrame::ThrowAway: gun.frame = usesLeft != 0 ? row.FirstIdle() : gun.frame + 1; return;
    }
}

void WeaponSystem::FireQuietPistolRound(HeldWeapon& gun, int32_t damage) {
    Muzzle muzzle = AimFrom(gun, gun.client.lookAngles, 0);
    KickView(gun, muzzle.aim.forward, 2, 4);
    FireBullet(gun.player, muzzle.start, muzzle.aim.forward,
               {.damage = damage,
                .knockback = 2,
                .spread = {300, 500},
                .cause = DamageCause::QuietPistolShot,
                .style = ShotStyle::QuietPistol});
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = gun.player.position, .subKind = FlashOf::QuietPistol});
    gun.Take();
    if (!gun.IsStillHeld()) return;
    if (gun.IsEmpty()) {
        ClickEmpty(gun.player);
        SwitchToBestWeapon(gun.player);
    }
    gun.client.lastShotNoisy = false;
}

// --- Machine pistol: a bullet with every think while the trigger is held.

void WeaponSystem::MachinePistolFrames(Character& player) {
    RunMagazineWeapon(player, WeaponRowOf(ItemIndex::MachinePistol), &WeaponSystem::FireMachinePistol);
}

void WeaponSystem::FireMachinePistol(HeldWeapon& gun) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::MachinePistol);
    const int32_t idle = row.FirstIdle();
    if (StopUnderWater(gun, idle)) return;
    if (!gun.IsAttackHeld()) {
        gun.frame = idle;
        return;
    }
    if (gun.IsEmpty()) return;
    gun.frame = gun.frame == row.FirstFire() ? row.FirstFire() + 1 : row.FirstFire();

    GameMath& random = Random();
    Vector3& origin = gun.client.kickOrigin;
    Vector3& angles = gun.client.kickAngles;
    for (int i = 0; i < 3; ++i) {
        origin[i] = random.RandomSigned() * 0.22f;
        angles[i] = random.RandomSigned() * 0.6f;
    }
    origin.x = random.RandomSigned() * 0.22f;

    Muzzle muzzle = AimFrom(gun, gun.client.lookAngles + angles, 1);
    bool isWide = Options().general.classicRules;
    FireBullet(gun.player, muzzle.start, muzzle.aim.forward,
               {.damage = isWide ? 8 : 10,
                .knockback = 2,
                .spread = isWide ? Spread{300, 500} : Spread{198, 330},
                .cause = DamageCause::MachinePistolShot,
                .style = ShotStyle::MachinePistol});
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = gun.player.position, .subKind = FlashOf::RapidGun});
    RecordShotNoise(gun.player, ShotNoise::Shot);
    TakeRound(gun, idle);
    EjectPiece(gun.player, Kinds::RifleCase);
    gun.client.lastShotNoisy = true;
}

// --- Rifle: three aimed bullets for each pull of the trigger.

void WeaponSystem::RifleFrames(Character& player) {
    RunMagazineWeapon(player, WeaponRowOf(ItemIndex::Rifle), &WeaponSystem::FireRifle);
}

void WeaponSystem::FireRifle(HeldWeapon& gun) {
    constexpr int32_t shotsEnd = 12, recoilEnd = 19;
    int32_t idle = WeaponRowOf(ItemIndex::Rifle).FirstIdle();
    int32_t& upgrades = gun.client.persistent.inventory[ItemIndex::RifleDrum];
    bool isUpgraded = upgrades != 0;
    if (gun.frame == recoilEnd || (gun.frame == shotsEnd && isUpgraded)) {
        gun.frame = idle;
        return;
    }
    if (gun.frame == shotsEnd) {
        ++gun.frame;
        return;
    }
    FireAimedShot(gun);
    if (!gun.IsStillHeld()) return;
    if (isUpgraded && --upgrades == 0) {
        // Drawn again at once, without the upgrade.
        gun.client.persistent.newWeapon = gun.item;
        if (gun.IsEmpty()) SwitchToBestWeapon(gun.player);
        else ChangeWeapon(gun.player);
    }
    ++gun.frame;
}

void WeaponSystem::FireAimedShot(HeldWeapon& gun) {
    const WeaponRow& row = WeaponRowOf(ItemIndex::Rifle);
    const int32_t idle = row.FirstIdle();
    if (StopUnderWater(gun, idle)) return;
    Muzzle muzzle = AimFrom(gun, gun.client.lookAngles, 1);
    KickView(gun, muzzle.aim.forward, 3, 3);
    FireBullet(gun.player, muzzle.start, muzzle.aim.forward,
               {.damage = 25, .knockback = 50, .cause = DamageCause::RifleShot, .style = ShotStyle::Rifle});
    ShowEffect({.kind = EffectKind::WeaponFlash,
                .position = gun.player.position,
                .subKind = gun.frame == row.FirstFire() ? FlashOf::Rifle : FlashOf::RifleAgain});
    RecordShotNoise(gun.player, ShotNoise::Shot);
    TakeRound(gun, idle);
    EjectPiece(gun.player, Kinds::RifleCase);
    gun.client.lastShotNoisy = true;
}
