/*
 * Keeps an OpenGL copy of the meshes, buffers and textures that drawing asks for, and hands out
 * its name. The copy hangs on the engine object's own device side. A getter makes it when there is
 * none or when it comes from an earlier context. For meshes and textures it then compares version
 * numbers and sends only what has changed, after which the engine object is told to forget the
 * data that went up. All of this needs a current OpenGL context.
 */
#include "engine/drawing/gl/GlObjects.h"

#include "engine/drawing/GraphicsBuffer.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Texture2D.h"

#include <algorithm>

namespace engine {

namespace {

// Remembers the number of the context it was made in. An object made in context 1 isn't current
// once that context is gone (number 0), nor later when context 2 exists.
struct GlObject : DeviceObject {
    bool IsCurrent() const { return context == GlObjects::Context(); }

private:
    int context = GlObjects::Context();
};

struct GlBuffer : GlObject {
    GlBuffer() { glCreateBuffers(1, &name); }
    ~GlBuffer() override {
        // A later context may have given the same number to an object of its own, so a name from
        // an earlier one must not be deleted.
        if (IsCurrent()) glDeleteBuffers(1, &name);
    }
    GLuint name = 0;
};

struct GlMesh : GlObject {
    GlMesh() { glCreateVertexArrays(1, &name); }
    ~GlMesh() override {
        if (IsCurrent()) glDeleteVertexArrays(1, &name);
    }
    GLuint name = 0;
    // These are destroyed after the destructor's body, so the vertex array goes first and then its
    // two buffers, each with its own check of the context.
    GlBuffer vertices, indices;
    uint32_t contentVersion = 0;
};

struct GlTexture : GlObject {
    explicit GlTexture(GLenum kind) { glCreateTextures(kind, 1, &name); }
    ~GlTexture() override {
        if (IsCurrent()) glDeleteTextures(1, &name);
    }
    GLuint name = 0;
    // Two versions, so that a changed filter or wrap mode doesn't send the pixels again.
    uint32_t contentVersion = 0, settingsVersion = 0;
};

// Packs the attributes without gaps in the order of the layout, 4 bytes for each component: three
// floats followed by two start at 0 and 12 and end at 20. The number of the attribute is its
// location, which has to agree with the order of AttributeNames in GlProgram.cpp.
void SetAttributes(GLuint array, const Mesh& mesh) {
    GLuint offset = 0;
    for (const VertexAttributeDescriptor& attribute : mesh.Layout()) {
        auto location = static_cast<GLuint>(attribute.attribute);
        glEnableVertexArrayAttrib(array, location);
        if (attribute.format == VertexAttributeFormat::Float32)
            glVertexArrayAttribFormat(array, location, attribute.dimension, GL_FLOAT, GL_FALSE, offset);
        else
            glVertexArrayAttribIFormat(array, location, attribute.dimension,
                                       attribute.format == VertexAttributeFormat::SInt32 ? GL_INT : GL_UNSIGNED_INT,
                                       offset);
        glVertexArrayAttribBinding(array, location, 0);
        offset += attribute.dimension * 4;
    }
}

void Upload(GlMesh& target, const Mesh& mesh) {
    SetAttributes(target.name, mesh);
    // Allocates the store anew under the same name, so a mesh may grow or shrink between uploads.
    glNamedBufferData(target.vertices.name, mesh.Vertices().size(), mesh.Vertices().data(), GL_DYNAMIC_DRAW);
    glVertexArrayVertexBuffer(target.name, 0, target.vertices.name, 0, mesh.Stride());
    // a point becomes a quad of four corners that share its values
    glVertexArrayBindingDivisor(target.name, 0, mesh.Topology() == MeshTopology::Points);
    glNamedBufferData(target.indices.name, mesh.Indices().size_bytes(), mesh.Indices().data(), GL_DYNAMIC_DRAW);
    glVertexArrayElementBuffer(target.name, target.indices.name);
}

void Upload(GLuint name, const Texture2D& texture) {
    // ARGB32 bytes go up as they lie, so the red channel holds alpha, green holds red and so on,
    // and the swizzle sorts them out when sampled. The bytes 255, 10, 20, 30 are read as red 10,
    // green 20, blue 30, alpha 255.
    static constexpr GLint swizzleArgb[] = {GL_GREEN, GL_BLUE, GL_ALPHA, GL_RED};
    // The single channel is read as alpha, with white as the colour.
    static constexpr GLint swizzleAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
    const bool isFloat = texture.Format() == TextureFormat::RGBAFloat,
               isAlpha = texture.Format() == TextureFormat::Alpha8;
    glTextureSubImage2D(name, 0, 0, 0, texture.Width(), texture.Height(), isAlpha ? GL_RED : GL_RGBA,
                        isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE, texture.Pixels().data());
    if (texture.Format() == TextureFormat::ARGB32) glTextureParameteriv(name, GL_TEXTURE_SWIZZLE_RGBA, swizzleArgb);
    if (isAlpha) glTextureParameteriv(name, GL_TEXTURE_SWIZZLE_RGBA, swizzleAlpha);
    // Fills the smaller levels from level 0, so it has to come after the pixels.
    if (texture.HasMipChain()) glGenerateTextureMipmap(name);
}

GLenum InnerFormat(const Texture& texture) {
    if (auto* picture = dynamic_cast<const Texture2D*>(&texture))
        return picture->Format() == TextureFormat::RGBAFloat ? GL_RGBA32F
               : picture->Format() == TextureFormat::Alpha8  ? GL_R8
                                                             : GL_RGBA8;
    // What isn't a Texture2D must be a RenderTexture, as this cast checks nothing.
    switch (static_cast<const RenderTexture&>(texture).Descriptor().colourFormat) {
    case RenderTextureFormat::ARGB32: return GL_RGBA8;
    case RenderTextureFormat::ARGBHalf: return GL_RGBA16F;
    case RenderTextureFormat::RGFloat: return GL_RG32F;
    case RenderTextureFormat::RFloat: return GL_R32F;
    case RenderTextureFormat::Depth: break;
    }
    return GL_DEPTH32F_STENCIL8;
}

// Halves the longer side until it is 1: 256 x 64 has 9 levels, 5 x 3 has 3 (5, 2, 1). Render
// textures have one.
int LevelCount(const Texture& texture) {
    auto* picture = dynamic_cast<const Texture2D*>(&texture);
    int levels = 1;
    if (picture && picture->HasMipChain())
        for (int size = std::max(texture.Width(), texture.Height()); size > 1; size /= 2)
            ++levels;
    return levels;
}

void ApplySettings(GLuint name, const Texture& texture, bool hasMipChain) {
    bool smooth = texture.GetFilterMode() != FilterMode::Point;
    GLint magnified = smooth ? GL_LINEAR : GL_NEAREST, reduced = magnified;
    if (hasMipChain)
        reduced = !smooth                                            ? GL_NEAREST_MIPMAP_NEAREST
                  : texture.GetFilterMode() == FilterMode::Trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                                     : GL_LINEAR_MIPMAP_NEAREST;
    GLint wrap = texture.GetWrapMode() == TextureWrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTextureParameteri(name, GL_TEXTURE_MAG_FILTER, magnified);
    glTextureParameteri(name, GL_TEXTURE_MIN_FILTER, reduced);
    glTextureParameteri(name, GL_TEXTURE_WRAP_S, wrap);
    glTextureParameteri(name, GL_TEXTURE_WRAP_T, wrap);
    // Point filtering gets 1, which turns anisotropy off; otherwise the level is held between 1
    // and 16.
    glTextureParameterf(name, GL_TEXTURE_MAX_ANISOTROPY,
                        smooth ? static_cast<float>(std::clamp(texture.GetAnisoLevel(), 1, 16)) : 1.0f);
}

std::unique_ptr<GlTexture> MakeTexture(const Texture& texture) {
    auto* target = dynamic_cast<const RenderTexture*>(&texture);
    bool isCube = target && target->Descriptor().dimension == TextureDimension::Cube;
    auto made = std::make_unique<GlTexture>(isCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D);
    // This storage is immutable: size, format and level count stay as they are now, and only
    // pixels and settings can change later. For a cube it covers all six faces.
    glTextureStorage2D(made->name, LevelCount(texture), InnerFormat(texture), texture.Width(), texture.Height());
    return made;
}

bool IsMissing(const DeviceSide& device) {
    return !device.object || !static_cast<GlObject&>(*device.object).IsCurrent();
}

} // namespace

GLuint GlObjects::VertexArray(const Mesh& mesh) {
    if (IsMissing(mesh.device)) mesh.device.object = std::make_unique<GlMesh>();
    auto& array = static_cast<GlMesh&>(*mesh.device.object);
    if (array.contentVersion != mesh.device.contentVersion) {
        Upload(array, mesh);
        // Only after the upload, which still reads the vertices.
        mesh.ForgetVertices();
        array.contentVersion = mesh.device.contentVersion;
    }
    return array.name;
}

GLuint GlObjects::Buffer(const GraphicsBuffer& buffer) {
    if (IsMissing(buffer.device)) {
        auto made = std::make_unique<GlBuffer>();
        const std::span<const std::byte> bytes = buffer.Bytes();
        // With the flags at 0 the content can't be rewritten from our side afterwards, so there is
        // no version to compare: it goes up once, when the buffer is made.
        glNamedBufferStorage(made->name, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), 0);
        buffer.ForgetBytes();
        buffer.device.object = std::move(made);
    }
    return static_cast<GlBuffer&>(*buffer.device.object).name;
}

GLuint GlObjects::Texture(const engine::Texture& texture) {
    DeviceSide& device = texture.device;
    if (IsMissing(device)) device.object = MakeTexture(texture);
    auto& made = static_cast<GlTexture&>(*device.object);
    auto* picture = dynamic_cast<const Texture2D*>(&texture);
    // A render texture has no pixels to send; only its settings are kept up to date.
    if (picture && made.contentVersion != device.contentVersion) {
        Upload(made.name, *picture);
        picture->ForgetPixels();
        made.contentVersion = device.contentVersion;
    }
    if (made.settingsVersion != device.settingsVersion) {
        ApplySettings(made.name, texture, picture && picture->HasMipChain());
        made.settingsVersion = device.settingsVersion;
    }
    return made.name;
}

} // namespace engine
