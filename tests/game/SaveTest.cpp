/*
 * Checks saves on their way to the disk and back. The running game saves through Flow() to slot 0,
 * while NumberedSaves writes made-up saves straight through SaveFiles to slot 1. SaveToSlot
 * doesn't tell at once how the writing went, so the tests that replace files after it call
 * SaveFiles::WaitUntilWritten first. Files on the disk are encrypted JSON text, which the tests
 * decrypt to compare or edit. Bad files must be refused without harm to the running game or to the
 * save that was there before.
 */
#include "assets/DataFolderFiles.h"
#include "engine/Resources.h"
#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MenuRequest.h"
#include "entities/PlayerRecord.h"
#include "foundation/Md4Digest.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveCheck.h"
#include "game/saves/SaveFiles.h"
#include "game/saves/SaveFormat.h"
#include "game/saves/TextCipher.h"
#include "player/PlayerEntity.h"
#include "support/FullMap.h"
#include "support/KindLevel.h"
#include "support/RunningGame.h"
#include "support/TestGame.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <string>
#include <sys/resource.h>
#include <sys/wait.h>
#include <tuple>
#include <unistd.h>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

namespace {

// The maps, full_0 and so on, share the same bytes and all go into the second group; the first
// stays empty. They are added before the table that names them is opened.
void OpenGroup(RunningGame& game, int mapCount, int entityCount) {
    std::vector<MapGroup> groups(2);
    const std::vector<std::byte> map = FullMap(entityCount);
    for (int i = 0; i < mapCount; ++i) {
        groups[1].maps.push_back({.name = "full_" + std::to_string(i)});
        RunningGame::AddMap(groups[1].maps.back().name, map);
    }
    game.Open(MapGroupTable(std::move(groups)));
}

std::string TextOf(const fs::path& save) {
    std::ifstream file(save, std::ios::binary);
    return TextCipher::OfTheGame().Decrypt(std::string(std::istreambuf_iterator<char>(file), {}));
}

// Saves by number: each level of one says which it is.
struct NumberedSaves : testing::Test {
    TestGame game;

    // The folder has the same name in each run, so what an earlier run left is removed. The
    // override must be set before that, or another save folder would be deleted.
    NumberedSaves() {
        engine::Resources::SetContentFolder("content/sources");
        DataFolder().folderOverride = testing::TempDir() + "numbered-saves";
        fs::remove_all(DataFolder().GetSaveFolder());
    }

    // The number goes into nine step counts and 9 * 50 * 100 = 45000 floats. That makes the file
    // long enough to be cut off in the middle, by a kill or by a full disk.
    static bool Save(int number) {
        SaveGameRoot save;
        save.mapName = "test";
        save.levels.resize(9);
        for (LevelSnapshot& level : save.levels) {
            level.record.stepCount = number;
            level.lightStyles.assign(50, {.values = std::vector<float>(100, static_cast<float>(number))});
        }
        return SaveFiles::Write(1, "test", save);
    }
    // -1: it is none, or not all of one.
    static int Number() {
        const auto save = SaveFiles::Read(1, "test");
        if (!save || save->levels.size() != 9) return -1;
        const int number = save->levels[0].record.stepCount;
        // The last value of the last list is looked at too, so that a level counts as whole up to
        // its end. A list that is too short makes at() throw.
        for (const LevelSnapshot& level : save->levels)
            if (level.record.stepCount != number || level.lightStyles.at(49).values.at(99) != number) return -1;
        return number;
    }
};

} // namespace

TEST(SaveTest, AUnitOfNineMapsComesBackEqual) {
    RunningGame game;
    OpenGroup(game, 9, 100);
    game.Start("full_3");
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    const SaveGameRoot save = SaveFiles::Read(0, "test").value();
    // One map was started, yet the save has to hold a level for each of the nine.
    ASSERT_EQ(save.levels.size(), 9u);
    for (const LevelSnapshot& level : save.levels)
        EXPECT_GE(level.groups.size(), 100u);
    // Writing again what was read must give the same text as the file, so a field that gets lost
    // or changed in reading shows up here.
    EXPECT_EQ(WriteRecord(save, JsonLayout::Compact), TextOf(game.dataFolder + "/slot0/test.save"));
}

TEST(SaveTest, TheGameTellsHowASaveWentWhenItIsOnTheDisk) {
    RunningGame game;
    OpenGroup(game, 1, 60);
    game.Start("full_0");
    game.Frames(10); // until the arrival is saved
    std::string told;
    // Failure comes as a menu request and success through the callback. Both write to the same
    // string, so it shows which of them came last.
    Game().menuRequests.Add([&](const MenuRequest& request) { told = request.text; });
    const auto save = [&] {
        told.clear();
        ASSERT_TRUE(Flow().SaveToSlot("test", [&] { told = "saved"; }));
        // Nothing may be told yet: the answer comes in a later frame, after the file is written.
        // That is why the wait and the frames follow in this order.
        EXPECT_EQ(told, "");
        SaveFiles::WaitUntilWritten();
        game.Frames(2);
    };
    save();
    EXPECT_EQ(told, "saved");
    fs::remove_all(game.dataFolder + "/slot0");
    // A plain file with the folder's name keeps the folder from being made, so the second save
    // must fail.
    std::ofstream(game.dataFolder + "/slot0") << "a file where the folder should be";
    save();
    EXPECT_EQ(told, "SAVE_FAILED");
}

// Whatever can't be loaded is found out while the running game still stands.
TEST(SaveTest, EditedSavesLeaveTheGameAsItWas) {
    RunningGame game;
    OpenGroup(game, 2, 60);
    game.Start("full_1");
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    SaveFiles::WaitUntilWritten();
    const fs::path path = game.dataFolder + "/slot0/test.save";
    const std::string whole = TextOf(path);
    // A level that was torn down and built again could give another player entity, so the pointer
    // is compared after each refused load.
    const PlayerEntity* player = LocalPlayer();
    struct Edit {
        const char* from;
        const char* to; // in place of the first one
    };
    // "Spare" takes over the old value where a new one is put before it: "LevelTime":12 becomes
    // "LevelTime":1e99,"Spare":12. The text stays well-formed JSON, so it is the value that must
    // be refused, not the syntax.
    for (const Edit& edit : {Edit{R"("MapName":"full_1")", R"("MapName":"empty_1")"},
                             {R"("MapName":"full_1")", R"("MapName":7)"},
                             {R"("Skill":2)", R"("Skill":99999999999)"},
                             {R"("Skill":2)", R"("Skill":"hard")"},
                             {R"("Skill":2)", R"("Skill":1.5)"},
                             {R"("LevelTime":)", R"("LevelTime":1e99,"Spare":)"},
                             {R"("Levels":[)", R"("Levels":[{"Groups":[]},{"Groups":[]}],"Spare":[)"},
                             {R"("Levels":[)", R"("Levels":3,"Spare":[)"},
                             {R"("Groups":[)", R"("Groups":[{"KindId":3},)"},
                             {R"("KindId":187)", R"("KindId":999)"},
                             {R"("KindId":187)", R"("KindId":-3)"},
                             {R"("Records":[{"Id":0)", R"("Records":[{"Id":1)"},
                             {R"("Id":301,"Ints":[)", R"("Id":301,"Ints":[],"Spare":[)"},
                             {R"("Vectors":[{)", R"("Vectors":[],"Spare":[{)"},
                             {R"("Values":["light")", R"("Values":["light","more")"},
                             {R"("RelationCells":[)", R"("RelationCells":[{"Row":64,"Column":0})"},
                             {R"("RelationCells":[)", R"("RelationCells":[{"Row":0,"Column":-1})"},
                             {R"("ParticipantCount":)", R"("ParticipantCount":65,"Spare":)"}}) {
        SCOPED_TRACE(edit.to);
        // Each edit starts from the whole text, so that it is refused for its own fault and not
        // for an earlier one.
        std::string edited = whole;
        const size_t place = edited.find(edit.from);
        // An edit whose text isn't found would change nothing. If the format or a kind's number
        // changes, the list above has to follow.
        ASSERT_NE(place, edited.npos);
        edited.replace(place, std::strlen(edit.from), edit.to);
        std::ofstream(path, std::ios::binary) << TextCipher::OfTheGame().Encrypt(edited);
        LogCapture log;
        EXPECT_FALSE(Flow().LoadFromSlot("test"));
        EXPECT_TRUE(log.Contains("test"));
        EXPECT_TRUE(IsPlaying());
        EXPECT_EQ(LocalPlayer(), player);
        EXPECT_EQ(Flow().GetCurrentMapName(), "full_1");
    }
    // The unedited text, encrypted and written in the same way, loads. So the refusals came from
    // the edits and not from the rewriting.
    std::ofstream(path, std::ios::binary) << TextCipher::OfTheGame().Encrypt(whole);
    EXPECT_TRUE(Flow().LoadFromSlot("test"));
}

// The check knows of each kind of entity what its loading will ask for. It may ask for more: fields that every version
// saved, though the entity could do without.
TEST(SaveTest, TheCheckAsksForWhatLoadingReads) {
    const LogCapture log; // there are neither models nor sounds
    KindLevel level({{.kind = Kinds::GuardPost, .size = {64, 64, 64}}});
    // SaveError alone counts as a refusal; any other exception leaves the lambda and fails the
    // test.
    const auto loads = [&](const SaveRecordGroup& group) {
        try {
            level.Load({SaveRecordGroup(), SaveRecordGroup(), group});
            return true;
        } catch (const SaveError&) {
            return false;
        }
    };
    const auto passes = [](const SaveRecordGroup& group) {
        try {
            CheckSavedEntity(group);
            return true;
        } catch (const SaveError&) {
            return false;
        }
    };
    int kinds = 0;
    for (const KindRow& row : AllKinds()) {
        SCOPED_TRACE(row.name);
        Entity* entity = row.makers.plain ? &Entities().Place(100, row.makers.plain(row.kind))
                                          : level.Spawn({.kind = row.kind, .origin = {0, 0, 64}});
        if (!entity) continue;
        ++kinds;
        SaveRecordGroup group{row.kind, entity->mapKeys, {}};
        entity->Save(group);
        EXPECT_TRUE(passes(group) && loads(group));
        for (size_t i = 0; i < group.records.size(); ++i) {
            SaveRecordGroup less = group;
            less.records.erase(less.records.begin() + static_cast<ptrdiff_t>(i));
            // One outcome is wrong: the check passes and loading still throws. When the check
            // refuses, loading isn't tried.
            EXPECT_TRUE(!passes(less) || loads(less)) << "without record " << group.records[i].id;
            // The pointer to a member lets one lambda cut all four lists. Each cut starts from a
            // fresh copy, and empty lists are left out because pop_back() needs a value to remove.
            const auto shorten = [&](auto EntitySaveRecord::*values) {
                if ((group.records[i].*values).empty()) return;
                less = group;
                (less.records[i].*values).pop_back();
                EXPECT_TRUE(!passes(less) || loads(less)) << "record " << group.records[i].id << " cut";
            };
            shorten(&EntitySaveRecord::ints);
            shorten(&EntitySaveRecord::floats);
            shorten(&EntitySaveRecord::strings);
            shorten(&EntitySaveRecord::vectors);
        }
    }
    // Kinds that give no entity are skipped silently, so without this count the test could pass
    // having checked next to nothing.
    EXPECT_GT(kinds, 280);
}

// These were written long ago. Whoever changes how entities are saved must still be able to load them.
TEST(SaveTest, StoredSavesLoad) {
    RunningGame game;
    OpenGroup(game, 2, 30);
    game.Start("full_1");
    const auto crate = [&] {
        game.Frames(10); // until it stands
        const Entity& any = **EntitiesOfKind(Kinds::CrateSmall).begin();
        return std::tuple(any.frame, any.drawn.flags, any.damageMode, any.answersTouch, any.model.slotCount,
                          any.health);
    };
    // Taken from the fresh level before any save is loaded: it is what the crate from each stored
    // save must equal.
    const auto newCrate = crate();
    // A save still being written could get in the way of the folder that is copied to the same
    // place.
    SaveFiles::WaitUntilWritten();
    fs::create_directories(game.dataFolder);
    fs::copy("tests/game/saves", game.dataFolder + "/slot0");
    std::vector<std::string> names;
    for (const fs::directory_entry& file : fs::directory_iterator("tests/game/saves"))
        names.push_back(file.path().stem());
    // Shorter names come first, so revision10 follows revision9 and doesn't land before revision2.
    // The last name is then the newest, which the end of the test relies on.
    std::ranges::sort(names, {}, [](const std::string& name) { return std::pair(name.size(), name); }); // by number
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        SaveGameRoot save = SaveFiles::Read(0, name).value();
        for (LevelSnapshot& level : save.levels)
            level.mapChecksum = Md4Digest::BlockChecksum(FullMap(30)); // or the level would begin anew
        ASSERT_TRUE(SaveFiles::Write(0, "today", save));
        ASSERT_TRUE(Flow().LoadFromSlot("today"));
        game.Travel();
        ASSERT_TRUE(IsPlaying());
        EXPECT_EQ(Flow().GetCurrentMapName(), "full_1");
        EXPECT_EQ(Player()->health, 73);
        EXPECT_EQ(Player()->Record().carried.money, 250);
        EXPECT_EQ(Player()->Record().viewState.strikeCount, name == "revision6" ? 0 : 5);
        EXPECT_EQ(Entities().count, 63);
        EXPECT_EQ(crate(), newCrate) << "fields have changed their order";
    }
    // Read once more from the stored file, because the loop changed the checksums in its own copy.
    // Equal text means that the newest stored save still has today's format.
    const SaveGameRoot root = SaveFiles::Read(0, names.back()).value();
    if (WriteRecord(root, JsonLayout::Compact) == TextOf("tests/game/saves/" + names.back() + ".save")) return;
    ASSERT_TRUE(SaveFiles::Write(0, "next_revision", root));
    fs::copy(game.dataFolder + "/slot0/next_revision.save", "build", fs::copy_options::overwrite_existing);
    ADD_FAILURE() << "the format has changed since " << names.back()
                  << ": store build/next_revision.save in tests/game/saves as the next one, and keep the others";
}

// `attack kills` does it to the whole game, and more often.
TEST_F(NumberedSaves, AKillAtAnyMomentLeavesAWholeSave) {
    constexpr int kills = 20;
    std::mt19937 random(std::random_device{}());
    ASSERT_TRUE(Save(0));
    for (int kill = 0, last = 0; kill < kills; ++kill) {
        int finished[2];
        // The saver reports each finished save through the pipe. What it has written there can
        // still be read after it was killed.
        ASSERT_EQ(pipe(finished), 0);
        const pid_t saver = fork();
        if (saver == 0) {
            for (int number = last + 1; Save(number); ++number)
                if (write(finished[1], &number, sizeof number) < 0) break;
            // Leaves at once, without the destructors and exit handlers that the child has copied
            // from the test run.
            _exit(1);
        }
        // While the parent holds a writing end, read() below would wait for more instead of
        // finding the end.
        close(finished[1]);
        // Up to 60 ms, so that the kills fall on different moments of a save.
        usleep(random() % 60000);
        ASSERT_EQ(::kill(saver, SIGKILL), 0);
        int status = 0;
        waitpid(saver, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status)) << "a save failed by itself";
        while (read(finished[0], &last, sizeof last) > 0) {
        } // the last one that was whole for sure
        close(finished[0]);
        const int found = Number();
        // The kill can fall between a finished save and its report: if 7 was reported last, the
        // file may hold 7 or 8. If nothing was reported, last is still the number from the round
        // before.
        ASSERT_TRUE(found == last || found == last + 1) << found << " after " << last << ", kill " << kill;
        last = found;
    }
}

TEST_F(NumberedSaves, WhatIsNoWholeSaveIsRefusedByName) {
    ASSERT_TRUE(Save(7));
    const fs::path path = DataFolder().GetSaveFolder() + "/slot1/test.save";
    std::ifstream in(path, std::ios::binary);
    const std::string whole(std::istreambuf_iterator<char>(in), {});
    // A fixed seed, so that each run damages the file in the same places.
    std::mt19937 random(1);
    std::vector<std::string> damaged{"", "{}", whole + whole, TextCipher::OfTheGame().Encrypt("[]")};
    for (int i = 0; i < 100; ++i) {
        // The length is below the full size, so at least the last byte is missing.
        damaged.push_back(whole.substr(0, random() % whole.size()));
        damaged.push_back(whole);
        char& letter = damaged.back()[random() % whole.size()];
        // An 'A' turns into 'B' and anything else into 'A', so the letter does change each time.
        letter = letter == 'A' ? 'B' : 'A';
    }
    for (const std::string& file : damaged) {
        std::ofstream(path, std::ios::binary) << file;
        LogCapture log;
        EXPECT_FALSE(SaveFiles::Read(1, "test"));
        EXPECT_TRUE(log.Contains("slot1/test.save"));
    }
}

TEST_F(NumberedSaves, AFullDiskLeavesTheOldSave) {
    ASSERT_TRUE(Save(1));
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Writing past the limit would otherwise end the process by this signal. Ignored, it makes the
    // write fail with an error, as a full disk does.
    std::signal(SIGXFSZ, SIG_IGN);
    LogCapture log;
    for (rlim_t room : {0, 100, 50000}) {
        // Just the soft limit is lowered. With the hard one left as it was, the process may raise
        // it again.
        const rlimit full{room, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        const bool isSaved = Save(2);
        // The limit holds for the whole process, so it is lifted before an expectation can write
        // its report to a file.
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_FALSE(isSaved);
        EXPECT_EQ(Number(), 1);
    }
    EXPECT_TRUE(log.Contains("test.save can't be written"));
    // With room again the same save succeeds, so the failed tries left nothing behind that blocks
    // it.
    EXPECT_TRUE(Save(2));
    EXPECT_EQ(Number(), 2);
}
