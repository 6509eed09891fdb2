/*
 * A small float target is drawn into through Graphics and read back, so that each number tells
 * which texel and which tint arrived where. The fixture opens a real OpenGL device and its tests
 * are skipped where there is none. The last test needs no OpenGL: a recording device takes the
 * draws and notes them. Both kinds share one shader, whose passes range from a plain picture to
 * source that can't be compiled.
 */
#include "engine/drawing/gl/GlDevice.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Texture2D.h"
#include "foundation/Log.h"
#include "support/RecordingDevice.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// The fixed z puts every draw at the same depth, which the depth test further down relies on.
constexpr std::string_view ScreenVertex = R"glsl(
in vec2 Position, TexCoord0; out vec2 uv;
void main() { uv = TexCoord0; gl_Position = vec4(Position, 0.5, 1.0); }
)glsl";
// Tint is added and not multiplied, so a texel of 1 and a tint of 10 give 11, and both parts can
// be told from the sum.
constexpr std::string_view PictureFragment = R"glsl(
in vec2 uv; uniform sampler2D MainTexture; uniform vec4 Tint; out vec4 Colour;
void main() { Colour = textureLod(MainTexture, uv, 0.0) + Tint; }
)glsl";
// Pass 1 has no shaders and clears the target. Passes 2 and 4 share a fragment shader that doesn't
// compile, but 4 names pass 0 as its plainer replacement while 2 has none.
constexpr ShaderPass Passes[] = {
    {.number = 0, .vertex = {ScreenVertex}, .fragment = {PictureFragment}},
    {.number = 1},
    {.number = 2, .vertex = {ScreenVertex}, .fragment = {"void main() { nonsense; }"}},
    {.number = 3,
     .vertex = {ScreenVertex},
     .fragment = {PictureFragment},
     .state = {.depthTest = DepthTest::Nearer, .depthWrite = true, .blend = Blend::Add}},
    {.number = 4, .vertex = {ScreenVertex}, .fragment = {"void main() { nonsense; }"}, .plainer = 0},
};
constexpr Shader PictureShader{"test/picture", Passes};

struct Corner {
    float x, y, u, v;
};
// Two pairs of floats, in the order in which Corner holds them. Change both together, or the
// texture coordinates are read from the wrong place.
constexpr VertexAttributeDescriptor Layout[] = {{.dimension = 2},
                                                {.attribute = VertexAttribute::TexCoord0, .dimension = 2}};

// Two triangles that share the diagonal from corner 1 to corner 2. The upper corners have v = 0,
// so the first row of a texture lands at the top.
void MakeScreen(Mesh& mesh) {
    constexpr Corner corners[] = {{-1, 1, 0, 0}, {1, 1, 1, 0}, {-1, -1, 0, 1}, {1, -1, 1, 1}};
    constexpr int32_t indices[] = {0, 1, 2, 2, 1, 3};
    mesh.Set(Layout, corners, indices);
}

// The red values 1 to 4 number the texels row by row. Point filtering keeps neighbours from
// mixing, so each value is read back whole.
std::shared_ptr<Texture2D> FourTexels() {
    auto texture = std::make_shared<Texture2D>(2, 2, TextureFormat::RGBAFloat);
    texture->SetFilterMode(FilterMode::Point);
    constexpr Vector4 texels[] = {{1, 0, 0, 0}, {2, 0, 0, 0}, {3, 0, 0, 0}, {4, 0, 0, 0}};
    texture->SetPixelData(texels);
    texture->Apply();
    return texture;
}

class GlDeviceTest : public testing::Test {
protected:
    void SetUp() override {
        device = GlDevice::Open(nullptr);
        // Skipping in SetUp keeps the test body from running, so the tests may use the device
        // without asking whether it exists.
        if (!device) GTEST_SKIP() << "no OpenGL 4.5 here";
        MakeScreen(screen);
    }
    // The step of four is there because a pixel comes back as four floats, although the target
    // stores red alone. Texel 0 is the upper left one.
    float Red(int texel) { return device->ReadPixels(target)[texel * 4]; }

    // Declared first and thus destroyed last, after the target, mesh and material that were drawn
    // with it.
    std::unique_ptr<GlDevice> device;
    RenderTexture target{{.width = 2, .height = 2, .colourFormat = RenderTextureFormat::RFloat}};
    Mesh screen;
    Material material{PictureShader};
};

} // namespace

TEST_F(GlDeviceTest, TopRowsComeFirstAndPropertiesStayUntilTheyAreSetAgain) {
    static const int mainTexture = Shader::PropertyToID("MainTexture"), tint = Shader::PropertyToID("Tint");
    material.SetTexture(mainTexture, FourTexels());
    material.SetVector(tint, {10, 0, 0, 0});
    Graphics::SetRenderTarget(&target);
    Graphics::DrawMesh(material, 0, screen);
    EXPECT_FLOAT_EQ(Red(0), 11);
    EXPECT_FLOAT_EQ(Red(1), 12);
    EXPECT_FLOAT_EQ(Red(2), 13);

    Material other{PictureShader}; // never got a picture or a tint
    Graphics::DrawMesh(other, 0, screen);
    // Properties that were never set read as zero; nothing is left over from the draw before. The
    // next draw shows that the first material has kept its own values.
    EXPECT_FLOAT_EQ(Red(0), 0);
    Graphics::DrawMesh(material, 0, screen);
    EXPECT_FLOAT_EQ(Red(0), 11);
}

TEST_F(GlDeviceTest, PassesClearTestDepthAndAddUp) {
    static const int tint = Shader::PropertyToID("Tint");
    RenderTexture depth{{.width = 2, .height = 2, .colourFormat = RenderTextureFormat::Depth}};
    Graphics::SetRenderTarget({.colours = {&target}, .depth = &depth});
    Graphics::DrawMesh(material, 1, screen);
    material.SetVector(tint, {3, 0, 0, 0});
    // Both draws lie at the same depth and the first one writes it. The sum 3 + 3 = 6 therefore
    // needs a test that lets equal depth pass, and blending that adds.
    for (int i = 0; i < 2; ++i) {
        Graphics::DrawMesh(material, 3, screen);
    }
    EXPECT_FLOAT_EQ(Red(3), 6);
    Graphics::DrawMesh(material, 1, screen);
    EXPECT_FLOAT_EQ(Red(3), 0);
}

TEST_F(GlDeviceTest, APassThatCannotBeBuiltGivesWayToAPlainerOneAndSaysSoOnce) {
    LogCapture log;
    Graphics::SetRenderTarget(&target);
    // Clearing first makes the 0 below mean that the broken pass drew nothing.
    Graphics::DrawMesh(material, 1, screen);
    for (int i = 0; i < 3; ++i) {
        Graphics::DrawMesh(material, 2, screen);
    }
    EXPECT_FLOAT_EQ(Red(0), 0);
    // Three draws give one error, so the failure is remembered and not tried or told anew with
    // each draw.
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_TRUE(log.Contains("test/picture pass 2"));

    material.SetTexture(Shader::PropertyToID("MainTexture"), FourTexels());
    for (int i = 0; i < 3; ++i) {
        Graphics::DrawMesh(material, 4, screen);
    }
    // Pass 0 stands in with the material's own properties: texel 1 plus a tint that was never set
    // gives 1.
    EXPECT_FLOAT_EQ(Red(0), 1);
    // The log counts on from above: one error for pass 2 and one for pass 4.
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
    EXPECT_TRUE(log.Contains("pass 0 draws instead"));
}

TEST(RecordingDevice, NotesWhatIsDrawnWithWhatInto) {
    RecordingDevice device;
    Graphics::SetDevice(&device);
    Mesh screen, empty;
    MakeScreen(screen);
    Material material{PictureShader};
    RenderTexture target{{}};
    Graphics::SetRenderTarget(&target);
    // The empty mesh leaves no note, so one of the two draws remains. That pass 2 can't be
    // compiled doesn't matter to this device.
    Graphics::DrawMesh(material, 2, empty);
    Graphics::DrawMesh(material, 2, screen);
    // The device is a local variable, so Graphics has to let go of it before the test ends.
    Graphics::SetDevice(nullptr);
    // An assertion that stops the test, because the lines below index the first draw.
    ASSERT_EQ(device.draws.size(), 1u);
    EXPECT_EQ(device.draws[0].pass, 2);
    EXPECT_EQ(device.draws[0].mesh, &screen);
    EXPECT_EQ(device.draws[0].target.colours[0], &target);
}
