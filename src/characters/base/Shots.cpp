/*
 * Fires a character's shots and shows the flame at his weapon. FireBulletAttack sends the bullet
 * from the given muzzle, while ShowMuzzleFire looks for the end of the visible barrel;
 * GetSpreadFactor tells how far the heat of the attack has narrowed the spread.
 */
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "characters/base/Actor.h"
#include "combat/shots/ShotSystem.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "world/EntityModels.h"

#include <algorithm>
#include <array>
#include <limits>

float Actor::GetSpreadFactor() const {
    constexpr float best = 0.05f;
    constexpr std::array<float, 4> heatLimits{40, 30, 20, 10}; // by skill
    auto skill = static_cast<size_t>(Game().skill);
    // At skill 1 a heat of 15 gives 1 - 15 / 30 = 0.5. From the limit on it stays at 0.05, as it
    // does for a skill outside the table.
    return skill < heatLimits.size() ? std::max(1 - attack.heat / heatLimits[skill], best) : best;
}

void Actor::FireBulletAttack(Vector3 muzzle, Vector3 direction, int32_t shotDamage, Spread spread,
                             const ShotStyle& style) {
    Shots().FireBullet(*this, muzzle, direction, {.damage = shotDamage, .spread = spread, .style = style});
    ShowMuzzleFire(muzzle);
}

// At the end of the weapon that is seen, though shots leave from before the eyes. It is up in this very picture, which
// shows his last step only from now on.
void Actor::ShowMuzzleFire(Vector3 muzzle) {
    renderSnapshot.frame = frame;
    const Axes axes = GameMath::AnglesToAxes(eulerAngles);
    // Stays so if neither hand has a whole weapon with a shape for this frame.
    Vector3 shown = muzzle;
    float nearest = std::numeric_limits<float>::infinity();
    for (size_t slot : {BodySlot::Weapon, BodySlot::OtherWeapon}) {
        const ModelSlot& weapon = (*model.slots)[slot];
        const ModelFrame* shape = weapon.model && weapon.IsWhole() ? weapon.model->file->GetFrame(frame, 0) : nullptr;
        if (!shape) continue;
        const float barrel = shape->maxs.z - 1;
        // The barrel lies 1 below the top of the shape and rises with the aim: a slope of 0.1 over
        // a length of 20 lifts its end by 2.
        const Vector3 end{shape->maxs.x, -shape->Centre().y, barrel + AimSlopeOf(*this) * shape->maxs.x};
        const Vector3 place = GameMath::OffsetByAxes(position, end, axes.forward, axes.right);
        if (Distance(place, muzzle) >= nearest) continue;
        nearest = Distance(place, muzzle);
        shown = place;
    }
    // The picture still glides from the last origin to the new position. The flame starts one step
    // back and covers that step in the blend time, so it stays at the weapon.
    const Vector3 step = position - renderSnapshot.origin;
    ShowEffect(Effect::MuzzleFire{.position = shown - step, .velocity = step / EntityRenderSnapshot::BlendSeconds});
}
