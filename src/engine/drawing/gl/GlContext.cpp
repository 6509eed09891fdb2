/*
 * Opens an OpenGL context, through SDL for a window or through EGL without any surface, and hides
 * the difference behind one interface. Either way version 4.5 is tried before 4.3, and the context
 * is made current. Only then can its abilities be checked, and one that lacks something is given
 * up again.
 */
#include "engine/drawing/gl/GlContext.h"

#include "engine/Window.h"
#include "foundation/Log.h"

#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <SDL.h>

namespace engine {

namespace {

// The free driver for NVIDIA cards calls itself 4.3, though it has all that is needed of 4.5.
constexpr int MinorVersions[] = {5, 3};

// Sets only the minor version; the other attributes are those in force at the call. SDL also makes
// the new context current.
SDL_GLContext CreateContext(SDL_Window* window) {
    for (int minor : MinorVersions) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
        if (SDL_GLContext context = SDL_GL_CreateContext(window)) return context;
    }
    return nullptr;
}

EGLContext CreateContext(EGLDisplay display, EGLConfig config) {
    for (int minor : MinorVersions) {
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 4, EGL_CONTEXT_MINOR_VERSION, minor, EGL_NONE};
        EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
        if (context != EGL_NO_CONTEXT) return context;
    }
    return EGL_NO_CONTEXT;
}

// Asks the current context, so there has to be one. A 4.3 context passes if it has the three
// extensions, whose calls the device uses to make objects, turn the clip space and blacken
// textures.
bool HasWhatIsNeeded() {
    GLint buffersOfVertices = 0; // models are read from two, which 4.5 alone doesn't promise
    glGetIntegerv(GL_MAX_VERTEX_SHADER_STORAGE_BLOCKS, &buffersOfVertices);
    // The version is ten times the major number plus the minor one: 45 is 4.5.
    const bool hasCalls = epoxy_gl_version() >= 45 || (epoxy_has_gl_extension("GL_ARB_direct_state_access") &&
                                                       epoxy_has_gl_extension("GL_ARB_clip_control") &&
                                                       epoxy_has_gl_extension("GL_ARB_clear_texture"));
    return hasCalls && buffersOfVertices >= 2;
}

// Owns the context but not the window, which has to outlive it.
class WindowContext : public GlContext {
public:
    WindowContext(SDL_Window* window, SDL_GLContext context) : window(window), context(context) {}
    ~WindowContext() override { SDL_GL_DeleteContext(context); }
    void Present() override { SDL_GL_SwapWindow(window); }
    void SetVerticalSync(int frames) override { SDL_GL_SetSwapInterval(frames); }

private:
    SDL_Window* window;
    SDL_GLContext context;
};

class SurfacelessContext : public GlContext {
public:
    SurfacelessContext(EGLDisplay display, EGLContext context) : display(display), context(context) {}
    ~SurfacelessContext() override {
        // EGL puts off destroying a context that is still current, so it is let go first.
        eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(display, context);
    }
    void Present() override { glFlush(); } // or all that was drawn would pile up
    void SetVerticalSync(int) override {}

private:
    EGLDisplay display;
    EGLContext context;
};

// Gives null at the first step that fails.
std::unique_ptr<GlContext> OpenSurfaceless() {
    EGLDisplay display = EGL_NO_DISPLAY;
    // Asked without a display, since this is an extension of EGL itself and decides whether a
    // display can be had.
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    // The order matters: no display, no initialising. The API must be bound before the context is
    // created, because EGL would otherwise make one for OpenGL ES.
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_API))
        return nullptr;
    // Unless told otherwise, EGL looks for configurations that can draw to windows, which a
    // display without surfaces needn't have.
    const EGLint wishes[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    if (!eglChooseConfig(display, wishes, &config, 1, &count) || count == 0) return nullptr;
    EGLContext context = CreateContext(display, config);
    if (context == EGL_NO_CONTEXT) return nullptr;
    // Owned before it is made current, so that a failure there destroys it.
    auto opened = std::make_unique<SurfacelessContext>(display, context);
    return eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context) ? std::move(opened) : nullptr;
}

} // namespace

std::unique_ptr<GlContext> GlContext::Open(Window* window) {
    std::unique_ptr<GlContext> opened;
    if (!window) opened = OpenSurfaceless();
    else if (SDL_GLContext context = CreateContext(window->Native()))
        opened = std::make_unique<WindowContext>(window->Native(), context);
    // A context that falls short is destroyed on the way out, and the caller gets null as if none
    // had been opened.
    if (opened && HasWhatIsNeeded()) return opened;
    LogWarning("nothing can be drawn: this machine has no OpenGL 4.5 {}", window ? "for windows" : "without a window");
    return nullptr;
}

} // namespace engine
