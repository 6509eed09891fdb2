/*
 * Feeds written events to the input system and checks what the game's actions make of them:
 * presses and holds, axes, prompts, rebinding and the bindings file. The fixture points the data
 * folder at a temporary one and plays events right after a host frame, so that they belong to the
 * frame the test then looks at. The last test is about the written events themselves and needs no
 * game.
 */
#include "input/InputManager.h"
#include "entities/GameState.h"
#include "entities/MenuRequest.h"

#include "assets/DataFolderFiles.h"
#include "engine/Host.h"
#include "engine/input/InputRebinding.h"
#include "engine/input/InputSystem.h"
#include "engine/input/WrittenInput.h"
#include "engine/Screen.h"
#include "foundation/Log.h"
#include "input/PlayerAction.h"
#include "menus/UiRoot.h"
#include "support/TestGame.h"

#include <filesystem>
#include <gtest/gtest.h>

using engine::InputSystem;

namespace {

struct InputManagerTest : testing::Test {
    std::string folder = testing::TempDir() + "input-test";
    engine::Host host;
    TestGame game;
    InputManager& input = Input();

    InputManagerTest() {
        // Emptied first, so that no bindings file from an earlier run is found.
        std::filesystem::remove_all(folder);
        DataFolder().folderOverride = folder;
    }

    // Plays events into the next frame, whatever number it has.
    void Frame(std::string_view events = "") {
        engine::WrittenInput written = engine::WrittenInput::Parse(events);
        host.Frame(1.0 / 60);
        // Events are written for frame 1 and played as that frame, however many the host has made
        // before. Playing after host.Frame keeps their presses within "this frame".
        written.Play(1);
    }
    ButtonState& Jump() { return input.Button(PlayerAction::Jump); }
};

} // namespace

TEST_F(InputManagerTest, APressShorterThanAFrameCounts) {
    // Both flags are set by one frame, although the key is up again at its end. They last for that
    // frame only: in the next one the jump is no longer pressed.
    Frame("1 keyboard/space down\n1 keyboard/space up");
    EXPECT_TRUE(Jump().PressedThisFrame());
    EXPECT_TRUE(Jump().ReleasedThisFrame());
    EXPECT_FALSE(Jump().IsHeld());
    Frame("1 mouse/wheelUp down\n1 mouse/wheelUp up");
    EXPECT_FALSE(Jump().PressedThisFrame());
    EXPECT_TRUE(input.Button(PlayerAction::NextWeapon).PressedThisFrame());
}

TEST_F(InputManagerTest, AHoldLastsFromPressToRelease) {
    Frame("1 keyboard/space down");
    EXPECT_TRUE(Jump().PressedThisFrame() && Jump().IsHeld());
    Frame("1 gamepad/south down"); // a second control of the same action
    EXPECT_TRUE(!Jump().PressedThisFrame() && Jump().IsHeld());
    // The action is held as long as one of its controls is down, and the gamepad button still is.
    // Only the release of the last one ends the hold.
    Frame("1 keyboard/space up");
    EXPECT_TRUE(Jump().IsHeld());
    Frame("1 gamepad/south up\n1 gamepad/south down"); // let go and caught again between two frames
    EXPECT_TRUE(Jump().IsHeld());
    Frame("1 gamepad/south up");
    EXPECT_TRUE(Jump().ReleasedThisFrame() && !Jump().IsHeld());
}

TEST_F(InputManagerTest, EveryActionIsReachableByEachOfItsControls) {
    for (engine::InputActionMap* map : {&input.GetActions().GetPlayerMap(), &input.GetActions().GetMenuMap()})
        for (const auto& action : map->Actions()) {
            bool spare = action->Name().find("Spare") != std::string::npos;
            EXPECT_EQ(action->Bindings().empty(), spare) << action->Name();
            int heard = 0;
            int listener = action->performed.Add([&](const engine::ActionChange&) { ++heard; });
            int controls = 0;
            for (const engine::InputBinding& binding : action->Bindings()) {
                if (binding.path.ends_with('/')) continue; // none until the player chooses one
                // Down and up again, so that each control is heard twice and is at rest before the
                // next is tried.
                Frame("1 " + binding.path + " 1\n1 " + binding.path + " 0");
                ++controls;
            }
            EXPECT_EQ(heard, 2 * controls) << action->Name();
            // The listener holds references to this round's locals and must go before they do.
            action->performed.Remove(listener);
        }
}

TEST_F(InputManagerTest, SticksRestInTheirMiddle) {
    Frame("1 gamepad/leftStick/x 0.1");
    EXPECT_EQ(input.Axis(PlayerAction::MoveX), 0);
    // What lies outside the dead middle is stretched over the full range, so 0.575 gives 0.5 while
    // a full -1 stays -1.
    Frame("1 gamepad/leftStick/x -1\n1 gamepad/rightStick/y 0.575");
    EXPECT_EQ(input.Axis(PlayerAction::MoveX), -1);
    EXPECT_FLOAT_EQ(input.Axis(PlayerAction::LookY), 0.5f);
    // The stick was last at -1. Without its device the axis falls back to 0 and doesn't keep that
    // value.
    Frame("1 gamepad removed");
    EXPECT_EQ(input.Axis(PlayerAction::MoveX), 0);
}

TEST_F(InputManagerTest, NothingStaysHeldWhenNobodyHearsTheRelease) {
    Frame("1 keyboard/space down\n1 keyboard/escape down");
    // Disabling lets go of what is held, because the release that follows won't be heard.
    input.GetActions().GetPlayerMap().Disable();
    EXPECT_FALSE(Jump().IsHeld());
    Frame("1 keyboard/space up");
    input.GetActions().GetPlayerMap().Enable();
    EXPECT_FALSE(input.Button(PlayerAction::Menu).IsHeld()) << "escape is down since before";
    // Escape needs to come up and go down again before it counts, while space was already
    // released.
    Frame("1 keyboard/space down\n1 keyboard/escape up\n1 keyboard/escape down");
    EXPECT_TRUE(Jump().PressedThisFrame());
    EXPECT_TRUE(input.Button(PlayerAction::Menu).PressedThisFrame());
    InputSystem::ReleaseAll(); // the window loses the focus
    EXPECT_FALSE(Jump().IsHeld());
}

TEST_F(InputManagerTest, TheDeviceUsedLastNamesThePrompts) {
    auto prompt = [&] { return Jump().BuildPromptText(&input.GetCurrentDevice()); };
    LogCapture log; // there are no texts here
    Ui().BuildPages();
    EXPECT_EQ(prompt(), "Space");
    Frame("1 gamepad/leftStick/x 0.3");
    EXPECT_EQ(prompt(), "Space") << "it may lie there at a slant";
    // 0.6 to one side is a deliberate push and makes the gamepad the current device, whereas 0.3
    // was not enough.
    Frame("1 gamepad/leftStick/x -0.6");
    EXPECT_EQ(prompt(), "<glyph=south_letters>");
    // Mouse and keyboard count as one device here, so a click brings back the name of the key.
    Frame("1 mouse/left down\n1 mouse/left up");
    EXPECT_EQ(prompt(), "Space");
    Frame("1 gamepad/north down");
    EXPECT_EQ(prompt(), "<glyph=south_letters>");
    EXPECT_EQ(input.Button(PlayerAction::Holster).BuildPromptText(&input.GetCurrentDevice()),
              "<glyph=dpad_up_letters>");
    // An action without a gamepad binding shows a dash.
    EXPECT_EQ(input.Button(PlayerAction::Weapon1).BuildPromptText(&input.GetCurrentDevice()), "-");
    EXPECT_FALSE(engine::Screen::CursorVisible());
    // Lost and found within one frame, the gamepad stays the current device. If it stays away, the
    // prompts turn to the keyboard, the cursor appears and the menu opens.
    Frame("1 gamepad removed\n1 gamepad connected");
    EXPECT_EQ(prompt(), "<glyph=south_letters>") << "its connection was lost for a moment";
    Frame("1 gamepad removed");
    EXPECT_EQ(prompt(), "Space");
    EXPECT_TRUE(engine::Screen::CursorVisible());
    EXPECT_TRUE(Ui().IsPageOpen(UiPage::InGameMenu));
    Frame("1 mouse/left down");
    EXPECT_EQ(prompt(), "Space");
    EXPECT_EQ(input.Button(PlayerAction::Attack).BuildPromptText(&input.GetCurrentDevice()), "Left Mouse Button");
    EXPECT_EQ(input.Button(PlayerAction::PadLeft).BuildPromptText(&input.GetCurrentDevice()), "Left Arrow");
    EXPECT_TRUE(engine::Screen::CursorVisible());

    Jump().action.ApplyBindingOverride(0, "keyboard/comma");
    EXPECT_EQ(prompt(), "Comma");
}

TEST_F(InputManagerTest, RebindingTakesTheNextPressFromEverybodyElse) {
    engine::InputRebinding rebinding(Jump().action, 0);
    std::string story;
    rebinding.onPotentialMatch = [&](engine::InputControl& control) {
        // A refused control isn't taken and the wait goes on, so the gamepad button below is
        // passed over and tab becomes the binding.
        if (control.Device().Kind() == engine::DeviceKind::Gamepad) rebinding.Refuse();
    };
    rebinding.onComplete = [&] { story += "complete"; };
    rebinding.onCancel = [&] { story += "cancel"; };

    // W is down before the rebinding starts, so that its release falls into the wait and shows
    // that releases still get through.
    Frame("1 keyboard/w down");
    rebinding.Start();
    Frame("1 keyboard/w up\n1 gamepad/south down\n1 keyboard/tab down");
    EXPECT_FALSE(input.Button(PlayerAction::MoveForward).IsHeld()) << "a release still arrives";
    EXPECT_FALSE(input.Button(PlayerAction::Inventory).PressedThisFrame());
    EXPECT_FALSE(Jump().IsHeld()) << "the key that was chosen is still down";
    EXPECT_EQ(story, "complete");
    // Tab has to be let go and pressed anew before it counts as a jump.
    Frame("1 keyboard/tab up\n1 keyboard/tab down");
    EXPECT_TRUE(Jump().PressedThisFrame());

    rebinding.Start();
    // Escape cancels instead of being bound, and the menu action doesn't hear it either.
    Frame("1 keyboard/escape down");
    EXPECT_EQ(story, "completecancel");
    EXPECT_FALSE(input.Button(PlayerAction::Menu).IsHeld());
}

TEST_F(InputManagerTest, BindingsSurviveInTheirFile) {
    engine::InputAction &jump = Jump().action, &use = input.Button(PlayerAction::Use).action;
    jump.ApplyBindingOverride(0, "keyboard/f");
    use.ApplyBindingOverride(1, "");
    ASSERT_TRUE(input.SaveBindingOverrides());
    EXPECT_EQ(InputManager::FindBinding(use, true), 1) << "a cleared binding can be bound again";
    // Clears the overrides in memory, so that whatever is there after loading has come from the
    // file.
    engine::RemoveAllBindingOverrides(input.GetActions().Maps());

    input.LoadBindingOverrides();
    EXPECT_EQ(jump.Bindings()[0].EffectivePath(), "keyboard/f");
    EXPECT_EQ(use.Bindings()[1].EffectivePath(), "");
    // -1 means that there is no binding to change, as with the look axis outside the gamepad.
    EXPECT_EQ(InputManager::FindBinding(input.GetActions().Get(PlayerAction::LookX), false), -1);
}

TEST_F(InputManagerTest, BindingsOfEarlierVersionsKeepTheirActions) {
    constexpr std::string_view text =
        R"({"overrides": [{"map": "Player", "action": "HudPanel", "binding": 0, "path": "keyboard/g"}]})";
    // The file speaks of HudPanel, and loading gives its key to WeaponWheel.
    DataFolder().WriteFile("bindings.json", std::as_bytes(std::span(text)));
    input.LoadBindingOverrides();
    EXPECT_EQ(input.Button(PlayerAction::WeaponWheel).action.Bindings()[0].EffectivePath(), "keyboard/g");
}

TEST_F(InputManagerTest, AMistakeInTheBindingsFileIsToldAndTheFileKept) {
    struct Case {
        const char *text, *reason;
    };
    // Entries are counted from 1. In the first case the sound entry comes before the wrong one and
    // is dropped with it: one mistake voids the whole file, and jump stays on space.
    for (auto [text, reason] : {
             Case{R"({"overrides": [{"map": "Player", "action": "Jump", "binding": 0, "path": "keyboard/f"},
                                    {"map": "Player", "action": "Jmup", "binding": 0, "path": "keyboard/g"}]})",
                  "entry 2: there is no action Jmup"},
             {R"({"overrides": [{"map": "Player", "action": "Jump", "binding": 9, "path": "keyboard/f"}]})",
              "Jump has no such binding"},
             {R"({"overrides": [{"map": "Player", "action": "Jump", "binding": 0, "path": "keyboard/ff"}]})",
              "there is no control keyboard/ff"},
             {"{", "parse error"},
         }) {
        LogCapture log;
        DataFolder().WriteFile("bindings.json", std::as_bytes(std::span(std::string_view(text))));
        input.LoadBindingOverrides();
        EXPECT_TRUE(log.Contains(reason)) << reason;
        EXPECT_EQ(Jump().action.Bindings()[0].EffectivePath(), "keyboard/space");
        // The file is kept under another name with its size unchanged, so the player's text isn't
        // lost.
        auto kept = DataFolder().ReadFile("bindings.json.bad");
        ASSERT_TRUE(kept);
        EXPECT_EQ(kept->size(), std::string_view(text).size());
    }
}

TEST_F(InputManagerTest, AForgottenPressCountsAgainAfterItsRelease) {
    engine::InputControl& space = *InputSystem::Keyboard().Find("space");
    Frame();
    InputSystem::Feed(space, 1);
    EXPECT_TRUE(Jump().PressedThisFrame());
    // Space is still down, yet neither pressed nor held counts any more. The release and the new
    // press below bring both back, even within one frame.
    input.ForgetPresses();
    EXPECT_FALSE(Jump().PressedThisFrame() || Jump().IsHeld());
    Frame();
    InputSystem::Feed(space, 0);
    InputSystem::Feed(space, 1);
    EXPECT_TRUE(Jump().PressedThisFrame() && Jump().IsHeld());
}

TEST(WrittenInput, MistakesNameTheirLine) {
    for (auto [text, reason] : {std::pair{"# walk\n10 keyboard/w down\nx keyboard/w up", "line 3: there is no frame x"},
                                {"1 keyboard/ww down", "line 1: there is no control keyboard/ww"},
                                {"1 keyboard/w", "line 1: a line needs"},
                                {"1 keyboard/w hard", "line 1: a value is"}})
        try {
            engine::WrittenInput::Parse(text);
            // Reached only if Parse accepts the text, which would be the failure here.
            ADD_FAILURE() << text;
        } catch (const std::invalid_argument& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
}
