#pragma once

#include "combat/damage/DamageTypes.h"
#include "entities/Kinds.h"
#include "objects/triggers/Trigger.h"

#include <optional>
#include <string_view>

namespace HurtOption {
inline constexpr int32_t StartsOff = 1;
inline constexpr int32_t Switchable = 2; // again and again
inline constexpr int32_t Silent = 4;
inline constexpr int32_t NoProtection = 8;
inline constexpr int32_t Slow = 16; // once a second
} // namespace HurtOption

// Volumes that hurt whoever is in them, ten times a second or once. They can be switched on and off.
class HurtVolume : public Trigger {
public:
    void Use(Entity* other, Entity* activator) override;

protected:
    HurtVolume(int32_t kind, const MapKeys& keys);

    // Whether the next hit is due, whoever takes it; if so, it sounds.
    bool TakeTurn(Entity& toucher);
    int32_t GetDamageFlags() const;

private:
    float nextSoundTime = 0;
};

// By the word that levels have for it. None: there is no such word.
std::optional<DamageCause> CauseNamed(std::string_view word);

class DamageVolume : public HurtVolume {
public:
    static constexpr int32_t Kind = Kinds::DamageVolume;

    DamageVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    DamageCause cause;
};

// Throws the player back, and up shoots whatever it is made of.
class KnockbackVolume : public HurtVolume {
public:
    static constexpr int32_t Kind = Kinds::KnockbackVolume;

    KnockbackVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    void ShowSparks(const Entity& other) const;

    float speed = 0;
    int32_t sparks = 0;
    DamageCause cause;
};

// Burns: the damage goes on afterwards.
class BurningVolume : public HurtVolume {
public:
    static constexpr int32_t Kind = Kinds::BurningVolume;

    BurningVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};

namespace PushOption {
inline constexpr int32_t Once = 1;
} // namespace PushOption

// Throws whatever lives, and grenades, in its direction.
class PushVolume : public Trigger {
public:
    static constexpr int32_t Kind = 181;

    PushVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    float speed = 0;
};
