/*
 * Plays a small map that is compiled on the spot, with input written as text for coming frames,
 * and checks what the player sees and what his keys do: talks, hints, tasks, the weapon wheel, the
 * journal, saves and the pointer. Each test starts in the same room a few frames after the map has
 * opened. Hold and the methods built on it write a press and run the frames that it needs, so its
 * effects can be checked right after the call. Some tests also change the player's record
 * directly, to reach a state without playing up to it.
 */
#include "hud/HudController.h"

#include "combat/damage/DamageSystem.h"
#include "combat/damage/DamageTypes.h"
#include "combat/items/ItemTable.h"
#include "engine/input/WrittenInput.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/SaveNames.h"
#include "game/saves/SaveFiles.h"
#include "mapcompiler/MapCompiler.h"
#include "menus/UiRoot.h"
#include "player/PlayerEntity.h"
#include "support/RunningGame.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

// Somebody to talk to stands before the player. The way past him leads through two places that each have a hint.
std::vector<std::byte> Room() {
    MapSource source;
    source.AddRoom({0, 0, 0}, {1024, 512, 256}, "stone/wall");
    source.AddEntity("player_start", {256, 256, 32});
    source.AddEntity("bruiser", {330, 256, 32});
    source.AddEntity("waiting_film", {900, 256, 32});
    source.AddBox({960, 0, 0}, {1024, 512, 200}, "liquid/water", ContentFlag::Water);
    // Both places lie behind the player, who starts at x 256 and faces the other way. Walking
    // backwards he crosses the hint from 120 to 100 first, then the news from 80 to 60.
    float x = 100;
    for (const auto& [kind, text] : {std::pair{"hint", "HINT_GATE"}, {"news", "HINT_CLOCK"}}) {
        SourceEntity& told = source.AddEntity(kind, {});
        told.keys.emplace_back("message", text);
        told.keys.emplace_back("until", "bell");
        // The first key holds the kind, so the hint alone gets this one. Using the label bell ends
        // both, while alarm concerns the hint.
        if (told.keys.front().second == "hint") told.keys.emplace_back("unless", "alarm");
        // As wide as the room, so that nobody can walk past it.
        told.brushes.push_back(SourceBrush::Box({x, 0, 0}, {x + 20, 512, 128}, {.texture = "special/trigger"}));
        x -= 40;
    }
    return CompileMap(source);
}

struct PlayedHudTest : testing::Test, RunningGame {
    PlayedHudTest() {
        AddMap("room", Room());
        std::vector<MapGroup> groups(2);
        groups[1].maps = {{.name = "room"}};
        Open(MapGroupTable(std::move(groups)));
        Start("room");
        Frames(5);
    }

    // Frames in the text are absolute, so they are counted from the present one. For 0.05 seconds
    // at frame 100 the control goes down at 101 and up at 104, and five frames run, up to 105, so
    // that the release has been dealt with before this returns.
    void Hold(std::string_view control, float seconds) {
        const int frames = static_cast<int>(seconds * 60), now = engine::Time::FrameCount();
        host.SetInput(
            engine::WrittenInput::Parse(fmt::format("{0} {1} down\n{2} {1} up", now + 1, control, now + 1 + frames)));
        Frames(frames + 2);
    }
    void Press(std::string_view key) { Hold(fmt::format("keyboard/{}", key), 0.05f); }
    void Click(float seconds) { Hold("mouse/left", seconds); }
    void PointRight() {
        host.SetInput(engine::WrittenInput::Parse(fmt::format("{} mouse/x 50", engine::Time::FrameCount() + 1)));
        Frames(1);
    }
    // Gives the keys of the hints alone; tasks are kept apart from these, in the objective popups.
    static std::vector<std::string> ShownHints() {
        std::vector<std::string> keys;
        for (const HudHints::Line& line : Hud().hints.Lines())
            keys.push_back(line.key);
        return keys;
    }
    // A reference into the live record, so that writing to it changes the running game.
    static PlayerBelongings& Carried() { return Player()->Record().carried; }
};

} // namespace

TEST_F(PlayedHudTest, AClickThatChoosesWhatToSayIsNoShot) {
    Carried().inventory[ItemIndex::Pistol] = 1;
    Carried().inventory[ItemIndex::Bullets] = 20;
    const int32_t slot = ItemTable::Find(ItemIndex::Pistol)->magazineSlot;
    Carried().magazine[slot] = 6;
    Press("2");
    // A second and a half for the pistol to be drawn, so that a click could really fire it.
    Frames(90);
    Press("e");
    ASSERT_TRUE(Hud().talkPanel.IsShown()) << Hud().GetCaptionText();
    PointRight();
    // The button stays down for a whole second, far beyond the moment when the panel closes. The
    // rest of that press mustn't become a shot.
    Click(1);
    EXPECT_FALSE(Hud().talkPanel.IsShown());
    EXPECT_GT(Level().talkReadyTime, 0) << "he has spoken";
    EXPECT_EQ(Carried().magazine[slot], 6);
    // A new press does fire, which shows that the pistol was ready all along.
    Click(0.1f);
    Frames(10);
    EXPECT_EQ(Carried().magazine[slot], 5);
}

// The knife's key would give it for the pipe, and the other way round.
TEST_F(PlayedHudTest, TheWheelGivesTheWeaponThatItNames) {
    for (int32_t item : {ItemIndex::Knife, ItemIndex::Pistol})
        ItemTable::Find(item)->GiveTo(*Player());
    const auto choose = [&](const char* way) { // clockwise from the top: away with it, pipe, knife, pistol
        const int now = engine::Time::FrameCount();
        // The wheel is open while q is held. The mouse points in the middle of that time, and
        // letting go chooses; the rest of the 150 frames is for changing weapons.
        host.SetInput(engine::WrittenInput::Parse(
            fmt::format("{} keyboard/q down\n{} {}\n{} keyboard/q up", now + 1, now + 10, way, now + 20)));
        Frames(150);
        return Carried().weapon ? Carried().weapon->index : 0;
    };
    EXPECT_EQ(choose("mouse/x -50"), ItemIndex::Pistol);
    EXPECT_EQ(choose("mouse/x 50"), ItemIndex::Pipe);
    EXPECT_EQ(choose("mouse/y -50"), ItemIndex::Knife);
    // The wheel is used while the change to the pistol is under way, and its choice has to win
    // over that.
    Press("2"); // and back, before the knife is down
    EXPECT_EQ(choose("mouse/y -50"), ItemIndex::Knife);
    // The quiet pistol shares the place on the left with the pistol, which the same movement gave
    // before.
    Carried().inventory[ItemIndex::QuietPistol] = 7; // a gamepad has no other way to it
    EXPECT_EQ(choose("mouse/x -50"), ItemIndex::QuietPistol);
}

TEST_F(PlayedHudTest, TheSameKeyOnceMoreIsAKindWord) {
    Press("e");
    Press("e");
    Frames(10);
    EXPECT_GT(Level().talkReadyTime, 0);
}

// There its cross goes through the weapons.
TEST_F(PlayedHudTest, AGamepadSavesNothingInTheJournal) {
    Hold("gamepad/rightShoulder", 0.05f);
    ASSERT_TRUE(Hud().inventoryScreen.IsOpen());
    Hold("gamepad/dpad/down", 0.05f);
    // The same button does save once the journal is closed, as the end of the test shows, so this
    // isn't true merely because the button does nothing.
    EXPECT_FALSE(SaveFiles::Exists(Game().saveSlot, SaveNames::Quick));
    Hold("gamepad/east", 0.05f);
    Hold("gamepad/dpad/down", 0.05f);
    EXPECT_TRUE(SaveFiles::Exists(Game().saveSlot, SaveNames::Quick));
}

TEST_F(PlayedHudTest, TheKeyThatSkipsAFilmLoadsNoSaveFromTheMenu) {
    Press("f5");
    SaveFiles::WaitUntilWritten();
    // Changed after the save, so that a load would undo it and the last check would notice.
    Carried().money = 7;
    Player()->AsPlayer()->Record().film = World().FindByKind(Kinds::WaitingFilm);
    Press("escape");
    ASSERT_TRUE(Ui().IsMenuOpen());
    Press("space");
    EXPECT_FALSE(Ui().IsMenuOpen());
    // A load that had been asked for would take place here.
    Travel();
    EXPECT_EQ(Carried().money, 7);
}

TEST_F(PlayedHudTest, WhoeverIsHurtStopsTalking) {
    Press("e");
    ASSERT_TRUE(Hud().talkPanel.IsShown());
    Damage().ApplyDamage(*Player(), {.inflictor = World().GetWorldEntity(), .damage = 5});
    Frames(20);
    EXPECT_FALSE(Hud().talkPanel.IsShown());
    // The time is set when something has been said, so 0 means that closing the panel didn't count
    // as an answer.
    EXPECT_EQ(Level().talkReadyTime, 0) << "he has said nothing";
}

// Each escape closes just what is in front: the talk, then the journal, and with neither open it
// brings up the menu.
TEST_F(PlayedHudTest, EscapeLeavesATalkAndThenTheGame) {
    Press("e");
    Press("escape");
    Frames(20);
    EXPECT_FALSE(Hud().talkPanel.IsShown() || Ui().IsMenuOpen());
    Press("j");
    EXPECT_TRUE(Hud().inventoryScreen.IsOpen());
    Press("escape");
    EXPECT_FALSE(Hud().inventoryScreen.IsOpen() || Ui().IsMenuOpen());
    Press("escape");
    EXPECT_TRUE(Ui().IsMenuOpen());
}

// On a gamepad a crouch stays until the next press, and he sinks meanwhile.
TEST_F(PlayedHudTest, WhoeverHasDivedSwimsUpByTheJumpButton) {
    // The middle of the water, which reaches from x 960 to 1024 and up to a height of 200.
    Player()->position = {992, 256, 100};
    Hold("gamepad/east", 0.05f);
    Frames(60);
    const float depth = Player()->position.z;
    // The crouch from the press before still holds, and the jump button has to win over it.
    Hold("gamepad/south", 1);
    EXPECT_GT(Player()->position.z, depth + 50);
}

TEST_F(PlayedHudTest, KeysWalkWhileTheStickOfAnUnusedGamepadRestsBesideItsMiddle) {
    const float start = Player()->position.x;
    // Nothing sets the stick back, so it still stands at 0.2 while the key is held.
    host.SetInput(
        engine::WrittenInput::Parse(fmt::format("{} gamepad/leftStick/x 0.2", engine::Time::FrameCount() + 1)));
    Frames(1);
    Hold("keyboard/s", 0.5f);
    EXPECT_LT(Player()->position.x, start - 50);
}

TEST_F(PlayedHudTest, ThePointerGoesWithTheJournalWhicheverDeviceClosesIt) {
    Press("j");
    EXPECT_TRUE(engine::Screen::CursorVisible());
    Hold("gamepad/rightShoulder", 0.05f);
    // A key after the gamepad makes the keyboard the device in use again, which mustn't bring the
    // pointer back.
    Press("w");
    EXPECT_FALSE(Hud().inventoryScreen.IsOpen() || engine::Screen::CursorVisible());
    EXPECT_TRUE(engine::Screen::CursorLocked());
}

TEST_F(PlayedHudTest, AScreenshotLeavesTheHudAsItWas) {
    for (const bool isHidden : {false, true}) {
        EXPECT_EQ(Hud().IsHidden(), isHidden);
        Press("f12");
        Frames(5);
        EXPECT_EQ(Hud().IsHidden(), isHidden);
        // Switches the HUD off for the second pass, and on again after it.
        Press("f3");
    }
}

// He walks on at once, and opens his journal while it stands there.
TEST_F(PlayedHudTest, HintsStayUntilTheyCanHaveBeenRead) {
    Hold("keyboard/s", 1.5f);
    const std::vector<std::string> news{"HINT_CLOCK"};
    EXPECT_EQ(ShownHints(), news);
    Press("j");
    // Twenty seconds, enough for the hint to go when the journal is closed, as the end shows. Time
    // behind the journal mustn't count.
    Frames(60 * 20);
    Press("j");
    EXPECT_EQ(ShownHints(), news);
    Press("f5");
    Frames(60);
    EXPECT_EQ(ShownHints(), news);
    Frames(60 * 20);
    EXPECT_TRUE(ShownHints().empty());
}

TEST_F(PlayedHudTest, HeReadsWhetherHisGameIsSaved) {
    const auto wordsAfterSaving = [&] {
        Press("f5");
        SaveFiles::WaitUntilWritten();
        Frames(2);
        return Hud().GetSavedText();
    };
    EXPECT_EQ(wordsAfterSaving(), "Saved");
    Player()->AsPlayer()->Record().film = World().FindByKind(Kinds::WaitingFilm);
    EXPECT_EQ(wordsAfterSaving(), "Not saved: wait for the end of the film");
    // Taken away again, so that death is the one reason left for the next answer.
    Player()->AsPlayer()->Record().film = nullptr;
    Damage().ApplyDamage(*Player(), {.damage = 1000, .flags = DamageFlag::NoProtection});
    EXPECT_EQ(wordsAfterSaving(), "Not saved: you are dead");
}

TEST_F(PlayedHudTest, WhatIsToDoNextStaysInACornerAndOverALoad) {
    EXPECT_FALSE(HudObjectivePopups::IsNextStep("HINT_GATE"));
    Hold("keyboard/s", 1.5f);
    EXPECT_TRUE(HudObjectivePopups::IsNextStep("HINT_GATE"));
    Press("f5");
    // Half a minute lies between the save and the load, so the hint has long gone from the screen
    // by then.
    Frames(60 * 30);
    Press("f9");
    Travel();
    EXPECT_TRUE(HudObjectivePopups::IsNextStep("HINT_GATE"));
    EXPECT_TRUE(ShownHints().empty()) << "it isn't told twice";
}

TEST_F(PlayedHudTest, ADoneTaskIsStruckOutAndGoes) {
    Hold("keyboard/s", 1.5f);
    // Both places name bell as what ends them, so this does the task. Its line stays long enough
    // to be seen struck out, and is gone three seconds later.
    Hint::LabelUsed("bell");
    Frames(60);
    const auto lines = Hud().objectivePopups.Lines();
    ASSERT_EQ(lines.size(), 1);
    EXPECT_GT(lines.front().struckOut, 0.5f);
    Frames(60 * 3);
    EXPECT_TRUE(Hud().objectivePopups.Lines().empty());
}

TEST_F(PlayedHudTest, ATaskThatHeHasntDoneJustGoes) {
    Hold("keyboard/s", 1.5f);
    // Named under unless, not until: the task has become pointless, and its line goes within a
    // frame without being struck out.
    Hint::LabelUsed("alarm");
    Frames(1);
    EXPECT_TRUE(Hud().objectivePopups.Lines().empty());
}

// Such as how to swim.
TEST_F(PlayedHudTest, InAFightHeReadsWhatIsOfUseAtOnce) {
    HudHints hints;
    hints.Show("HINT_CLOCK");
    hints.Teach("HINT_SWIM", "jump");
    // The second argument says that there is a fight. The hint shown first then has to wait,
    // though it came earlier.
    hints.Update(true, true);
    ASSERT_EQ(hints.Lines().size(), 1);
    EXPECT_EQ(hints.Lines().front().key, "HINT_SWIM");
}

TEST_F(PlayedHudTest, AHintGoesWithItsTask) {
    Hold("keyboard/s", 1.5f);
    EXPECT_FALSE(ShownHints().empty());
    ShowInHud(News::HintOver{"HINT_CLOCK"});
    Frames(60);
    EXPECT_TRUE(ShownHints().empty());
}

TEST_F(PlayedHudTest, HowToDoAThingGoesWithTheReasonForIt) {
    // The hint and the line on how to do it don't come at the same moment, so the end is tried
    // after each number of frames from 20 to 59. Whatever stands there by then, nothing may be
    // left a second later.
    for (int frames = 20; frames < 60; ++frames) {
        HudHints hints;
        hints.Show("HINT_TALK", "talk");
        for (int i = 0; i < frames; ++i)
            hints.Update(true, false);
        hints.End("HINT_TALK");
        for (int i = 0; i < 60; ++i)
            hints.Update(true, false);
        EXPECT_TRUE(hints.Lines().empty()) << "after " << frames << " frames";
    }
}
