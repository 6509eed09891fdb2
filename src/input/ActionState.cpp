/*
 * Turns input actions into state that can be asked for at any time, and into texts that name their
 * controls. The buttons and axes listen to their action and note each change, while the prompt
 * texts are built from its present controls on each call.
 */
#include "input/ActionState.h"

#include "engine/Localization.h"
#include "engine/Time.h"
#include "foundation/Numbers.h"
#include "input/ControlNames.h"

#include <algorithm>
#include <fmt/format.h>

using engine::DeviceKind;

namespace {

bool BelongsTo(const engine::InputControl& control, const engine::InputDevice* device) {
    if (!device) return false;
    // The mouse counts as part of the keyboard, but not the other way round.
    return &control.Device() == device ||
           (control.Device().Kind() == DeviceKind::Mouse && device->Kind() == DeviceKind::Keyboard);
}

// The localised name of a key or mouse button.
std::string KeyText(const engine::InputControl& control) {
    std::string name = ControlText(control);
    std::string key = ToUpper(name);
    std::ranges::replace(key, ' ', '_');
    auto texts = engine::Localization::GetTable("UiTexts");
    // A name such as "left shift" is looked up as KEY_LEFT_SHIFT, then with the other prefixes;
    // without an entry it stays untranslated.
    for (const char* prefix : {"KEY_", "MOUSE_", "PAD_"})
        if (const std::string* text = texts->GetEntry(prefix + key)) return *text;
    return name;
}

// A sign that texts can hold.
std::string GlyphText(const engine::InputControl& control) {
    bool onCross = control.Path().find("dpad/") != std::string::npos;
    return fmt::format("<glyph={}{}{}>", onCross ? "dpad_" : "", control.Name(), GlyphSet(control.Device()));
}

std::string UnboundText() {
    const std::string* text = engine::Localization::GetTable("UiTexts")->GetEntry("UNBOUND");
    return text ? *text : "-";
}

} // namespace

std::string ActionState::BuildPromptText(const engine::InputDevice* device) const {
    std::string text;
    for (const engine::InputControl* control : action.Controls()) {
        // Without a device no control fits, and the text for an unbound action is the result.
        if (!BelongsTo(*control, device)) continue;
        if (!text.empty()) text += " / ";
        text += device->Kind() == DeviceKind::Gamepad ? GlyphText(*control) : KeyText(*control);
    }
    return text.empty() ? UnboundText() : text;
}

std::string ActionState::GetFirstControlName(const engine::InputDevice* device) const {
    for (const engine::InputControl* control : action.Controls())
        if (BelongsTo(*control, device)) return ControlText(*control);
    return "";
}

ButtonState::ButtonState(engine::InputAction& action) : ActionState(action) {
    // The action keeps this address, so the state has to stay where it is as long as the action
    // can call it.
    action.performed.Add([this](const engine::ActionChange& change) { OnPerformed(change); });
}

bool ButtonState::PressedThisFrame() const {
    // Comparing frame numbers spares a reset at the end of each frame.
    return pressFrame == engine::Time::FrameCount();
}

bool ButtonState::ReleasedThisFrame() const {
    return releaseFrame == engine::Time::FrameCount();
}

// A press and a release may come in one frame, in either order, and both count then.
void ButtonState::OnPerformed(const engine::ActionChange& change) {
    isHeld = change.IsPressed();
    (isHeld ? pressFrame : releaseFrame) = engine::Time::FrameCount();
    if (!change.control) pressFrame = 0; // the action was disabled: nobody shall hear of the press any more
}

AxisState::AxisState(engine::InputAction& action) : ActionState(action) {
    // The value stays until the action reports another one.
    action.performed.Add([this](const engine::ActionChange& change) { value = change.value; });
}
