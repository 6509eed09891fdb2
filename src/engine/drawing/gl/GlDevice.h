#pragma once

#include "engine/drawing/gl/GlContext.h"
#include "engine/drawing/gl/GlObjects.h"
#include "engine/drawing/Graphics.h"

#include <epoxy/gl.h>
#include <map>
#include <memory>
#include <string_view>
#include <tuple>

namespace engine {

class GlProgram;
struct Shader;

// Draws with OpenGL 4.5. In all targets the top row comes first, so nothing is ever turned over but the finished frame.
class GlDevice : public GraphicsDevice {
public:
    // None, with the reason in the log, when this machine can't. Draws reach it while it lives.
    static std::unique_ptr<GlDevice> Open(Window* window);
    ~GlDevice() override;

    void SetRenderTarget(const RenderTarget& target) override;
    void DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts) override;
    void DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount) override;
    void Fetch(const Texture& texture) override { objects.Texture(texture); }
    void Fetch(const GraphicsBuffer& buffer) override { objects.Buffer(buffer); }
    bool IsSoftware() const override { return isSoftware; }
    std::vector<float> ReadPixels(const RenderTexture& texture) override;
    std::vector<uint8_t> ReadBytes(const RenderTexture& texture); // a quarter of that, for pictures

    // What draws without a target go into.
    void SetFrame(const RenderTexture* newFrame) { frame = newFrame; }
    void ClearTarget(Vector4 colour);
    // Shows the frame in the window.
    void Present(int windowWidth, int windowHeight);
    GlContext& Context() { return *context; }

private:
    explicit GlDevice(std::unique_ptr<GlContext> context);

    GlProgram* FindProgram(const Shader& shader, int pass);
    // False when the pass draws nothing, or only clears the target, which happens here.
    bool BeginPass(const Material& material, int pass);

    std::unique_ptr<GlContext> context;
    GlObjects objects;
    std::map<std::tuple<const Shader*, int, std::string_view>, std::unique_ptr<GlProgram>> programs;
    const RenderTexture* frame = nullptr;
    GLuint framebuffer = 0, emptyArray = 0, blackPicture = 0, blackCube = 0;
    int boundColours = 0;
    bool hasDepth = false;
    bool isSoftware = false;
    std::vector<GLsizei> counts; // of the parts of a mesh being drawn
    std::vector<const void*> offsets;
};

} // namespace engine
