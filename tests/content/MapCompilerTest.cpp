/*
 * Compiles levels built in code and checks the result as the game meets it: contents of points,
 * moving boxes, sight and hearing, faces, models and light. Most tests start from ThreeRooms or a
 * single room, add brushes with Shape or AddBox, and hand the source to LoadedMap, which compiles
 * it, reads the bytes and attaches them to a collision world. The light tests compile by
 * themselves, because BakeLight changes the compiled bytes and has to run before LoadedMap reads
 * them.
 */
#include "mapcompiler/MapCompiler.h"

#include "assets/map/EntityTextTokenizer.h"
#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "foundation/RandomNumbers.h"
#include "lightbaker/LightBaker.h"
#include "mapcompiler/BrushShapes.h"
#include "sourcetext/SourceError.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

struct LoadedMap {
    // The world is given the address of `data`. Members are destroyed in reverse order, so `data`
    // has to be declared before `world` to outlive it.
    MapData data;
    CollisionWorld world;

    explicit LoadedMap(const std::vector<std::byte>& file) {
        MapReader::Read(file, data);
        world.AttachMap(&data);
        world.Visibility().FloodAllAreas();
    }
    // Compiling as Closed makes every test that uses this constructor check for leaks too: a gap
    // in the outer walls raises a SourceError here.
    explicit LoadedMap(const MapSource& source) : LoadedMap(CompileMap(source, MapShape::Closed)) {}

    float MoveBox(Vector3 from, Vector3 to, Vector3 size, int32_t mask = ContentMask::Player) {
        // `size` is half the box, which reaches from -size to size around its middle. The result
        // is the part of the way it covers, 1 if nothing stops it.
        return world.TraceThroughTree(from, -size, size, to, data.models[0].headNode, mask).fraction;
    }
};

void AddWall(MapSource& source, Vector3 mins, Vector3 maxs) {
    source.AddBox(mins, maxs, "stone/wall");
    // AddBox puts its brush at the end of the world's list, so back() is the wall just added.
    source.World().brushes.back().dividesSight = true;
}

// Three rooms from west to east. The doorways lie at opposite ends of the narrow one between them.
MapSource ThreeRooms() {
    MapSource source;
    source.AddRoom({0, 0, 0}, {800, 512, 128}, "stone/wall");
    AddWall(source, {256, 64, 0}, {272, 512, 128});
    AddWall(source, {320, 0, 0}, {336, 448, 128});
    // The lamp has to stay the last entity, since other tests reach it through entities.back() to
    // give it keys or a place.
    source.AddEntity("light", {64, 400, 64});
    return source;
}

SourceBrush Shape(const std::vector<SourcePlane>& planes, int32_t contents) {
    SourceBrush brush{.contents = contents};
    for (const SourcePlane& plane : planes)
        brush.sides.push_back({plane, {.texture = "stone/wall", .fits = true}});
    return brush;
}

Polygon ShapeOf(const MapData& map, const MapFace& face) {
    Polygon shape;
    for (int corner = 0; corner < face.edgeCount; ++corner)
        shape.push_back(map.CornerOf(face, corner));
    return shape;
}

bool Holds(const SourceBrush& brush, Vector3 point, float margin) {
    // The sides' normals point outward, so points inside have negative distances. A margin of -0.2
    // asks that the point is at least that deep inside all sides; 0.2 also takes points just
    // outside.
    return std::all_of(brush.sides.begin(), brush.sides.end(),
                       [&](const SourceSide& side) { return side.plane.DistanceTo(point) < margin; });
}

TEST(MapCompiler, EveryPointHasTheContentsOfItsBrushes) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {512, 512, 256}, "stone/wall");
    std::vector<SourceBrush>& brushes = source.World().brushes;
    brushes.push_back(Shape(WedgeShape({{32, 32, 0}, {160, 96, 100}}, {1, 0, 0}), ContentFlag::Solid));
    brushes.push_back(Shape(ColumnShape({{200, 40, 0}, {300, 160, 200}}, 7), ContentFlag::Window));
    brushes.push_back(
        Shape(HullShape({{60, 300, 0}, {160, 330, 0}, {100, 420, 0}, {90, 340, 150}}), ContentFlag::Solid));
    brushes.push_back(Shape(BoxShape({{40, 200, 0}, {400, 500, 90}}), ContentFlag::Water));
    brushes.push_back(
        Shape(BoxShape({{300, 300, 30}, {420, 420, 256}}), ContentFlag::Ladder | ContentFlag::PlayerClip));
    source.AddEntity("light", {500, 10, 10});
    LoadedMap map(source);

    // The fixed seed gives the same points on each run, so a failure can be repeated.
    RandomNumbers random(7);
    int checked = 0;
    for (int i = 0; i < 50000; ++i) {
        Vector3 point{random.RandomUnit() * 512, random.RandomUnit() * 512, random.RandomUnit() * 256};
        int32_t surely = 0, perhaps = 0;
        for (const SourceBrush& brush : brushes) {
            // Contents of overlapping brushes add up. The point 350 350 60 is in the water and in
            // the ladder's box, so it must have Water, Ladder and PlayerClip together.
            if (Holds(brush, point, -0.2f)) surely |= brush.contents;
            if (Holds(brush, point, 0.2f)) perhaps |= brush.contents;
        }
        if (surely != perhaps || surely & ContentFlag::Solid) continue; // too close to a side; solid hides the rest
        ASSERT_EQ(map.world.ContentsFromNode(point, 0), surely) << point.x << " " << point.y << " " << point.z;
        ++checked;
    }
    // Without this the loop could skip nearly all points and still pass.
    EXPECT_GT(checked, 30000);
    for (const MapFace& face : map.data.faces)
        EXPECT_LE(std::max(face.lightImageSize.x, face.lightImageSize.y), 17); // all that a block of light can hold
    // The loop leaves out solid points, so one inside the hull is checked by hand.
    EXPECT_EQ(map.world.ContentsFromNode({90, 335, 100}, 0) & ContentFlag::Solid, ContentFlag::Solid);
    EXPECT_EQ(map.world.ContentsFromNode({-200, 0, 0}, 0), ContentFlag::Solid); // nobody gets there
}

TEST(MapCompiler, BoxesPassCloseToSharpEdges) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {512, 512, 256}, "stone/wall");
    source.World().brushes.push_back(
        Shape(WedgeShape({{200, 200, 0}, {232, 300, 128}}, {1, 0, 0}), ContentFlag::Solid));
    source.AddEntity("light", {10, 10, 10});
    LoadedMap map(source);
    // The box reaches 16 down from its middle: at 145 its underside is at 129, over the wedge's
    // edge at 128, and at 143 it is at 127. There it meets the slope near x = 232, when its middle
    // is near 216, after about 116 of 300 units, hence less than half.
    EXPECT_EQ(map.MoveBox({100, 250, 145}, {400, 250, 145}, {16, 16, 16}), 1);    // a unit above the upper edge
    EXPECT_LT(map.MoveBox({100, 250, 143}, {400, 250, 143}, {16, 16, 16}), 0.5f); // a unit lower it is struck
    // The wedge ends at x = 232 and the box's near side is at 249-16 = 233, one unit away.
    EXPECT_EQ(map.MoveBox({249, 100, 60}, {249, 400, 60}, {16, 16, 16}), 1);      // along its upright side
}

TEST(MapCompiler, SightEndsAtCornersAndHearingGoesOneRoomFarther) {
    LoadedMap map(ThreeRooms());
    MapVisibility& visibility = map.world.Visibility();
    Vector3 west{40, 480, 64}, middle{296, 256, 64}, east{760, 30, 64};
    EXPECT_TRUE(visibility.IsInVisibleSet(west, middle));
    EXPECT_TRUE(visibility.IsInVisibleSet(middle, east));
    // No straight line passes both doorways. Within the first, 16 deep and 64 wide, a line can
    // gain at most 64/16 = 4 along y for each unit of x, but from there to the second it would
    // need at least (448-64)/(320-272) = 8.
    EXPECT_FALSE(visibility.IsInVisibleSet(west, east));
    EXPECT_TRUE(visibility.IsInHearableSet(west, east));
}

TEST(MapCompiler, PortalsPartAreasWhileTheyAreShut) {
    MapSource source = ThreeRooms();
    // It fills the first doorway, y from 0 to 64, and lies within the thickness of the wall from
    // 256 to 272, so there is no way round it.
    SourceBrush portal = Shape(BoxShape({{260, 0, 0}, {268, 64, 128}}), 0);
    portal.dividesSight = true;
    portal.portal = 5;
    source.World().brushes.push_back(portal);
    LoadedMap map(source);
    MapVisibility& visibility = map.world.Visibility();
    Vector3 west{40, 480, 64}, middle{296, 256, 64};
    // Nothing has opened the portal yet, so it counts as shut, and even the neighbouring room
    // can't be heard.
    EXPECT_FALSE(visibility.IsInHearableSet(west, middle));
    visibility.SetPortalOpen(5, true);
    EXPECT_TRUE(visibility.IsInHearableSet(west, middle));

    // This takes the place of the whole brush, so the portal's number and dividesSight have to be
    // set again. The map loaded above was compiled before and keeps its doorway.
    source.World().brushes.back() = Shape(BoxShape({{100, 0, 0}, {108, 64, 128}}), 0); // one can walk around it
    source.World().brushes.back().portal = 5;
    source.World().brushes.back().dividesSight = true;
    source.World().brushes.back().place = {"here.level", 12};
    EXPECT_THROW(CompileMap(source), SourceError);
}

// Only what can be seen from inside makes faces, each point of it once, in pieces that one block of light covers.
TEST(MapCompiler, FacesCoverTheOpenSidesOnce) {
    MapSource source = ThreeRooms();
    source.AddBox({100, 100, 0}, {164, 164, 64}, "crate");
    source.AddBox({100, 100, 64}, {132, 132, 96}, "crate"); // hides a quarter of the lower one's top
    source.AddBox({100, 100, 0}, {164, 164, 64}, "crate");  // the same again covers the first
    for (const Bounds& sheet : {Bounds{{600, 100, 20}, {664, 100.5f, 84}}, Bounds{{630, 70, 20}, {630.5f, 134, 84}}}) {
        source.AddBox(sheet.mins, sheet.maxs, "leaves"); // nobody sees its edges, and what it crosses stays whole
        for (SourceSide& side : source.World().brushes.back().sides)
            side.look.flags |= SurfaceFlag::Cutout;
    }
    LoadedMap map(source);
    float area = 0;
    for (size_t i = 0; i < map.data.faces.size(); ++i) {
        const MapFace& face = map.data.faces[i];
        EXPECT_LE(std::max(face.lightImageSize.x, face.lightImageSize.y), 17);
        Polygon shape = ShapeOf(map.data, face);
        area += Area(shape);
        // Two units in front of its middle, each face must look into empty space; a face that
        // looks into a wall or crate would fail here.
        Vector3 front = Centre(shape) + map.data.planes[face.planeIndex].normal * 2;
        EXPECT_EQ(map.world.ContentsFromNode(front, 0), 0);
    }
    float shell = 2 * (800 * 512 + 800 * 128 + 512 * 128);
    // Each wall hides 16*128 of the outer wall at one end and shows as much at its end in the
    // doorway, so the ends cancel out. What remains is two sides of 448*128, less the strips of
    // 448*16 on floor and ceiling.
    float walls = 2 * (2 * 448 * 128 - 2 * 448 * 16); // both sides of each, less what they stand on
    // Tops don't count: the upper crate's top makes up for the quarter it hides, and the lower
    // one's for the floor beneath it. The two sheets count with both sides but without their
    // edges, which gives 4*64*64.
    float crates = 4 * 64 * 64 + 4 * 32 * 32, sheets = 4 * 64 * 64;
    EXPECT_NEAR(area, shell + walls + crates + sheets, 1);
}

// Faces are drawn as fans around their first corner: no corner on an edge may be left out, or pinholes open there.
TEST(MapCompiler, FansReachTheCornersOnAllEdges) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {400, 400, 200}, "stone/wall");
    source.AddBox({100, 100, 0}, {200, 200, 64}, "crate");
    // Each small crate touches the middle of one side of the large one and is as high. So the edge
    // from 100 to 200 has further corners on it at 130 and 170, where the neighbours begin and
    // end.
    for (Vector3 corner : {Vector3{130, 200, 0}, {130, 60, 0}, {60, 130, 0}, {200, 130, 0}})
        source.AddBox(corner, corner + Vector3{40, 40, 64}, "crate");
    source.AddEntity("light", {20, 20, 20});
    LoadedMap map(source);
    for (const MapFace& face : map.data.faces) {
        Polygon shape = ShapeOf(map.data, face);
        // These are the triangles that a fan draws. If the first corner and the next two were on
        // one line, that triangle would have no area and the corner between them would be lost.
        for (size_t i = 1; i + 1 < shape.size(); ++i)
            EXPECT_GT(Area({shape[0], shape[i], shape[i + 1]}), 1) << shape[0].x << " " << shape[0].y;
    }
}

TEST(MapCompiler, BrushEntitiesTurnAboutTheirOrigin) {
    MapSource source = ThreeRooms();
    SourceEntity& door = source.AddEntity("door", {256, 0, 0});
    door.brushes.push_back(SourceBrush::Box({256, 0, 0}, {272, 64, 128}, {.texture = "door"}));
    LoadedMap map(source);
    ASSERT_EQ(map.data.models.size(), 2u);
    const MapModel& model = map.data.models[1];
    // The model is stored relative to the door's origin: 272-256 = 16, 64 and 128, each with one
    // unit to spare. Models[0] is the world.
    EXPECT_EQ(model.maxs, (Vector3{17, 65, 129}));
    EXPECT_TRUE(
        map.world.TraceInModel({200, 30, 64}, {}, {}, {300, 30, 64}, model.headNode, 1, {256, 0, 0}, {}).fraction < 1);
    // Turned by -90 degrees about its hinge at 256 0, the door covers y from -16 to 0, so the line
    // at y = 30 that struck it before now goes past.
    EXPECT_EQ(map.world.TraceInModel({200, 30, 64}, {}, {}, {300, 30, 64}, model.headNode, 1, {256, 0, 0}, {0, -90, 0})
                  .fraction,
              1);

    EntityTextTokenizer text(map.data.entityText);
    KeyValuePairs pairs;
    // The classname comes first in each block. If there were no door, the loop would end with the
    // text and the comparison below would fail.
    while (text.ReadBlock(pairs) && pairs.front().second != "door") {
    }
    EXPECT_EQ(pairs, (KeyValuePairs{{"classname", "door"}, {"model", "*1"}, {"origin", "256 0 0"}}));
}

TEST(MapCompiler, WaysOutOfAClosedMapAreNamed) {
    MapSource source = ThreeRooms();
    source.World().brushes.erase(source.World().brushes.begin() + 3); // a wall
    // The error about a leak names the place of an entity, and this lamp is the only one that is
    // given a place.
    source.entities.back().place = {"open.level", 7};
    try {
        CompileMap(source, MapShape::Closed);
        FAIL();
    } catch (const SourceError& error) {
        EXPECT_EQ(std::string(error.what()).rfind("open.level:7: ", 0), 0u) << error.what();
    }
    EXPECT_NO_THROW(CompileMap(source, MapShape::Open));
}

TEST(LightBaker, LampsLightTheirRoomAndNotTheNextButOne) {
    MapSource source = ThreeRooms();
    source.entities.back().keys.push_back({"light", "300"});
    source.World().keys.push_back({"_ambient", "0 0 0"});
    std::vector<std::byte> file = CompileMap(source, MapShape::Closed);
    BakeLight(source, file);
    LoadedMap map(file);
    int brightest[3]{};
    for (const MapFace& face : map.data.faces) {
        const MapEdge& edge = map.data.edges[std::abs(map.data.surfaceEdges[face.firstSurfaceEdge])];
        // The first corner's x picks the part of the map: below 270 is the west room, from 540 on
        // the far end of the east one. The largest x, 800, still gives 2. What lies between goes
        // to the middle number, which isn't checked, because the east room begins there at 336.
        int& most = brightest[static_cast<int>(map.data.vertices[edge.firstVertex].x) / 270];
        // A face has width times height samples of three bytes each. The call to at() throws if
        // they reach beyond the stored light.
        for (int i = 0; i < face.lightImageSize.x * face.lightImageSize.y * 3; ++i)
            most = std::max(most, std::to_integer<int>(map.data.lightSamples.at(face.lightImageOffset + i)));
    }
    EXPECT_GT(brightest[0], 200);
    EXPECT_LT(brightest[2], 10);

    // Light doesn't change when a text does.
    source.entities.back().keys.push_back({"message", "HINT_LAMP"});
    std::vector<std::byte> changed = CompileMap(source, MapShape::Closed), litAnew = changed;
    BakeLight(source, litAnew);
    // TakeLight brings the light baked into the earlier file over to the changed one. The bytes
    // must be the same as after a new baking, so that it can be left out when only texts differ.
    TakeLight(file, changed);
    EXPECT_EQ(changed, litAnew);
}

// Through a sky that is as far away as in the largest levels.
TEST(LightBaker, LowSunReachesAllOfAWideLevel) {
    MapSource source;
    source.AddRoom({-4500, 0, 0}, {4500, 200, 3000}, "sky");
    // This has to come before the ground is added, or the ground would become sky as well.
    for (SourceBrush& brush : source.World().brushes)
        for (SourceSide& side : brush.sides)
            side.look.flags = SurfaceFlag::Sky;
    source.AddBox({-4500, 0, 0}, {4500, 200, 16}, "ground");
    source.AddEntity("player_start", {0, 100, 100});
    // The assignment replaces all the world's keys, so the classname has to be given again. With
    // sky and ambient light at nothing, brightness has to come from the sun.
    source.World().keys = {{"classname", "worldspawn"},
                           {"_sun_from", "-1 0 0.3"},
                           {"_sun", "1 1 1"},
                           {"_sky", "0 0 0"},
                           {"_ambient", "0 0 0"}};
    std::vector<std::byte> file = CompileMap(source, MapShape::Closed);
    BakeLight(source, file);
    const LoadedMap map(file);
    int floors = 0;
    for (const MapFace& face : map.data.faces) {
        if (map.data.planes[face.planeIndex].normal.z != 1) continue;
        ++floors;
        EXPECT_GT(std::to_integer<int>(map.data.lightSamples.at(face.lightImageOffset)), 25) << face.textureMins.x;
    }
    // Makes sure that the loop has met the floor, and in many pieces.
    EXPECT_GT(floors, 10);
}

} // namespace
