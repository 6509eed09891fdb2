/*
 * Fills the entity table with a whole level, by one of two paths. From map text, each block is
 * turned into keys and spawned, then kept or freed by the skill, and the teams are chained once
 * the last block is done. From a save, the slots are reserved first and every entity is created in
 * the slot of its record group. Only then are door teams chained and saved links restored, because
 * both need the other entities to exist already.
 */
#include "assets/map/EntityTextTokenizer.h"
#include "combat/items/ItemPickup.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "foundation/Log.h"
#include "kinds/OptionWords.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

// A whole level of entities, from its map or from a save.

namespace {

bool IsForSkill(const Entity& entity, int32_t skill) {
    // Skill 2 and everything above it share one bit. With spawnOptions 0x600 an entity is present
    // on skill 0 and left out from skill 1 upwards.
    int32_t barred = skill == 0   ? SkillOption::NotOnPeaceful
                     : skill == 1 ? SkillOption::NotOnEasy
                                  : SkillOption::NotFromNormal;
    return !(entity.spawnOptions & barred);
}

} // namespace

void EntityWorld::FinishSpawn(Entity& entity) {
    entity.spawnCollisionKind = entity.collisionKind;
    // The skill bits have done their work by now, so 0x404 becomes 0x004. IsForSkill has to be
    // asked before this, since afterwards it would let everything through.
    entity.spawnOptions &= ~SkillOption::All;
}

void EntityWorld::SpawnMapEntities(std::span<const std::byte> entityText) {
    Relations().Clear();
    EntityTextTokenizer tokenizer(entityText);
    KeyValuePairs block;
    // Every trace that finds nothing else names the world, so one has to be there even if its block can't be read.
    table->Place(EntityTable::WorldSlot, FindKind(Kinds::WorldEntity)->makers.fromBlock(Kinds::WorldEntity, MapKeys()));
    while (tokenizer.ReadBlock(block)) {
        MapKeys keys(std::move(block));
        // A moved-from list has no promised content, so it is emptied before the next block is
        // read into it.
        block = {};
        std::string_view kindName = keys.Text("classname");
        Entity* entity = nullptr;
        try {
            entity = SpawnByClassName(keys);
        } catch (const std::exception& error) {
            LogError("\"{}\" \"{}\" isn't spawned: {}", kindName, keys.Text("label"), error.what());
            // A constructor that throws costs the level this one entity, and reading goes on with
            // the next block.
            continue;
        }
        if (!entity) {
            LogWarning("there is no entity \"{}\", or no place for it", kindName);
            continue;
        }
        // The world is kept on every skill and doesn't pass through FinishSpawn.
        if (entity->slotIndex == EntityTable::WorldSlot) continue;
        if (IsForSkill(*entity, Game().skill)) FinishSpawn(*entity);
        else Free(*entity);
    }
    if (tokenizer.HasMore()) LogWarning("the entity text of the map is damaged: what follows is left out");
    // Linking waits until here so that entities freed for the skill can't lead or join a chain.
    LinkTeams();
}

// Entities with the same team label become one chain, led by the one in the lowest slot.
template <class Predicate> void EntityWorld::LinkTeamsOf(const Predicate& belongs) {
    auto member = [&](int32_t slot) -> Entity* {
        Entity* entity = table->slots[slot];
        // Followers are refused, which keeps a chained entity from starting or joining a second
        // chain.
        bool joins = entity && entity->isActive && !entity->team.label.empty() && belongs(*entity) &&
                     !(entity->stateFlags & StateFlag::TeamFollower);
        return joins ? entity : nullptr;
    };
    // With one label in slots 3, 5 and 9, slot 3 leads, next runs 3 to 5 to 9, and both followers
    // name 3 as leader. A labelled entity without partners leads itself.
    for (int32_t slot = 1; slot < table->count; ++slot) {
        Entity* leader = member(slot);
        if (!leader) continue;
        leader->team.leader = leader;
        Entity* last = leader;
        for (int32_t other = slot + 1; other < table->count; ++other) {
            Entity* follower = member(other);
            if (!follower || follower->team.label != leader->team.label) continue;
            last->team.next = follower;
            follower->team.leader = leader;
            follower->stateFlags |= StateFlag::TeamFollower;
            last = follower;
        }
    }
}

void EntityWorld::LinkTeams() {
    LinkTeamsOf([](const Entity&) { return true; });
}

void EntityWorld::RestoreFromSave(std::span<const SaveRecordGroup> groups) {
    // The destructor lowers the flag on every way out, an exception included.
    struct EndRestoring {
        bool& isRestoring;
        ~EndRestoring() { isRestoring = false; }
    } atTheEnd{isRestoring = true};
    Entity* player = table->slots[EntityTable::PlayerSlot];
    // A group's index is its slot number, so the table is as long as the save has groups.
    table->count = static_cast<int32_t>(groups.size());
    // Constructors may make helpers, which must not take the slot of anything that is still to come.
    for (size_t slot = 0; slot < groups.size(); ++slot)
        if (groups[slot].kindId > Kinds::Player) table->slots[slot] = reservationPlaceholder.get();

    std::vector<Entity*> restored(groups.size());
    for (size_t slot = 0; slot < groups.size(); ++slot) {
        restored[slot] = CreateFromSaveRecord(static_cast<int32_t>(slot), groups[slot]);
        // A group that gave no entity must not leave the placeholder behind, or later walks over
        // the table would take it for an entity.
        if (!restored[slot] && table->slots[slot] == reservationPlaceholder.get()) table->slots[slot] = nullptr;
    }
    table->SetPlayer(player);

    // A double door's trigger spans both leaves, and is made by the links below.
    LinkTeamsOf([](const Entity& entity) { return entity.IsDoor(); });
    // This is a second pass because an entity in slot 4 may refer to one in slot 9, which didn't
    // exist when slot 4 was created.
    for (size_t slot = 0; slot < groups.size(); ++slot)
        if (restored[slot]) restored[slot]->RestoreLinks(groups[slot]);
    // The cast of a null entry gives null, so slots that stayed empty are passed over.
    for (Entity* entity : restored)
        if (auto* pickup = dynamic_cast<ItemPickup*>(entity)) pickup->SettleAfterLoad();
}

void Entity::RestoreLinks(const SaveRecordGroup& group) {
    SavedFields fields(group, SavedFields::Pass::Link);
    ListSaved(fields);
    Collision().LinkEntity(*this);
}
