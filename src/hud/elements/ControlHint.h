#pragma once

#include "hud/elements/TimedText.h"
#include "input/GameInputActions.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Painter;
}

// A text about the controls that a level shows where it is of use. It names what is bound on the device in use.
class ControlHint {
public:
    void Show(std::string_view key);
    void Hide() { text.Hide(); }
    bool IsShown() const { return text.Alpha() > 0; }
    // Whoever does what it says needs it no longer.
    void Update();
    void Draw(engine::Painter& painter) const;

private:
    TimedText text;
    std::string shownKey;
    std::optional<PlayerAction> asked; // by the hint that is shown, in the end
    std::vector<std::string> learned;  // keys of hints that were followed
};
