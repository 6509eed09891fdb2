#include "assets/TextureManager.h"
#include "engine/Camera.h"
#include "engine/drawing/gl/GlDevice.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Texture2D.h"
#include "engine/GameObject.h"
#include "engine/Host.h"
#include "engine/Resources.h"
#include "engine/Screen.h"
#include "game/GameRoot.h"
#include "game/Services.h"
#include "mapcompiler/MapCompiler.h"
#include "persistence/SettingsManager.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "render/WorldRenderer.h"
#include "support/TestGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapData.h"
#include "world/map/MapReader.h"

#include <gtest/gtest.h>

using engine::Texture2D;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Yellow{1, 1, 0, 1}, Cyan{0, 1, 1, 1};

// A picture of four fields, given as one sees it: upper left, upper right, lower left, lower right.
void AddPicture(const std::string& name, const std::array<Color, 4>& fields) {
    constexpr int Size = 256;
    std::vector<Color> texels; // the lowest row first
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) texels.push_back(fields[(y < Size / 2 ? 2 : 0) + (x < Size / 2 ? 0 : 1)]);
    for (const std::string prefix : {"", "style1/"}) {
        auto texture = std::make_shared<Texture2D>(Size, Size, engine::TextureFormat::RGBAFloat);
        texture->SetPixelData(texels);
        texture->Apply();
        engine::Resources::Add<Texture2D>(prefix + name, texture);
    }
}

void AddPlainPicture(const std::string& name, Color colour) {
    AddPicture(name, {colour, colour, colour, colour});
}

// A room without a roof under a blue sky: red floor, green wall at the left (map +y) and a sign straight ahead (map +x).
MapSource OpenRoom() {
    MapSource source;
    source.AddBox({-256, -256, -16}, {256, 256, 0}, "floor");
    source.AddBox({-256, 240, 0}, {256, 256, 128}, "left");
    source.AddBox({240, -64, 0}, {256, 64, 128}, "sign");
    for (SourceSide& side : source.World().brushes.back().sides) side.look.fits = true;
    return source;
}

class WorldPicture : public testing::Test {
protected:
    WorldPicture() : game("test") {}

    void SetUp() override {
        device = engine::GlDevice::Open(nullptr);
        if (!device) GTEST_SKIP() << "no OpenGL 4.5 here";
    }

    void Load(const MapSource& source) {
        MapReader::Read(CompileMap(source, MapShape::Open), map);
        for (MapTexInfo& info : map.texInfos)
            info.textureId = Textures().surfaceTextures.ResolveMapTexture(info.name, info.flags, info.contents);
        Collision().AttachMap(&map);
        Renderer().SetMap(&map);
        WorldRenderer::BuildLevelMeshes(map);
        Renderer().LoadSkyTextures("test", "day", false, {}, 0);
    }

    void Draw(Vector3 eye, Vector3 angles) {
        engine::Screen::SetResolution(target.Width(), target.Height(), engine::FullScreenMode::Windowed);
        PlayerClient& client = game.Player().Client();
        client.viewState.moveState.origin = client.prevMoveState.origin = eye;
        client.viewState.viewAngles = angles;
        engine::Camera& camera = engine::GameObject::Create("camera").AddComponent<engine::Camera>();
        camera.targetTexture = &target;
        Renderer().UpdateView(game.Player(), camera, 1);
        Renderer().Render(game.Player(), camera, 1);
        texels = device->ReadPixels(target);
    }

    // x and y from 0 to 1, from the upper left corner.
    Color At(float x, float y) const {
        const size_t texel = static_cast<size_t>(y * target.Height()) * target.Width() + static_cast<size_t>(x * target.Width());
        return {texels[texel * 4], texels[texel * 4 + 1], texels[texel * 4 + 2], 1};
    }
    void Save(const std::string& path) const {
        engine::Picture picture{target.Width(), target.Height(), {}};
        for (float value : texels) picture.texels.push_back(static_cast<uint8_t>(value * 255));
        picture.Save(path);
    }

    engine::Host host;
    TestGame game;
    std::unique_ptr<engine::GlDevice> device;
    MapData map;
    engine::RenderTexture target{{.width = 320, .height = 180}};
    std::vector<float> texels;
};

std::string Name(Color c) {
    return std::string(c.r > 0.5f ? "r" : "") + (c.g > 0.5f ? "g" : "") + (c.b > 0.5f ? "b" : "");
}

} // namespace

TEST_F(WorldPicture, ShowsEverythingWhereItIs) {
    AddPlainPicture("textures/floor", Red);
    AddPlainPicture("textures/left", Green);
    AddPicture("textures/sign", {Red, Green, Yellow, Cyan});
    for (const char* side : {"_north", "_south", "_west", "_east", "_up", "_down"})
        AddPlainPicture(std::string("sky/day") + side, Blue);
    for (int style : {0, 1}) {
        Settings().applied.display.renderStyle = style;
        Load(OpenRoom());
        Draw({-100, 0, 64}, {0, 0, 0});
        EXPECT_EQ(Name(At(0.5f, 0.9f)), "r");  // the floor
        EXPECT_EQ(Name(At(0.05f, 0.5f)), "g"); // the left wall
        EXPECT_EQ(Name(At(0.5f, 0.05f)), "b"); // the sky
        EXPECT_EQ(Name(At(0.45f, 0.45f)) + Name(At(0.55f, 0.45f)), "rg");
        EXPECT_EQ(Name(At(0.45f, 0.55f)) + Name(At(0.55f, 0.55f)), "rggb"); // yellow and cyan, the sign's lower half
    }
}

TEST_F(WorldPicture, LightsBrightenWhatTheyReach) {
    for (const char* name : {"textures/floor", "textures/left", "textures/sign"})
        AddPlainPicture(name, {0.3f, 0.3f, 0.3f, 1});
    Load(OpenRoom());
    const auto draw = [&] { Draw({-100, 0, 64}, {0, 0, 0}); };
    draw();
    const Color dimFloor = At(0.5f, 0.9f), dimSign = At(0.5f, 0.5f);

    DynamicLightLayer& lights = Effects().lights;
    lights.AddPointLight({0, 0, 30}, {2, 2, 2}, 100, 1);
    draw();
    EXPECT_GT(At(0.5f, 0.9f).r, dimFloor.r * 1.1f);
    EXPECT_FLOAT_EQ(At(0.5f, 0.5f).r, dimSign.r);

    lights.Clear();
    lights.AddSpotlight(game.Player());
    draw();
    EXPECT_GT(At(0.5f, 0.5f).r, dimSign.r * 1.1f);
    EXPECT_FLOAT_EQ(At(0.05f, 0.9f).r, dimFloor.r);
}
