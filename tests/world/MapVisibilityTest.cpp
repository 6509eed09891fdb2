/*
 * Checks which places of a map count as seeing and hearing each other. VisibilityRows is tried
 * alone on hand-written packed rows, whole and damaged. MapVisibility is tried through the
 * CollisionWorld of TwoRooms, where one place reaches another only if its row has the other's
 * cluster and open portals join their areas. Both depend on the map they were last given, so a
 * test sets the map before it decodes or asks.
 */
#include "world/collision/MapVisibility.h"
#include "assets/map/MapData.h"
#include "foundation/Log.h"
#include "world/collision/CollisionWorld.h"

#include <gtest/gtest.h>

namespace {

std::vector<std::byte> Bytes(std::initializer_list<int> values) {
    std::vector<std::byte> bytes;
    for (int value : values)
        bytes.push_back(static_cast<std::byte>(value));
    return bytes;
}

// Two rooms, left and right of x = 0, each a cluster and an area of its own, with portal 7 between them.
struct TwoRooms {
    TwoRooms() {
        map.planes.resize(1);
        // The plane is x = 0 with its front towards positive x. Child -1 means leaf 0 and -2 leaf
        // 1, so the right room is cluster 0 in area 1 and the left one cluster 1 in area 2.
        map.planes[0] = {{1, 0, 0}, 0, 0};
        map.nodes.resize(1);
        map.nodes[0] = {&map.planes[0], {-1, -2}};
        map.nodeCount = 1;
        map.models.resize(1);
        map.leaves.resize(2);
        map.leaves[0].cluster = 0;
        map.leaves[0].area = 1;
        map.leaves[1].cluster = 1;
        map.leaves[1].area = 2;
        map.areas = {{}, {0, 1, 0, 0}, {1, 1, 0, 0}};
        map.areaPortals = {{7, 2}, {7, 1}};
        map.clusters = {{0, 1}, {0, 1}};
        map.visibilityRows = Bytes({0b11, 0b01}); // each sees both rooms and hears the right one only
        world.AttachMap(&map);
    }

    static constexpr Vector3 right{10, 0, 0}, left{-10, 0, 0};
    MapData map;
    CollisionWorld world;
};

} // namespace

TEST(MapVisibility, UnpacksRows) {
    MapData map;
    map.clusters.resize(10);
    // A row of two bytes; one that ends with a run; a run too long; one that leaves the bytes; one outside them.
    map.visibilityRows = Bytes({0x05, 0, 1, 0, 2, 0, 3, 0x01});
    // Ten clusters need two bytes. A zero byte is followed by the number of zero bytes it stands
    // for, so offset 0 unpacks to 05 00, which is clusters 0 and 2, and offset 3 to 00 00. Offset
    // 5 asks for three bytes, and offset 7 finds a single one left.
    const int32_t offsets[] = {0, 3, 5, 7, 99};
    for (size_t i = 0; i < std::size(offsets); ++i)
        map.clusters[i].visible = offsets[i];

    VisibilityRows decoder;
    decoder.SetMap(&map);
    EXPECT_FALSE(decoder.HasVisibleRow());
    EXPECT_TRUE(decoder.TestVisibleCluster(-1)) << "without a row everything counts as visible";

    decoder.DecodeVisibleRow(0);
    EXPECT_TRUE(decoder.TestVisibleCluster(0));
    EXPECT_FALSE(decoder.TestVisibleCluster(1));
    EXPECT_TRUE(decoder.TestVisibleCluster(2));
    EXPECT_FALSE(decoder.TestVisibleCluster(8));
    EXPECT_FALSE(decoder.TestVisibleCluster(-1));
    decoder.DecodeVisibleRow(1);
    EXPECT_TRUE(decoder.HasVisibleRow());
    EXPECT_FALSE(decoder.TestVisibleCluster(0));
    for (int32_t damaged : {2, 3, 4}) {
        // A good row comes first, so that the damaged one has something to wipe out: cluster 1,
        // hidden in row 0, must count as visible afterwards.
        decoder.DecodeVisibleRow(0);
        decoder.DecodeVisibleRow(damaged);
        EXPECT_FALSE(decoder.HasVisibleRow()) << damaged;
        EXPECT_TRUE(decoder.TestVisibleCluster(1)) << damaged;
    }
}

TEST(MapVisibility, DoorsPartAreas) {
    TwoRooms rooms;
    MapVisibility& visibility = rooms.world.Visibility();
    visibility.FloodAllAreas();
    EXPECT_FALSE(visibility.IsInVisibleSet(rooms.left, rooms.right));
    visibility.SetPortalOpen(7, true);
    EXPECT_TRUE(visibility.IsInVisibleSet(rooms.left, rooms.right));
    EXPECT_TRUE(visibility.IsInHearableSet(rooms.left, rooms.right));
    EXPECT_FALSE(visibility.IsInHearableSet(rooms.right, rooms.left)) << "the rows of the two need not agree";

    visibility.SetPortalOpen(7, false);
    EXPECT_FALSE(visibility.AreasConnected(1, 2));
    LogCapture log;
    visibility.SetPortalOpen(1024, true);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
}

TEST(MapVisibility, ForgetsRowsWithTheMap) {
    TwoRooms rooms, others;
    others.map.visibilityRows = Bytes({0b01, 0b01});
    VisibilityRows rows;
    rows.SetMap(&rooms.map);
    rows.DecodeVisibleRow(0);
    EXPECT_TRUE(rows.TestVisibleCluster(1));
    rows.SetMap(&others.map);
    EXPECT_FALSE(rows.HasVisibleRow());
    rows.DecodeVisibleRow(0);
    EXPECT_FALSE(rows.TestVisibleCluster(1));

    MapVisibility& visibility = rooms.world.Visibility();
    EXPECT_TRUE(visibility.IsInVisibleSet(rooms.left, rooms.left));
    rooms.world.AttachMap(&others.map);
    // The left room is cluster 1, whose bit is set in 0b11 but not in 0b01. With no map at all
    // nothing is in the set, although a decoder without a row calls everything visible.
    EXPECT_FALSE(visibility.IsInVisibleSet(rooms.left, rooms.left));
    rooms.world.AttachMap(nullptr);
    EXPECT_FALSE(visibility.IsInVisibleSet(rooms.left, rooms.left));
}

TEST(MapVisibility, TellsRoomsFromWalls) {
    TwoRooms rooms;
    rooms.map.leaves[1].cluster = -1;
    EXPECT_TRUE(rooms.world.Visibility().IsInside(rooms.right));
    EXPECT_FALSE(rooms.world.Visibility().IsInside(rooms.left));
}
