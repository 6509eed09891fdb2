/*
 * Drives the menus by fed keys, gamepad controls and pointer positions over a headless engine, and
 * checks the page, dialog, row, setting, save or sound that comes of it. A press is fed between
 * the engine's frame and the menus' update, so that its down and its up each reach the menus in a
 * frame of their own. Menus, settings, screen and input are reached through global functions, so a
 * test sets what it needs there before it opens the page that depends on it. Settings and saves go
 * to a folder that is emptied before each test.
 */
#include "assets/settings/GeneralSettings.h"
#include "entities/GameState.h"
#include "entities/MenuRequest.h"
#include "input/PlayerAction.h"
#include "menus/UiRoot.h"

#include "assets/DataFolderFiles.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "engine/Application.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/audio/SoundBank.h"
#include "engine/Host.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "game/SaveNames.h"
#include "game/saves/SaveFiles.h"
#include "game/saves/SaveGameRoot.h"
#include "game/saves/SettingsManager.h"
#include "hud/HudController.h"
#include "input/InputManager.h"
#include "menus/pages/SavePages.h"
#include "player/PlayerEntity.h"
#include "support/SoundRecorder.h"
#include "support/TestGame.h"
#include "world/sound/SoundSystem.h"

#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>

using engine::InputSystem;

namespace {

// The menus over a game that stands still, driven by keys.
struct MenuTest : testing::Test {
    const std::string folder = testing::TempDir() + "menu-test";
    // The content path is relative, so the tests have to run from the folder that holds
    // content/sources. The host is declared before the game, which means that it is built first
    // and destroyed last.
    engine::Host host{{.headless = true, .content = "content/sources"}};
    TestGame game;

    MenuTest() {
        // A settings.json or a save left by an earlier test could make a check for a file pass by
        // itself, or fill a slot that has to be empty.
        std::filesystem::remove_all(folder);
        DataFolder().folderOverride = folder;
        Game().saveSlot = 1;
        // Set ahead of BuildPages, so that it already holds while the pages are built.
        Game().debugMenusEnabled = true;
        Ui().BuildPages();
        engine::Screen::ShowCursor(false, true);
    }

    // A sixtieth of a second: the engine goes first, then the menus, which so see what this frame
    // has brought.
    void Frame() {
        host.Frame(1.0 / 60);
        Ui().Update();
    }
    // Takes two frames, one with the control at 1 and one with it back at 0. Without the second it
    // would stay held, and pressing it again would be no change from up to down.
    void Press(engine::InputControl& control) {
        for (const float value : {1.0f, 0.0f}) {
            host.Frame(1.0 / 60);
            InputSystem::Feed(control, value);
            Ui().Update();
        }
    }
    // The name has to be one that the keyboard has, since the result of Find is dereferenced at
    // once.
    void Press(std::string_view key) { Press(*InputSystem::Keyboard().Find(key)); }
    void Press(std::initializer_list<std::string_view> keys) {
        for (std::string_view key : keys)
            Press(key);
    }
    // With its control selected, as if somebody had gone there.
    engine::Control& Row(std::string_view captionKey) {
        for (const MenuRow& row : Ui().GetOpenPage()->Rows())
            if (row.captionKey == captionKey) {
                // Finding a row moves the selection to it, so a test that asks which row is
                // selected must read that before it looks the row up.
                Ui().GetOpenPage()->GetSelection().Select(row.control.get());
                return *row.control;
            }
        // A caption that the open page lacks ends the test with an exception, which gtest reports
        // as a failure.
        throw std::runtime_error("no row " + std::string(captionKey));
    }
};

} // namespace

TEST_F(MenuTest, EscapeOpensAndClosesTheGamesMenu) {
    Press("escape");
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::InGameMenu));
    EXPECT_TRUE(engine::Screen::CursorVisible() && Hud().IsHidden());
    Press({"downArrow", "enter"}); // from the save item, which is selected at once, over three empty ones
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::Options));
    // One escape goes back from the options to the game's menu, and the other closes that.
    Press({"escape", "escape"});
    EXPECT_FALSE(Ui().IsMenuOpen());
    EXPECT_TRUE(engine::Screen::CursorLocked() && !Hud().IsHidden());
}

TEST_F(MenuTest, TheWorldIsHeardAgainAfterTheMenu) {
    auto recorder = std::make_unique<SoundRecorder>();
    // Taken while the pointer is still here, because it moves into the runtime below. The move
    // leaves the recorder itself at the same address.
    const SoundRecorder& output = *recorder;
    const SoundEventId hum = SoundEventCatalogue::Entry(1538);
    engine::AudioRuntime::Reset(std::move(recorder));
    // The hum lasts 1000 ms and the test runs seven frames, about 117 ms, so a silence can't come
    // from the sound having reached its end.
    engine::AudioRuntime::SetBank(
        engine::SoundBank({{.id = hum, .is3D = false, .isOneShot = false, .lengthMs = 1000, .recordings = {"hum"}}}));
    // Neither distance nor walls are to quieten it, which leaves the menu as the cause of a
    // silence.
    Sound().PlayAt(hum, {}, {.distance = SoundReach::AtListener, .throughWalls = true});
    Frame();
    EXPECT_EQ(output.Recordings(), "hum");
    Press("escape");
    Frame();
    EXPECT_EQ(output.Recordings(), "");
    Press("escape");
    Frame();
    EXPECT_EQ(output.Recordings(), "hum");
}

// The first request to close is held back by a question. Enter gives the answer that is selected
// at first, which is no, and the next request asks anew. One more request while the question
// stands counts as a yes.
TEST_F(MenuTest, TheWindowAsksOnceBeforeItCloses) {
    engine::Application::Close();
    EXPECT_TRUE(Ui().dialog.IsOpen() && !engine::Application::IsQuitting());
    Press("enter"); // no
    EXPECT_FALSE(Ui().dialog.IsOpen() || engine::Application::IsQuitting());
    engine::Application::Close();
    engine::Application::Close();
    EXPECT_TRUE(engine::Application::IsQuitting());
}

TEST_F(MenuTest, SettingsHoldOnlyWhenTheyAreApplied) {
    Ui().OpenPage(UiPage::Options);
    Ui().OpenPage(UiPage::GeneralOptions);
    Row("SUBTITLES");
    Press("enter");
    // The row changes the pending settings alone. The applied ones, which GeneralOptions gives,
    // stay as they are until f10.
    EXPECT_FALSE(Settings().pending.general.subtitles);
    EXPECT_TRUE(GeneralOptions().subtitles);

    Press("escape"); // asks
    EXPECT_TRUE(Ui().dialog.IsOpen());
    Press("escape"); // no: everything as it was
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::GeneralOptions) && Settings().HasPendingChanges());
    // Escape asks once more, and enter takes the answer selected at first, which drops the changes
    // and goes back a page.
    Press({"escape", "enter"});
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::Options));
    EXPECT_FALSE(Settings().HasPendingChanges());

    Ui().OpenPage(UiPage::GeneralOptions);
    Press("f10"); // nothing to apply
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::GeneralOptions));
    Row("SUBTITLES");
    // Subtitles are on again because the change was dropped. Had it been applied, space would now
    // turn them on instead of off, and the check for false below would fail.
    Press({"space", "f10"});
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::Options));
    EXPECT_FALSE(GeneralOptions().subtitles);
    EXPECT_TRUE(std::filesystem::exists(folder + "/settings.json"));
}

TEST_F(MenuTest, LookingAtPagesChangesNothing) {
    // A copy, as a reference would change along with what it is compared to. A control that wrote
    // its value back while its page opens, perhaps rounded, would show as a difference.
    const SettingsRecord before = Settings().pending;
    for (int32_t page = 0; page <= static_cast<int32_t>(UiPage::DebugCommands); ++page) {
        Ui().OpenPage(static_cast<UiPage>(page));
        Frame();
        EXPECT_TRUE(Settings().pending == before) << page;
    }
}

// With large texts the foot is nearer to a switch than the button that stands on the left of the next row.
TEST_F(MenuTest, TheWayDownLeavesOutNoRow) {
    Settings().applied.general.uiScale = 1.3f;
    Ui().OpenPage(UiPage::VideoOptions);
    Frame();
    const MenuPage& page = *Ui().GetOpenPage();
    for (const MenuRow& row : page.Rows()) {
        // The selection can't rest on such a row, so no press is spent on it.
        if (!row.control || !row.control->isActive || !row.control->isInteractable) continue;
        EXPECT_EQ(Ui().GetOpenPage()->GetSelection().Selected(), row.control.get()) << row.captionKey;
        // Pressed after the check, so the first usable row has to be selected as soon as the page
        // opens, and each press has to lead to the very next one.
        Press("downArrow");
    }
}

TEST_F(MenuTest, SlidersRoundUpToTheirSteps) {
    Ui().OpenPage(UiPage::VideoOptions);
    Row("GAMMA"); // from 0.2 to 2 by keys in steps of 0.18
    // A key moves by a tenth of the range, (2 - 0.2) / 10 = 0.18, and the result goes up to the
    // slider's own step: 0.8 becomes 0.98 and so 1.0, then 1.18 and so 1.2.
    const float expected[] = {0.8f, 1.0f, 1.2f};
    for (float value : expected) {
        Press("rightArrow");
        EXPECT_NEAR(Settings().pending.display.gamma, value, 0.001f);
    }
    Row("BRIGHTNESS");
    Press({"rightArrow", "leftArrow"});
    // -0.0 equals 0.0 in a comparison, so the sign bit is what tells them apart.
    EXPECT_FALSE(std::signbit(Settings().pending.display.brightness)) << "he would read -0.0";
}

TEST_F(MenuTest, ThePointerChoosesRowsOnlyInTheWindowInUse) {
    Ui().OpenPage(UiPage::Options);
    Frame();
    const engine::Control& row = *Ui().GetOpenPage()->Rows()[1].control;
    // Pages are laid out 1080 units high, whatever the screen has. At 720 pixels a unit is two
    // thirds of a pixel.
    const float height = static_cast<float>(engine::Screen::Height()), pixels = height / 1080; // in a unit
    // Without the focus first: the other way round the row would be selected already when the
    // unfocused window is checked.
    for (const bool isFocused : {false, true}) {
        engine::Application::SetFocused(isFocused);
        // Five units further on the second pass, so that the pointer moves again once the window
        // has the focus.
        const float x = row.place.Centre().x + (isFocused ? 5 : 0);
        // Places count down from the top and the pointer up from the bottom, hence the
        // subtraction. On 720 pixels a centre at 300 units lies 200 pixels down, which is 520 up.
        InputSystem::PlacePointer({x * pixels, height - row.place.Centre().y * pixels});
        Frame();
        EXPECT_EQ(Ui().GetOpenPage()->GetSelection().Selected() == &row, isFocused);
    }
}

TEST_F(MenuTest, TheTriggersGoThroughTheTabs) {
    Ui().OpenPage(UiPage::KeyboardControls);
    const engine::InputDevice& gamepad = InputSystem::ConnectGamepad("xbox");
    // Reads the selection before it calls Row, which selects the row it finds; in the other order
    // this would be true for whatever row is named. Afterwards the named row is selected in any
    // case, and the next press starts from it.
    const auto isSelected = [this](std::string_view captionKey) {
        const engine::Control* selected = Ui().GetOpenPage()->GetSelection().Selected();
        return selected == &Row(captionKey);
    };
    Press(*gamepad.Find("rightTrigger"));
    EXPECT_TRUE(isSelected("ACTION_MOVEFORWARD"));
    Press(*gamepad.Find("leftTrigger"));
    EXPECT_TRUE(isSelected("MOUSE_SENSITIVITY"));
    Press(*gamepad.Find("rightTrigger"));
    // Closed on the second tab, the page has to open on its first one again.
    Ui().CloseAll();
    Settings().applied.general.uiScale = 1.3f; // the foot is near
    Ui().OpenPage(UiPage::KeyboardControls);
    Frame();
    EXPECT_TRUE(isSelected("MOUSE_SENSITIVITY"));
    // The same way by keys: up to the tabs, right to the next one, enter to take it, and down into
    // its rows.
    for (const char* key : {"upArrow", "rightArrow", "enter", "downArrow"})
        Press(key);
    EXPECT_TRUE(isSelected("ACTION_MOVEFORWARD"));
}

TEST_F(MenuTest, ARowWaitsForItsNewKey) {
    Ui().OpenPage(UiPage::KeyboardControls);
    const auto prompt = [] { return Input().Button(PlayerAction::Jump).GetFirstControlName(&InputSystem::Keyboard()); };
    EXPECT_EQ(prompt(), "Space");
    // Submitting the row makes it wait, and the next key pressed becomes the new one. A few frames
    // pass before the result is read.
    const auto rebind = [this](std::string_view key) {
        Row("ACTION_JUMP").Submit();
        Press(key);
        for (int i = 0; i < 4; ++i)
            Frame();
    };
    rebind("g");
    EXPECT_EQ(prompt(), "G");
    rebind("h");
    // Holster had H. When jump took that, holster got the G that jump had until then.
    const ButtonState& holster = Input().Button(PlayerAction::Holster);
    EXPECT_EQ(holster.GetFirstControlName(&InputSystem::Keyboard()), "G") << "they change places";
    rebind("g");
    rebind("escape");
    EXPECT_EQ(prompt(), "G");
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::KeyboardControls)) << "the key meant the row, not the page";
    rebind("backspace");
    EXPECT_EQ(prompt(), "");
    rebind("enter");
    EXPECT_EQ(prompt(), "Enter") << "an empty row can be filled again";
    // Fed without a release, so Ctrl is still down when the row is submitted.
    InputSystem::Feed(*InputSystem::Keyboard().Find("leftCtrl"), 1);
    Row("ACTION_JUMP").Submit();
    EXPECT_EQ(prompt(), "") << "with Ctrl it is emptied at once";
}

TEST_F(MenuTest, AGamepadsButtonIsGivenOnceAndOwnOnesAreKept) {
    const engine::InputDevice& gamepad = InputSystem::ConnectGamepad("xbox");
    Ui().OpenPage(UiPage::GamepadControls);
    const auto button = [&](PlayerAction action) { return Input().Button(action).GetFirstControlName(&gamepad); };
    // Kept as they are before any change, to compare with later.
    const std::string next = button(PlayerAction::NextWeapon), use = button(PlayerAction::Use);
    const auto rebind = [&](std::string_view row, std::string_view control) {
        Row(row).Submit();
        Press(*gamepad.Find(control));
        for (int i = 0; i < 4; ++i)
            Frame();
    };
    EXPECT_EQ(button(PlayerAction::PreviousWeapon), "");
    Row("ACTION_USE").Submit();
    Press("backspace"); // clears keys, and here leaves it as it is
    EXPECT_EQ(button(PlayerAction::Use), use);
    rebind("ACTION_PREVIOUSWEAPON", "leftTrigger");
    // North is the button for the next weapon. Reload can't give its old one in exchange, because
    // that is also the button for use, so the next weapon is left with none.
    rebind("ACTION_RELOAD", "north");
    EXPECT_EQ(button(PlayerAction::Reload), next);
    EXPECT_EQ(button(PlayerAction::NextWeapon), "") << "using things still needs the old one";
    EXPECT_EQ(button(PlayerAction::Use), use);

    engine::Control& layout = Row("GAMEPAD_LAYOUT");
    layout.Step(1);
    EXPECT_EQ(button(PlayerAction::Reload), use) << "the standard one";
    // Stepping away and back shows that the player's own layout is kept while a standard one is in
    // use.
    layout.Step(-1);
    EXPECT_EQ(button(PlayerAction::Reload), next);
    EXPECT_NE(button(PlayerAction::PreviousWeapon), "");
}

TEST_F(MenuTest, ANewGameAsksBeforeItTakesAFullPlace) {
    // An empty save is enough to make slot 1 count as full.
    ASSERT_TRUE(SaveFiles::Write(1, SaveNames::Quick, SaveGameRoot()));
    SaveSlotListPage::newGameMode = true;
    Ui().OpenPage(UiPage::SaveSlotList);
    // Rows count from 0 and slots from 1, so choose(2) ends in saveSlot 3. The page is asked for
    // its rows anew each time.
    const auto choose = [](size_t slot) { Ui().GetOpenPage()->Rows()[slot].control->Submit(); };
    // Slot 1 is full, so the selection begins on slot 2, the row with index 1.
    EXPECT_EQ(Ui().GetOpenPage()->GetSelection().Selected(), Ui().GetOpenPage()->Rows()[1].control.get());
    choose(0);
    EXPECT_TRUE(Ui().dialog.IsOpen());
    Press("escape");
    EXPECT_TRUE(SaveFiles::Exists(1, SaveNames::Quick));
    choose(0);
    Press("enter");
    EXPECT_TRUE(SaveFiles::Exists(1, SaveNames::Quick)) << "who only goes on loses no game by it";
    choose(0);
    // The answer selected at first keeps the save, so it takes a step to the left to reach the one
    // that deletes it.
    Press({"leftArrow", "enter"});
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::NewGame));
    EXPECT_FALSE(SaveFiles::Exists(1, SaveNames::Quick));

    Ui().OpenPage(UiPage::SaveSlotList);
    choose(2);
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::NewGame));
    EXPECT_EQ(Game().saveSlot, 3);
}

TEST_F(MenuTest, MusicPlaysAsLongAsNobodyPlays) {
    const SoundEventId titleMusic = SoundEventCatalogue::Entry(894);
    engine::AudioRuntime::SetBank(engine::SoundBank({{.id = titleMusic,
                                                      .group = engine::SoundGroup::Music,
                                                      .is3D = false,
                                                      .lengthMs = 50,
                                                      .recordings = {"title"}}}));
    const auto hearsMusic = [this] {
        // Ten frames are about 167 ms, over three times the 50 ms of the recording, so the music
        // has to go on beyond one playing to be heard at the end.
        for (int i = 0; i < 10; ++i)
            Frame();
        return Sound().IsMusicPlaying();
    };
    Press("escape");
    EXPECT_FALSE(hearsMusic());
    Ui().GetOpenPage()->Rows().back().control->Submit(); // leaves the game
    Press({"leftArrow", "enter"});
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::MainMenu));
    EXPECT_TRUE(hearsMusic());
}

TEST_F(MenuTest, SavesWithoutASummaryTellThemselvesWhatTheyAre) {
    for (std::string_view name : {SaveNames::MapChange, SaveNames::Quick})
        ASSERT_TRUE(SaveFiles::Write(1, name, SaveGameRoot()));
    // Empties the summary and leaves the game beside it. The save must still be found as the
    // newest.
    DataFolder().WriteFile("slot1/quick.json", {});
    EXPECT_EQ(SaveFiles::FindNewest(1), SaveNames::Quick);
    DataFolder().WriteFile("slot1/change.json", {});
    // With this the map change has neither a summary nor a game left to load.
    DataFolder().WriteFile("slot1/change.save", {});
    Ui().OpenPage(UiPage::SaveSlot);
    const auto& rows = Ui().GetOpenPage()->Rows();
    EXPECT_TRUE(rows[0].control->isInteractable);
    EXPECT_FALSE(rows[1].control->isInteractable || rows[2].control->isInteractable);
}
