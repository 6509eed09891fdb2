#pragma once

#include <string>

namespace engine {

// Pictures of finished frames.
class ScreenCapture {
public:
    // Writes the picture of this frame as a PNG file when the frame is done.
    static void CaptureScreenshot(std::string path) { pending = std::move(path); }

private:
    friend class Host;
    static inline std::string pending;
};

} // namespace engine
