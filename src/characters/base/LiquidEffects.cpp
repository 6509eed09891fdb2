#include "characters/base/LiquidEffects.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

// What liquids do to characters.

namespace {

void Hurt(Entity& entity, float damage, DamageCause cause, int32_t flags = 0) {
    Entity* world = World().GetWorldEntity();
    Damage().ApplyDamage(entity, {.inflictor = world,
                                  .attacker = world,
                                  .point = entity.position,
                                  .damage = damage,
                                  .flags = flags,
                                  .cause = cause});
}

// Some breathe air and drown, others breathe water and choke outside it.
void Breathe(Character& entity) {
    float now = Level().levelTime;
    bool breathesLiquid = entity.stateFlags & StateFlag::Swimming;
    bool hasAir = breathesLiquid ? entity.liquidLevel != LiquidLevel::Dry : entity.liquidLevel != LiquidLevel::Under;
    if (hasAir) {
        entity.airUntil = now + (breathesLiquid ? 9 : Character::AirSupply);
        return;
    }
    if (now <= entity.airUntil || now <= entity.painDebounceUntil) return;
    constexpr float worst = 15;
    float damage = std::min(2 + 2 * std::floor(now - entity.airUntil), worst);
    Hurt(entity, damage, DamageCause::Drowning, DamageFlag::NoArmour);
    entity.painDebounceUntil = now + 1;
}

} // namespace

void ApplyLiquidEffects(Character& entity) {
    if (entity.IsAlive()) Breathe(entity);
    if (!entity.isActive) return;

    bool wasInside = entity.stateFlags & StateFlag::InLiquid;
    if (entity.liquidLevel == LiquidLevel::Dry) {
        if (wasInside) Sound().Play(ThingSound::OutOfWater, &entity);
        entity.stateFlags &= ~StateFlag::InLiquid;
        return;
    }

    auto burns = [&](int32_t liquid) {
        return (entity.liquidKind & liquid) && Level().levelTime > entity.liquidDamageUntil;
    };
    constexpr float share = 1.0f / 6;
    auto depth = static_cast<float>(entity.liquidLevel);
    if (burns(ContentFlag::Lava)) {
        entity.liquidDamageUntil = Level().levelTime + 0.2f;
        Hurt(entity, 10 * depth * share, DamageCause::Lava);
        if (!entity.isActive) return;
    }
    if (burns(ContentFlag::Slime)) {
        entity.liquidDamageUntil = Level().levelTime + 1;
        Hurt(entity, 4 * depth * share, DamageCause::Slime);
        if (!entity.isActive) return;
    }
    if (wasInside) return;
    bool splashes = !(entity.worldFlags & WorldFlag::Body) && !(entity.liquidKind & ContentFlag::Lava);
    if (splashes) Sound().Play(ThingSound::Splash, &entity);
    entity.stateFlags |= StateFlag::InLiquid;
    entity.liquidDamageUntil = 0;
}
