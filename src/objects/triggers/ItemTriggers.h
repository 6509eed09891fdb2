#pragma once

#include "entities/Entity.h"

// Used by a player who carries its item, it takes one and fires its targets, once.
class EntityKind177 : public Entity {
public:
    EntityKind177(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);

    void ListSaved(SavedFields& saved) override;
};

// Where the player hands in what the story asks for.
class EntityKind178 : public Entity {
public:
    EntityKind178(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Opens the locks for which there is no key.
class EntityKind183 : public Entity {
public:
    EntityKind183(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
    void Use(Entity* other, Entity* activator);

private:
    void Collect(const Entity* toucher);
};

// A secret place, which the game flow adds to some maps.
class FixupTrigger184 : public Entity {
public:
    FixupTrigger184();
    FixupTrigger184(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Configure(Vector3 place, Vector3 mins, Vector3 maxs, int32_t value);
    void Touch(Entity* other);

    void ListSaved(SavedFields& saved) override;

private:
    void Init();
};
