#include "objects/triggers/ItemTriggers.h"

#include "assets/ModelCache.h"
#include "combat/items/ItemTable.h"
#include "entities/EntitySearch.h"
#include "entities/EntityWorld.h"
#include "entities/SavedFields.h"
#include "entities/SpawnKeys.h"
#include "game/MapDescriptor.h"
#include "objects/attached/SoundMarkers.h"
#include "objects/story/StoryScripts.h"
#include "player/PlayerClient.h"
#include "services/CollectibleMask.h"
#include "services/ObjectiveTracker.h"
#include "world/collision/CollisionWorld.h"

static void BecomeVolume(Entity& entity, TouchId touch) {
    entity.collisionKind = CollisionKind::Trigger;
    entity.worldFlags |= WorldFlag::Hidden;
    entity.touchHandler = touch;
    Models().SetEntityInlineModel(entity, entity.modelName);
}

// --- 177

EntityKind177::EntityKind177(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 177;
    dropItemName = scratch.itemClassName;
    item = Items().FindByClassName(dropItemName);
    if (item && !targetLabel.empty()) useHandler = UseId::EntityKind177Use;
}

void EntityKind177::Use(Entity*, Entity* activator) {
    constexpr float tryPause = 5;
    if (!activator || !activator->isPlayer) return;
    int32_t& carried = activator->Client().persistent.inventory[item->index];
    if (carried == 0) {
        const float now = Level().levelTime;
        if (debounceUntil <= now) debounceUntil = now + tryPause;
        return;
    }
    Objectives().CheckKind177Use(*this, activator, *item);
    --carried;
    useHandler = UseId::None;
    World().UseTargets(*this, activator);
}

void EntityKind177::ListSaved(SavedFields& saved) {
    saved.Record(177, debounceUntil);
}

// --- 178

EntityKind178::EntityKind178(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 178;
    BecomeVolume(*this, TouchId::EntityKind178Touch);
}

void EntityKind178::Touch(Entity* other) {
    if (other->isPlayer && Story().Chapter1TriggerAction(*other, *this)) World().Free(*this);
}

// --- 183

EntityKind183::EntityKind183(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 183;
    useHandler = UseId::EntityKind183Use;
    BecomeVolume(*this, TouchId::EntityKind183Touch);
}

void EntityKind183::Touch(Entity* other) {
    if (!other->isPlayer) return;
    Collect(other);
    World().Free(*this);
}

void EntityKind183::Use(Entity* other, Entity*) {
    Collect(other);
    World().Free(*this);
}

void EntityKind183::Collect(const Entity* toucher) {
    if (targetLabel.empty()) return;
    EntityWorld& world = World();
    for (Entity* target : EntitiesWithLabel(targetLabel)) {
        targetEntity = target;
        if (target->lockCode != LockedWithoutKey) continue;
        Collectibles().CheckKind183Event(*this);
        target->lockCode = 0;
        target->label.clear(); // now it opens by the use button
    }
    auto* sound = static_cast<RuntimeEntity282*>(world.CreateRuntimeEntity(282));
    if (sound) sound->Start(toucher ? toucher->position : position);
}

// --- 184

FixupTrigger184::FixupTrigger184() {
    Init();
}

FixupTrigger184::FixupTrigger184(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    Init();
}

void FixupTrigger184::Init() {
    kindId = 184;
    collisionKind = CollisionKind::Trigger;
    worldFlags |= WorldFlag::Hidden;
    touchHandler = TouchId::FixupTrigger184Touch;
}

void FixupTrigger184::Configure(Vector3 place, Vector3 mins, Vector3 maxs, int32_t value) {
    position = place;
    boundsMin = mins;
    boundsMax = maxs;
    style = value;
    Collision().LinkEntity(*this);
}

void FixupTrigger184::Touch(Entity* other) {
    if (!other->isPlayer) return;
    Collectibles().CheckTrigger184(*this, other);
    World().Free(*this);
}

void FixupTrigger184::ListSaved(SavedFields& saved) {
    saved.Record(184, style, boundsMin, boundsMax);
}
