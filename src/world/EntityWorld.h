#pragma once

#include "entities/EntityTable.h"
#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <array>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

class Character;
class Entity;
class MapKeys;
struct SaveRecordGroup;

// The entities of the current level: making, finding, running and freeing them.
//
// Any touch, use, think or death may free or make entities. A freed one leaves the game at once, and its slot may be
// taken by the next; its record lives on to the end of the step, and as long as an EntityRef names it. So after every
// call out, ask isActive.
class EntityWorld {
public:
    EntityWorld();
    ~EntityWorld();

    void AttachEntityTable(EntityTable* newTable) { service<EntityTable> = table = newTable; }
    Entity* GetWorldEntity() const { return table->slots[EntityTable::WorldSlot]; }
    // None for an empty slot or one that was never used.
    Entity* GetEntity(int32_t slot) const { return table->Get(slot); }
    // None for what is no character either.
    Character* GetCharacter(int32_t slot) const;

    void Free(Entity& entity);

    // The first of them, or none; EntitySearch.h finds all. An empty text finds nothing.
    Entity* FindByKind(int32_t kindId) const;
    Entity* FindByName(std::string_view name) const;
    Entity* FindByLabel(std::string_view label) const;
    // One of the first eight that carry the label.
    Entity* PickRandomByLabel(std::string_view label) const;

    // --- Making entities. None when all slots are taken or there is no such kind.
    Entity* SpawnByClassName(const MapKeys& keys);
    // The pickup of an item, left by whoever drops it.
    Entity* CreateItemEntity(Entity& source, std::string_view name);
    // Of a kind that is made in the middle of the game. Classes that serve several kinds have to be told which.
    Entity* Create(int32_t kindId);
    template <class T> T* Create(int32_t kindId = T::Kind) {
        Entity* made = Create(kindId);
        assert(!made || dynamic_cast<T*>(made));
        return static_cast<T*>(made);
    }
    // Takes in one that comes from another level.
    Entity* Adopt(std::unique_ptr<Entity> entity);

    // --- One step of one entity: movement, think and footsteps
    void RunEntity(Entity& entity);
    void PlayStep(Character& character);

    // --- What entities do to each other
    // Frees and uses the entities that the user's labels name, after its delay.
    void UseTargets(Entity& user, Entity* activator);
    // All that bear it as their label or second label.
    void FreeTargets(std::string_view label);
    void TouchTriggers(Entity& entity);
    // The angles that a map gives a mover or a push name its direction, and are used up by it.
    static Vector3 TakeDirection(Vector3& angles);

    // --- A whole level (kinds/LevelPopulation.cpp, which knows the table of all kinds)
    void SpawnMapEntities(std::span<const std::byte> entityText);
    void RestoreFromSave(std::span<const SaveRecordGroup> groups);
    bool IsRestoring() const { return isRestoring; }
    void LinkTeams();

private:
    // The slot holds a placeholder while the new entity's constructor runs, which may make others.
    int32_t ReserveSlot();
    Entity* CreateFromSaveRecord(int32_t slot, const SaveRecordGroup& group);
    // What follows the constructor of everything that a map places.
    static void FinishSpawn(Entity& entity);
    void LeaveTeam(Entity& entity);
    bool MayGoOn(const Entity& user);
    template <class Predicate> void LinkTeamsOf(const Predicate& belongs);

    EntityTable* table = nullptr;
    std::unique_ptr<Entity> reservationPlaceholder;
    struct UseChain {
        int32_t depth = 0, length = 0;
        bool isCut = false;
    } chain; // of uses that set off further uses
    bool isRestoring = false;
};

inline EntityWorld& World() {
    return The<EntityWorld>();
}
