/*
 * Lets the player give up an item, hand something in, open locks that have no key, or find a
 * secret. ItemGate stays in the world when it is spent and only stops answering uses, whereas the
 * other three free themselves when their work is done. What the story has to hear is told before
 * the entity goes.
 */
#include "objects/triggers/ItemTriggers.h"

#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"
#include "world/sound/SoundMarkers.h"

// --- ItemGate

ItemGate::ItemGate(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    item = ItemTable::Find(keys.Text("item"));
    // Only a gate with a known item and a target answers uses, which is why Use reads item->index
    // without testing the pointer.
    if (item && !labels.target.empty()) answersUse = true;
}

void ItemGate::Use(Entity*, Entity* activator) {
    PlayerCharacter* player = activator ? activator->AsPlayer() : nullptr;
    if (!player) return;
    // A reference into the player's own inventory, so that the decrement below really takes the
    // item from him.
    int32_t& carried = player->Record().carried.inventory[item->index];
    if (carried == 0) return Hint::TellAgain(*player);
    Story().OnDeed(Deed::ItemGiven, *this, activator, item->index);
    --carried;
    // ListSaved stores just this flag, so it is also the mark by which TakenBy sees that the item
    // is gone.
    answersUse = false;
    World().UseTargets(*this, activator);
}

int32_t ItemGate::TakenBy(const SaveRecordGroup& gate) {
    const EntitySaveRecord* record = gate.FindOptionalRecord(Kinds::ItemGate);
    // Works on the save alone, without a live gate: Int(0) is the saved answersUse, which is 0
    // once the gate is spent. The item is then looked up again by its name in the map keys. A
    // missing record, missing keys or an unknown name gives 0.
    const bool isOpen = record && record->Int(0) == 0;
    const ItemDef* item = isOpen && gate.mapKeys ? ItemTable::Find(gate.mapKeys->Text("item")) : nullptr;
    return item ? item->index : 0;
}

void ItemGate::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::ItemGate, answersUse);
}

// --- HandInVolume

HandInVolume::HandInVolume(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    BecomeVolume(*this);
}

void HandInVolume::Touch(Entity* other, const Contact&) {
    // If the story refuses, the volume stays and the player can try again with a later touch.
    if (PlayerCharacter* player = other->AsPlayer(); player && Story().Now().HandIn(*player, *this))
        World().Free(*this);
}

// --- LockOpener

LockOpener::LockOpener(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
    BecomeVolume(*this);
}

void LockOpener::Touch(Entity* other, const Contact&) {
    // The toucher goes in as the first argument because Use passes that one on as the opener, at
    // whose position the sound plays.
    if (other->isPlayer) Use(other, other);
}

void LockOpener::Use(Entity* other, Entity*) {
    OpenLocks(other);
    World().Free(*this);
}

void LockOpener::OpenLocks(const Entity* opener) {
    if (labels.target.empty()) return;
    Hint::LabelUsed(labels.target);
    for (Entity* target : EntitiesWithLabel(labels.target)) {
        // A target with any other lock code is left alone, so a door that needs a real key stays
        // locked.
        if (target->interaction.lockCode != Interaction::LockedWithoutKey) continue;
        Story().OnDeed(Deed::LockOpened, *this, nullptr);
        target->interaction.lockCode = 0;
        target->label.clear();              // now it opens by the use button
        target->interaction.prompt.clear(); // which told why it didn't
    }
    // The sound gets an entity of its own because this one is freed as soon as OpenLocks returns.
    // It plays once however many locks were opened, at the opener's position or, without an
    // opener, at this entity's.
    auto* sound = World().Create<UnlockSound>();
    if (sound) sound->Start(opener ? opener->position : position);
}

// --- Secret

Secret::Secret(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    BecomeVolume(*this);
}

void Secret::Touch(Entity* other, const Contact&) {
    if (!other->isPlayer) return;
    Story().OnDeed(Deed::SecretFound, *this, other);
    World().Free(*this);
}
