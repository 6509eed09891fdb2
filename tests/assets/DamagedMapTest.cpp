#include "assets/map/EntityTextTokenizer.h"
#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "mapcompiler/MapCompiler.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

namespace {

using Bytes = std::vector<std::byte>;

// Something of everything that a map can hold.
Bytes SmallMap() {
    MapSource source;
    source.AddRoom({-256, -128, 0}, {256, 128, 128}, "wall");
    source.AddBox({64, -128, 0}, {256, 128, 32}, "water", ContentFlag::Water);
    SourceBrush opening = SourceBrush::Box({-8, -32, 0}, {8, 32, 128}, {"wall"}, 0);
    opening.portal = 3;
    opening.dividesSight = true;
    for (float y : {-128.0f, 32.0f}) {
        SourceBrush wall = SourceBrush::Box({-8, y, 0}, {8, y + 96, 128}, {"wall"});
        wall.dividesSight = true;
        source.World().brushes.push_back(wall);
    }
    source.World().brushes.push_back(opening);
    source.AddEntity("lift", {-100, 0, 0})
        .brushes.push_back(SourceBrush::Box({-120, -20, 0}, {-80, 20, 16}, {"metal"}));
    return CompileMap(source);
}

// Cuts the end off or changes a few bytes, mostly where the directory and the records hold small numbers.
Bytes Damage(Bytes bytes, std::mt19937& random) {
    if (random() % 8 == 0) bytes.resize(random() % bytes.size());
    for (size_t changes = random() % 4; changes > 0 && !bytes.empty(); --changes) {
        size_t place = random() % (random() % 4 == 0 ? std::min<size_t>(bytes.size(), 160) : bytes.size());
        constexpr int values[] = {0, 1, 0x7F, 0x80, 0xFE, 0xFF};
        bytes[place] = static_cast<std::byte>(random() % 2 ? values[random() % std::size(values)] : random() % 256);
    }
    return bytes;
}

// Does with a map what the game does.
void Use(MapData& map, std::mt19937& random) {
    CollisionWorld world;
    world.AttachMap(&map);
    world.BuildSectorTree(0, map.models[0].mins, map.models[0].maxs);
    MapVisibility& visibility = world.Visibility();
    visibility.SetPortalOpen(3, true);
    std::uniform_real_distribution<float> place(-300, 300);
    for (int i = 0; i < 8; ++i) {
        Vector3 start{place(random), place(random), place(random)};
        Vector3 end = i % 3 ? Vector3{place(random), place(random), place(random)} : start;
        for (const MapModel& model : map.models)
            world.TraceInModel(start, end, {-16, -16, -24}, {16, 16, 32}, model.headNode, -1, {}, {0, 30, 0});
        world.ContentsFromNode(start, map.models[0].headNode);
        visibility.IsInVisibleSet(start, end);
        visibility.IsInHearableSet(start, end);
    }
    EntityTextTokenizer tokenizer(map.entityText);
    KeyValuePairs pairs;
    while (tokenizer.ReadBlock(pairs)) {
    }
}

} // namespace

// MAP_DAMAGE_ROUNDS asks for a longer run, best with the sanitizers.
TEST(DamagedMap, LoadsOrIsRefused) {
    const char* asked = std::getenv("MAP_DAMAGE_ROUNDS");
    const int rounds = asked ? std::atoi(asked) : 3000;
    const Bytes intact = SmallMap();
    std::mt19937 random(11);
    LogCapture log;
    int refused = 0;
    for (int i = 0; i < rounds; ++i) {
        MapData map;
        try {
            MapReader::Read(Damage(intact, random), map);
        } catch (const DamagedFile&) {
            ++refused;
            continue;
        }
        Use(map, random);
    }
    EXPECT_GT(refused, rounds / 10);
    EXPECT_LT(refused, rounds);
}

TEST(DamagedMap, SaysWhatIsWrong) {
    const Bytes intact = SmallMap();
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
        Bytes bytes = intact;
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
