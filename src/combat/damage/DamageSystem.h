#pragma once

#include "combat/damage/DamageTypes.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <string_view>

class Entity;

// Hurts, pushes and kills entities, and leaves the marks of it.
class DamageSystem {
public:
    void ApplyDamage(Entity& target, const Hit& hit);
    // The same for a hit on one part of a character's body.
    void ApplyHitPartDamage(Entity& target, const Hit& hit);

    // Hurts whatever the blast at the inflictor's place reaches, less with distance.
    void RadiusDamage(Entity& inflictor, Entity* attacker, float damage, Entity* ignore, float radius,
                      DamageCause cause);
    void RadiusAfflictionDamage(Entity& inflictor, Entity* attacker, float damage, Entity* ignore, float radius);
    bool CanDamage(Entity& target, Entity& inflictor);

    // Settles a death, and runs the death operation of the victim.
    void HandleKill(Entity& victim, const Hit& hit);
    void NotifyHurtNpc(Entity& victim, Entity* attacker, float damage);
    // Uses the entity with the label, or sends the hurt character to it.
    void FireHealthTrigger(Entity& damaged, std::string_view label);

    void SpawnHitEffect(Entity& entity, int32_t kind, Vector3 point, Vector3 normal, int32_t count);
    // A mark on the map itself; true when it was placed.
    bool PlaceDecal(int32_t kind, int32_t width, int32_t height, Entity* hit, Vector3 point, Vector3 normal);
    bool PlaceDecalOnEntity(int32_t kind, int32_t width, int32_t height, Entity* hit, Vector3 point, Vector3 normal);
    void PlaceCorpseDecal(Entity& corpse);
};
