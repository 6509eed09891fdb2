#pragma once

#include "engine/Event.h"

#include <string>

namespace engine {

// What the drawing side does for the frame. The host holds one and calls it; without one nothing is drawn.
class Display {
public:
    // Who draws on top of everything, like the UI, adds itself here.
    static inline Event<> Overlay;

    virtual ~Display() = default;

    // The window's size has changed, or that of the picture when there is no window.
    virtual void Resize(int width, int height) = 0;
    virtual void SetVerticalSync(int frames) = 0;
    // A black picture, into which everything is drawn that has no other target.
    virtual void BeginFrame() = 0;
    // On top of what the program has drawn.
    virtual void DrawOverlay() = 0;
    // Writes the finished frame as a PNG picture; false with the reason in the log when it can't.
    virtual bool SavePicture(const std::string& path) = 0;
    virtual void Present() = 0;
};

} // namespace engine
