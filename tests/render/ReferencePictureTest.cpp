#include "game/saves/SettingsManager.h"
#include "support/BuiltLevel.h"
#include "support/DrawnLevel.h"
#include "support/ShippedGame.h"

#include <fstream>
#include <gtest/gtest.h>

// Small pictures of the first level as it should look. One that is missing is drawn anew: look at it before it is kept.

TEST(ReferencePictures, TheFirstLevelLooksAsItDid) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    struct View {
        const char* name;
        int style;
        Vector3 eye, angles;
    };
    const View views[] = {
        {"hall", 1, {-2212, 1760, 60}, {0, 350, 0}},
        {"yard", 0, {-1600, 2600, 60}, {5, 240, 0}},
    };
    DrawnLevel level(240, 135, "amber_0", BuiltLevel::Folder);
    if (!level.CanDraw()) GTEST_SKIP() << "no OpenGL 4.5 here";
    level.LoadBuilt();
    for (const View& view : views) {
        Settings().applied.display.visualStyle = view.style;
        level.Draw(view.eye, view.angles);
        const engine::Picture drawn = level.TakePicture();
        const std::string path = std::string("tests/render/pictures/") + view.name + ".png";
        if (!std::ifstream(path)) drawn.Save(path);
        EXPECT_LT(Difference(drawn, ReadPicture(path)), 0.03) << view.name;
    }
}
