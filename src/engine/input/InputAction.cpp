/*
 * Turns what controls do into changes of actions. Living actions stand in one shared list; Hear
 * goes through it for a control and refreshes the enabled actions bound to that control's path.
 * Refresh works out the value anew from all bound controls and tells it only when it differs.
 */
#include "engine/input/InputAction.h"

#include "engine/input/InputSystem.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

std::vector<InputAction*>& AllActions() {
    static std::vector<InputAction*> actions;
    return actions;
}

// Stretches what lies beyond the dead zone, so the value grows from 0 at its edge without a jump:
// 0.575 gives 0.425 / 0.85 = 0.5, and -0.1 gives 0.
float WithoutDeadZone(float value) {
    float beyond = std::fabs(value) - InputAction::DeadZone;
    return beyond <= 0 ? 0 : std::copysign(std::min(beyond / (1 - InputAction::DeadZone), 1.0f), value);
}

} // namespace

InputAction::InputAction(std::string name, ActionKind kind, std::vector<std::string> paths)
    : name(std::move(name)), kind(kind) {
    for (std::string& path : paths)
        bindings.push_back({std::move(path)});
    AllActions().push_back(this);
}

InputAction::~InputAction() {
    std::erase(AllActions(), this);
}

void InputAction::Hear(InputControl& control) {
    // By index, as a handler may create an action, and the growing list would invalidate
    // iterators.
    for (size_t i = 0; i < AllActions().size(); ++i) {
        InputAction& action = *AllActions()[i];
        if (!action.enabled) continue;
        if (!control.IsPressed()) std::erase(action.muted, &control);
        if (std::ranges::find(action.bindings, control.Path(), &InputBinding::EffectivePath) != action.bindings.end())
            action.Refresh(&control);
    }
}

float InputAction::ValueOf(const InputControl& control) const {
    if (std::ranges::find(muted, &control) != muted.end()) return 0;
    if (kind == ActionKind::Button) return control.IsPressed();
    return WithoutDeadZone(control.Value());
}

void InputAction::Refresh(InputControl* cause) {
    float furthest = 0;
    for (const InputControl* control : Controls())
        if (float one = ValueOf(*control); std::fabs(one) > std::fabs(furthest)) furthest = one;
    if (furthest == value) return;
    // Stored before the handlers run, so one that leads back here compares with the new value.
    value = furthest;
    performed({*this, cause, value});
}

void InputAction::Enable() {
    if (enabled) return;
    enabled = true;
    // What is already down counts as 0 until Hear sees it released.
    for (const InputControl* control : Controls())
        if (control->IsButton() && control->IsPressed()) muted.push_back(control);
    Refresh(nullptr);
}

void InputAction::Disable() {
    enabled = false;
    muted.clear();
    if (value == 0) return;
    value = 0;
    performed({*this, nullptr, value});
}

std::vector<InputControl*> InputAction::Controls() const {
    std::vector<InputControl*> found;
    for (const InputBinding& binding : bindings)
        for (const auto& device : InputSystem::Devices())
            for (const auto& control : device->Controls())
                if (control->Path() == binding.EffectivePath()) found.push_back(control.get());
    return found;
}

void InputAction::ApplyBindingOverride(size_t binding, std::string path) {
    bindings.at(binding).overridePath = std::move(path);
    if (enabled) Refresh(nullptr);
}

void InputAction::RemoveBindingOverride(size_t binding) {
    bindings.at(binding).overridePath.reset();
    if (enabled) Refresh(nullptr);
}

} // namespace engine
