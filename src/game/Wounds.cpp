/*
 * Applies burning, dripping blood and slow healing to a character, one step at a time. Burn runs
 * first and may kill; the other two then look at the state it left and do nothing for the dead.
 * Burning time is counted in units of six steps, and damage is scaled by the same fraction.
 */
#include "game/Wounds.h"

#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/HitPartPool.h"
#include "combat/damage/Marks.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>

static constexpr float FireUnit = 1.0f / 6; // what a step takes off a burn; six steps are one unit

// A unit of burning costs the player 2 points, or 2.0 / 6 = 0.33 in a step; others lose 16, or
// 2.67 in a step, unless the classic rules apply.
static void HurtByFire(Character& character) {
    Entity* burner = character.burning.by;
    if (character.deathState != DeathState::Alive || !burner) return;
    const float amount = character.isPlayer || FightOptions().classicRules ? 2 : 16;
    Damage().ApplyDamage(character, {.inflictor = burner,
                                     .attacker = burner,
                                     .point = character.position,
                                     .damage = amount * FireUnit,
                                     .flags = DamageFlag::NoKnockback,
                                     .cause = DamageCause::Fire});
    // The damage may have killed him, so this is asked again.
    if (character.IsAlive()) character.RunBurning();
}

static void Burn(Character& character) {
    constexpr float bodyBurnsFor = 20;
    // Remembered before water can put the fire out, so that the burner is cleared and the weapons
    // are shown again just once, not in every step without fire.
    const bool wasBurning = character.burning.time > 0;
    if (character.liquid.level >= LiquidLevel::Waist || character.burning.time < 0) character.burning.time = 0;
    if (character.burning.time == 0) {
        if (!wasBurning) return;
        character.burning.by = nullptr;
        if (!character.isPlayer && character.IsAlive()) ShowWeapons(character);
        return;
    }

    if (!character.isPlayer) {
        if (character.burning.effectDelay > 0) character.burning.effectDelay -= StepSeconds;
        else ShowFlamesOn(character);
    }
    HurtByFire(character);

    character.burning.time -= FireUnit;
    if (character.burning.time <= 0) {
        character.burning.time = 0;
        character.burning.by = nullptr;
    }
    // The flames hide what it holds.
    if (!character.isPlayer) ShowWeapons(character, character.IsAlive() && character.burning.time <= 0);
    // A body burns on for 20 units at most: with 50 left it is cut to 20, which is 120 steps.
    if (!character.IsAlive()) {
        character.burning.time = std::min(character.burning.time, bodyBurnsFor);
    }
}

static void DripBlood(Character& character) {
    if (FightOptions().debrisLevel == 0 || character.deathState != DeathState::Alive ||
        character.health >= character.maxHealth || character.worldFlags & WorldFlag::OwnSurface)
        return;
    Vector3 start = character.position;
    start.x += static_cast<float>(PictureRandom().RandomBits(15) - 8);
    start.y += static_cast<float>(PictureRandom().RandomBits(15) - 8);
    // The trace looks 256 units down; if it meets nothing, no mark is placed.
    const TraceResult floor = Collision().Trace(start, start - Vector3{0, 0, 256}, &character, ContentMask::DeadPlayer);
    if (floor.fraction >= 1) return;
    // If the random part is 0.8, the size is (0.2 + 0.8) * 16 = 16.
    const int32_t size = ToInt32((0.2f + PictureRandom().RandomScaled(1.5f)) * 16);
    PlaceMark(MarkOf::Blood, size, floor);
}

// One point comes back every 32 steps. The count pauses at full health and is not cleared there:
// if it stands at 20, the next wound begins to heal after 12 steps.
static void RegainHealth(Character& character) {
    constexpr int32_t stepsBetween = 32;
    if (character.deathState != DeathState::Alive || character.health >= character.maxHealth) return;
    if (++character.vitals.stepsSinceHealing < stepsBetween) return;
    character.vitals.stepsSinceHealing = 0;
    character.health = std::min(character.health + 1, character.maxHealth);
}

// For the player only the fire counts here; he neither drips nor heals by himself.
void StepWounds(Character& character) {
    Burn(character);
    if (character.isPlayer) return;
    DripBlood(character);
    RegainHealth(character);
}
