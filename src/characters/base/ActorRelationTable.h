#pragma once

#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

struct WorldStateSnapshot;

enum class RelationState : int32_t { Allied = 0, Neutral = 1, Hostile = 2 };

namespace RelationFlag {
inline constexpr int32_t MadeHostile = 0x4;
inline constexpr int32_t Confronted = 0x8;
inline constexpr int32_t PriceQuoted = 0x200;
inline constexpr int32_t HireOffered = 0x400;
inline constexpr int32_t FollowsPlayer = 0x800;
} // namespace RelationFlag

// What one character thinks of another.
struct ActorRelation {
    int32_t otherSlot = 99887766; // nobody yet
    Vector3 position;             // where the other was last noticed
    int32_t flags = 0;            // RelationFlag
    RelationState state = RelationState::Allied;
    float stateTime = -1;
    float distance = 0;
    float holdUntil = 0;
    float extra = 0;
    uint8_t tag = 0;
    int16_t otherNode = 0;
    int32_t counter = 0;
};

// The relations of one character that are in the same state. Refers to records of the table.
class RelationSet {
public:
    void Add(ActorRelation& relation) { relations.push_back(&relation); }
    void Remove(const ActorRelation& relation) { std::erase(relations, &relation); }
    const std::vector<ActorRelation*>& Relations() const { return relations; }

private:
    std::vector<ActorRelation*> relations;
};

// The relations of one level: a cell for each pair of characters, and who has which row.
class ActorRelationTable {
public:
    static constexpr int32_t Size = 64;

    ActorRelation* Cell(int32_t from, int32_t to) const {
        bool exists = from >= 0 && from < Size && to >= 0 && to < Size;
        return exists ? cells[static_cast<size_t>(from * Size + to)].get() : nullptr;
    }
    void RebuildFromEntities(const WorldStateSnapshot& record);

    std::array<EntityRef, Size> participants; // the player has the first place
    int32_t participantCount = 0;

private:
    std::array<std::unique_ptr<ActorRelation>, Size * Size> cells;
};
