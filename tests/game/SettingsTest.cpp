/*
 * Starts a game on settings files that are damaged, odd or sound, and checks which settings it
 * then goes by. A helper writes the file, opens a small map and answers the applied record, which
 * the tests compare with the defaults. The last test follows a change from pending to applied,
 * into the file and back again.
 */
#include "assets/DataFolderFiles.h"
#include "assets/settings/DisplaySettings.h"
#include "game/saves/SettingsManager.h"
#include "support/RunningGame.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace {

// What the game goes by after a start with this settings file.
SettingsRecord AppliedAfterStart(const std::string& file, int errors = 0) {
    RunningGame game;
    // The file has to lie in the data folder before Open, because the start is what reads it.
    std::filesystem::create_directories(game.dataFolder);
    std::ofstream(game.dataFolder + "/settings.json") << file;
    game.Open(MapGroupTable(std::vector<MapGroup>(2)));
    EXPECT_EQ(game.log.Contains("settings.json"), errors > 0);
    // After a start the pending record equals the applied one, also where values of the file were
    // replaced.
    EXPECT_FALSE(Settings().HasPendingChanges());
    return Settings().applied;
}

} // namespace

TEST(SettingsTest, AnyFileEndsInAUsablePicture) {
    // "[]" and "null" are sound JSON, but not an object, so they count as damaged like the broken
    // ones and are set aside as a .bad file.
    for (const char* damaged : {"", "{", "[]", "null"}) {
        SCOPED_TRACE(damaged);
        const SettingsRecord applied = AppliedAfterStart(damaged, 1);
        EXPECT_EQ(applied.volume, VolumeSettings());
        EXPECT_EQ(applied.general, GeneralSettings());
        EXPECT_GT(applied.display.resolution[0], 0);
        EXPECT_TRUE(std::filesystem::exists(testing::TempDir() + "running-game/settings.json.bad"));
    }
    // These are objects with wrong members. Such a file is no error for the log: a value of the
    // wrong type or out of range gives way to its default, so a field of view of 0, 180 or "wide"
    // ends as 90.
    for (const char* odd :
         {"{}", R"({"Display":7})", R"({"Display":{"VSync":0,"FieldOfView":"wide"},"General":{"UiScale":[]}})",
          R"({"Display":{"FieldOfView":0,"FarClip":-1,"Resolution":[0,600],"ShadowDetail":9}})",
          R"({"Display":{"FieldOfView":180},"General":{"UiScale":0,"DebrisLevel":8}})",
          R"({"Display":{"Resolution":[800,90000],"Gamma":0,"RenderStyle":3},"General":{"UiScale":1000}})"}) {
        SCOPED_TRACE(odd);
        const SettingsRecord applied = AppliedAfterStart(odd);
        EXPECT_EQ(applied.display.fieldOfView, 90);
        EXPECT_EQ(applied.display.farClip, 10000);
        // A width of 0 taken from [0,600] would make this product 0.
        EXPECT_GT(applied.display.resolution[0] * applied.display.resolution[1], 0);
        EXPECT_LT(applied.display.resolution[1], 20000);
        EXPECT_EQ(applied.display.gamma, DisplaySettings().gamma);
        EXPECT_EQ(applied.display.shadowDetail, 2);
        EXPECT_LE(applied.display.visualStyle, VisualStyle::Rich);
        EXPECT_EQ(applied.general.uiScale, 1);
        EXPECT_EQ(applied.general.fights.debrisLevel, 5);
    }
}

TEST(SettingsTest, AValueThatCannotBeReadCostsNoOther) {
    // VSync is a bool, so the number 0 isn't read as false and the default, true, stays, while the
    // 100 beside it is taken.
    const SettingsRecord applied = AppliedAfterStart(R"({"Display":{"VSync":0,"FieldOfView":100}})");
    EXPECT_EQ(applied.display.fieldOfView, 100);
    EXPECT_TRUE(applied.display.vSync);
}

TEST(SettingsTest, OnlyWhatIsAppliedIsKept) {
    RunningGame game;
    game.Open(MapGroupTable(std::vector<MapGroup>(2)));
    Settings().pending.volume.music = 0.25f;
    Settings().ApplyAudio();
    Settings().pending.display.fieldOfView = 100;
    EXPECT_TRUE(Settings().HasPendingChanges());
    // Save writes the applied record. The music went there through ApplyAudio, but the field of
    // view is only pending, so the file keeps 90.
    ASSERT_TRUE(Settings().Save());
    const SettingsRecord kept = SettingsManager::ReadSettings(DataFolder()).value();
    EXPECT_EQ(kept.volume.music, 0.25f);
    EXPECT_EQ(kept.display.fieldOfView, 90);
    Settings().RevertAll();
    EXPECT_EQ(Settings().pending, kept);
}
