#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Places of a map that make effects.

// Puffs of smoke twice a second, in four sizes.
class SmokeEmitter : public Entity {
public:
    static constexpr int32_t Small = 161, Thick = 162, Large = 163, Medium = 164; // its kinds

    SmokeEmitter(int32_t kind, const MapKeys& keys);
    void Think();

private:
    float strength = 0;
    int32_t puffSize = 0;
};

// Explodes whenever it is used.
class ExplosionPoint : public Entity {
public:
    ExplosionPoint(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    void Explode();

    void ListSaved(SavedFields& saved) override;

private:
    EntityRef firedBy;
};

namespace FireOption {
inline constexpr int32_t StartsOff = 1;
}

// A fire that burns for some time and hurts whoever is near. One with a label is switched by each use.
class FirePoint : public Entity {
public:
    static constexpr int32_t Kind = Kinds::FirePoint;

    FirePoint(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    void HurtNearby();

    int32_t flameSize = 10;
    int32_t flamesAtOnce = 0;
    float spread = 0;
    float strength = 5;
    float duration = 0, burntFor = 0; // seconds
    float nextHurtTime = 0;
};

namespace BurstOption {
inline constexpr int32_t Fire = 1; // burning chips
inline constexpr int32_t Smoke = 2;
} // namespace BurstOption

// An effect for each use: sparks, if it has no other option.
class EffectBurst : public Entity {
public:
    static constexpr int32_t Kind = Kinds::EffectBurst;

    EffectBurst(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    void Burst();

    void ListSaved(SavedFields& saved) override;

private:
    void SendSmoke();

    int32_t count = 0; // of sparks or puffs
    int32_t puffSize = 0;
    int32_t rise = 0;     // how fast puffs do that without any drift
    int32_t lifetime = 0; // of a puff, in seconds
    float strength = 0;
    Vector3 direction; // of sparks
    Vector3 drift;     // of smoke
    EntityRef firedBy;
};

// A volume full of falling streaks.
class RainVolume : public Entity {
public:
    static constexpr int32_t Kind = Kinds::RainVolume;

    RainVolume(const MapKeys& keys);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    int32_t drops = 0;
};
