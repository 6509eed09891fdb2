#pragma once

#include "objects/triggers/InteractiveEntityBase.h"

// Volumes that hurt whoever is in them, ten times a second or once. They can be switched on and off.
class HurtVolume : public InteractiveEntityBase {
public:
    void Use(Entity* other, Entity* activator);

protected:
    HurtVolume(const PairListMap& keys, SpawnKeyScratch& scratch, int32_t kind, TouchId touch);

    // Whether the next hit is due, whoever takes it; if so, it sounds.
    bool TakeTurn(Entity& toucher);
    int32_t GetDamageFlags() const;
};

class EntityKind174 : public HurtVolume {
public:
    EntityKind174(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Throws the player back, and up shoots whatever it is made of.
class EntityKind175 : public HurtVolume {
public:
    EntityKind175(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Burns: the damage goes on afterwards.
class EntityKind176 : public HurtVolume {
public:
    EntityKind176(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Throws whatever lives, and grenades, in its direction.
class EntityKind181 : public InteractiveEntityBase {
public:
    EntityKind181(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};
