#pragma once

#include <memory>

namespace engine {

class Display;
class Window;

// The picture of the frame, drawn with OpenGL; without a window it can still be saved. None, with the reason in the
// log, when the machine has no OpenGL 4.5.
std::unique_ptr<Display> OpenDisplay(Window* window);

} // namespace engine
