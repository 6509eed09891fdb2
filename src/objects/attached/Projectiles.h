#pragma once

#include "entities/Entity.h"

struct TraceResult;

// What weapons and characters throw and launch. None of these kinds stands in a map.

// Grenades (kinds 270 and 272), which bounce until their fuse has burnt down.
class BouncingProjectileBase : public Entity {
public:
    explicit BouncingProjectileBase(int32_t kind);
    void Launch(Entity& owner, Vector3 start, Vector3 direction, int32_t damage, int32_t speed, float fuse,
                float radius);

    void Think(); // the explosion
    void Touch(Entity* other, const MapPlane* plane, const MapTexInfo* surface);
};

// A shell that flies straight, explodes on contact and can be shot down.
class ShootableProjectile271 : public Entity {
public:
    ShootableProjectile271();
    void Launch(Entity& owner, Vector3 start, Vector3 direction, int32_t damage, int32_t speed, float radius,
                int32_t splashDamage);

    void Touch(Entity* other, const MapPlane* plane, const MapTexInfo* surface);
    void Die(Entity* inflictor, Entity* attacker, int32_t damage, Vector3 point, int32_t part, int32_t subPart);
};

// A flame of the stream weapon: drifts for 0.8 s and sets on fire what is near.
class EntityKind273 : public Entity {
public:
    EntityKind273();
    void Think();

private:
    void MeetSurface(const TraceResult& trace);
    void PassThroughSheer(TraceResult trace);

    Vector3 lastEffectPosition;
    float lastEffectTime = 0;
};
