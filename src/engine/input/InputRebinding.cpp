/*
 * Keeps the one waiting rebinding in a shared pointer; a press offered to it is refused, cancels
 * it or becomes the binding's override.
 */
#include "engine/input/InputRebinding.h"

#include "engine/input/InputAction.h"

namespace engine {

static InputRebinding* running = nullptr;

InputRebinding* InputRebinding::Running() {
    return running;
}

InputRebinding::~InputRebinding() {
    if (IsRunning()) running = nullptr;
}

void InputRebinding::Start() {
    if (running) running->Cancel();
    running = this;
}

void InputRebinding::Cancel() {
    if (!IsRunning()) return;
    running = nullptr;
    if (onCancel) onCancel();
}

void InputRebinding::Offer(InputControl& control) {
    if (control.Path() == "keyboard/escape") return Cancel();
    refused = false;
    if (onPotentialMatch) onPotentialMatch(control);
    if (refused || !IsRunning()) return;
    // Cleared before the last callback, so that onComplete can Start another rebinding without
    // cancelling this one.
    running = nullptr;
    action.ApplyBindingOverride(binding, control.Path());
    if (onComplete) onComplete();
}

} // namespace engine
