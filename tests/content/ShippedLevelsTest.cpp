#include "foundation/Numbers.h"
#include "mapcompiler/LevelReader.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

namespace {

const std::map<std::string, MapSource>& Levels() {
    static const std::map<std::string, MapSource> levels = [] {
        std::map<std::string, MapSource> read;
        for (const auto& entry : std::filesystem::directory_iterator("content/sources/maps")) {
            if (entry.path().extension() == ".level") read[entry.path().stem().string()] = ReadLevel(entry.path());
        }
        return read;
    }();
    return levels;
}

} // namespace

TEST(ShippedLevels, NumbersAreNumbers) {
    for (const auto& [name, level] : Levels()) {
        for (const SourceEntity& entity : level.entities) {
            for (const char* key : {"light", "style", "spawnflags", "count", "health", "dmg"}) {
                const std::string* value = entity.Find(key);
                EXPECT_TRUE(!value || ParseInt32(*value))
                    << name << ":" << entity.place.line << " " << key << " " << *value;
            }
        }
    }
}

// The levels lead into each other: every exit names a map that is there, and a place to start in it.
TEST(ShippedLevels, EveryExitLeadsToAStart) {
    const std::map<std::string, MapSource>& levels = Levels();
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
            EXPECT_TRUE(hasStart(levels.at(target), label))
                << name << " wants to start at " << label << " in " << target;
        }
    }
}
