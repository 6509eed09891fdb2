#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

#include <string_view>

enum class DamageCause : int32_t;
struct Bomb;
struct Rocket;
struct TraceResult;

// What weapons and characters throw and launch. None of these kinds stands in a map.

// Bounces until its fuse has burnt down.
class Grenade : public Entity {
public:
    static constexpr int32_t Thrown = Kinds::Grenade, Charge = 272; // its kinds

    explicit Grenade(int32_t kind);
    void Launch(Entity& owner, Vector3 start, Vector3 direction, const Bomb& bomb);

    void Think(); // the explosion
    void Touch(Entity* other, const Contact& contact) override;

    void ListSaved(SavedFields& saved) override;

private:
    float blastRadius = 0;
};

// Flies straight until it strikes something; the sky swallows it.
class Missile : public Entity {
public:
    // `name` is its model's, `size` how far its box reaches to each side.
    Missile(int32_t kind, std::string_view name, float size);
    // With a bang that others hear. `harm` is for whom it strikes.
    void Launch(Entity& owner, Vector3 start, Vector3 direction, int32_t speed, int32_t harm);

    void Touch(Entity* other, const Contact& contact) override;
    void ListSaved(SavedFields& saved) override;

protected:
    // Whoever overrides it decides what becomes of the missile: as it is, it hurts and is gone.
    virtual void Strike(Entity& struck, const Contact& contact);
    // Answers whether anything can hurt him.
    bool Hurt(Entity& struck, const Contact& contact, DamageCause cause);
};

// It explodes on contact and can be shot down.
class RocketInFlight : public Missile {
public:
    static constexpr int32_t Kind = Kinds::RocketInFlight;

    RocketInFlight();
    void Launch(Entity& owner, Vector3 start, Vector3 direction, const Rocket& rocket);

    void Strike(Entity& struck, const Contact& contact) override;
    void Die(const Hit& hit) override;

    void ListSaved(SavedFields& saved) override;

private:
    int32_t blastDamage = 0;
    float blastRadius = 0;
};

// A flame of the stream weapon: drifts for 0.8 s and sets on fire what is near.
class Flame : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Flame;
    static constexpr Vector3 Mins{-16, -16, 0}, Maxs{16, 16, 24};
    static constexpr float Lifetime = 0.8f;

    Flame();
    void Launch(Entity& shooter, Vector3 start, Vector3 newVelocity, int32_t harm);
    void Think();

private:
    void MeetSurface(const TraceResult& trace);
    void PassThroughSheer(TraceResult trace);

    float endTime = 0;
    Vector3 lastEffectPosition;
    float lastEffectTime = 0;
    bool hasCollided = false;
};
