#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

class Character;
class Entity;
struct CompanionRecord;
class MapKeys;

// What the game knows of a kind of entity: its number, which saves store, its name in map texts, and how one is made.
//
// A new kind needs three things:
//   1. its class, derived from Entity (scenery is a Prop); what code makes sets its kindId itself;
//   2. the class in its row of KindTable.cpp: Map<T>, Character<T>, Item<T>, RunTime<T> or Passing<T>;
//   3. a row in SavedThinks.cpp for each of its thinks that a load has to go on with.
struct KindMakers {
    // Saves store it, and a load brings it back.
    bool isKept = false;
    // From a block of a map's text, which saves keep.
    std::unique_ptr<Entity> (*fromBlock)(int32_t kind, const MapKeys& keys) = nullptr;
    // By code in the middle of the game.
    std::unique_ptr<Entity> (*plain)(int32_t kind) = nullptr;
    // As something that somebody drops.
    std::unique_ptr<Entity> (*dropped)(int32_t kind, Entity& source, std::string_view name) = nullptr;
    // As the player's companion, who was in another level before.
    std::unique_ptr<Entity> (*companion)(int32_t kind, const CompanionRecord& record) = nullptr;
};

struct KindRow {
    int32_t kind = 0;
    std::string_view name; // in levels, maps and folders of models
    KindMakers makers = {};
    uint32_t oldHash = 0; // of the name that an item has in earlier saves
};

const KindRow* FindKind(int32_t kind);
// The name in lower case.
const KindRow* FindKindByName(std::string_view name);
