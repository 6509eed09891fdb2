/*
 * Builds small levels in code, draws them and checks the colours at chosen points or the recorded
 * draw calls. Textures of plain colours are registered by name before a level is loaded, so the
 * colour at a point tells which surface is seen there. The fixture owns the level and reads the
 * picture drawn last, so the order of drawing and reading matters. Tests that count draws put a
 * recorder in place of the graphics device and give the old one back afterwards. Display settings,
 * effects and lights are shared, and tests change them between pictures.
 */
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/EntityTable.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "game/saves/SettingsManager.h"
#include "mapcompiler/MapSource.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "render/WorldRenderer.h"
#include "support/DrawnLevel.h"
#include "support/RecordingDevice.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <span>
#include <thread>

using engine::Texture2D;

namespace {

constexpr Colour Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Yellow{1, 1, 0, 1}, Cyan{0, 1, 1, 1};

// A picture of four fields, given as one sees it: upper left, upper right, lower left, lower right.
void AddPicture(const std::string& name, const std::array<Colour, 4>& fields) {
    constexpr int size = 256;
    std::vector<Colour> texels; // the lowest row first
    // Rows go upwards while the fields are given from the top, so the lower half takes the fields
    // from 2 on. Texel (200, 10) gets 2 + 1, the lower right one.
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            texels.push_back(fields[(y < size / 2 ? 2 : 0) + (x < size / 2 ? 0 : 1)]);
    // The two visual styles look for a picture under different names, so the same texture is
    // registered for both.
    for (const std::string prefix : {"", "style1/"}) {
        auto texture = std::make_shared<Texture2D>(size, size, engine::TextureFormat::RGBAFloat);
        texture->SetPixelData(texels);
        texture->Apply();
        engine::Resources::Add<Texture2D>(prefix + name, texture);
    }
}

void AddPlainPicture(const std::string& name, Colour colour) {
    AddPicture(name, {colour, colour, colour, colour});
}

// A room without a roof under a blue sky: red floor, green wall at the left (map +y) and a sign straight ahead (map
// +x).
MapSource OpenRoom() {
    MapSource source;
    source.AddBox({-256, -256, -16}, {256, 256, 0}, "floor");
    source.AddBox({-256, 240, 0}, {256, 256, 128}, "left");
    source.AddBox({240, -64, 0}, {256, 64, 128}, "sign");
    // The sign must be the box added last, since back() picks it. Fitting its picture to the side
    // puts the corner where the four fields meet at (240, 0, 64), straight ahead of eyes at that
    // height.
    for (SourceSide& side : source.World().brushes.back().sides)
        side.look.fits = true;
    return source;
}

class WorldPicture : public testing::Test {
protected:
    void SetUp() override {
        if (!level.CanDraw()) GTEST_SKIP() << "no OpenGL 4.5 here";
    }
    // Both are shares of the picture, counted from its upper left corner: (0.5, 0.9) is low in the
    // middle.
    Colour At(float x, float y) const { return level.At(x, y); }

    DrawnLevel level{320, 180};
};

// Draws all that a graphics card would, however long it takes here.
class LikeACard : public engine::GraphicsDevice {
public:
    // The member device is set before this body runs, so it holds the former device and not this
    // object. The destructor gives that one back, so the exchange lasts as long as the object.
    LikeACard() { engine::Graphics::SetDevice(this); }
    ~LikeACard() override { engine::Graphics::SetDevice(&device); }

    void SetRenderTarget(const engine::RenderTarget& target) override { device.SetRenderTarget(target); }
    void DrawMesh(const engine::Material& material, int pass, const engine::Mesh& mesh,
                  std::span<const engine::IndexRange> parts) override {
        device.DrawMesh(material, pass, mesh, parts);
    }
    void DrawIndexed(const engine::Material& material, int pass, const engine::GraphicsBuffer& indices,
                     int count) override {
        device.DrawIndexed(material, pass, indices, count);
    }
    // The one answer that isn't passed on: whoever asks takes the way meant for a graphics card,
    // while the former device does the drawing.
    bool IsSoftware() const override { return false; }
    std::vector<float> ReadPixels(const engine::RenderTexture& texture) override { return device.ReadPixels(texture); }

private:
    engine::GraphicsDevice& device = *engine::Graphics::Device();
};

// Bumps as fine as those of painted glass: each texel leans another way.
void AddBumps(const std::string& name) {
    constexpr int size = 256;
    std::vector<Colour> texels;
    RandomNumbers dice(1);
    for (int i = 0; i < size * size; ++i)
        texels.push_back({0.5f + dice.RandomSpread(0.4f), 0.5f + dice.RandomSpread(0.4f), 1, 1});
    auto texture = std::make_shared<Texture2D>(size, size, engine::TextureFormat::RGBAFloat, true);
    texture->SetPixelData(texels);
    texture->Apply();
    engine::Resources::Add<Texture2D>("style1/" + name, texture);
}

// Gives the channels above 0.5 as letters: yellow is "rg", cyan "gb", white "rgb" and a dark
// colour an empty string.
std::string Name(Colour c) {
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
        Settings().applied.display.visualStyle = style;
        level.Load(OpenRoom());
        level.Draw({-100, 0, 64}, {0, 0, 0});
        EXPECT_EQ(Name(At(0.5f, 0.9f)), "r");  // the floor
        EXPECT_EQ(Name(At(0.05f, 0.5f)), "g"); // the left wall
        EXPECT_EQ(Name(At(0.5f, 0.05f)), "b"); // the sky
        // Reads the upper left and upper right fields together. A mirrored picture would give
        // "gr", and one upside down "rggb".
        EXPECT_EQ(Name(At(0.45f, 0.45f)) + Name(At(0.55f, 0.45f)), "rg");
        EXPECT_EQ(Name(At(0.45f, 0.55f)) + Name(At(0.55f, 0.55f)), "rggb"); // yellow and cyan, the sign's lower half
    }
}

// The texels come from a function that notes the thread calling it. By the time PrepareLevel
// returns, another thread must have done so, as the list is then read without a lock.
TEST_F(WorldPicture, IsReadByThreadsBeforeSomebodyArrives) {
    std::vector<std::thread::id> readers;
    constexpr int size = 16;
    const auto read = [&] {
        readers.push_back(std::this_thread::get_id());
        return std::vector<uint8_t>(size * size * 4, 255);
    };
    engine::Resources::Add("style1/textures/floor", Texture2D::MakeLater(size, size, read));
    level.Load(OpenRoom());
    PlayerRecord& record = level.game.Player().Record();
    // PrepareLevel is given just the player, so he must already stand where the picture will be
    // taken. Both move states get the spot, so a blend between them gives it too.
    record.viewState.moveState.origin = record.prevMoveState.origin = {-100, 0, 64};
    Renderer().PrepareLevel(level.game.Player());
    ASSERT_EQ(readers.size(), 1u);
    EXPECT_NE(readers.front(), std::this_thread::get_id());
    level.Draw({-100, 0, 64}, {0, 0, 0});
    EXPECT_EQ(readers.size(), 1u);
    EXPECT_EQ(Name(At(0.5f, 0.9f)), "rgb");
}

TEST_F(WorldPicture, ItsBrightnessAndContrastCanBeChosen) {
    AddPlainPicture("textures/floor", {0.3f, 0.3f, 0.3f, 1});
    level.Load(OpenRoom());
    const auto floor = [&](float brightness, float contrast) {
        DisplaySettings& display = Settings().applied.display;
        display.brightness = brightness;
        display.contrast = contrast;
        level.Draw({-100, 0, 64}, {0, 0, 0});
        return At(0.5f, 0.9f).r;
    };
    const float usual = floor(0, 0);
    EXPECT_NEAR(floor(1, 0), usual + 0.25f, 0.02f);
    EXPECT_NEAR(floor(0, -1), (usual + 0.5f) / 2, 0.02f); // half as far from grey
    // Full contrast stretches the distance from 0.5 by half: 0.5 + 1.5 * (usual - 0.5) is 1.5 *
    // usual - 0.25. So 0.3 becomes 0.2, while 0.1 would fall below zero and is cut off there.
    EXPECT_NEAR(floor(0, 1), std::max(1.5f * usual - 0.25f, 0.0f), 0.02f);
}

TEST_F(WorldPicture, OnlyAHitLeavesItsMiddleClear) {
    AddPlainPicture("textures/floor", {0.6f, 0.6f, 0.6f, 1});
    level.Load(OpenRoom());
    PlayerViewState& shown = level.game.Player().Record().viewState;
    // Divides the same point with a black tint by the one without, so that the light there cancels
    // out. An even tint of alpha 0.5 leaves 0.5. The tint is cleared afterwards, or it would
    // darken the next call's pictures.
    const auto share = [&](Colour& tint, float x, float y) { // of the light that is left
        const auto look = [&](float alpha) {
            tint = {0, 0, 0, alpha};
            level.Draw({0, 0, 100}, {90, 0, 0});
            return At(x, y).g;
        };
        const float usual = look(0), tinted = look(0.5f);
        tint.a = 0;
        return tinted / usual;
    };
    EXPECT_NEAR(share(shown.blend, 0.5f, 0.5f), 0.5f, 0.02f);
    EXPECT_NEAR(share(shown.blend, 0.05f, 0.05f), 0.5f, 0.02f);
    EXPECT_GT(share(shown.hurtBlend, 0.5f, 0.5f), 0.85f);
    EXPECT_LT(share(shown.hurtBlend, 0.05f, 0.05f), 0.5f);
}

TEST_F(WorldPicture, WallsOfSkyHideWhatStandsBehindThem) {
    AddPlainPicture("textures/sign", Red);
    AddPlainPicture("sky/day_all", Blue);
    level.Load(OpenRoom());
    // The wall of sky is flat, at x 200 from y -30 to 30. It stands 40 units before the sign and
    // covers the middle, where red would be seen otherwise.
    constexpr std::string_view world = R"({ "classname" "world_entity" "sky_walls" "200 -30 0 200 30 128" })";
    World().SpawnMapEntities(std::as_bytes(std::span(world)));
    Renderer().LoadLevelPictures(Level());
    level.Draw({-100, 0, 64}, {0, 0, 0});
    EXPECT_EQ(Name(At(0.5f, 0.45f)), "b");
}

TEST_F(WorldPicture, ThingsCastShadows) {
    for (const char* name : {"textures/floor", "textures/left", "textures/sign"})
        AddPlainPicture(name, {0.3f, 0.3f, 0.3f, 1});
    MapSource room = OpenRoom();
    room.AddBox({0, -40, 30}, {80, 40, 34}, "left"); // a board above the floor
    level.Load(room);
    // Eyes at height 20 look in below the board, whose underside is at 30, and see the floor
    // beneath it.
    const auto underBoard = [&](bool hasShadows) {
        Settings().applied.display.shadows = hasShadows;
        level.Draw({-100, 0, 20}, {0, 0, 0});
        return level.At(0.5f, 0.6f).r;
    };
    const float dim = underBoard(true);
    // The light hangs 56 above the board's top and 90 above the floor, so the 40 units to the
    // board's edge become about 64 down there. The shadow reaches from about x -24 to 104.
    Effects().lights.AddFadingLight({40, 0, 90}, {6, 6, 6}, 200, 1);
    EXPECT_NEAR(underBoard(true), dim, 0.02f);
    // Taken from the picture that underBoard(true) has just drawn, at a point nearer to the eyes
    // than the shadow.
    const float besideBoard = level.At(0.5f, 0.95f).r;
    EXPECT_GT(besideBoard, dim * 1.1f);
    EXPECT_GT(underBoard(false), dim * 1.1f);
    EXPECT_NEAR(level.At(0.5f, 0.95f).r, besideBoard, 0.01f);

    Effects().lights.Clear();
    Entity& lamp = level.game.Player();
    lamp.isPlayer = false; // he carries his lamp before his body, as others do
    // The lamp hangs above the board and points straight down. The render snapshot gets the same
    // place and angles, so either source gives the same lamp.
    lamp.position = lamp.renderSnapshot.origin = {40, 0, 120};
    lamp.eulerAngles = lamp.renderSnapshot.angles = {90, 0, 0};
    Effects().lights.AddCarriedLamp(lamp);
    lamp.isPlayer = true;
    EXPECT_NEAR(underBoard(true), dim, 0.02f);
    EXPECT_GT(underBoard(false), dim * 1.1f);
}

TEST_F(WorldPicture, EffectsShowWhereTheyHappen) {
    // The sign's spot is one unit before its face at x 240, and inAir lies on the line from the
    // eyes to it. What happens at either is seen in the middle of the picture.
    constexpr Vector3 sign{239, 0, 64}, toRoom{-1, 0, 0}, inAir{120, 0, 64}, up{0, 0, 1};
    struct Row {
        const char* what;
        EffectEvent event;
        int steps = 1; // until it is seen best
    };
    const Row rows[] = {
        {"blood in the air", Effect::Blood{inAir, toRoom, 60}, 2},
        {"blood on a wall", Effect::Mark{MarkOf::Blood, sign, toRoom, 40}},
        {"a bullet mark", Effect::Mark{MarkOf::Bullet, sign, toRoom}},
        {"a ripple", Effect::Mark{MarkOf::Water, sign, toRoom, 40}},
        {"sparks", Effect::Sparks{inAir, up}, 2},
        {"smoke", Effect::RisingSmoke{inAir, 40, 10}, 100},
        {"fire", Effect::Flame{inAir, 30, 0.2f}, 10},
        {"an explosion", Effect::Explosion{Blast::Rocket, inAir, up, 20}, 10},
        {"rain", Effect::Rain{inAir + up * 60, {20, 20, 0}, 1000}, 10},
        {"a shot's way", Effect::Tracer{inAir - up * 40, inAir + up * 40, {1, 1, 1}, 1, 20, TracerLook::Line}},
    };
    AddPlainPicture("textures/sign", {0.2f, 0.2f, 0.2f, 1});
    level.Load(OpenRoom());
    LevelEffectState effects;
    for (const Row& row : rows) {
        effects = {};
        PictureRandom() = RandomNumbers(1); // the same drops and sparks each time
        // Each row starts from an emptied state and without what the row before left behind. The
        // state is a local variable, so the effects must be unbound from it before the test ends,
        // as its last line does.
        Effects().BindLevelState(&effects);
        Effects().ResetTransient();
        const auto draw = [&] {
            Effects().BuildMeshes(0);
            level.Draw({-100, 0, 64}, {0, 0, 0});
        };
        draw();
        const Colour centre = At(0.5f, 0.5f), corner = At(0.05f, 0.05f);
        PictureRandom() = RandomNumbers(1); // or smoke would sometimes drift out of the middle
        Effects().HandleEvent(row.event);
        for (int i = 0; i < row.steps; ++i)
            Effects().Update(level.game.Player(), 1 / 60.0f);
        draw();
        // Adds up the differences of three channels: 0.01 in each makes 0.03, which passes the
        // limit of 0.02.
        const auto change = [](Colour a, Colour b) {
            return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
        };
        EXPECT_GT(change(At(0.5f, 0.5f), centre), 0.02f) << row.what;
        // The corner must stay as it was, or an effect that tinted the whole picture would pass
        // too.
        EXPECT_LT(change(At(0.05f, 0.05f), corner), 0.01f) << row.what;
    }
    Effects().BindLevelState(nullptr);
}

// Without a graphics card, frames that nothing else reads are drawn into the picture at once.
TEST_F(WorldPicture, AQuickerWayShowsTheSamePicture) {
    if (!engine::Graphics::Device()->IsSoftware()) GTEST_SKIP() << "a graphics card draws all frames alike";
    // A gamma curve leaves 0 and 1 where they are, so tones between them, such as 0.3, are needed
    // to show whether both ways apply it alike.
    AddPicture("textures/floor", {Red, {0.1f, 0.2f, 0.3f, 1}, Yellow, {0.5f, 0.4f, 0.3f, 1}});
    AddPicture("textures/sign", {Red, Green, {0.3f, 0.3f, 0.3f, 1}, Cyan});
    level.Load(OpenRoom());
    LevelEffectState effects;
    Effects().BindLevelState(&effects);
    Effects().HandleEvent(Effect::Mark{MarkOf::Blood, {239, 0, 64}, {-1, 0, 0}, 40});
    Effects().BuildMeshes(0);
    DisplaySettings& display = Settings().applied.display;
    // Switched off so that nothing needs the frame afterwards, which is the condition for the
    // quicker way.
    display.glow = display.paneRefraction = display.waterRefraction = false;
    display.cornerShading = 0;
    for (const float gamma : {0.6f, 0.9f}) {
        display.gamma = gamma;
        level.Draw({-100, 0, 64}, {0, 0, 0});
        const engine::Picture quick = level.TakePicture();
        // This light is the one difference between the two pictures: the first is drawn the quick
        // way, the second the whole way.
        Effects().lights.AddFadingLight({0, 0, 5000}, {1, 1, 1}, 10, 1); // lights nothing here, but has to be asked
        level.Draw({-100, 0, 64}, {0, 0, 0});
        const engine::Picture whole = level.TakePicture();
        Effects().lights.Clear();
        int others = 0;
        for (size_t i = 0; i < whole.texels.size(); ++i)
            others += std::abs(whole.texels[i] - quick.texels[i]) > 3;
        EXPECT_LE(others, 20) << "a rounded edge may look a little different; gamma " << gamma;
    }
    Effects().BindLevelState(nullptr);
}

TEST_F(WorldPicture, WaterMirrorsWhatStandsBehindItAndTheSky) {
    // With dark surroundings, the sign is the one green thing and the sky the one blue, so a gain
    // of either colour in the water comes from them.
    for (const char* name : {"textures/floor", "textures/left", "textures/water"})
        AddPlainPicture(name, {0.1f, 0.1f, 0.1f, 1});
    AddPlainPicture("textures/sign", Green);
    AddPlainPicture("sky/day_all", Blue);
    MapSource room = OpenRoom();
    room.World().brushes.push_back(SourceBrush::Box(
        {-200, -200, 0}, {240, 200, 8}, {"water", SurfaceFlag::Waves | SurfaceFlag::Translucent}, ContentFlag::Water));
    level.Load(room);
    const auto draw = [&](bool hasMirror) {
        Settings().applied.display.waterRefraction = hasMirror;
        level.Draw({-150, 0, 40}, {0, 0, 0});
        return std::pair{At(0.5f, 0.58f).g, At(0.8f, 0.65f).b}; // before the sign and beside it
    };
    const auto [plainGreen, plainBlue] = draw(false);
    const auto [green, blue] = draw(true);
    EXPECT_GT(green, plainGreen + 0.1f);
    EXPECT_GT(blue, plainBlue + 0.1f);
}

TEST_F(WorldPicture, OneSeesClearlyThroughGlass) {
    AddPlainPicture("textures/floor", {0.1f, 0.1f, 0.1f, 1});
    AddPlainPicture("textures/water", Blue);
    AddPlainPicture("textures/glass/pane", {1, 1, 1, 0.1f});
    AddBumps("textures/glass/pane_distort");
    AddPicture("textures/sign", {Red, Green, Red, Green});
    MapSource room = OpenRoom();
    room.World().brushes.push_back(SourceBrush::Box(
        {0, -200, 0}, {230, 200, 8}, {"water", SurfaceFlag::Waves | SurfaceFlag::Translucent}, ContentFlag::Water));
    room.World().brushes.push_back(SourceBrush::Box({-42, -200, 0}, {-40, 200, 128},
                                                    {"glass/pane", SurfaceFlag::Glass | SurfaceFlag::Translucent},
                                                    ContentFlag::Window));
    // Lives to the end of the test, so the defaults, the loading and the drawing meet a device
    // that doesn't call itself software.
    const LikeACard card;
    Settings().ResetDisplayDefaults();
    // The defaults are written to the pending settings while drawing goes by the applied ones,
    // hence the copy. Without refraction the bumps would prove nothing, so that is made sure next.
    Settings().applied.display = Settings().pending.display;
    ASSERT_TRUE(Settings().applied.display.paneRefraction);
    level.Load(room);
    level.Draw({-100, 0, 64}, {0, 0, 0});
    // Follows the upright seam between red and green, 0.04 of the width to either side. Bumps that
    // bent the view too far would bring the wrong colour to one of these points.
    for (float y = 0.4f; y < 0.55f; y += 0.01f)
        EXPECT_EQ(Name(At(0.46f, y)) + Name(At(0.54f, y)), "rg") << y;
    const Colour water = At(0.9f, 0.75f);
    EXPECT_GT(water.b, 2 * water.r);
}

TEST_F(WorldPicture, LightsBrightenWhatTheyReach) {
    for (const char* name : {"textures/floor", "textures/left", "textures/sign"})
        AddPlainPicture(name, {0.3f, 0.3f, 0.3f, 1});
    level.Load(OpenRoom());
    const auto draw = [&] { level.Draw({-100, 0, 64}, {0, 0, 0}); };
    draw();
    const Colour dimFloor = At(0.5f, 0.9f), dimSign = At(0.5f, 0.5f);

    DynamicLightLayer& lights = Effects().lights;
    // The light reaches 100 units and the sign's face is 240 away, so the floor brightens and the
    // sign doesn't.
    lights.AddFadingLight({0, 0, 30}, {2, 2, 2}, 100, 1);
    draw();
    EXPECT_GT(At(0.5f, 0.9f).r, dimFloor.r * 1.1f);
    EXPECT_NEAR(At(0.5f, 0.5f).r, dimSign.r, 0.01f);

    lights.Clear();
    lights.AddCarriedLamp(level.game.Player());
    draw();
    EXPECT_GT(At(0.5f, 0.5f).r, dimSign.r * 1.1f);
    // The lamp shines forwards, so the floor at the far left stays as dim as its middle was
    // without lights.
    EXPECT_NEAR(At(0.05f, 0.9f).r, dimFloor.r, 0.01f);
}

// Two rooms in which one sees from end to end, a door between them, and a block in the farther one.
TEST_F(WorldPicture, NothingBehindAClosedDoorIsDrawn) {
    // A box has 6 sides of 2 triangles with 3 indices each, which makes 36.
    constexpr int door = 3, boxIndices = 36;
    MapSource source;
    source.AddRoom({-256, -128, 0}, {256, 128, 128}, "wall");
    for (float y : {-128.0f, 32.0f})
        source.AddBox({-8, y, 0}, {8, y + 96, 128}, "wall");
    SourceBrush opening = SourceBrush::Box({-8, -32, 0}, {8, 32, 128}, {"wall"}, 0);
    opening.portal = door;
    source.World().brushes.push_back(opening);
    // Runs once the door's brush has been added, so that the door divides the sight like the
    // walls. The block comes later as an entity of its own and is left out.
    for (SourceBrush& brush : source.World().brushes)
        brush.dividesSight = true;
    SourceEntity& block = source.AddEntity("block", {});
    block.brushes.push_back(SourceBrush::Box({100, -20, 0}, {140, 20, 40}, {"block"}));
    level.Load(source);

    EntityTable& table = Entities();
    table.count = 3;
    Entity& thing = table.Place(2, std::make_unique<Entity>("block"));
    thing.collisionKind = CollisionKind::Brush;
    SetBrushModel(thing, "*1");
    Collision().LinkEntity(thing);

    // Sets the door, draws into a recorder and counts the indices, with the block's known by the
    // address of their mesh. The former device is put back before the recorder goes out of scope.
    const auto countIndices = [&](bool isOpen) {
        Collision().Visibility().SetPortalOpen(door, isOpen);
        RecordingDevice record;
        engine::GraphicsDevice* device = engine::Graphics::Device();
        engine::Graphics::SetDevice(&record);
        level.Draw({-200, 0, 64}, {0, 0, 0});
        engine::Graphics::SetDevice(device);
        int thingIndices = 0, allIndices = 0;
        for (const RecordingDevice::Draw& draw : record.draws) {
            allIndices += draw.indexCount;
            for (const auto& batch : thing.model.entry->surfaceBatches)
                if (draw.mesh == &batch->mesh) thingIndices += draw.indexCount;
        }
        return std::pair{thingIndices, allIndices};
    };
    // The first round runs without the light; its end switches shadows on and adds the light for
    // the second.
    for (const bool hasShadows : {false, true}) {
        const auto [hiddenThing, closed] = countIndices(false);
        const auto [thingSeen, open] = countIndices(true);
        EXPECT_EQ(hiddenThing, 0);
        // With shadows the block is drawn for the picture and again for the light, which makes 72
        // indices instead of 36.
        EXPECT_GE(thingSeen, hasShadows ? 2 * boxIndices : boxIndices);
        // What the open door adds besides the block: three faces of 6 indices are 18, or 36 if
        // drawn for shadows too.
        EXPECT_GE(open - closed - thingSeen, 3 * 6 * (hasShadows ? 2 : 1)) << "floor, ceiling and wall of that room";
        Settings().applied.display.shadows = true;
        // The light stands on the eyes' side and reaches 400 units, past the far wall 356 away, so
        // the closed door has to stop it as well.
        Effects().lights.AddFadingLight({-100, 0, 60}, {1, 1, 1}, 400, 1);
    }
}

// Two blocks in a room, each with a pool beside it.
TEST_F(WorldPicture, WhatIsNearIsDrawnFirstAndAllWaterInOneGo) {
    MapSource source;
    source.AddRoom({-256, -256, 0}, {256, 256, 128}, "wall");
    for (const auto& [name, x] : {std::pair{"west", -100.0f}, {"east", 100.0f}}) {
        source.AddBox({x - 10, -20, 0}, {x + 10, 20, 40}, name);
        source.World().brushes.push_back(SourceBrush::Box({x - 20, 40, 0}, {x + 20, 80, 8},
                                                          {"water", SurfaceFlag::Waves | SurfaceFlag::Translucent},
                                                          ContentFlag::Water));
    }
    level.Load(source);
    // Looks once from the west and once from the east, so the order has to turn with the eyes and
    // can't come from the map.
    for (const auto& [x, yaw, order] : {std::tuple{-200.0f, 0.0f, "west east "}, {200.0f, 180.0f, "east west "}}) {
        RecordingDevice record;
        engine::GraphicsDevice* device = engine::Graphics::Device();
        engine::Graphics::SetDevice(&record);
        level.Draw({x, 0, 64}, {0, yaw, 0});
        engine::Graphics::SetDevice(device);
        std::string blocks;
        int waterDraws = 0;
        const MapData& map = *Collision().Map();
        for (const RecordingDevice::Draw& draw : record.draws) {
            // The mesh's address tells which batch was drawn. Names are strung together in drawing
            // order, so a block drawn twice would show as well.
            for (const auto& batch : map.surfaceBatches)
                if (const std::string& name = Textures().surfaceTextures.Get(batch->textureIndex).name;
                    draw.mesh == &batch->mesh && name != "wall")
                    blocks += name + " ";
            // Counts a draw once, however many water faces share its mesh. Faces without an
            // ordered mesh are ruled out first, or they would match a draw that has none.
            waterDraws += std::ranges::any_of(map.faces, [&](const MapFace& face) {
                return face.orderedMesh && face.orderedMesh.get() == draw.mesh;
            });
        }
        EXPECT_EQ(blocks, order);
        EXPECT_EQ(waterDraws, 1);
    }
}
