/*
 * Feeds broken maps to MapReader, which must either load them or throw DamagedFile. One test
 * spoils maps at random and looks at how many still load; the other overwrites one number of an
 * intact map at a time and expects the exact complaint.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "support/DamagedFiles.h"

#include <gtest/gtest.h>

#include <random>

TEST(DamagedMap, LoadsOrIsRefused) {
    constexpr int rounds = 3000;
    // The fixed seed gives the same random numbers on every run, so a failure can be repeated.
    std::mt19937 random(11);
    const LogCapture log;
    int taken = 0;
    for (int i = 0; i < rounds; ++i)
        taken += TakesDamagedMap(random);
    // Both ends matter: at least one map must load, and fewer than 2700 of the 3000 may, or the
    // damage would hardly be noticed.
    EXPECT_GT(taken, 0);
    EXPECT_LT(taken, rounds * 9 / 10);
}

TEST(DamagedMap, SaysWhatIsWrong) {
    const FileBytes intact = SmallMap();
    MapFormat::Header header;
    std::memcpy(&header, intact.data(), sizeof(header));
    auto lump = [&](MapFormat::LumpIndex index) { return static_cast<size_t>(header.lumps[index].offset); };
    struct Case {
        size_t offset;
        int32_t value;
        std::string_view problem;
    };
    const Case cases[] = {
        {0, 0, "the file is no map"},
        {4, 37, "the map has another version"},
        {8 + 8 * MapFormat::Faces, 0x7FFFFFFF, "a lump lies outside the file"},
        {lump(MapFormat::Nodes), 0x10000, "a node has no plane"},
        {lump(MapFormat::Nodes) + 4, 0, "a model has no tree of its own"},
        {lump(MapFormat::Brushes) + 4, 0x10000, "a brush has sides that aren't there"},
        {lump(MapFormat::Visibility), 0x10000, "the visibility has more clusters than bytes"},
        {lump(MapFormat::AreaPortals), 1024, "a portal has an impossible number"},
    };
    for (const Case& wanted : cases) {
        // Each case starts from a fresh copy, so that the damage of the one before can't cause the
        // complaint.
        FileBytes bytes = intact;
        std::memcpy(bytes.data() + wanted.offset, &wanted.value, sizeof(wanted.value));
        MapData map;
        try {
            MapReader::Read(bytes, map);
            ADD_FAILURE() << "loaded although " << wanted.problem;
        } catch (const DamagedFile& error) {
            EXPECT_EQ(error.what(), wanted.problem);
        }
    }
}
