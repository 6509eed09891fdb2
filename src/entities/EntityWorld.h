#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

class Entity;
class EntityTable;
class PlayerEntity;
struct CompanionRecord;
struct SaveRecordGroup;

// The entities of the current level: making, finding, running and freeing them.
class EntityWorld {
public:
    void AttachEntityTable(EntityTable* newTable) { table = newTable; }
    EntityTable* GetTable() const { return table; }
    int32_t GetEntityCount() const;
    Entity* GetWorldEntity() const { return GetEntity(0); }
    Entity* GetPlayerEntity() const { return GetEntity(1); }
    Entity* GetEntity(int32_t slot) const;

    // Answers -1 when all slots are taken.
    int32_t AllocateSlot();
    void Free(Entity& entity);

    // The searches begin at a slot and answer none at the end.
    Entity* FindNextByKind(int32_t start, int32_t kindId) const;
    Entity* FindNextByName(int32_t start, std::string_view name) const;
    Entity* FindNextByAltLabel(int32_t start, std::string_view label) const;
    Entity* FindNextByLabel(int32_t start, std::string_view label) const;
    Entity* FindNextByTarget(int32_t start, std::string_view label) const;
    Entity* FindNextWithinRadius(int32_t start, Vector3 point, float radius) const;
    Entity* PickRandomByLabel(std::string_view label) const;

    // One step of one entity: movement, think and event.
    void RunEntity(Entity& entity);
    void PlayEntityEvent(Entity& entity);

    void SpawnMapEntities(std::span<const std::byte> entityText);
    Entity* CreateFixupTrigger(int32_t kindId);
    void RestoreFromSave(std::span<const SaveRecordGroup> groups);
    void LinkTeams();
    static void ClearAll(EntityTable& table);

    // Takes the player and at most two companions out of the level; no companions when either flag is set.
    std::array<Entity*, 2> PrepareLevelExit(bool withoutCompanions, bool freeCursorMap, PlayerEntity& player);
    // An empty label: the map's own start.
    void PlacePlayer(std::string_view spawnLabel, PlayerEntity& player,
                     std::array<std::unique_ptr<Entity>, 2> companions);
    // A character kind that can travel, made anew; none for others.
    std::unique_ptr<Entity> CreateFromCompanion(const CompanionRecord& record);

private:
    EntityTable* table = nullptr;
};
