#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

struct AnimationMove;
class Entity;
struct CompanionRecord;
class MapKeys;

// What a kind is by its class: whoever means all of a class finds new kinds too.
namespace KindClass {
enum : uint32_t {
    Actor = 1 << 0,
    Gunner = 1 << 1,
    SidearmFighter = 1 << 2,
    Pickup = 1 << 3,
    Door = 1 << 4,
    Lift = 1 << 5,
    Film = 1 << 6,
    Light = 1 << 7,
    Crate = 1 << 8,
    Train = 1 << 9,
    TriggerVolume = 1 << 10,
    HurtVolume = 1 << 11,
};
} // namespace KindClass

// What the game knows of a kind of entity: its number, which saves store, its name in map texts, and how one is made.
//
// A new kind needs three things:
//   1. its class, derived from Entity (scenery is a Prop); what code makes sets its kindId itself;
//   2. the class in its row of KindTable.cpp: Map<T>, Armed<T, Kind>, Item<T>, RunTime<T> or Passing<T>;
//   3. a row in SavedThinks.cpp for each of its thinks that a load has to go on with.
struct KindMakers {
    uint32_t classes = 0; // KindClass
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
    // Of armed people, for who draws them.
    std::span<const AnimationMove> (*moves)() = nullptr;
};

struct KindRow {
    int32_t kind = 0;
    std::string_view name; // in levels, maps and folders of models
    KindMakers makers = {};
};

std::span<const KindRow> AllKinds(); // by number
const KindRow* FindKind(int32_t kind);
// An item that lies about until the player takes it.
inline bool IsPickup(int32_t kind) {
    const KindRow* row = FindKind(kind);
    return row && row->makers.dropped;
}
// The name in lower case.
const KindRow* FindKindByName(std::string_view name);
