#pragma once

#include "entities/SaveRecords.h"
#include "support/BoxLevel.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// An entity as a map would place it. With a size it is made of a brush of that size, whose lower side lies at the
// origin.
struct PlacedKind {
    int32_t kind = 0;
    std::vector<std::string_view> options = {}; // the words that levels have for them
    std::vector<std::pair<std::string, std::string>> keys = {};
    Vector3 size = {};
    Vector3 origin = {};
    Vector3 hinge = {}; // of what turns, from there
};

void AddTo(MapSource& source, const PlacedKind& placed);

// The room of BoxLevel, populated from the text of its map like any level of the game.
class KindLevel : public BoxLevel {
public:
    explicit KindLevel(const std::vector<PlacedKind>& kinds);

    // One more, of the first brush model if it has a size of 0.
    Entity* Spawn(const PlacedKind& placed);
    // At once.
    void PutWeaponAway() const;
    void DrawWeapon() const;

    static std::vector<SaveRecordGroup> Save();
    // Those from before are gone then.
    static void Load(const std::vector<SaveRecordGroup>& groups);
    static void SaveAndLoad() { Load(Save()); }
    // All that the records say, to be compared and read.
    static std::string Describe(const SaveRecordGroup& group);

private:
    static MapSource Source(const std::vector<PlacedKind>& kinds);
};
