/*
 * Lets the player change which control does what, on one page for keyboard and mouse and one for
 * the gamepad. BindingsPage does the waiting: StartRebinding turns the menu's input off,
 * OnPotentialMatch turns unwanted controls down, and OnRebound settles clashes once a new control
 * has been taken. The two pages supply the binding, the device and the test of what is acceptable.
 * New bindings go straight into the input actions, while sliders and toggles work on the pending
 * settings. The gamepad page also keeps the number of its layout in step with the bindings.
 */
#include "menus/pages/ControlPages.h"

#include "engine/input/InputRebinding.h"
#include "engine/input/InputSystem.h"
#include "engine/ui/Painter.h"
#include "foundation/Numbers.h"
#include "game/saves/SettingsManager.h"
#include "hud/UiSound.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "menus/UiRoot.h"

#include <algorithm>
#include <utility>

using engine::DeviceKind;
using engine::InputSystem;

// Stands here and not in the header, where InputRebinding is only declared and unique_ptr could
// not delete it.
BindingsPage::~BindingsPage() = default;

// The action's name makes the text key: one called jump would get ACTION_JUMP. The row keeps the
// address of its box, so the box has to stay where it is as long as the page uses it.
void BindingsPage::AddBinding(PlayerAction action) {
    const std::string textKey = "ACTION_" + ToUpper(Input().Button(action).action.Name());
    engine::Button& box = AddBox(textKey, [this, action] { StartRebinding(action); });
    box.textStyle.align = engine::TextAlign::Left;
    bindings.push_back({action, &box});
}

void BindingsPage::OnClose() {
    // Otherwise a page that is left while it waits would still take the next press, with the
    // menu's input off.
    if (rebinding) rebinding->Cancel();
}

void BindingsPage::StartRebinding(PlayerAction action) {
    engine::InputAction& changed = Input().Button(action).action;
    const int binding = BindingOf(action);
    // Past this line the binding can serve as an index. The gamepad page has no device while no
    // gamepad is connected.
    if (binding < 0 || !Device()) return;
    const engine::InputDevice& keyboard = InputSystem::Keyboard();
    // Choosing a row with Ctrl held takes its control away at once, without waiting, and does so
    // on the gamepad page too.
    if (keyboard.Find("leftCtrl")->IsPressed() || keyboard.Find("rightCtrl")->IsPressed()) {
        changed.ApplyBindingOverride(static_cast<size_t>(binding), "");
        return EndRebinding();
    }
    PlayUiSound(UiSound::AwaitKey);
    // the press that ends the waiting must not reach the menu as well
    Input().GetActions().GetMenuMap().Disable();
    // Stays set after the waiting has ended, which is why Draw also asks IsRunning.
    rebinding = std::make_unique<engine::InputRebinding>(changed, static_cast<size_t>(binding));
    rebinding->onPotentialMatch = [this, action](engine::InputControl& control) { OnPotentialMatch(action, control); };
    rebinding->onCancel = [this] { EndRebinding(); };
    // The old path is caught now, because the binding already has the new one when onComplete
    // runs.
    rebinding->onComplete = [this, action, before = ControlOf(action)] {
        OnRebound(action, before);
        EndRebinding();
    };
    rebinding->Start();
}

// A control that does it already, or may not, leaves everything as it was. The clear key takes the control away.
void BindingsPage::OnPotentialMatch(PlayerAction action, engine::InputControl& control) {
    constexpr std::string_view menuControl = "start", clearKey = "backspace";
    engine::InputAction& changed = Input().Button(action).action;
    const auto controls = changed.Controls();
    const bool isOld = std::ranges::find(controls, &control) != controls.end();
    // Accepts lets this happen on the keyboard page only; on the gamepad page the keyboard's
    // backspace merely cancels.
    if (control.Name() == clearKey && Accepts(control))
        changed.ApplyBindingOverride(static_cast<size_t>(BindingOf(action)), "");
    // The clear key has to cancel as well, or it would itself become the new control.
    if (isOld || control.Name() == clearKey || control.Name() == menuControl || !Accepts(control)) rebinding->Cancel();
}

// Empty when there is none.
std::string BindingsPage::ControlOf(PlayerAction action) const {
    const int binding = BindingOf(action);
    if (binding < 0) return "";
    const std::string& path = Input().Button(action).action.Bindings()[static_cast<size_t>(binding)].EffectivePath();
    // A path with nothing after its last slash counts as no control.
    return path.ends_with('/') ? "" : path;
}

// The action must have a binding on this page, since -1 would turn into a huge index.
void BindingsPage::SetControl(PlayerAction action, const std::string& path) {
    Input().Button(action).action.ApplyBindingOverride(static_cast<size_t>(BindingOf(action)), path);
}

// Settles a clash by a swap. If NextWeapon goes from q to c, which Crouch has, q is free and
// Crouch gets it. Were q still used by another row, Crouch would be left with nothing. The rows of
// all tabs are in one list, so a clash with an action on another tab is found too.
void BindingsPage::OnRebound(PlayerAction rebound, const std::string& controlBefore) {
    const std::string control = ControlOf(rebound);
    const auto has = [this](const std::string& path) {
        return [this, &path](const Row& row) { return ControlOf(row.action) == path; };
    };
    const std::string free = std::ranges::any_of(bindings, has(controlBefore)) ? "" : controlBefore;
    for (const Row& row : bindings)
        if (row.action != rebound && has(control)(row) && !CanShare(row.action, rebound)) SetControl(row.action, free);
}

void BindingsPage::EndRebinding() {
    // The menu's input must not come back at once, or the press that ended the waiting could act
    // there too.
    Input().EnableMenuSoon();
}

void BindingsPage::ResetToDefaults() {
    Settings().ResetControlsDefaults();
    Settings().ApplyControls();
}

// A gamepad may come and go meanwhile.
void BindingsPage::Draw(engine::Painter& painter) {
    // Without its device, no press on it could end the waiting.
    if (rebinding && !Device()) rebinding->Cancel();
    // Asked anew in each drawing, so that swaps, resets and a different gamepad show without the
    // rows being told.
    for (const Row& row : bindings)
        row.box->text = ControlSigns(Input().Button(row.action), Device());
    SettingsPage::Draw(painter);
    if (!rebinding || !rebinding->IsRunning()) return;
    const engine::Rect canvas = painter.Canvas(), plate = engine::Rect::Around(canvas.Centre(), 760, 200);
    const bool isForKeys = Device() == &InputSystem::Keyboard();
    const std::string wayOut =
        isForKeys ? UiText("PRESS_TO_CLEAR")
                  : ControlSigns(Input().Button(PlayerAction::Menu), Device()) + "  " + UiText("LEAVE_AS_IT_IS");
    painter.Fill(canvas, {0, 0, 0, 0.5f});
    UiStyle::DrawPanel(painter, plate);
    painter.Draw(UiText(isForKeys ? "PRESS_NEW_KEY" : "PRESS_NEW_BUTTON"), plate.Part(0, 0.15f, 1, 0.55f),
                 {.size = UiStyle::LargeText, .align = engine::TextAlign::Centre});
    painter.Draw(wayOut, plate.Part(0, 0.6f, 1, 0.85f), UiStyle::Centred(UiStyle::SmallText, UiStyle::Plain));
}

KeyboardControlsPage::KeyboardControlsPage() : BindingsPage("KEYBOARD_CONTROLS") {
    constexpr std::pair<ControlTab, const char*> tabs[] = {{ControlTab::Moving, "TAB_MOVE"},
                                                           {ControlTab::Dealing, "TAB_TALK"},
                                                           {ControlTab::Fighting, "TAB_WEAPONS"},
                                                           {ControlTab::Other, "TAB_GAME"}};
    SettingsRecord& pending = Settings().pending;
    BeginTab("TAB_MOUSE");
    AddSlider("MOUSE_SENSITIVITY", pending.controls.mouseSensitivity, {.min = 0.1f, .max = 2});
    AddToggle("INVERT_LOOK", pending.controls.invertLook);
    AddToggle("CROUCH_TOGGLES", pending.general.crouchTogglesKeyboard);
    for (const auto& [tab, title] : tabs) {
        BeginTab(title);
        for (PlayerAction action : InputManager::ActionsOn(tab))
            AddBinding(action);
    }
}

int KeyboardControlsPage::BindingOf(PlayerAction action) const {
    // False picks the binding for keyboard and mouse; the gamepad page passes true for its own.
    return InputManager::FindBinding(Input().Button(action).action, false);
}

const engine::InputDevice* KeyboardControlsPage::Device() const {
    return &InputSystem::Keyboard();
}

bool KeyboardControlsPage::Accepts(const engine::InputControl& control) const {
    // Mouse buttons pass as well, though Device names just the keyboard.
    return control.Device().Kind() != DeviceKind::Gamepad;
}

// The layouts of the list; the last one is whatever the player has made of it.
static constexpr int32_t StandardLayout = 0, TurnedLayout = 1, OwnLayout = 2;

GamepadControlsPage::GamepadControlsPage() : BindingsPage("GAMEPAD_CONTROLS") {
    constexpr SliderRange speed{.min = 1, .max = 15, .decimals = 0, .wholeNumbers = true};
    SettingsRecord& pending = Settings().pending;
    // The texts have to stand in the order of the layout numbers, as the chosen index is what
    // OnLayoutChosen gets.
    layoutItem = &AddChoice(
        "GAMEPAD_LAYOUT", {"LAYOUT_STANDARD", "LAYOUT_TURNED", "LAYOUT_OWN"},
        [&pending] { return pending.controls.gamepadLayout; }, [this](int32_t layout) { OnLayoutChosen(layout); });
    AddSlider("STICK_SPEED_X", pending.controls.stickSpeedX, speed);
    AddSlider("STICK_SPEED_Y", pending.controls.stickSpeedY, speed);
    AddToggle("INVERT_LOOK", pending.controls.invertLook);
    AddToggle("AIM_ASSIST", pending.controls.aimAssist);
    AddToggle("CROUCH_TOGGLES", pending.general.crouchTogglesGamepad);
    AddSpacer();
    for (PlayerAction action : InputManager::GamepadPageActions())
        AddBinding(action);
}

// Counts at once, as the bindings do.
void GamepadControlsPage::OnLayoutChosen(int32_t layout) {
    // Holds just what differs from the standard, and is laid over it once the overrides are gone.
    static const Controls turned{{PlayerAction::Crouch, "gamepad/leftShoulder"},
                                 {PlayerAction::WeaponWheel, "gamepad/north"},
                                 {PlayerAction::NextWeapon, "gamepad/east"}};
    int32_t& current = Settings().applied.controls.gamepadLayout;
    const auto actions = InputManager::GamepadPageActions();
    // Has to be read before the bindings change, and only in OwnLayout, as in another layout they
    // are not the player's own. Choosing OwnLayout again writes back what has just been read.
    if (current == OwnLayout) {
        ownControls.clear();
        for (PlayerAction action : actions)
            ownControls.emplace_back(action, ControlOf(action));
    }
    // Without overrides the actions fall back to the standard. OwnLayout can do without this step,
    // since a filled list has an entry for each action of the page.
    if (layout != OwnLayout)
        for (PlayerAction action : actions)
            Input().Button(action).action.RemoveBindingOverride(static_cast<size_t>(BindingOf(action)));
    // ownControls is empty until OwnLayout has been left once on this page. Choosing OwnLayout
    // before that keeps the present controls and changes only the number.
    if (layout != StandardLayout)
        for (const auto& [action, path] : layout == TurnedLayout ? turned : ownControls)
            SetControl(action, path);
    // Goes into both records, so that applying the pending ones does not bring the old number
    // back.
    Settings().pending.controls.gamepadLayout = current = layout;
}

int GamepadControlsPage::BindingOf(PlayerAction action) const {
    return InputManager::FindBinding(Input().Button(action).action, true);
}

const engine::InputDevice* GamepadControlsPage::Device() const {
    // Null while there is no gamepad; StartRebinding and Draw both check for that.
    return InputSystem::CurrentGamepad();
}

// One button uses what is before him, or loads his weapon.
bool GamepadControlsPage::CanShare(PlayerAction a, PlayerAction b) const {
    // OnRebound lets these two stay on one button. If Use then moves from it to the button of
    // NextWeapon, Reload still holds the old one, so none is free and NextWeapon ends up without a
    // control.
    const auto isOfBoth = [](PlayerAction action) {
        return action == PlayerAction::Use || action == PlayerAction::Reload;
    };
    return isOfBoth(a) && isOfBoth(b);
}

// The sticks steer and look; only their presses may do something else.
bool GamepadControlsPage::Accepts(const engine::InputControl& control) const {
    // The slash makes the difference: a path such as gamepad/leftStick/x is refused, while
    // gamepad/leftStickPress would pass.
    return control.Device().Kind() == DeviceKind::Gamepad && control.Path().find("Stick/") == std::string::npos;
}

void GamepadControlsPage::OnRebound(PlayerAction action, const std::string& controlBefore) {
    BindingsPage::OnRebound(action, controlBefore);
    // A change by hand turns whichever layout was shown into the player's own. ownControls may be
    // out of date meanwhile, as it is filled again from the bindings when this layout is left.
    Settings().pending.controls.gamepadLayout = Settings().applied.controls.gamepadLayout = OwnLayout;
    // With a notice, OnLayoutChosen would run and write all the controls of the page once more.
    layoutItem->SetIndexWithoutNotify(OwnLayout);
}
