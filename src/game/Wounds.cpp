#include "game/Wounds.h"

#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/HitPartPool.h"
#include "engine/Time.h"
#include "entities/EffectEvent.h"
#include "entities/Entity.h"
#include "foundation/Numbers.h"
#include "render/PictureDice.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>

static constexpr float FireUnit = 1.0f / 6; // what a step takes off a burn; six steps are one unit

static void HurtByFire(Entity& entity) {
    Entity* burner = entity.burner;
    if (entity.deathState != DeathState::Alive || !burner) return;
    const float amount = entity.isPlayer || Options().general.classicRules ? 2 : 16;
    Damage().ApplyDamage(entity, {.inflictor = burner,
                                  .attacker = burner,
                                  .point = entity.position,
                                  .damage = amount * FireUnit,
                                  .flags = DamageFlags::NoKnockback,
                                  .cause = DamageCause::Affliction});
    if (entity.health >= 1) entity.ForgetEnemy();
}

static void Burn(Entity& entity) {
    constexpr float bodyBurnsFor = 20;
    const bool wasBurning = entity.burnTime > 0;
    if (entity.liquidLevel >= 2 || entity.burnTime < 0) entity.burnTime = 0;
    if (entity.burnTime == 0) {
        if (!wasBurning) return;
        entity.burner = nullptr;
        if (!entity.isPlayer && entity.health >= 1) HideWeapons(entity, false);
        return;
    }

    if (!entity.isPlayer) {
        if (entity.burnEffectDelay > 0) entity.burnEffectDelay -= engine::Time::DeltaTime();
        else HitParts().TickHitParts(entity);
    }
    HurtByFire(entity);

    entity.burnTime -= FireUnit;
    if (entity.burnTime <= 0) {
        entity.burnTime = 0;
        entity.burner = nullptr;
    }
    // The flames hide what it holds.
    if (!entity.isPlayer) HideWeapons(entity, entity.health < 1 || entity.burnTime > 0);
    if (entity.health < 1) {
        entity.burnTime = std::min(entity.burnTime, bodyBurnsFor);
    }
}

static void DripBlood(Entity& entity) {
    if (Options().general.debrisLevel == 0 || entity.deathState != DeathState::Alive ||
        entity.health >= entity.maxHealth || entity.worldFlags & WorldFlag::OwnSurface)
        return;
    Vector3 start = entity.position;
    start.x += static_cast<float>(Dice().RandomBits15(15) - 8);
    start.y += static_cast<float>(Dice().RandomBits15(15) - 8);
    const TraceResult floor =
        Collision().Trace(start, {}, {}, start - Vector3{0, 0, 256}, &entity, ContentMask::DeadPlayer);
    if (floor.fraction >= 1) return;
    const int32_t size = ToInt32((0.2f + Dice().RandomScaled(1.5f)) * 16);
    Damage().PlaceDecal(MarkOf::Blood, size, floor);
}

static void RegainHealth(Entity& entity) {
    constexpr int32_t stepsBetween = 32;
    if (entity.deathState != DeathState::Alive || entity.health >= entity.maxHealth) return;
    if (++entity.regenCounter < stepsBetween) return;
    entity.regenCounter = 0;
    entity.health = std::min(entity.health + 1, entity.maxHealth);
}

void StepWounds(Entity& entity) {
    Burn(entity);
    if (entity.isPlayer) return;
    DripBlood(entity);
    RegainHealth(entity);
}
