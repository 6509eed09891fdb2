#pragma once

#include "combat/damage/DamageTypes.h"
#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <string_view>
#include <vector>

class Character;
class Entity;

// Hurts, pushes and kills entities, and takes bodies apart.
class DamageSystem {
public:
    // --- Hits (ApplyDamage.cpp)
    void ApplyDamage(Entity& target, const Hit& hit);
    // The same for a hit on one part of a character's body.
    void ApplyHitPartDamage(Entity& target, const Hit& hit);

    // --- Whatever is near (RadiusDamage.cpp)
    // Hurts whatever the blast at the inflictor's place reaches, less with distance.
    void RadiusDamage(Entity& inflictor, Entity* attacker, float damage, Entity* ignore, float radius,
                      DamageCause cause);
    // What explodes in a level hurts by its own damage, and a little farther than that many units.
    void Burst(Entity& thing, Entity* attacker, DamageCause cause = DamageCause::PropBlast);
    void SetOnFire(Character& character, Entity* attacker);
    void BurnAround(Entity& inflictor, Entity* attacker, float damage, Entity* ignore, float radius);
    bool CanDamage(Entity& target, Entity& inflictor);
    // Kills whoever stands where the entity appears.
    void KillBoxOccupants(Entity& entity);

    // --- Deaths (KillHandling.cpp, Shatter.cpp)
    // Settles a death, and runs the death operation of the victim.
    void HandleKill(Entity& victim, const Hit& hit);
    // Uses the entity with the label, or sends the hurt character to it.
    void FireHealthTrigger(Entity& damaged, std::string_view label);
    // Tears a body apart: a character leaves the game, a player's body stays. False when the settings don't want that;
    // then nothing has happened and the entity dies in the ordinary way.
    bool ShatterBody(Character& body, Entity* attacker, int32_t damage);

    // --- Parts of bodies (Dismemberment.cpp)
    // What a shot does to the struck part of a body; true when the whole body is gone.
    bool DismemberBodyPart(Entity& victim, int32_t part, int32_t mesh, Vector3 direction);
    // Throws off what the character wears in the model slot of an attachment.
    void KnockOff(Entity& victim, int32_t slot, Vector3 direction);
    // A splinter that takes the victim's speed with it.
    void ThrowSplinter(Entity& victim, float velocityScale, Vector3 origin);

private:
    void ThrowChunk(Entity& victim, int32_t part, int32_t mesh, Vector3 direction);
    void SprayBlood(const Entity& chunk);

    std::vector<const Entity*> dying; // whose deaths are being settled, innermost last
    float chunkEffectTime = 0;        // level time of the last burst of chunks
};

inline DamageSystem& Damage() {
    return The<DamageSystem>();
}
