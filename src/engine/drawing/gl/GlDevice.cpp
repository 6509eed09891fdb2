/*
 * Carries out draws with OpenGL. SetRenderTarget attaches textures to the one framebuffer; a draw
 * then finds or builds the program of its pass, applies the pass's state, binds the material and
 * issues the call. Textures, buffers and vertex arrays come from a shared store that is asked at
 * each use. Present copies the frame to the window and leaves the window bound for drawing, so a
 * target must be set before the next draws.
 */
#include "engine/drawing/gl/GlDevice.h"

#include "engine/drawing/gl/GlProgram.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/RenderTexture.h"
#include "foundation/Log.h"

#include <fmt/format.h>
#include <malloc.h>

namespace engine {

namespace {

void Enable(GLenum ability, bool enabled) {
    if (enabled) glEnable(ability);
    else glDisable(ability);
}

// In each mode the alpha factors are zero for the source and one for the target, which keeps the
// target's alpha. With Over, a source alpha of 0.25 gives a quarter of the source plus three
// quarters of the target.
void ApplyBlend(Blend blend) {
    Enable(GL_BLEND, blend != Blend::Off);
    if (blend == Blend::Multiply) return glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
    const GLenum source = blend == Blend::Over ? GL_SRC_ALPHA : blend == Blend::LaidOn ? GL_DST_ALPHA : GL_ONE;
    glBlendFuncSeparate(source, blend == Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
}

void ApplyStencil(Stencil stencil) {
    Enable(GL_STENCIL_TEST, stencil != Stencil::Off);
    // Counts the faces of a volume that lie behind what is already drawn. A surface inside it has
    // just the far face behind it, so 0 turns into 255. In front of the volume both faces flip it,
    // back to 0; beyond the volume neither does. This needs the depth test, and both sides drawn.
    if (stencil == Stencil::InvertBehind) {
        glStencilFunc(GL_ALWAYS, 0, 255);
        glStencilOp(GL_KEEP, GL_INVERT, GL_KEEP);
    } else if (stencil == Stencil::UseAndClear) {
        glStencilFunc(GL_NOTEQUAL, 0, 255);
        glStencilOp(GL_KEEP, GL_ZERO, GL_ZERO);
    }
}

void Apply(const PassState& state) {
    // writing depth needs the test to be on
    Enable(GL_DEPTH_TEST, state.depthTest != DepthTest::Off);
    // Greater means nearer, because depth is 1 at the eye. With the test off the function has no
    // effect.
    glDepthFunc(state.depthTest == DepthTest::Always           ? GL_ALWAYS
                : state.depthTest == DepthTest::StrictlyNearer ? GL_GREATER
                                                               : GL_GEQUAL);
    glDepthMask(state.depthWrite);
    Enable(GL_DEPTH_CLAMP, state.depthClamp);
    Enable(GL_CULL_FACE, state.cullBack);
    // With `colourTargets` at 1, only the first bound colour is written and the other three keep
    // their contents.
    for (int i = 0; i < 4; ++i) {
        GLboolean writes = i < state.colourTargets;
        glColorMaski(i, writes, writes, writes, writes);
    }
    ApplyBlend(state.blend);
    ApplyStencil(state.stencil);
}

// A driver without a card fills and frees many megabytes in each frame. Handing them back to the system every time
// would take as long as the drawing.
void KeepFreedMemory() {
    // 64 MiB: less free memory than this at the top of the heap stays with the program.
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    mallopt(M_MMAP_THRESHOLD, 1 << 20); // what is larger still goes back at once
}

// New storage has undefined contents. Clearing with null data fills it with zeros, alpha included,
// and for a cube that covers its six faces.
GLuint MakeBlack(GLenum kind) {
    GLuint name = 0;
    glCreateTextures(kind, 1, &name);
    glTextureStorage2D(name, 1, GL_RGBA8, 1, 1);
    glClearTexImage(name, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    return name;
}

} // namespace

std::unique_ptr<GlDevice> GlDevice::Open(Window* window) {
    auto context = GlContext::Open(window);
    // The constructor is private, which rules out make_unique.
    return context ? std::unique_ptr<GlDevice>(new GlDevice(std::move(context))) : nullptr;
}

// Needs the context to be current already, as GlContext::Open leaves it. State set here and not
// touched by Apply holds for later draws.
GlDevice::GlDevice(std::unique_ptr<GlContext> opened) : context(std::move(opened)) {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    isSoftware = renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe");
    if (isSoftware) KeepFreedMemory();
    // Puts the top row first in targets and lets depth run from 0 to 1, which the reversed depth
    // needs.
    glClipControl(GL_UPPER_LEFT, GL_ZERO_TO_ONE);
    glFrontFace(GL_CW);
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    // Rows are packed without gaps. By default OpenGL expects them to start at multiples of four
    // bytes, which would skew an Alpha8 picture three texels wide.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glCreateFramebuffers(1, &framebuffer);
    // The core profile draws nothing without a vertex array, even when there are no attributes to
    // read.
    glCreateVertexArrays(1, &emptyArray);
    blackPicture = MakeBlack(GL_TEXTURE_2D);
    blackCube = MakeBlack(GL_TEXTURE_CUBE_MAP);
    // Comes last, so that draws arrive only when the device is complete.
    Graphics::SetDevice(this);
}

// The context is the first member and so is destroyed last, after the programs and objects made in
// it.
GlDevice::~GlDevice() {
    Graphics::SetDevice(nullptr);
}

void GlDevice::SetRenderTarget(const RenderTarget& target) {
    // The frame steps in only when neither a first colour nor a depth is given; depth alone means
    // drawing without a first colour.
    const RenderTexture* first = target.colours[0] ? target.colours[0] : target.depth ? nullptr : frame;
    GLenum buffers[4] = {};
    boundColours = 0;
    for (int i = 0; i < 4; ++i) {
        const RenderTexture* colour = i == 0 ? first : target.colours[i];
        // Name 0 detaches what an earlier target left in this place.
        GLuint name = colour ? objects.Texture(*colour) : 0;
        GLenum place = GL_COLOR_ATTACHMENT0 + i;
        if (i == 0 && target.cubeFace >= 0)
            glNamedFramebufferTextureLayer(framebuffer, place, name, 0, target.cubeFace);
        else glNamedFramebufferTexture(framebuffer, place, name, 0);
        // Closes gaps: with colours 0 and 2 bound, the second output of a program goes to
        // attachment 2, and `boundColours` is 2.
        if (colour) buffers[boundColours++] = place;
    }
    hasDepth = target.depth;
    glNamedFramebufferTexture(framebuffer, GL_DEPTH_STENCIL_ATTACHMENT, hasDepth ? objects.Texture(*target.depth) : 0,
                              0);
    glNamedFramebufferDrawBuffers(framebuffer, boundColours, buffers);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // The size comes from the first colour, or else from the depth; with neither, the viewport
    // stays as it was.
    if (const RenderTexture* sized = first ? first : target.depth) glViewport(0, 0, sized->Width(), sized->Height());
}

GlProgram* GlDevice::FindProgram(const Shader& shader, int pass) {
    // The global defines are part of the key, so changing them builds new programs and changing
    // them back finds the old ones.
    auto& found = programs[{&shader, pass, Shader::GetGlobalDefines()}];
    if (!found) {
        const ShaderPass* text = shader.FindPass(pass);
        if (text) found = std::make_unique<GlProgram>(shader, *text);
        // Falls back one step only, and the number in `plainer` has to be a pass of the same
        // shader, since the result is used unchecked.
        if (text && text->plainer >= 0 && !found->Draws())
            found = std::make_unique<GlProgram>(shader, *shader.FindPass(text->plainer));
        if (!text)
            LogOnce(LogLevel::Warning, fmt::format("shader {} has no pass {}, which draws nothing", shader.name, pass));
    }
    return found.get();
}

bool GlDevice::BeginPass(const Material& material, int pass) {
    GlProgram* program = FindProgram(material.GetShader(), pass);
    // Clearing applies a state of its own, so it comes before that of the pass.
    if (program && program->Clears()) ClearTarget({});
    if (!program || !program->Draws()) return false;
    Apply(program->State());
    program->Use(material, objects, blackPicture, blackCube);
    return true;
}

void GlDevice::DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts) {
    if (!BeginPass(material, pass)) return;
    glBindVertexArray(objects.VertexArray(mesh));
    // Each index becomes an instance of a four-cornered strip: 100 indices draw 100 quads. `parts`
    // has no say here.
    if (mesh.Topology() == MeshTopology::Points)
        return glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(mesh.Indices().size()));
    // Kept between draws, so that their memory is used again.
    counts.clear();
    offsets.clear();
    for (const IndexRange& part : parts) {
        counts.push_back(part.count);
        // OpenGL wants the start in bytes: a part that begins at index 6 starts at 24.
        offsets.push_back(reinterpret_cast<const void*>(part.first * sizeof(uint32_t)));
    }
    glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, offsets.data(),
                        static_cast<GLsizei>(parts.size()));
}

void GlDevice::DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount) {
    if (!BeginPass(material, pass)) return;
    // The empty array is shared by these draws and remembers its last index buffer, so it is set
    // each time. The program has to get its vertices without attributes.
    glVertexArrayElementBuffer(emptyArray, objects.Buffer(indices));
    glBindVertexArray(emptyArray);
    glDrawElements(GL_TRIANGLES, indexCount, GL_UNSIGNED_INT, nullptr);
}

void GlDevice::ClearTarget(Vector4 colour) {
    // Masks also hold for clearing. Without this, a pass that left depth writing or some colours
    // off would keep them from being cleared.
    Apply({.depthWrite = true});
    for (int i = 0; i < boundColours; ++i)
        glClearNamedFramebufferfv(framebuffer, GL_COLOR, i, &colour.x);
    // Depth 0 is the farthest, so whatever is drawn next counts as nearer; the stencil loses its
    // marks.
    if (hasDepth) glClearNamedFramebufferfi(framebuffer, GL_DEPTH_STENCIL, 0, 0, 0);
}

// Four floats a texel, whatever the format: 2 by 2 texels give 16 floats. Waits until the drawing
// into the texture is done.
std::vector<float> GlDevice::ReadPixels(const RenderTexture& texture) {
    std::vector<float> texels(static_cast<size_t>(texture.Width()) * texture.Height() * 4);
    glGetTextureImage(objects.Texture(texture), 0, GL_RGBA, GL_FLOAT,
                      static_cast<GLsizei>(texels.size() * sizeof(float)), texels.data());
    return texels;
}

// Values are held to 0 to 1 and scaled to 0 to 255, so brighter ones are cut off.
std::vector<uint8_t> GlDevice::ReadBytes(const RenderTexture& texture) {
    std::vector<uint8_t> texels(static_cast<size_t>(texture.Width()) * texture.Height() * 4);
    glGetTextureImage(objects.Texture(texture), 0, GL_RGBA, GL_UNSIGNED_BYTE, static_cast<GLsizei>(texels.size()),
                      texels.data());
    return texels;
}

void GlDevice::Present(int windowWidth, int windowHeight) {
    // Attaches the frame, which must have been set, and binds it for reading as well as drawing.
    // Only the drawing side then moves to the window, which leaves the frame as the source of the
    // copy.
    SetRenderTarget({});
    // without a graphics card, the window's new size is only noticed when it is bound and drawn to
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glViewport(0, 0, windowWidth, windowHeight);
    // its first row is its lowest one
    glBlitFramebuffer(0, 0, frame->Width(), frame->Height(), 0, windowHeight, windowWidth, 0, GL_COLOR_BUFFER_BIT,
                      GL_LINEAR);
    context->Present();
}

} // namespace engine
