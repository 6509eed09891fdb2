/*
 * Writes small level texts to a file, reads them with ReadLevel and checks the brushes, entities
 * and errors that come out. The tests share the fixture's Read, which puts a line with the
 * material `stone` before each text, so a text's own lines count from 2. The world comes first
 * among the entities read, and what a text places follows in the order of its lines. One test goes
 * on through CompileMap and MapReader to look at the finished faces.
 */
#include "levelreader/LevelReader.h"

#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "mapcompiler/ConvexSolid.h"
#include "mapcompiler/MapCompiler.h"
#include "sourcetext/SourceError.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

class LevelReaderTest : public testing::Test {
protected:
    MapSource Read(const std::string& text) {
        // The stream is a temporary that closes at the end of this statement, so ReadLevel finds
        // the whole text when it opens the file by its path. In a named stream, part of the text
        // could still wait in the buffer.
        std::ofstream(file) << "material stone stone/block stone\n" << text;
        return ReadLevel(file);
    }

    static Bounds BoundsOf(const SourceBrush& brush) {
        PlaneTable planes;
        std::vector<int> outward;
        // ConvexSolid takes the numbers of planes in a table, so the plane of each side gets its
        // number first.
        for (const SourceSide& side : brush.sides)
            outward.push_back(planes.Find(side.plane));
        return ConvexSolid(planes, outward).Extent();
    }

    std::filesystem::path file = testing::TempDir() + "test.level";
};

TEST_F(LevelReaderTest, PrefabsTakeTheirPlaceTurnAndSettings) {
    MapSource map = Read(R"(
prefab post height=64 look=stone {
    box 0 -4 0  8 4 height  look
    light at 20 0 height/2 light <height> angle 10
}
group 100 200 0 turn 90 {
    repeat 2 step 50 0 0 {
        place post 0 0 0 height=(i+1)*16
    }
})");
    ASSERT_EQ(map.World().brushes.size(), 2u);
    // The second post has i = 1, so its height is (1+1)*16 = 32. The turn of 90 degrees makes its
    // step of 50 along x one along y, which puts it at 100 250. Its box from 0 -4 to 8 4 becomes
    // -4 0 to 4 8, hence 96 250 to 104 258.
    Bounds second = BoundsOf(map.World().brushes[1]);
    EXPECT_EQ(second.mins, (Vector3{96, 250, 0}));
    EXPECT_EQ(second.maxs, (Vector3{104, 258, 32}));
    const SourceEntity& lamp = map.entities.back();
    // The lamp lies 20 along the post's x, which is y after the turn, and at half the height of
    // 32. Its own angle of 10 is added to the group's 90.
    EXPECT_EQ(lamp.origin, (Vector3{100, 270, 16}));
    EXPECT_EQ(*lamp.Find("light"), "32");
    EXPECT_EQ(*lamp.Find("angle"), "100");
}

TEST_F(LevelReaderTest, WhoStandsElsewhereLooksOtherwise) {
    MapSource map = Read(R"(
repeat 4 step 16 0 0 {
    light at 0 0 0 clothes "red|blue old a|b|c"
})");
    std::vector<std::string> looks;
    for (size_t lamp = 1; lamp < map.entities.size(); ++lamp)
        looks.push_back(*map.entities[lamp].Find("clothes"));
    // Each word with bars goes round its own choices, one step with each lamp: red, blue, red,
    // blue beside b, c, a, b. A word without bars stays as it is.
    EXPECT_EQ(looks, (std::vector<std::string>{"red old b", "blue old c", "red old a", "blue old b"}));
}

// On a hill, in a hollow, under a roof, and with the parts of a prefab.
TEST_F(LevelReaderTest, ThingsStandAboveTheGroundThatIsThere) {
    MapSource map = Read(R"(
room 0 0 0  600 600 400  stone
box 0 0 0  200 200 60  stone
box 0 0 200  600 600 216  stone
room 400 400 -80  500 500 -16  stone
cut 400 400 -16  500 500 0  stone
prefab pair {
    light at 0 0 25
    light at 50 0 40
}
light at 100 100 ground+25
light at 450 450 ground+25
place pair 180 100 ground)");
    std::vector<float> heights;
    for (const SourceEntity& entity : map.entities)
        heights.push_back(std::round(entity.origin.z));
    // The world itself comes first with 0. The hill is 60 high, so 60+25 = 85, and the hollow's
    // floor gives -80+25 = -55; the roof at 216 is not taken for ground. The pair's first lamp is
    // on the hill as well, but the second is at x = 180+50 = 230, past the hill's edge at 200, and
    // gets 0+40.
    EXPECT_EQ(heights, (std::vector<float>{0, 85, -55, 85, 40}));
}

TEST_F(LevelReaderTest, BrushesTakeAllNumbersOfALine) {
    MapSource map = Read(R"(
brush stone {
    1 0 0 64
    -1 0 0 0
    0 1 0 64
    0 -1 0 0
    0 0 1 32
    0 0 -1 0
})");
    EXPECT_EQ(BoundsOf(map.World().brushes.front()).maxs, (Vector3{64, 64, 32}));
}

TEST_F(LevelReaderTest, PropsHoldOnlyItems) {
    EXPECT_EQ(*Read("crate at 0 0 0 item loose_change").entities.back().Find("item"), "loose_change");
    EXPECT_EQ(*Read("crate at 0 0 0 item \"\"").entities.back().Find("item"), "");
    EXPECT_THROW(Read("crate at 0 0 0 item crate"), SourceError);
}

TEST_F(LevelReaderTest, OptionsBecomeOneNumber) {
    const MapSource map = Read(R"(
prefab post kind=guard hidden {
    <kind> at 0 0 0 <options> side 2
}
place post 0 0 0
place post 0 0 0 rifle kind=soldier touchy
sliding_door starts_open by_touch {
    box 0 0 0  8 64 96 stone
})");
    // Options add up as bits: the second post's two words make 16+1 = 17, and the door's two make
    // 2+1 = 3.
    const char* expected[] = {"2", "17", "3"};
    for (size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(*map.entities[i + 1].Find("options"), expected[i]);
}

// A house in a yard has outer walls, and a doorway through a wall for players alone stays unseen.
TEST_F(LevelReaderTest, RoomsAreSeenFromOutsideAndClipsAreNot) {
    MapData map;
    MapReader::Read(CompileMap(Read(R"(
material tile stone/tile stone
material clip none player_clip
room 0 0 0  600 600 200  stone
room 200 200 0  300 300 100  tile
box 400 0 0  410 600 200  clip
cut 390 100 0  420 200 100  tile
light at 50 50 50)"),
                               MapShape::Closed),
                    map);
    int outside = 0;
    for (const MapFace& face : map.faces) {
        const MapPlane& plane = map.planes[face.planeIndex];
        // For an upright plane across x, distance times normal.x is the x where it lies, whichever
        // way it faces. The inner room starts at 200 and its wall is 16 thick, so its outer side
        // is at 184.
        outside += std::fabs(plane.normal.x) == 1 && plane.distance * plane.normal.x == 184;
        for (int corner = 0; corner < face.edgeCount; ++corner) {
            const float x = map.CornerOf(face, corner).x;
            EXPECT_FALSE(x >= 400 && x <= 410);
        }
    }
    EXPECT_GT(outside, 0);
}

TEST_F(LevelReaderTest, MistakesAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"box 0 0 0  64 64 stone", "`stone` is no number"},
        {"box 0 0 0  64 64 64 marble", "no material is named marble"},
        {"boks 0 0 0", "neither a form nor an entity is named boks"},
        {"place tower 0 0 0", "no prefab is named tower"},
        {"group 0 0 0 {", "this brace isn't closed"},
        {"wedge 0 0 0  64 64 64 up stone", "up is no direction"},
        {"box 0 0 0", "something is missing at the end of the line"},
        {"guard at 0 0 0 riffle", "a guard has neither an option nor a key named riffle"},
        {"guard at 0 0 0 by_touch", "a guard has neither an option nor a key named by_touch"},
        {"guard at 0 0 0 name guardalfa", "src/entities/People.inc knows no guardalfa"},
        {"damage_volume at 0 0 0 cause steem", "nobody is hurt by steem"},
        {"hint HINT_GATE", "HINT_GATE needs an `until`: what ends this task? Or is it `news`?"},
        {"news HINT_GATE unless lever", "HINT_GATE is nothing to do: `until` ends it"},
        {"news HINT_GATE lesson juggle", "HINT_GATE teaches juggle, which is no control"},
        {"hint HINT_GATE until lever", "HINT_GATE waits for lever, which no `target` in this level names"},
        {"news HINT_GATE target gate", "HINT_GATE only tells something: its `target` needs a volume of its own"},
        {"lamp story strongroom",
         "src/story/StoryThings.inc doesn't ask for `story strongroom` here, or something has said it already"},
    };
    for (auto [line, problem] : cases) {
        try {
            Read(line);
            // FAIL returns from the test, so the first line that raises no error ends the whole
            // run through the cases.
            FAIL() << line;
        } catch (const SourceError& error) {
            EXPECT_EQ(error.what(), file.string() + ":2: " + problem);
        }
    }
}

TEST_F(LevelReaderTest, NoLevelLacksWhatTheStoryNeeds) {
    // What the story needs depends on the name of the level's file: under this name a plain `lamp`
    // is refused, though test.level is read without any story lamp. Read writes to the new path
    // from here on.
    file.replace_filename("fjord_4.level");
    EXPECT_EQ(*Read("lamp story ice_door").entities.back().Find("story"), "ice_door");
    EXPECT_THROW(Read("lamp"), SourceError);
    EXPECT_THROW(Read("lamp story ice_door\nlamp story ice_door"), SourceError);
}

} // namespace
