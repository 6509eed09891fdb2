#pragma once

class ActorRelationTable;
class Entity;

// What the characters of the current level think of each other and of the player.
class EntityPairTable {
public:
    void SetTable(ActorRelationTable* newTable) { table = newTable; }
    ActorRelationTable* GetTable() const { return table; }

    bool Register(Entity& entity);
    void Clear();

private:
    ActorRelationTable* table = nullptr;
};
