/*
 * Checks the levels of the game, mostly in their sources: numbers, exits, targets, texts,
 * recordings and the kinds that are placed. Those tests go through Levels(), which reads the
 * sources once and shares them. The last two run the built levels for some steps, to see that
 * things stay where they were put and that companions arrive with the player; they are skipped
 * until the levels are built. StartsForCompanions takes from the exits in the sources which starts
 * the last test has to try.
 */
#include "assets/map/MapFormat.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapNames.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "game/flow/PlayerPlacement.h"
#include "game/GameStep.h"
#include "player/PlayerEntity.h"
#include "support/BuiltLevel.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/speech/CueScriptPlayer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <vector>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace {

const std::map<std::string, MapSource>& Levels() {
    // Read at the first call and kept for all later tests in this run. The map is const because
    // they share it, and pointers that Find returns stay good from one test to the next.
    static const std::map<std::string, MapSource> levels = [] {
        std::map<std::string, MapSource> read;
        for (const std::string& name : BuiltLevel::Names())
            read[name] = BuiltLevel::ReadSource(name);
        return read;
    }();
    return levels;
}

struct Placed {
    Entity* entity;
    // Where it stood before the first step, to compare with entity->position afterwards.
    Vector3 place;
    bool isStuck;
};

// Whether it begins inside a wall or furniture. People may stand close together.
bool IsStuck(const Entity& entity) {
    const Vector3 place = entity.position + Vector3{0, 0, 1}; // what stands on the floor touches it
    // A trace from a place to itself asks only whether the box fits there. The entity is left out,
    // or it would strike itself, and one without a content mask is tried against solid things.
    const TraceResult fit = Collision().Trace(place, entity.boundsMin, entity.boundsMax, place, &entity,
                                              entity.contentMask ? entity.contentMask : ContentMask::Solid);
    return fit.startSolid && !fit.entity->IsActor();
}

std::string Describe(const std::string& level, const Placed& placed) {
    return fmt::format("{}: {} at {:.0f} {:.0f} {:.0f}", level, placed.entity->kindName, placed.place.x, placed.place.y,
                       placed.place.z);
}

// The starts that exits lead to, by the names of their levels. Companions stay behind where an exit begins with "!",
// and with a trader the player is alone.
std::map<std::string, std::set<std::string>> StartsForCompanions() {
    std::map<std::string, std::set<std::string>> starts;
    for (const auto& [name, level] : Levels()) {
        for (const SourceEntity& entity : level.entities) {
            const std::string* exit = entity.Find("map");
            if (!exit || exit->starts_with('!') || exit->starts_with(ShopMapPrefix) || *exit == "ending_0") continue;
            const size_t dollar = exit->find('$');
            // What follows `$` is the label of the start: `yard$gate` adds `gate` to the starts of
            // `yard`. Without `$`, substr takes the whole name. The sets keep each start once,
            // however many exits lead to it.
            starts[exit->substr(0, dollar)].insert(dollar == std::string::npos ? "" : exit->substr(dollar + 1));
        }
    }
    return starts;
}

} // namespace

TEST(ShippedLevels, NumbersAreNumbers) {
    for (const auto& [name, level] : Levels()) {
        for (const SourceEntity& entity : level.entities) {
            for (const char* key : {"light", "style", "options", "count", "health", "damage"}) {
                const std::string* value = entity.Find(key);
                // A missing key is fine. The message is put together only if the check fails, and
                // then `value` points to a text.
                EXPECT_TRUE(!value || ParseInt32(*value))
                    << name << ":" << entity.place.line << " " << key << " " << *value;
            }
        }
    }
}

// The levels lead into each other: every exit names a map that is there, and a place to start in it.
TEST(ShippedLevels, EveryExitLeadsToAStart) {
    const std::map<std::string, MapSource>& levels = Levels();
    ASSERT_FALSE(levels.empty());

    auto hasStart = [](const MapSource& level, const std::string& label) {
        for (const SourceEntity& entity : level.entities) {
            const std::string* name = entity.Find("label");
            bool isStart = entity.Find("classname")->starts_with("player_start");
            // An exit without `$` and a start without a label get the same text in its place, so
            // they match each other.
            if (isStart && (name ? *name : "") == label) return true;
        }
        return false;
    };
    for (const auto& [name, level] : levels) {
        for (const SourceEntity& entity : level.entities) {
            const std::string* request = entity.Find("map");
            if (!request || *request == "ending_0") continue;
            // `!yard$gate` loses its mark here and is then parted into the level `yard` and the
            // label `gate`. Exits to traders are checked like the others.
            std::string target = request->substr(request->starts_with('!') ? 1 : 0);
            size_t dollar = target.find('$');
            std::string label = dollar == std::string::npos ? "" : target.substr(dollar + 1);
            target = target.substr(0, dollar);
            // This one has to end the test, because levels.at below would throw for a name that
            // isn't there.
            ASSERT_TRUE(levels.contains(target)) << name << " leads to " << target;
            EXPECT_TRUE(hasStart(levels.at(target), label))
                << name << " wants to start at " << label << " in " << target;
        }
    }
}

// The loading screen and the list of saves take the names from there.
TEST(ShippedLevels, NamesAndHintsAreInTheTexts) {
    // The path is relative, so the tests have to be started from the folder that holds `content`.
    std::ifstream file("content/sources/texts/en/uitexts.json");
    const nlohmann::json texts = nlohmann::json::parse(file);
    for (const auto& [name, level] : Levels()) {
        const std::string* message = level.World().Find("message");
        EXPECT_TRUE(message && texts.value(name, "") == *message) << name << " has another name in uitexts.json";
        for (const SourceEntity& entity : level.entities) {
            const std::string* hint = entity.Find("message");
            // This compares pointers, not texts: the world is among the entities, and its message
            // is the level's name, checked above, not a key of the texts.
            EXPECT_TRUE(!hint || hint == message || texts.contains(*hint)) << name << " tells " << *hint;
            const std::string* lesson = entity.Find("lesson");
            // The text has to show the control in braces: a lesson `jump` needs `{jump}` somewhere
            // in its text.
            EXPECT_TRUE(!lesson || texts.value(*hint, "").find('{' + *lesson + '}') != std::string::npos)
                << *hint << " has no lesson";
        }
    }
}

// One with a label is worked by others, or shot.
TEST(ShippedLevels, SwitchesThatAskForAPressTakeIt) {
    for (const auto& [name, level] : Levels())
        for (const SourceEntity& entity : level.entities) {
            // A switch with a label but no health waits for something else to work it, so a prompt
            // would ask the player for a press that does nothing.
            const bool isForOthers = entity.Find("label") && !entity.Find("health");
            EXPECT_FALSE(*entity.Find("classname") == "wall_switch" && entity.Find("prompt") && isForOthers)
                << name << ":" << entity.place.line;
        }
}

TEST(ShippedLevels, EveryTargetIsThere) {
    for (const auto& [name, level] : Levels()) {
        // All names are gathered before any target is checked, since a target may stand before the
        // thing it names. The first set keeps doubles, because they are counted for health_target.
        std::multiset<std::string> labels, ofOthers; // than markers
        const auto isMarker = [](const SourceEntity& entity) { return *entity.Find("classname") == "marker"; };
        for (const SourceEntity& entity : level.entities) {
            if (const std::string* label = entity.Find("label")) labels.insert(*label);
            if (const std::string* label = entity.Find("label"); label && !isMarker(entity)) ofOthers.insert(*label);
            for (const char* key : {"from", "until", "unless"}) { // hints listen to them
                std::istringstream words(entity.Find(key) ? *entity.Find(key) : "");
                // These keys may hold several names: `until "lever gate"` adds `lever` and `gate`.
                labels.insert(std::istream_iterator<std::string>(words), {});
            }
        }
        for (const SourceEntity& entity : level.entities) {
            for (const char* key :
                 {"target", "removes", "path_target", "death_target", "combat_target", "health_target", "post"}) {
                const std::string* label = entity.Find(key);
                EXPECT_TRUE(!label || label->empty() || labels.contains(*label))
                    << name << ":" << entity.place.line << " " << *entity.Find("classname") << " " << key << " "
                    << *label;
            }
            // A marker's target is the next stop of a path, so a name that anything but a marker
            // bears is refused, even if a marker bears it too.
            const std::string* next = isMarker(entity) ? entity.Find("target") : nullptr;
            EXPECT_FALSE(next && ofOthers.contains(*next))
                << name << ":" << entity.place.line << " a lift goes on to any that is called " << *next;
            const std::string* whenHurt = entity.Find("health_target");
            // Counts the hints that listen to the name along with the things that bear it, so one
            // thing and one hint are already too many.
            EXPECT_LE(whenHurt ? labels.count(*whenHurt) : 0, 1u)
                << name << ":" << entity.place.line << " uses only the first " << *whenHurt << ": put a relay between";
        }
    }
}

// What is said in films and by voices is shown, and brings the story on, only where the right thing plays it.
TEST(ShippedLevels, EveryRecordingIsHeardWithItsLines) {
    std::set<const CueList*> heard;
    for (const auto& [name, level] : Levels()) {
        for (const SourceEntity& entity : level.entities) {
            const KindRow* row = FindKindByName(*entity.Find("classname"));
            const bool isShot = row && row->kind == Kinds::CameraPoint;
            // Camera points keep their recording under `name`, all others under `sound`.
            const std::string* sound = entity.Find(isShot ? "name" : "sound");
            if (!sound || !sound->starts_with("talk/")) continue;
            EXPECT_TRUE(SoundEventCatalogue::EventsByName().contains(*sound)) << name << ":" << entity.place.line;
            // The lines are looked up by the kind that plays them as well as by the sound, so the
            // right recording on the wrong kind of thing is found here.
            const CueList* lines = CueScriptPlayer::FindLines(row ? row->kind : 0, *sound);
            ASSERT_TRUE(lines) << name << ":" << entity.place.line << " can't show the lines of " << *sound;
            // A set of pointers, so that lines played in several places are counted once below.
            heard.insert(lines);
        }
    }

    std::ifstream file("content/sources/texts/en/cuescripttexts.json");
    const nlohmann::json texts = nlohmann::json::parse(file);
    size_t count = 0;
    for (const CueList* lines : heard) {
        for (size_t line = 0; line < lines->cues.size(); ++line, ++count)
            EXPECT_TRUE(texts.contains(lines->TextKey(line))) << lines->TextKey(line);
    }
    // Each line heard has its text, as checked above. With equal numbers there is also no text
    // left over that no level plays.
    EXPECT_EQ(count, texts.size());
}

// Whatever the game can do stands in some level, but for these.
TEST(ShippedLevels, EveryKindStandsSomewhere) {
    // The second text of each pair is the reason, for the reader alone; the test looks only at the
    // names. A new kind has to stand in some level or be entered here.
    const std::map<std::string_view, std::string_view> leftOut{
        {"plain_point", "a plain point"},
        {"lift_approach", "a lift calls people"},
        {"second_plain_point", "a plain point"},
        {"visit_volume", "an older name for story_place"},
        {"third_plain_point", "a plain point"},
        {"real_light", "a light is the same"},
        {"red_key", "Quartermaster Reeve carries it"},
        {"cellar_key", "Abbot Mirren carries it"},
        {"tower_key", "Rigger Dunn carries it"},
        {"chapel_key", "Merchant Dalia carries it"},
        {"harbour_key", "Commander Ild carries it"},
        {"pipe", "the pipe, which everybody has"},
        {"long_barrel", "for sale only"},
        {"quick_loader", "for sale only"},
        {"hair_trigger", "for sale only"},
        {"leaving_steamer", "the steamer of the landing leaves with all that stands on her"},
    };
    std::set<std::string> placed;
    for (const auto& [name, level] : Levels())
        for (const SourceEntity& entity : level.entities)
            placed.insert(*entity.Find("classname"));
    for (const KindRow& row : AllKinds()) {
        // Kinds that can't be made from a block of a level's text are passed over, as no level
        // could place them.
        if (!row.makers.fromBlock || leftOut.contains(row.name)) continue;
        EXPECT_TRUE(placed.contains(std::string(row.name))) << row.name << " stands in no level";
    }
}

TEST(ShippedLevels, WhatStandsInALevelStaysThere) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    constexpr float sway = 1, deepestFall = 256;
    for (const std::string& name : BuiltLevel::Names()) {
        // Declared before the level, so that it is still there while the level is taken down.
        LogCapture log;
        const BuiltLevel level(name);
        std::vector<Placed> things;
        for (Entity* entity : ActiveEntities())
            if (entity->moveKind == MoveKind::Step || IsPickup(entity->kindId))
                things.push_back({entity, entity->position, IsStuck(*entity)});
        for (int step = 0; step < 120; ++step)
            RunLevelStep();
        for (const Placed& thing : things) {
            // What has gone or lost its collision during the steps, such as a thing that was
            // picked up, is passed over, even if it was stuck at first.
            if (!thing.entity->isActive || thing.entity->collisionKind == CollisionKind::None) continue;
            EXPECT_FALSE(thing.isStuck) << Describe(name, thing) << " stands in something";
            const Vector3 way = thing.entity->position - thing.place;
            // Only the way down is limited: things may drop to the floor below them, but 256 units
            // or more means that there is none where it should be.
            EXPECT_GT(way.z, -deepestFall) << Describe(name, thing) << " falls";
            // People may walk about, so the sideways limit holds only for pickups and things that
            // can be pushed.
            if (!thing.entity->pushing.isPossible && !IsPickup(thing.entity->kindId)) continue;
            EXPECT_LT(std::hypot(way.x, way.y), sway) << Describe(name, thing) << " moves";
        }
    }
}

TEST(ShippedLevels, TwoCompanionsArriveWithThePlayer) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    constexpr float nearby = 400;
    CompanionRecord bruiser;
    bruiser.kindId = Kinds::Bruiser;
    bruiser.health = bruiser.maxHealth = 100;
    for (const auto& [name, starts] : StartsForCompanions()) {
        LogCapture log;
        const BuiltLevel level(name);
        PlayerEntity& player = level.Player();
        player.ResetForNewGame();
        for (const std::string& start : starts) {
            // Both companions are made anew from the same record for each start, while level and
            // player are used again for all starts of a level.
            EnterLevel(start, player, {MakeCompanion(bruiser), MakeCompanion(bruiser)});
            for (int step = 0; step < 30; ++step)
                RunLevelStep();
            // LeaveLevel hands back the companions that would go along. After 30 steps they have
            // to be near the player and free of walls and furniture.
            for (Character* companion : LeaveLevel(player, true)) {
                ASSERT_TRUE(companion) << name << " " << start;
                EXPECT_LT(Distance(companion->position, player.position), nearby) << name << " " << start;
                EXPECT_FALSE(IsStuck(*companion)) << name << " " << start;
                // They are freed before the next start is tried, or they would still stand in the
                // level when the next two arrive.
                World().Free(*companion);
            }
        }
    }
}
