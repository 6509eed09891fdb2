#pragma once

#include "hud/elements/TimedText.h"

namespace engine {
class Painter;
}

// A text about the controls that a level shows where it is of use. It names what is bound on the device in use.
class ControlHint {
public:
    void Show(std::string_view key);
    void Hide() { text.Hide(); }
    void Draw(engine::Painter& painter) const;

private:
    TimedText text;
};
