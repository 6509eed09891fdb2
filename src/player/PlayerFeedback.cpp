/*
 * Works out what liquids, falls and hits do to the player, and turns it into damage, sounds, view
 * kicks and screen colours. FeelLiquid and ApplyFallingDamage hurt him; ApplyDamageFeedback reads
 * the sums in record.hits, makes him cry, flash and reel, and clears them. What is in felt
 * outlasts a step: UpdateScreenBlend shows the flash and lets it fade. The shared vitals.painUntil
 * lets drowning, lava or a hard landing keep CryInPain quiet. IsAboutToDie only predicts and
 * changes nothing.
 */
#include "assets/map/MapFormat.h"
#include "assets/sounds/BodySounds.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Marks.h"
#include "combat/shots/Shot.h"
#include "entities/EffectEvent.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntitySearch.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>

// What water, lava, falls and hits do to the player, and how he sees and hears it.

namespace {

constexpr float ImpactOfSquaredSpeed = 0.0001f; // health is lost by half of that
constexpr float LavaHeat = 5, SlimeHeat = 10;   // for each second and level of depth

int32_t PainSound(float health) {
    if (health < 25) return BodySound::PainNearDeath;
    if (health < 50) return BodySound::PainWhenWeak;
    return health < 75 ? BodySound::PainWhenHurt : BodySound::PainWhenWell;
}

// Mixes one coloured layer over the others. No colour gets bright enough to hide the game.
void AddScreenBlend(Colour& blend, Vector3 colour, float alpha) {
    constexpr float brightest = 0.4f;
    // Leaving here also keeps the division below from being 0 / 0. A layer of 0.6 over one of 0.4
    // gives 0.4 + 0.6 * 0.6 = 0.76, of which the older colour keeps 0.4 / 0.76, about 0.53.
    if (alpha <= 0) return;
    float mixedAlpha = blend.a + (1 - blend.a) * alpha;
    float kept = blend.a / mixedAlpha;
    blend.r = std::min(brightest, blend.r * kept + colour.x * (1 - kept));
    blend.g = std::min(brightest, blend.g * kept + colour.y * (1 - kept));
    blend.b = std::min(brightest, blend.b * kept + colour.z * (1 - kept));
    blend.a = mixedAlpha;
}

// The fade to black or back from it that level objects start.
float LevelFadeAlpha(const LevelRecord& level) {
    float left = level.fadeEndTime - level.levelTime;
    // Once the time is up, a fade to black stays at 1 and one back from it at 0. With 0.5 of 2
    // seconds left, the alpha is 0.75 on the way to black and 0.25 on the way back.
    if (left <= 0 || level.fadeDuration == 0) return level.fadesToBlack ? 1 : 0;
    float part = left / level.fadeDuration;
    return level.fadesToBlack ? 1 - part : part;
}

} // namespace

void PlayerEntity::UpdateScreenBlend() {
    PlayerRecord& record = Record();
    PlayerViewState& shown = record.viewState;
    Colour& blend = shown.blend;
    blend = {0, 0, 0, 0};

    const Vector3 eye = ViewpointOf(*this);
    const int32_t contents = Collision().PointContents(eye);
    if ((contents & ContentFlag::Solid) && Collision().Visibility().IsInside(eye)) { // of a thing, such as a door
        AddScreenBlend(blend, {1, 0.3f, 0}, 0.6f);
    } else if (contents & ContentFlag::Lava) {
        AddScreenBlend(blend, {1, 0.1f, 0}, 0.6f);
    } else if (contents & ContentFlag::Slime) {
        AddScreenBlend(blend, {0, 0.1f, 0.05f}, 0.6f);
    } else if (contents & ContentFlag::Water) {
        AddScreenBlend(blend, {0.03f, 0.04f, 0.03f}, 0.4f);
    }
    AddScreenBlend(blend, {}, LevelFadeAlpha(Level()));
    AddScreenBlend(blend, {0.85f, 0.7f, 0.3f}, record.bonusAlpha);
    shown.hurtBlend = {0, 0, 0, 0};
    AddScreenBlend(shown.hurtBlend, felt.hurtFlash.colour, felt.hurtFlash.alpha);
    // Lowered after it was shown, so a new flash is seen once at full strength. From its limit of
    // 0.6 it takes about ten calls to fade.
    felt.hurtFlash.alpha = std::max(felt.hurtFlash.alpha - 0.06f, 0.0f);
    record.bonusAlpha = std::max(record.bonusAlpha - 0.1f, 0.0f);
}

void PlayerEntity::ApplyDamageFeedback() {
    constexpr Vector3 protectedColour{1, 1, 1}, bloodColour{1, 0, 0}, fireColour{0.9f, 0.6f, 0};
    PlayerRecord& record = Record();
    auto total = static_cast<float>(record.hits.blood + record.hits.fire + record.hits.stopped);
    if (total == 0) return;
    const float strength = std::max(total, 10.0f);
    const bool wasOnlyFire = record.hits.blood + record.hits.stopped == 0;
    const bool isInSlime = liquid.level != LiquidLevel::Dry && (liquid.kind & ContentFlag::Slime);
    CryInPain(wasOnlyFire || isInSlime);

    if (!wasOnlyFire || burning.time == 0) {
        // 15 blood and 5 stopped make a total of 20: alpha rises by 0.2, and the colour is three
        // quarters red and one quarter white. The limits keep a weak hit visible and stop many
        // hits from piling up beyond 0.6.
        felt.hurtFlash.alpha = std::clamp(std::max(felt.hurtFlash.alpha, 0.0f) + strength * 0.01f, 0.2f, 0.6f);
        felt.hurtFlash.colour = protectedColour * (static_cast<float>(record.hits.stopped) / total) +
                                bloodColour * (static_cast<float>(record.hits.blood) / total);
        if (burning.time == 0) felt.hurtFlash.colour += fireColour * (static_cast<float>(record.hits.fire) / total);
    }

    if (record.hits.knockback != 0 && IsAlive()) ReelFromHit(strength);
    // Comes last, as ReelFromHit still reads the hits; left in place, they would be felt again
    // next time.
    record.hits = {};
}

void PlayerEntity::CryInPain(bool isBurning) {
    const float now = Level().levelTime;
    const bool isInvulnerable = (stateFlags & StateFlag::Invulnerable) != 0;
    // A painUntil of just now is enough to silence him for this step; that is how Drown and
    // ApplyFallingDamage avoid a cry on top of their own effects. Fire and slime hurt step after
    // step, so the cries they cause are at least a second apart.
    if (vitals.painUntil >= now || isInvulnerable || (isBurning && now < felt.nextBurnCryTime)) return;
    if (cry) cry->Stop(); // he has one throat
    cry = Sound().Play(PainSound(health), this);
    if (isBurning) felt.nextBurnCryTime = now + 1;
}

// The view turns away from where it came from.
void PlayerEntity::ReelFromHit(float strength) {
    PlayerRecord& record = Record();
    // The weaker he is, the harder the kick: a knockback of 10 gives 10 at 100 health and 20 at
    // 50. The caller has checked that he lives, as health is the divisor. With the limit of 50
    // below, neither roll nor pitch gets beyond 15.
    float kick = std::abs(static_cast<float>(record.hits.knockback)) * 100 / health;
    kick = std::min(std::max(kick, strength * 0.5f), 50.0f);
    Vector3 from = record.hits.from - position;
    GameMath::NormalizeInPlace(from);
    felt.hitKick.roll = kick * Dot(from, view.right) * 0.3f;
    felt.hitKick.pitch = kick * -Dot(from, view.forward) * 0.3f;
    felt.hitKick.until = Level().levelTime + DamageKickDuration;
}

void PlayerEntity::FeelLiquid() {
    const float fullBreath = Level().levelTime + Vitals::AirSupply;
    if (moveKind == MoveKind::NoClip) {
        vitals.airUntil = fullBreath;
        return;
    }
    const int32_t before = std::exchange(liquidLevelBefore, liquid.level);
    // Must come before the air is filled up below: CrossSurface tells from the old airUntil
    // whether he has to gasp.
    if (liquid.level != before) CrossSurface(before);
    if (liquid.level == LiquidLevel::Under) {
        Drown();
    } else {
        vitals.airUntil = fullBreath;
        felt.drowningDamage = FirstDrowningDamage;
    }
    if (liquid.level != LiquidLevel::Dry) BurnInLiquid();
}

// He gets deeper into a liquid, or out of it.
void PlayerEntity::CrossSurface(int32_t before) {
    const float now = Level().levelTime;
    // Where he was and where he is now are checked separately, so a plunge from dry to under in
    // one step gets both the entry sound and the splash.
    if (before == LiquidLevel::Dry) {
        MakeNoise(*this, NoiseOf::Movement);
        if (liquid.kind & ContentFlag::Liquids)
            Sound().Play(liquid.kind & ContentFlag::Lava ? BodySound::IntoLava : BodySound::IntoWater, this);
        stateFlags |= StateFlag::InLiquid;
    }
    if (liquid.level == LiquidLevel::Dry) {
        MakeNoise(*this, NoiseOf::Movement);
        Sound().Play(BodySound::OutOfLiquid, this);
        stateFlags &= ~StateFlag::InLiquid;
    }
    if (liquid.level == LiquidLevel::Under) {
        SplashAtSurface(felt.lastPlungeTime);
        if (liquid.kind & ContentFlag::Water) ShowInHud(News::Lesson{"HINT_SWIM", "jump"});
    }
    if (before == LiquidLevel::Under) {
        // Out of air he gasps, and that makes a noise; with less than 11 seconds left he takes a
        // breath; after a short dive he is silent.
        if (now > vitals.airUntil) {
            Sound().Play(BodySound::Gasp, this);
            MakeNoise(*this, NoiseOf::Movement);
        } else if (now + 11 > vitals.airUntil) {
            Sound().Play(BodySound::Breath, this);
        }
        SplashAtSurface(felt.lastSurfacingTime);
    }
}

void PlayerEntity::SplashAtSurface(float& lastSplashTime) {
    // The surface is looked for from 128 units above him downwards. The caller passes the time of
    // the last plunge or of the last surfacing, so each has its own pause and coming up soon after
    // going down still leaves marks.
    Vector3 above = position + Vector3{0, 0, 128};
    TraceResult surface = Collision().Trace(above, position, this, ContentFlag::Liquids);
    if (!IsWater(surface)) return;

    constexpr float ripplePause = 0.75f;
    float now = Level().levelTime;
    if (now - ripplePause <= lastSplashTime) return;
    for (int32_t size : {8, 32, 16}) {
        PlaceMark(MarkOf::Water, size, surface);
    }
    lastSplashTime = now;
}

void PlayerEntity::Drown() {
    float now = Level().levelTime;
    if (now <= vitals.airUntil || now <= felt.nextDrownTime || !IsAlive()) return;
    felt.nextDrownTime = now + 1;
    // The first loss is 4, then 6, 8 and so on, a second or more apart and never above 15, until
    // FeelLiquid finds him out of it and starts over.
    felt.drowningDamage = std::min(felt.drowningDamage + 2, 15);
    Sound().Play(static_cast<float>(felt.drowningDamage) >= health ? BodySound::LastBreath : BodySound::Drowning, this);
    vitals.painUntil = now;
    Damage().ApplyDamage(*this, {.point = position,
                                 .damage = static_cast<float>(felt.drowningDamage),
                                 .flags = DamageFlag::NoArmour,
                                 .cause = DamageCause::Drowning});
}

void PlayerEntity::BurnInLiquid() {
    constexpr float lavaPause = 0.1f;
    const float now = Level().levelTime;
    const auto burn = [&](float heat, float seconds, DamageCause cause) {
        const float damage = heat * seconds * static_cast<float>(liquid.level);
        Damage().ApplyDamage(*this, {.point = position, .damage = damage, .cause = cause});
    };
    if ((liquid.kind & ContentFlag::Lava) && now >= vitals.liquidHurtsAgainAt) {
        // Half a step is taken off so that a small rounding error in the clock can't put the next
        // burn off by a whole step.
        vitals.liquidHurtsAgainAt = now + lavaPause - StepSeconds / 2;
        // The sound waits for painUntil and a living player; the damage below waits for neither.
        // At a level of 2 it is 5 * 0.1 * 2 = 1 health a time.
        if (IsAlive() && now >= vitals.painUntil) {
            Sound().Play(ThingSound::Burn, this);
            vitals.painUntil = now + 1;
        }
        burn(LavaHeat, lavaPause, DamageCause::Lava);
    }
    if (liquid.kind & ContentFlag::Slime) burn(SlimeHeat, StepSeconds, DamageCause::Slime);
}

bool PlayerEntity::IsAboutToDie() const {
    constexpr float soon = 5, lostInFire = 2; // seconds; health for each unit of burning time
    const float heat =
        ((liquid.kind & ContentFlag::Lava) ? LavaHeat : 0) + ((liquid.kind & ContentFlag::Slime) ? SlimeHeat : 0);
    // The cost of five more seconds at the rates of BurnInLiquid: in lava at a level of 2 it is 5
    // * 5 * 2 = 50 health. A burning time of 4 adds 8.
    const float lost = soon * heat * static_cast<float>(liquid.level) + (burning.by ? lostInFire * burning.time : 0);
    return lost > health || IsFallingToDeath() || IsOverDeadlyVolume();
}

// In the air over a lake of fire, say: he may or may not reach the other side.
bool PlayerEntity::IsOverDeadlyVolume() const {
    constexpr float hits = 5;
    if (standingOn) return false;
    for (const Entity* volume : EntitiesOfKind(Kinds::DamageVolume)) {
        const Vector3 low = volume->absBoundsMin, high = volume->absBoundsMax;
        const bool isBelow = volume->collisionKind == CollisionKind::Trigger && position.x > low.x &&
                             position.x < high.x && position.y > low.y && position.y < high.y && position.z > low.z;
        // Only a volume that could kill him with five hits counts: one with a damage of 10 does at
        // 50 health or less.
        if (!isBelow || static_cast<float>(volume->damage) * hits < health) continue;
        // The trace ends at the top of the volume, or where he is if he is already in it. Anything
        // that stops it would catch him first.
        const Vector3 inIt{position.x, position.y, std::min(position.z, high.z)};
        if (Collision().Trace(position, inIt, this, ContentMask::Player).fraction == 1) return true;
    }
    return false;
}

bool PlayerEntity::IsFallingToDeath() const {
    constexpr float fasterThanAJump = 350, deepest = 4000;
    if (standingOn || liquid.level != LiquidLevel::Dry || velocity.z > -fasterThanAJump) return false;
    const TraceResult ground = Collision().Trace(position, boundsMin, boundsMax, position - Vector3{0, 0, deepest},
                                                 this, ContentMask::Player | ContentFlag::Water);
    if (ground.contents & ContentFlag::Water) return false;
    // The squared speed at the ground is v * v + 2 * g * h, so no root is needed. Half its impact
    // is what ApplyFallingDamage takes: 100 health are lost beyond 2,000,000, a speed of some
    // 1414.
    const float squaredSpeed =
        velocity.z * velocity.z + 2 * EntityPhysics::Gravity * (position.z - ground.endPosition.z);
    return squaredSpeed * ImpactOfSquaredSpeed / 2 > health;
}

void PlayerEntity::ApplyFallingDamage() {
    constexpr float hurtingImpact = 30, heavyImpact = 15, veryHardImpact = 55, sameStep = 0.2f;
    if (moveKind == MoveKind::NoClip || liquid.level == LiquidLevel::Under) return;
    PlayerRecord& record = Record();
    float before = record.oldVelocity.z;
    float change = velocity.z - before;
    if (!standingOn) {
        // Rising or falling freely is no impact; only a fall that was slowed goes on from here.
        if (before >= 0 || change <= 0) return;
        change = before; // caught by something on the way down
    }
    // The impact grows with the square of the lost speed: on dry ground 350 gives about 12 and
    // just a step, 500 gives 25 and a dip of the view, 600 gives 36 and 18 damage.
    float impact = change * change * ImpactOfSquaredSpeed;
    if (liquid.level == LiquidLevel::Waist) impact *= 0.25f;
    if (liquid.level == LiquidLevel::Feet) impact *= 0.5f;
    if (impact < 1) return;
    float now = Level().levelTime;
    if (impact < heavyImpact) {
        // A step in the last 0.2 seconds already covers this landing; a lastTime ahead of the
        // clock doesn't count.
        if (now - footsteps.lastTime < sameStep && now >= footsteps.lastTime) return;
        return TakeStepOn(footsteps.surfaceKind);
    }

    felt.landing.depth = std::min(impact * 0.5f, 40.0f);
    felt.landing.until = now + LandingDuration;
    if (impact <= hurtingImpact) {
        footsteps.event = StepEvent::Landing + footsteps.surfaceKind;
        return;
    }
    if (IsAlive()) footsteps.event = impact >= veryHardImpact ? StepEvent::VeryHardLanding : StepEvent::HardLanding;
    vitals.painUntil = now;
    Damage().ApplyDamage(*this, {.direction = {0, 0, 1},
                                 .point = position,
                                 .damage = std::max(impact / 2, 1.0f),
                                 .cause = DamageCause::Falling});
}
