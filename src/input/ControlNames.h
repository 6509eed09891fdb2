#pragma once

#include <string>
#include <string_view>

namespace engine {
class InputControl;
class InputDevice;
} // namespace engine

// The game's own wording of a control's display name, such as `Comma` for `,`.
std::string ControlText(const engine::InputControl& control);
// Which signs a gamepad has on its buttons; ends the name of each glyph.
std::string_view GlyphSet(const engine::InputDevice& gamepad);
