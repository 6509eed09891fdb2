/*
 * Tests what the engine takes from outside: resource files, packed files, texts by language, the
 * data folder and the command line. The fixture builds a headless host over a temporary folder,
 * and its tests write files there before they ask Resources or Localization for them. The last two
 * tests need no host and call their functions directly.
 */
#include "engine/Application.h"
#include "engine/Host.h"
#include "engine/Localization.h"
#include "engine/Packing.h"
#include "engine/Resources.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct HostFilesTest : testing::Test {
    // Has to stand before the host, whose options are built from it.
    std::string folder = testing::TempDir() + "host-files";
    Host host{{.headless = true, .content = folder + "/content", .data = folder + "/data"}};

    // Removes what an earlier run left behind. The members are built before this body runs, so the
    // host exists already, and content appears only with the first Write.
    HostFilesTest() { std::filesystem::remove_all(folder); }

    void Write(const std::string& path, std::string_view text) {
        std::filesystem::path full = folder + "/" + path;
        std::filesystem::create_directories(full.parent_path());
        std::ofstream(full) << text;
    }
};

} // namespace

TEST_F(HostFilesTest, OnePathGivesOneObject) {
    Write("content/maps/unit1.bytes", "a map");
    // Paths are given without the extension, and upper or lower case doesn't matter.
    auto map = Resources::Load<RawFile>("maps/Unit1");
    ASSERT_TRUE(map);
    EXPECT_EQ(TextIn(map->bytes), "a map");
    // Compares pointers: the second load must return the object of the first, not an equal copy.
    EXPECT_EQ(Resources::Load<RawFile>("maps/unit1"), map);
    EXPECT_EQ(Resources::Load<RawFile>("maps/unit2"), nullptr);
    EXPECT_EQ(Resources::Load<int>("maps/unit1"), nullptr) << "nobody reads this type";
    Resources::Add("made/by/code", std::make_shared<int>(5));
    EXPECT_EQ(*Resources::Load<int>("Made/by/code"), 5);
}

TEST_F(HostFilesTest, PackedFilesAreReadAsTheyWere) {
    const std::string text(100'000, 'a');
    const std::vector<std::byte> packed = Pack(std::as_bytes(std::span(text)));
    EXPECT_LT(packed.size(), 1000u);
    std::string file(TextIn(packed));
    Write("content/long.bytes", file);
    EXPECT_EQ(TextIn(Resources::Load<RawFile>("long")->bytes), text);

    LogCapture log;
    // Two ways to be damaged: this file ends in the middle of its data, while in the next only the
    // last byte differs. Each must give null and one error.
    Write("content/cut.bytes", file.substr(0, file.size() / 2));
    file.back() = '\x7f'; // the size it claims to have
    Write("content/boasting.bytes", file);
    EXPECT_FALSE(Resources::Load<RawFile>("cut"));
    EXPECT_FALSE(Resources::Load<RawFile>("boasting"));
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

TEST_F(HostFilesTest, ResourcesStayInTheirFolder) {
    // This file really exists beside the content folder, with the right extension, so a path that
    // led out of the folder would find it.
    Write("secret.bytes", "a secret");
    Write("content/open.bytes", "open");
    EXPECT_TRUE(Resources::Load<RawFile>("open"));
    // "./open" would stay inside the folder but is refused as well: such paths are turned down for
    // their form, wherever they lead.
    std::vector<std::string> ways = {"../secret",        "maps/../../secret", "./open",
                                     folder + "/secret", "maps\\..\\secret",  ""};
    for (const std::string& path : ways)
        EXPECT_FALSE(Resources::Load<RawFile>(path)) << path;
}

TEST_F(HostFilesTest, TextsFollowTheLanguage) {
    Write("content/texts/locales.json", R"([{"code": "en", "name": "English"}, {"code": "de", "name": "Deutsch"}])");
    Write("content/texts/en/uitexts.json", R"({"DOOR": "door"})");
    Write("content/texts/de/uitexts.json", R"({"DOOR": "Tür"})");
    Write("content/texts/en/broken.json", R"({"DOOR": )");
    Localization::SelectLocale("en");
    int changes = 0;
    // Added after English is selected, so only later changes count. German is one, and the unknown
    // "xx" is none and leaves German in place.
    Localization::selectedLocaleChanged.Add([&] { ++changes; });
    // The name of a table finds its file in any case, but the key of an entry has to match
    // exactly, as the next check shows.
    EXPECT_EQ(*Localization::GetTable("UiTexts")->GetEntry("DOOR"), "door");
    EXPECT_EQ(Localization::GetTable("UiTexts")->GetEntry("door"), nullptr);
    LogCapture log;
    EXPECT_EQ(Localization::GetTable("Broken")->GetEntry("DOOR"), nullptr);
    EXPECT_TRUE(log.Contains("texts/en/broken.json"));

    Localization::SelectLocale("de");
    Localization::SelectLocale("xx");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(*Localization::GetTable("UiTexts")->GetEntry("DOOR"), "Tür");
}

TEST(Application, DataFolderFollowsTheDesktopRules) {
    // Copied into a string, because setenv may invalidate what getenv returned. The value is put
    // back at the end for the tests that follow in this process.
    std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", "/home/somebody", 1);
    setenv("XDG_DATA_HOME", "/data", 1);
    EXPECT_EQ(Application::DefaultDataPath(), "/data/shooter");
    // A relative path is ignored here, and the folder below HOME is used instead.
    setenv("XDG_DATA_HOME", "relative/paths/do/not/count", 1);
    EXPECT_EQ(Application::DefaultDataPath(), "/home/somebody/.local/share/shooter");
    unsetenv("XDG_DATA_HOME");
    setenv("HOME", home.c_str(), 1);
}

TEST(LaunchOptions, AreReadOrRefused) {
    auto parse = [](std::vector<std::string> words) {
        // Parse takes pointers to characters, as main gets them. They point into the strings of
        // words, which must not change or go away before it returns.
        std::vector<char*> arguments;
        for (std::string& word : words)
            arguments.push_back(word.data());
        return LaunchOptions::Parse(arguments);
    };
    LaunchOptions options = parse({"--headless", "--frames", "600", "--map", "unit1"});
    EXPECT_TRUE(options.headless);
    EXPECT_EQ(options.frames, 600);
    EXPECT_EQ(options.map, "unit1");
    EXPECT_THROW(parse({"--frames", "many"}), std::invalid_argument);
    EXPECT_THROW(parse({"--map"}), std::invalid_argument);
    // A misspelt option is refused rather than passed over.
    EXPECT_THROW(parse({"--fames", "1"}), std::invalid_argument);
}
