/*
 * Draws each frame into a render texture of its own, which is then shown or saved. BeginFrame sets
 * the shaders' time and clears the frame, DrawOverlay calls Overlay on top of what has been drawn
 * since, and Present brings out the result. SavePicture reads the same texture, so it needs no
 * window.
 */
#include "engine/drawing/GlDisplay.h"

#include "engine/Display.h"
#include "engine/drawing/gl/GlDevice.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Shader.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Window.h"

#include <algorithm>

namespace engine {

namespace {

class GlDisplay : public Display {
public:
    GlDisplay(std::unique_ptr<GlDevice> device, Window* window)
        : device(std::move(device)), window(window), frame({.width = Screen::Width(), .height = Screen::Height()}) {
        // The parameter of the same name has been moved from and is null here, hence `this->`.
        this->device->SetFrame(&frame);
    }

    // A width or height of 0 becomes 1, so the texture keeps at least one texel.
    void Resize(int width, int height) override { frame.SetSize(std::max(width, 1), std::max(height, 1)); }
    void SetVerticalSync(int frames) override { device->Context().SetVerticalSync(frames); }

    void BeginFrame() override {
        static const int time = Shader::PropertyToID("Time");
        Shader::SetGlobalFloat(time, Time::Now());
        Graphics::SetRenderTarget(nullptr);
        device->ClearTarget({});
    }

    void DrawOverlay() override {
        // Earlier draws may have left another target set.
        Graphics::SetRenderTarget(nullptr);
        Overlay();
    }

    bool SavePicture(const std::string& path) override {
        return Picture{frame.Width(), frame.Height(), device->ReadBytes(frame)}.Save(path);
    }

    void Present() override {
        if (window) device->Present(window->Width(), window->Height());
        else device->Context().Present();
    }

private:
    std::unique_ptr<GlDevice> device;
    Window* window;
    RenderTexture frame;
};

} // namespace

std::unique_ptr<Display> OpenDisplay(Window* window) {
    auto device = GlDevice::Open(window);
    return device ? std::make_unique<GlDisplay>(std::move(device), window) : nullptr;
}

} // namespace engine
