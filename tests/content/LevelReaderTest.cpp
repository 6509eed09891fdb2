#include "mapcompiler/LevelReader.h"

#include "mapcompiler/ConvexSolid.h"
#include "mapcompiler/SourceError.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

class LevelReaderTest : public testing::Test {
protected:
    MapSource Read(const std::string& text) {
        std::ofstream(file) << "material stone stone/block stone\nalias lamp light\n" << text;
        return ReadLevel(file);
    }

    static Bounds BoundsOf(const SourceBrush& brush) {
        PlaneTable planes;
        std::vector<int> outward;
        for (const SourceSide& side : brush.sides)
            outward.push_back(planes.Find(side.plane));
        return ConvexSolid(planes, outward).Extent();
    }

    std::filesystem::path file = std::filesystem::temp_directory_path() / "level_reader_test.level";
};

TEST_F(LevelReaderTest, PrefabsTakeTheirPlaceTurnAndSettings) {
    MapSource map = Read(R"(
prefab post height=64 look=stone {
    box 0 -4 0  8 4 height  look
    lamp at 20 0 height/2 light <height> angle 10
}
group 100 200 0 turn 90 {
    repeat 2 step 50 0 0 {
        place post 0 0 0 height=(i+1)*16
    }
})");
    ASSERT_EQ(map.World().brushes.size(), 2u);
    Bounds second = BoundsOf(map.World().brushes[1]);
    EXPECT_EQ(second.mins, (Vector3{96, 250, 0}));
    EXPECT_EQ(second.maxs, (Vector3{104, 258, 32}));
    const SourceEntity& lamp = map.entities.back();
    EXPECT_EQ(lamp.origin, (Vector3{100, 270, 16}));
    EXPECT_EQ(*lamp.Find("light"), "32");
    EXPECT_EQ(*lamp.Find("angle"), "100");
}

TEST_F(LevelReaderTest, ClassesAndKeysMayShareAName) {
    MapSource map = Read("alias health medicine\nkeyword colour _color\nhealth at 0 0 0 health 15 colour red\n");
    const SourceEntity& medicine = map.entities.back();
    EXPECT_EQ(*medicine.Find("classname"), "medicine");
    EXPECT_EQ(*medicine.Find("health"), "15");
    EXPECT_EQ(*medicine.Find("_color"), "red");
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
    };
    for (auto [line, problem] : cases) {
        try {
            Read(line);
            FAIL() << line;
        } catch (const SourceError& error) {
            EXPECT_EQ(error.what(), file.string() + ":3: " + problem);
        }
    }
}

} // namespace
