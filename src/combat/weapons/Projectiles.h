#pragma once

#include "entities/Kinds.h"

struct Bomb;
struct Rocket;
struct TraceResult;

// What weapons and characters throw and launch. None of these kinds stands in a map.

// Bounces until its fuse has burnt down.
class Grenade : public Entity {
public:
    static constexpr int32_t Thrown = Kinds::Grenade, Charge = Kinds::Charge; // its kinds

    explicit Grenade(int32_t kind);
    void Launch(Entity& owner, Vector3 start, Vector3 direction, const Bomb& bomb);

    void Think(); // the explosion
    void Touch(Entity* other, const Contact& contact) override;

    void ListSaved(SavedFields& saved) override;
};

// It flies straight, explodes on contact and can be shot down.
class RocketInFlight : public Entity {
public:
    static constexpr int32_t Kind = Kinds::RocketInFlight;

    RocketInFlight();
    void Launch(Entity& owner, Vector3 start, Vector3 direction, const Rocket& rocket);

    void Touch(Entity* other, const Contact& contact) override;
    void Die(const Hit& hit) override;

    void ListSaved(SavedFields& saved) override;

private:
    int32_t blastDamage = 0;
};

// A flame of the stream weapon: drifts for 0.8 s and sets on fire what is near.
class Flame : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Flame;
    static constexpr Vector3 Mins{-16, -16, 0}, Maxs{16, 16, 24};
    static constexpr float Lifetime = 0.8f;

    Flame();
    void Think();

private:
    void MeetSurface(const TraceResult& trace);
    void PassThroughSheer(TraceResult trace);

    Vector3 lastEffectPosition;
    float lastEffectTime = 0;
    bool hasCollided = false;
};
