#pragma once

#include "engine/Event.h"
#include "engine/input/InputDevice.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class InputAction;

// What an action tells: its value now, and the control that caused it (none when the action was disabled).
struct ActionChange {
    InputAction& action;
    InputControl* control;
    float value;

    bool IsPressed() const { return value >= InputControl::PressPoint; }
};

// A control's path, or the player's choice in its place. An empty path is no control.
struct InputBinding {
    std::string path;
    std::optional<std::string> overridePath{};

    const std::string& EffectivePath() const { return overridePath ? *overridePath : path; }
};

enum class ActionKind {
    Button, // tells each press and each release
    Axis,   // tells each change, rest included
};

// Something the player can do, whatever control does it. Of several controls the one pushed furthest counts.
class InputAction {
public:
    // A stick this near to its middle rests.
    static constexpr float DeadZone = 0.15f;

    InputAction(std::string name, ActionKind kind, std::vector<std::string> paths);
    ~InputAction();
    InputAction(const InputAction&) = delete;
    InputAction& operator=(const InputAction&) = delete;

    const std::string& Name() const { return name; }
    ActionKind Kind() const { return kind; }

    // Before the updates of the frame in which it happened.
    Event<const ActionChange&> performed;

    // A disabled action hears nothing, and what is held counts as released. Enabled again, it hears of a control that
    // is down only after that was released.
    void Enable();
    void Disable();
    bool IsEnabled() const { return enabled; }

    const std::vector<InputBinding>& Bindings() const { return bindings; }
    // All controls that the bindings name now, in the order of the bindings, on lost gamepads too.
    std::vector<InputControl*> Controls() const;
    void ApplyBindingOverride(size_t binding, std::string path);
    void RemoveBindingOverride(size_t binding);

private:
    friend class InputSystem;
    static void Hear(InputControl& control);

    void Refresh(InputControl* cause);
    float ValueOf(const InputControl& control) const;

    std::string name;
    ActionKind kind;
    std::vector<InputBinding> bindings;
    std::vector<const InputControl*> muted; // down since before the action was enabled
    float value = 0;
    bool enabled = false;
};

} // namespace engine
