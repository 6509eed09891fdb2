#pragma once

#include <memory>

namespace engine {

class Window;

// An OpenGL 4.5 context for the main thread: in a window, or without any surface through EGL.
class GlContext {
public:
    // None, with the reason in the log, when the machine has no such OpenGL.
    static std::unique_ptr<GlContext> Open(Window* window);

    virtual ~GlContext() = default;
    virtual void Present() = 0;
    virtual void SetVerticalSync(int frames) = 0;
};

} // namespace engine
