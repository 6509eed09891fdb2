/*
 * Builds the table of shipped maps from the rows below and the checksums in maps/checksums.txt.
 * Shipped reads the checksums first, makes one group per title, then appends each row's map to its
 * group. A map's index is thus its place among the rows of its group, and FindMap returns that
 * index.
 */
#include "game/flow/MapGroupTable.h"

#include "engine/Resources.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <array>
#include <map>
#include <sstream>

enum class MapFileKind { Verified, Unverified, NoMap };

struct MapRow {
    int32_t group = 0;
    std::string_view name;
    MapFileKind file = MapFileKind::Verified;
};

// The place in this list is the group's number, so a row of group 12 needs thirteen titles;
// Shipped indexes the groups by it without a check.
static constexpr std::array Titles{"",      "Opening", "Amber",  "Birch",    "Copper", "Dune",    "Ember",
                                   "Fjord", "Granite", "Ending", "Epilogue", "Trial",  "Workshop"};

// Order within a group counts: birch_2 is map 2 of group 3, and a new row before it would make it
// map 3.
static constexpr MapRow MapRows[] = {
    {1, "opening_0"},
    {2, "amber_0"},
    {2, "amber_1"},
    {2, "amber_2"},
    {2, "amber_3"},
    {2, "rest_amber_4"},
    {2, "shop_amber_5"},
    {2, "shop_amber_6"},
    {2, "amber_7"},
    {2, "amber_8"},
    {3, "birch_0"},
    {3, "birch_1"},
    {3, "birch_2"},
    {3, "birch_3"},
    {3, "rest_birch_4"},
    {3, "shop_birch_5"},
    {4, "copper_0"},
    {4, "copper_1"},
    {4, "copper_2"},
    {4, "copper_3"},
    {4, "shop_copper_4"},
    {5, "dune_0"},
    {5, "dune_1"},
    {5, "dune_2"},
    {5, "dune_3"},
    {5, "dune_4"},
    {5, "shop_dune_5"},
    {5, "dune_6"},
    {6, "ember_0"},
    {6, "ember_1"},
    {6, "ember_2"},
    {6, "ember_3"},
    {6, "ember_4"},
    {7, "fjord_0"},
    {7, "fjord_1"},
    {7, "fjord_2"},
    {7, "fjord_3"},
    {7, "fjord_4"},
    {7, "fjord_5"},
    {7, "shop_fjord_6"},
    {8, "granite_0"},
    {8, "granite_1"},
    {8, "granite_2"},
    {9, "ending_0", MapFileKind::NoMap},
    {10, "epilogue_0"},
    {10, "epilogue_1", MapFileKind::NoMap},
    {11, "trial_0", MapFileKind::Unverified},
    {11, "trial_1", MapFileKind::Unverified},
    {11, "trial_2", MapFileKind::Unverified},
    {11, "trial_3", MapFileKind::Unverified},
    {12, "workshop_0", MapFileKind::Unverified},
};

// Name and checksum a line; written by the content builder, since only it knows the files.
static std::map<std::string, int32_t> ReadChecksums() {
    std::map<std::string, int32_t> checksums;
    auto file = engine::Resources::ReadFile("maps/checksums.txt");
    if (!file) {
        LogWarning("maps/checksums.txt is missing: map files are not verified");
        return checksums;
    }
    std::istringstream lines{std::string(TextIn(*file))};
    std::string name, checksum;
    // Words are paired at white space. A name given twice keeps its last readable checksum.
    while (lines >> name >> checksum)
        if (auto number = ParseInt32(checksum)) checksums[name] = *number;
        else LogWarning("maps/checksums.txt: {} has no checksum but {}", name, checksum);
    return checksums;
}

MapGroupTable MapGroupTable::Shipped() {
    const std::map<std::string, int32_t> checksums = ReadChecksums();
    std::vector<MapGroup> groups(Titles.size());
    for (size_t group = 0; group < Titles.size(); ++group)
        groups[group].title = Titles[group];
    for (const MapRow& row : MapRows) {
        MapEntry entry{.name = std::string(row.name)};
        // Such a row still takes up an index: epilogue_1 is map 1 of group 10.
        if (row.file == MapFileKind::NoMap) entry.checksum = MapEntry::NotAMapChecksum;
        auto known = checksums.find(entry.name);
        // A verified map that the file doesn't name keeps AnyChecksum, as an unverified one does
        // even when the file names it.
        if (row.file == MapFileKind::Verified && known != checksums.end()) entry.checksum = known->second;
        groups[row.group].maps.push_back(std::move(entry));
    }
    return MapGroupTable(std::move(groups));
}

// The match is exact, capitals included; the first of equal names wins.
int32_t MapGroup::FindMap(std::string_view mapName) const {
    auto found = std::ranges::find(maps, mapName, &MapEntry::name);
    return found == maps.end() ? -1 : static_cast<int32_t>(found - maps.begin());
}

// Group by group in row order, entries without a file included, such as ending_0.
std::vector<std::string> MapGroupTable::MapNames() const {
    std::vector<std::string> names;
    for (const MapGroup& group : groups)
        for (const MapEntry& entry : group.maps)
            names.push_back(entry.name);
    return names;
}
