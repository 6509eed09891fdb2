#pragma once

#include "engine/input/InputAction.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Actions that are switched on and off together.
class InputActionMap {
public:
    explicit InputActionMap(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }
    InputAction& Add(std::string actionName, ActionKind kind, std::vector<std::string> paths);
    const std::vector<std::unique_ptr<InputAction>>& Actions() const { return actions; }

    void Enable();
    void Disable();
    // True as soon as one of its actions is.
    bool IsEnabled() const;

private:
    std::string name;
    std::vector<std::unique_ptr<InputAction>> actions;
};

// The player's choices of controls as text: {"overrides": [{"map": "Player", "action": "Jump", "binding": 0,
// "path": "keyboard/f"}]}.
std::string SaveBindingOverridesAsJson(std::span<InputActionMap* const> maps);
// Replaces all choices by those of the text. One mistake refuses all of it: the choices stay as they were, and the
// exception names the place.
void LoadBindingOverridesFromJson(std::span<InputActionMap* const> maps, const std::string& text);
void RemoveAllBindingOverrides(std::span<InputActionMap* const> maps);

} // namespace engine
