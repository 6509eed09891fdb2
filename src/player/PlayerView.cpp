/*
 * Turns what a step has left in the player's record and entity into what he sees and hears of
 * himself. UpdateView runs the other methods in a fixed order, and they pass results on through
 * members, not arguments. UpdateBob comes before the view offset, the weapon's sway and the
 * footsteps, because all three read the bob it works out. In a film or a shop nearly all of this
 * is skipped.
 */
#include "assets/map/MapFormat.h"
#include "assets/settings/GeneralSettings.h"
#include "assets/sounds/BodySounds.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponDef.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "player/PlayerEntity.h"
#include "world/sound/LoopSound.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float WeaponKickDuration = 0.3f;
constexpr float LongestPush = 32; // that something gives the player in a step

// What is left of something that ends at `end`, 1 to 0.
float Remaining(float end, float duration) {
    // Nothing caps this above, so `end` must be set no further ahead than `duration`. With a
    // duration of 0.3, an end 0.15 ahead gives 0.5, and one that is past gives 0.
    return std::max((end - Level().levelTime) / duration, 0.0f);
}

bool IsCrouched(const PlayerRecord& record) {
    return (record.viewState.moveState.flags & PlayerMoveFlag::Crouched) != 0;
}

// The head of a dead player sinks, turned to his killer.
void FallOver(Vector3& angles, float yaw) {
    constexpr float fall = 0.15f; // of the way, with each step
    const Vector3 lying{-15, yaw, 40};
    // The remainder takes the shorter way round: from 350 to 10 degrees it is 20, not -340, and
    // the first step goes 3 degrees.
    for (int axis = 0; axis < 3; ++axis)
        angles[axis] += std::remainder(lying[axis] - angles[axis], 360.0f) * fall;
}

// How much the view sways, by the player's own wish.
float SwayStrength() {
    return 0.125f * GeneralOptions().viewBob;
}

} // namespace

void PlayerEntity::UpdateView() {
    PlayerRecord& record = Record();
    PlayerViewState& shown = record.viewState;
    const LevelRecord& level = Level();
    // The flag becomes a time and is cleared at once, so one noisy shot counts for one call only.
    if (record.lastShotNoisy) record.lastNoisyShotTime = level.levelTime;
    record.lastShotNoisy = false;
    pushedBy = position - renderSnapshot.origin;
    if (Length(pushedBy) > LongestPush) pushedBy = {}; // a teleport
    shown.moveState.origin = position;
    shown.moveState.velocity = velocity;

    if (IsFilmRunning() || level.isShop) {
        shown.blend.a = shown.hurtBlend.a = 0;
        if (IsFilmRunning()) UpdateScreenBlend();
        vitals.airUntil += StepSeconds; // his breath waits, too
        return;
    }

    // UpdateViewOffset measures the velocity against these axes, so they have to be fresh before
    // it runs.
    view = GameMath::AnglesToAxes(record.lookAngles);
    FeelLiquid();
    // Brings the pitch to both sides of zero before it is divided: 350 becomes -10 and tilts the
    // body by -3.3 degrees, not by 117.
    float pitch = record.lookAngles.x > 180 ? record.lookAngles.x - 360 : record.lookAngles.x;
    eulerAngles = {pitch / 3, record.lookAngles.y, 0};
    UpdateBob();
    ApplyFallingDamage();
    ApplyDamageFeedback();
    UpdateViewOffset();
    SwayWeapon();
    UpdateScreenBlend();
    UpdateFootstepEvent();
    UpdateBurning();
    UpdateLoopSound();
    UpdateAnimationFrame();

    bool isRaised = record.weaponState == WeaponState::Activating;
    // A changed frame starts a new blend from the one in the snapshot. While a weapon comes up,
    // frame 0 starts one too, even if the snapshot also holds 0 and the comparison sees no change.
    if (renderSnapshot.heldFrame != shown.heldFrame || (isRaised && shown.heldFrame == 0)) {
        renderSnapshot.heldBlendStart = level.levelTime;
        renderSnapshot.blendFromHeldFrame = renderSnapshot.heldFrame;
    }
    // Stored last, so that whatever runs above still finds the velocity of the call before.
    record.oldVelocity = velocity;
}

void PlayerEntity::UpdateBob() {
    PlayerRecord& record = Record();
    bob.speed = Length(Vector2(velocity));
    // Standing still starts the bob afresh. In the air the last pace is kept, as only the ground
    // sets a new one.
    if (bob.speed < 5) {
        bob.pace = bob.time = 0;
    } else if (standingOn) {
        bob.pace = bob.speed > 21 ? 0.25f : bob.speed > 10 ? 0.125f : 0.0625f;
    }
    bob.time += 0.3f * bob.pace;
    // At the quickest pace the time grows by 0.075 a call. Upright, half of that counts, so a
    // swing takes about 27 calls, and crouched about 13.
    float time = IsCrouched(record) ? bob.time : bob.time / 2;
    bob.swing = ToInt32(time);
    bob.fraction = std::abs(static_cast<float>(std::sin(time * std::numbers::pi)));
}

void PlayerEntity::UpdateViewOffset() {
    PlayerRecord& record = Record();
    PlayerViewState& shown = record.viewState;
    bool isAlive = deathState == DeathState::Alive;
    float sway = SwayStrength();
    float weaponKick = Remaining(record.weaponKick.until, WeaponKickDuration);
    float landing = Remaining(felt.landing.until, LandingDuration) * felt.landing.depth;
    if (weaponKick == 0) record.weaponKick.angles = record.weaponKick.origin = {};

    Vector3& kick = shown.kickAngles;
    if (isAlive) {
        float damageKick = Remaining(felt.hitKick.until, DamageKickDuration);
        float nod = bob.fraction * 0.012f * bob.speed * sway * (IsCrouched(record) ? 6 : 1);
        // The factor stays near one half at first and then fades evenly: 0.5 at the start, 0.56
        // with three quarters left, 0.5 with half left, 0.25 with a quarter left.
        kick = record.weaponKick.angles * (1 - std::max(0.0f, weaponKick - 0.5f)) * weaponKick;
        kick.x += damageKick * felt.hitKick.pitch + landing + Dot(velocity, view.forward) * 0.012f * sway + nod;
        kick.z += damageKick * felt.hitKick.roll + Dot(velocity, view.right) * 0.03f * sway +
                  (bob.swing % 2 != 0 ? -nod : nod);
    } else {
        kick = {};
        FallOver(shown.viewAngles, deathYaw);
    }

    constexpr float longestEyeStep = 3; // crouching takes a tenth of a second
    // At most 3 units a call: a drop of 24 takes eight calls.
    shownEyeHeight += std::clamp(static_cast<float>(eyeHeight) - shownEyeHeight, -longestEyeStep, longestEyeStep);
    Vector3 offset = record.weaponKick.origin * weaponKick;
    offset.z += shownEyeHeight - landing * 0.4f;
    if (isAlive) offset.z += std::min(bob.fraction * bob.speed * 0.03f * sway, 6.0f);
    // The eye stays inside the player's box.
    shown.viewOffset = {std::clamp(offset.x, -14.0f, 14.0f), std::clamp(offset.y, -14.0f, 14.0f),
                        std::clamp(offset.z, -22.0f, 50.0f)};
}

// The weapon swings with the steps and follows a turn of the view a little late.
void PlayerEntity::SwayWeapon() {
    constexpr float lateness = 0.15f, recovery = 0.85f, farthest = 3;
    PlayerRecord& record = Record();
    for (int axis : {0, 1}) {
        // Turning from 359 to 1 degree counts as 2. A plain difference would throw the weapon to
        // its farthest angle.
        const float turn = std::remainder(record.lookAngles[axis] - trailedAngles[axis], 360.0f);
        // A turn of 10 degrees from rest gives -1.275. If it goes on, the trail grows until the
        // limit of 3 holds it, and without a turn it loses 15 percent a call.
        weaponTrail[axis] = std::clamp((weaponTrail[axis] - turn * lateness) * recovery, -farthest, farthest);
    }
    trailedAngles = record.lookAngles;
    const float swing = bob.fraction * bob.speed * 0.03f * SwayStrength();
    record.viewState.heldAngles = weaponTrail + Vector3{swing * 0.6f, bob.swing % 2 != 0 ? -swing : swing, 0};
}

void PlayerEntity::UpdateFootstepEvent() {
    constexpr float quietSpeed = 90;
    // A step event that is already set stays, so a footstep never replaces it.
    if (footsteps.event != 0 || !standingOn || bob.speed <= quietSpeed) return;
    if (Level().levelTime - bob.speed / 512 > footsteps.lastTime) TakeStepOn(footsteps.surfaceKind);
}

void PlayerEntity::TakeStepOn(int32_t surfaceKind) {
    footsteps.event = StepEvent::Footstep + surfaceKind;
    footsteps.lastTime = Level().levelTime;
}

void PlayerEntity::UpdateBurning() {
    drawn.trail = burning.time > 0 ? Trail::BurningView : Trail::None;
    // Only the dead burn down here, a full unit in about six calls.
    if (burning.time > 0 && !IsAlive()) burning.time -= 1.0f / 6;
}

void PlayerEntity::UpdateLoopSound() {
    PlayerRecord& record = Record();
    const ItemDef* weapon = record.carried.weapon;
    SoundEventId loop;
    // The first match wins: lava or slime at any depth, then water over the head, then the
    // weapon's hum.
    if (liquid.level != LiquidLevel::Dry && (liquid.kind & (ContentFlag::Lava | ContentFlag::Slime))) {
        loop = SoundEventCatalogue::Entry(BodySound::Burning);
    } else if (liquid.level == LiquidLevel::Under) {
        loop = SoundEventCatalogue::Entry(BodySound::UnderWater);
    } else if (weapon && weapon->inHand->humSound != 0) {
        loop = SoundEventCatalogue::Entry(weapon->inHand->humSound);
    }
    SetLoopSound(*this, loop);
}
