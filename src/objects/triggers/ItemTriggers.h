#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

struct ItemDef;

// Used by a player who carries its item, it takes one and fires its targets, once.
class ItemGate : public Entity {
public:
    static constexpr int32_t Kind = Kinds::ItemGate;

    ItemGate(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;

    // What a saved one had taken; 0: nothing yet.
    static int32_t TakenBy(const SaveRecordGroup& gate);
    void ListSaved(SavedFields& saved) override;

private:
    const ItemDef* item = nullptr;
};

// Where the player hands in what the story asks for.
class HandInVolume : public Entity {
public:
    static constexpr int32_t Kind = 178;

    HandInVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};

// Opens the locks for which there is no key.
class LockOpener : public Entity {
public:
    static constexpr int32_t Kind = 183;

    LockOpener(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
    void Use(Entity* other, Entity* activator) override;

private:
    void OpenLocks(const Entity* opener);
};

// A secret place. The story knows what is hidden there.
class Secret : public Entity {
public:
    static constexpr int32_t Kind = 184;

    Secret(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};
