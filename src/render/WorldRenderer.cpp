/*
 * Draws a frame of the level from the player's eye. UpdateView places the view and finds what is
 * visible; Render then sets up materials and targets, draws the opaque things, lights and resolves
 * them, and adds the translucent ones and the glow. All passes share one Frame, which SetUpFrame
 * and ChooseTargets must fill before anything is drawn, and one ShownThings, which Render uses as
 * UpdateView left it. PrepareLevel sends the whole level through the same path once, so that what
 * is needed later is ready. A map has to be set before pictures are loaded or a view is placed.
 */
#include "render/WorldRenderer.h"

#include "assets/map/MapReader.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Preparation.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "render/effects/EffectsManager.h"
#include "render/ShaderProperties.h"
#include "render/shaders/EffectShaders.h"
#include "render/world/FloorLight.h"
#include "render/world/GrainTexture.h"
#include "render/world/MaterialSet.h"
#include "render/world/PicturePasses.h"

#include <algorithm>
#include <utility>

using engine::Graphics;
using engine::Texture2D;

// The sets are stored by the number of their style, so DisplayOptions().visualStyle can index them
// directly. The grain never changes, so it is set once here, unlike the light image. The callback
// given to Game() captures this and may be called only while the renderer lives.
WorldRenderer::WorldRenderer() : grainTexture(BuildGrainTexture()) {
    for (int i = 0; i < 2; ++i)
        materialSets[i] = std::make_unique<MaterialSet>(i);
    materialSets[VisualStyle::Rich]->surfaces.SetTexture(ShaderProperty::GrainTexture, grainTexture);
    Game().placeOnScreen = [this](Vector3 point) { return mainView.PlaceOnScreen(point); };
}
// Defined here because the header only declares MaterialSet, and unique_ptr needs the whole type
// to delete it.
WorldRenderer::~WorldRenderer() = default;

void WorldRenderer::SetMap(MapData* map) {
    // What the passes remember belongs to the old map, so they must forget it whenever the map
    // changes.
    frame.map = map;
    shown.Forget();
    models.Forget();
    lights.Forget();
}

// Of what hangs in the air; nothing there is ever quite black.
Vector3 WorldRenderer::LightOnSmoke(Vector3 place) const {
    constexpr float least = 0.12f, most = 1;
    const Vector4 below = frame.map ? LightBelow(*frame.map, place) : Vector4{};
    const Vector3 light{below.x, below.y, below.z};
    // No map, or a reading of exactly zero, gives full white and not the least grey. Other
    // readings are limited by channel: (0.05, 0.5, 1.4) becomes (0.12, 0.5, 1).
    if (light == ZeroVector) return {most, most, most};
    const auto limited = [&](float channel) { return std::clamp(channel, least, most); };
    return {limited(light.x), limited(light.y), limited(light.z)};
}

std::string_view WorldRenderer::GroundBelow(Vector3 place) const {
    constexpr float near = 160;
    return frame.map ? FloorBelow(*frame.map, place, near) : std::string_view();
}

// For a map that nobody has lit.
static std::shared_ptr<Texture2D> FullLight() {
    // One texel is enough, as every place on the map then reads the same value.
    constexpr uint8_t texel[] = {128, 128, 128, 255};
    auto texture = std::make_shared<Texture2D>(1, 1, engine::TextureFormat::RGBA32);
    texture->SetPixelData(texel);
    return texture;
}

void WorldRenderer::LoadLevelPictures(const LevelRecord& level) {
    sky.Load(level, *frame.map);
    frame.view.sky = sky.look;
    // The exchange stores the new name and compares the old one. Loading the same map again
    // therefore renews the sky but keeps the light image, and a map without one is not searched
    // for it twice.
    if (std::exchange(litMap, level.mapName) == level.mapName) return;
    lightImage = MapReader::LightImage(*frame.map, level.mapName);
    if (!lightImage) lightImage = FullLight();
}

// Where the eye's height counts from: the view climbs a stair more slowly than the feet.
static Vector3 SmoothedOrigin(const PlayerMoveState& state) {
    constexpr float stepSeconds = 0.2f;
    Vector3 origin = state.origin;
    // Right after a step the whole height is taken off, and the rest shrinks to nothing within 0.2
    // seconds: for a step of 16, 12 are still missing after 0.05 seconds. A step time ahead of the
    // clock changes nothing.
    const float sinceStep = engine::Time::Now() - state.stepTime;
    if (sinceStep >= 0 && sinceStep < stepSeconds)
        origin.z -= state.stepHeight * (stepSeconds - sinceStep) / stepSeconds;
    return origin;
}

void WorldRenderer::PlaceView(const PlayerCharacter& player, float fraction) {
    constexpr Vector3 eyeInShop{0, 0, -27}, crouchingEyeInShop{0, 0, -9};
    const PlayerRecord& record = player.Record();
    const PlayerViewState& view = record.viewState;
    const EntityRenderSnapshot& before = player.renderSnapshot;

    // Only the kick is blended between the two states. The view angles are taken as they are now,
    // so that turning does not lag behind the player's hand.
    frame.eyeAngles = view.viewAngles + GameMath::LerpAngles(before.kickAngles, view.kickAngles, fraction);
    frame.eye = GameMath::LerpVector(SmoothedOrigin(record.prevMoveState), SmoothedOrigin(view.moveState), fraction) +
                GameMath::LerpVector(before.viewOffset, view.viewOffset, fraction);
    // Added after the blending, so crouching in a shop moves the eye at once.
    if (Level().isShop) frame.eye += Game().crouchActive ? crouchingEyeInShop : eyeInShop;

    mainView.SetViewportSize(engine::Screen::Width(), engine::Screen::Height());
    mainView.SetViewOrigin(frame.eye, frame.eyeAngles);
}

void WorldRenderer::UpdateView(const PlayerCharacter& player, float fraction) {
    PlaceView(player, fraction);
    // Find needs the eye that PlaceView has just set. Models are moved to the time between two
    // steps: at a fraction of 0.5, half a step past levelTime.
    shown.Find(*frame.map, frame.eye);
    models.Update(player, Level().levelTime + fraction * StepSeconds);
}

// The order matters: the style picks the materials, the targets must have their size before
// screenSize is read from them, and PlaceView must aim mainView before CaptureView copies it.
void WorldRenderer::SetUpFrame(const PlayerCharacter& player, float fraction) {
    frame.view.style = DisplayOptions().visualStyle;
    frame.materials = materialSets[frame.view.style].get();
    const auto [width, height] = size.Choose();
    frame.targets.Recreate(width, height, frame.HasGlow());
    PlaceView(player, fraction);

    const auto across = static_cast<float>(frame.targets.Width()), down = static_cast<float>(frame.targets.Height());
    // Taken from the targets and not from the window, whose size PlaceView uses. The last two are
    // the size of one pixel as a share of the picture: for 800 by 600, 1/800 and 1/600.
    frame.view.screenSize = {across, down, 1 / across, 1 / down};
    frame.view.stepFraction = fraction;
    frame.view.CaptureView(mainView);
    frame.materials->surfaces.SetTexture(ShaderProperty::LightImage, lightImage);
    // Every wall reads the grain, and without a graphics card it is dear to blend two of its levels.
    if (Graphics::Device()->IsSoftware()) grainTexture->SetFilterMode(engine::FilterMode::Bilinear);
}

void WorldRenderer::Render(const PlayerCharacter& player, float fraction) {
    if (!Graphics::Device()) return;
    SetUpFrame(player, fraction);
    DrawFrame(player);
    PicturePasses::DrawToScreen(frame, player);
}

// An empty mesh with an empty range puts nothing on the picture, yet takes the material and its
// pass through a real draw call, so that what the first use needs is made ready.
static void DrawNothing(const engine::Material& material, int pass) {
    constexpr engine::IndexRange noPart[] = {{0, 0}};
    Graphics::DrawMesh(material, pass, engine::Mesh(), noPart);
}

// Of what comes into sight later. The first shot of a fight needs many at once, and would be felt if they had to be
// built then.
static void BuildPrograms(int32_t style) {
    using namespace EffectShaders;
    using namespace WorldShaders;
    // Of the surface shaders, only the one for the style in use is built.
    for (const engine::Shader* shader :
         {&particles, &marks, &tracers, &trails, &muzzleFlash, &stream, &pointLight, &spotlight, &heldWeapon,
          &surfaces[style], &opaqueLiquids, &translucentSurfaces, &staticModels, &animatedModels,
          &translucentStaticModels})
        for (const engine::ShaderPass& pass : shader->passes)
            DrawNothing(engine::Material(*shader), pass.number);
}

// Of explosions, of blood and of people who are hurt. Without a graphics card they would take memory from the game.
static void DrawPicturesOfFights(int32_t style) {
    if (Graphics::Device()->IsSoftware()) return;
    engine::Material material(EffectShaders::particles);
    const auto draw = [&](const TexturePair& picture) {
        material.SetTexture(ShaderProperty::MainTexture, picture[style]);
        DrawNothing(material, EffectShaders::SpritePass::Over);
    };
    std::ranges::for_each(Textures().effectTextures.All(), draw);
    // Get returns null past the last outfit, and the first null ends the loop.
    for (int32_t i = 0; const EntityTextureEntry* outfit = Textures().entityTextures.Get(i); ++i)
        std::ranges::for_each(outfit->pairs, draw);
}

// By drawing all of it once for nobody.
void WorldRenderer::PrepareLevel(const PlayerCharacter& player) {
    constexpr Vector3 outside{1e6f, 1e6f, 1e6f};
    if (!Graphics::Device()) return;
    BuildPrograms(DisplayOptions().visualStyle);
    engine::Preparation preparation;
    // A fraction of 1 takes the newest state without blending. SeeAllAround has to follow, because
    // PlaceView in here sets up mainView for the player's eye.
    SetUpFrame(player, 1);
    mainView.SeeAllAround();
    shown.Find(*frame.map, outside, true);
    DrawFrame(player);
    models.PrepareWeapons(player);
    DrawPicturesOfFights(frame.view.style);
    // What was gathered for the preparation must not stay for the first real frame; UpdateView
    // finds anew what is visible.
    shown.Clear();
    preparation.Finish();
}

// Normals and places cost as much as all else that surfaces write. Without a graphics card, each target costs as much
// as all that a surface computes.
void WorldRenderer::ChooseTargets() {
    // Each flag rests on the one before: mirrors need places, and whoever reads places rules out
    // the straight way. Straight means that surfaces write the finished picture themselves, so a
    // software device with glow switched on still takes the longer way.
    frame.hasMirrors = liquids.HasMirrors();
    frame.readsPlaces = frame.hasMirrors || frame.HasOcclusion() || LightPasses::ReadPlaces();
    frame.isStraight =
        Graphics::Device()->IsSoftware() && !frame.readsPlaces && !frame.HasGlow() && !frame.HasFilmTone();
}

void WorldRenderer::DrawFrame(const PlayerCharacter& player) {
    ChooseTargets();
    DrawOpaque(player);
    // On the straight way DrawOpaque has already written to the picture, so there is nothing to
    // light or resolve. Otherwise light and occlusion must be complete before Resolve reads them.
    if (!frame.isStraight) {
        lights.DrawLights();
        if (frame.HasOcclusion()) PicturePasses::DrawOcclusion(frame);
        frame.targets.BindPicture(frame.hasMirrors);
        PicturePasses::Resolve(frame);
    }
    // Bound again without mirrors, as only Resolve takes them. Glow comes last, so that
    // translucent things are already in the picture it works on.
    frame.targets.BindPicture(false);
    DrawTranslucent(player);
    if (frame.HasGlow()) PicturePasses::DrawGlow(frame);
}

void WorldRenderer::DrawOpaque(const PlayerCharacter& player) {
    const char* straight = Frame::HasUsualGamma() ? "STRAIGHT USUAL" : "STRAIGHT";
    frame.isStraight ? frame.targets.BindPicture(false) : frame.targets.BindScene(frame.readsPlaces);
    // Global defines affect all that is drawn until they are changed. They are emptied at the end,
    // or the translucent passes would be drawn with the straight variants too.
    engine::Shader::SetGlobalDefines(frame.isStraight ? straight : "");
    frame.Fill(frame.materials->clear, 0);
    sky.DrawWalls(frame.Begin(frame.materials->sky));
    // Drawn ahead of the models for the reason given below for walls: it is nearest to the eye and
    // covers much of what follows.
    models.DrawHeldWeapon(player);
    // Few of them are behind walls, and the walls behind them then cost little.
    models.DrawOpaque();
    surfaces.DrawBrushModels();
    surfaces.DrawLevel();
    Effects().DrawOpaque(frame.view, frame.isStraight);
    liquids.DrawOpaque();
    sky.DrawBox(frame.Begin(frame.materials->sky), mainView.Origin(), frame.view.style);
    lights.DrawGroundShadows();
    engine::Shader::SetGlobalDefines("");
}

// Models go first because the liquids are told whether any were drawn. Effects learn from
// readsPlaces whether DrawOpaque bound a target with places, and those nearest to the eye, at the
// held weapon, are drawn over all the rest.
void WorldRenderer::DrawTranslucent(const PlayerCharacter& player) {
    const bool hasModels = models.DrawTranslucent();
    liquids.DrawTranslucent(!hasModels);
    Effects().DrawTranslucent(frame.view, frame.readsPlaces);
    Effects().DrawNearest(frame.view, models.PlaceOfHeldWeapon(player));
}
