#pragma once

struct WorldStateSnapshot;

// The relations of one level.
class ActorRelationTable {
public:
    void RebuildFromEntities(const WorldStateSnapshot& record);
};
