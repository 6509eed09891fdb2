#pragma once

#include "engine/ui/Rect.h"

#include <functional>
#include <span>

namespace engine {

class Control;
class Painter;
struct UiInput;

// Which control of a menu is selected, and what the player does to it. The pointer selects what it is on; keys and
// sticks go to the next control in their direction.
class Selection {
public:
    std::function<void()> onSelect, onSubmit; // for sounds

    Control* Selected() const { return selected; }
    void Select(Control* control);

    // `fallback` is where keys begin when nothing is selected.
    void Update(const UiInput& input, std::span<Control* const> controls, Control* fallback);
    void Draw(Painter& painter, Control& control) const;

    static bool CanSelect(const Control* control);
    static Control* FindNext(std::span<Control* const> controls, const Control& from, int x, int y);

private:
    void UsePointer(const UiInput& input, std::span<Control* const> controls);
    void UseKeys(const UiInput& input, std::span<Control* const> controls, Control* fallback);

    Control* selected = nullptr;
    Control* pressed = nullptr; // since the mouse button went down
};

} // namespace engine
