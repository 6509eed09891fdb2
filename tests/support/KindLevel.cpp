/*
 * A BoxLevel with chosen kinds of entities in it, which can be saved, restored and written out as
 * text to compare. Those given to the constructor go into the map source, are compiled, and spawn
 * from the map's entity text. Spawn adds one to the running level from keys alone, without
 * compiling anything. Both ways turn the options into keys through AddKeys.
 */
#include "support/KindLevel.h"

#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SaveRecords.h"
#include "kinds/OptionWords.h"
#include "player/PlayerEntity.h"
#include "world/EntityWorld.h"

#include <fmt/format.h>
#include <stdexcept>
#include <utility>

namespace {

using Keys = std::vector<MapKeys::Pair>;

void AddKeys(Keys& keys, const PlacedKind& placed) {
    keys.insert(keys.end(), placed.keys.begin(), placed.keys.end());
    for (const std::string_view word : placed.options)
        if (!AddOption(keys, placed.kind, word)) throw std::invalid_argument(std::string(word));
}

} // namespace

void AddTo(MapSource& source, const PlacedKind& placed) {
    // The kind must be in the table, as the result is used unchecked. The hinge moves the entity's
    // origin but not its brush: with origin (0, 0, 0), size (64, 8, 96) and hinge (-32, 0, 0) the
    // entity is at (-32, 0, 0), and the brush still runs from (-32, -4, 0) to (32, 4, 96).
    SourceEntity& entity = source.AddEntity(std::string(FindKind(placed.kind)->name), placed.origin + placed.hinge);
    AddKeys(entity.keys, placed);
    // A width of 0 stands for a kind without brushes.
    if (placed.size.x == 0) return;
    const Vector3 half{placed.size.x / 2, placed.size.y / 2, 0};
    const Vector3 top{half.x, half.y, placed.size.z};
    entity.brushes.push_back(SourceBrush::Box(placed.origin - half, placed.origin + top, SideLook{"wall"}));
}

// The base compiles the map and puts the world into slot 0 first, so the entities can spawn here.
// Source is static because it runs before this object is made.
KindLevel::KindLevel(const std::vector<PlacedKind>& kinds) : BoxLevel(Source(kinds)) {
    World().SpawnMapEntities(map.entityText);
}

MapSource KindLevel::Source(const std::vector<PlacedKind>& kinds) {
    MapSource source = Room();
    for (const PlacedKind& placed : kinds)
        AddTo(source, placed);
    return source;
}

Entity* KindLevel::Spawn(const PlacedKind& placed) {
    Keys pairs{{"classname", std::string(FindKind(placed.kind)->name)},
               {"model", "*1"},
               {"origin", fmt::format("{} {} {}", placed.origin.x, placed.origin.y, placed.origin.z)}};
    AddKeys(pairs, placed);
    return World().SpawnByClassName(MapKeys(std::move(pairs)));
}

void KindLevel::PutWeaponAway() const {
    PlayerBelongings& carried = Player().Record().carried;
    // Has to alternate with DrawWeapon: called twice in a row, it would put the empty hand's
    // nullptr over the holstered weapon.
    carried.holsteredWeapon = std::exchange(carried.weapon, nullptr);
}

void KindLevel::DrawWeapon() const {
    PlayerBelongings& carried = Player().Record().carried;
    carried.weapon = std::exchange(carried.holsteredWeapon, nullptr);
}

std::vector<SaveRecordGroup> KindLevel::Save() {
    // The index of a group is the slot of its entity. Empty or inactive slots and the player's
    // keep an empty group, so that the others stay in place.
    std::vector<SaveRecordGroup> groups(Entities().count);
    for (size_t slot = 0; slot < groups.size(); ++slot) {
        Entity* entity = World().GetEntity(static_cast<int32_t>(slot));
        if (!entity || !entity->isActive || slot == EntityTable::PlayerSlot) continue;
        groups[slot].kindId = entity->kindId;
        groups[slot].mapKeys = entity->mapKeys;
        entity->Save(groups[slot]);
    }
    return groups;
}

void KindLevel::Load(const std::vector<SaveRecordGroup>& groups) {
    // Fetched before the table is cleared, and set again before the rest is restored. The player
    // isn't among the groups, so he goes on as he is.
    Entity* player = World().GetEntity(EntityTable::PlayerSlot);
    Entities().Clear();
    Entities().SetPlayer(player);
    World().RestoreFromSave(groups);
}

// One line for each record, with marks that keep the types apart: record 7 with the ints 1 and 2
// and the float 1 reads "7: 1 2 1f". The map keys are left out, so groups that differ only in them
// read alike.
std::string KindLevel::Describe(const SaveRecordGroup& group) {
    std::string text = fmt::format("kind {}\n", group.kindId);
    for (const EntitySaveRecord& record : group.records) {
        text += fmt::format("{}:", record.id);
        for (int32_t value : record.ints)
            text += fmt::format(" {}", value);
        for (float value : record.floats)
            text += fmt::format(" {}f", value);
        for (const std::string& value : record.strings)
            text += fmt::format(" \"{}\"", value);
        for (Vector3 value : record.vectors)
            text += fmt::format(" ({}, {}, {})", value.x, value.y, value.z);
        text += "\n";
    }
    return text;
}
