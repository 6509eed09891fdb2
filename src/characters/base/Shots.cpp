#include "characters/base/AnimatedMonster.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"

#include <algorithm>
#include <array>

float AnimatedMonster::GetSpreadFactor() const {
    constexpr float best = 0.05f;
    constexpr std::array<float, 4> heatLimits{40, 30, 20, 10}; // by skill
    auto skill = static_cast<size_t>(Game().skill);
    return skill < heatLimits.size() ? std::max(1 - fireHeat / heatLimits[skill], best) : best;
}

void AnimatedMonster::FireBulletAttack(Vector3 muzzle, Vector3 direction, int32_t shotDamage, Spread spread,
                                       ShotStyle style) {
    Weapons().FireBullet(*this, muzzle, direction, {.damage = shotDamage, .spread = spread, .style = style});
    ShowEffect({.kind = EffectKind::MuzzleFire, .position = muzzle});
}
