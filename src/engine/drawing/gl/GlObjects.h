#pragma once

#include <epoxy/gl.h>

namespace engine {

class GraphicsBuffer;
class Mesh;
class Texture;

// The OpenGL side of our objects: made when first asked for, up to date when it is handed out.
class GlObjects {
public:
    GlObjects() { context = ++lastContext; }
    ~GlObjects() { context = 0; }
    GlObjects(const GlObjects&) = delete;
    GlObjects& operator=(const GlObjects&) = delete;

    GLuint VertexArray(const Mesh& mesh);
    GLuint Buffer(const GraphicsBuffer& buffer);
    GLuint Texture(const engine::Texture& texture);

    // The number of the context there is now, 0: none. A context takes its objects with it, so what outlives it has
    // nothing left to free and is made anew for the next one.
    static int Context() { return context; }

private:
    static inline int context = 0, lastContext = 0;
};

} // namespace engine
