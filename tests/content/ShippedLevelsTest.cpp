#include "mapcompiler/LevelReader.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

// The levels lead into each other: every exit names a map that is there, and a place to start in it.
TEST(ShippedLevels, EveryExitLeadsToAStart) {
    std::map<std::string, MapSource> levels;
    for (const auto& entry : std::filesystem::directory_iterator("content/sources/maps")) {
        if (entry.path().extension() == ".level") levels[entry.path().stem().string()] = ReadLevel(entry.path());
    }
    ASSERT_EQ(levels.size(), 49u);

    auto hasStart = [](const MapSource& level, const std::string& label) {
        for (const SourceEntity& entity : level.entities) {
            const std::string* name = entity.Find("targetname");
            bool isStart = entity.Find("classname")->starts_with("player_start");
            if (isStart && (name ? *name : "") == label) return true;
        }
        return false;
    };
    for (const auto& [name, level] : levels) {
        for (const SourceEntity& entity : level.entities) {
            const std::string* request = entity.Find("map");
            if (!request || *request == "ending_0") continue;
            std::string target = request->substr(request->starts_with('!') ? 1 : 0);
            size_t dollar = target.find('$');
            std::string label = dollar == std::string::npos ? "" : target.substr(dollar + 1);
            target = target.substr(0, dollar);
            ASSERT_TRUE(levels.contains(target)) << name << " leads to " << target;
            EXPECT_TRUE(hasStart(levels[target], label)) << name << " wants to start at " << label << " in " << target;
        }
    }
}
