/*
 * Draws a frame of the world into targets of its own and from there onto the screen. Render sets
 * the frame up, draws it and composites it, in that order; PrepareLevel goes through the same
 * drawing but never composites. DrawFrame first settles hasMirrors, readsPlaces and isStraight,
 * which decide whether opaque things go through the scene targets and Resolve or into the picture
 * at once. Translucent things follow on the finished picture in either case, and glow comes last.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Preparation.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "render/effects/EffectsManager.h"
#include "render/post/BlurEffect.h"
#include "render/ShaderProperties.h"
#include "render/world/MaterialSet.h"
#include "render/WorldRenderer.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <utility>

using engine::Graphics;
using engine::Material;
using namespace WorldShaders;

// What the parts of a frame are drawn with, and in which order.

// Without a graphics card, large pictures take too long: while frames stay slow, the world is drawn smaller and
// enlarged, until they have been quick for some seconds.
void WorldRenderer::ChooseSize() {
    // Frames between 20 and 40 ms are neither slow nor quick and set both counts back to 0.
    constexpr float slowFrame = 1.0f / 25, quickFrame = slowFrame / 2, smallest = 0.5f;
    // Going back from 0.75 to 1 makes 1.78 times as many pixels. If time grows with them, a frame
    // of just under 20 ms stays under 36, short of the 40 that count as slow.
    constexpr float change = 0.75f;                  // of both lengths: a quick frame doesn't become a slow one by it
    constexpr int patience = 20, longPatience = 250; // frames
    const float seconds = engine::Time::UnscaledDeltaTime();
    slowFrames = seconds > slowFrame ? slowFrames + 1 : 0;
    quickFrames = seconds < quickFrame ? quickFrames + 1 : 0;
    if (Graphics::Device()->IsSoftware()) {
        // Goes down by way of 0.75 and 0.5625 to 0.5, where it stays, with 20 slow frames in a row
        // before each step.
        if (slowFrames == patience) sizeShare = std::max(sizeShare * change, smallest);
        if (quickFrames == longPatience) sizeShare = std::min(sizeShare / change, 1.0f);
        // Starts the count anew after a step, so that the next one has to be earned as well.
        slowFrames %= patience;
        quickFrames %= longPatience;
    }
    const std::pair size{engine::Screen::Width(), engine::Screen::Height()};
    // A new screen size says nothing about how fast frames will be, so it begins at full size
    // again.
    if (std::exchange(screenSize, size) != size) sizeShare = 1;
    const auto share = [this](int length) { return static_cast<int>(static_cast<float>(length) * sizeShare); };
    targets.Recreate(share(size.first), share(size.second), HasGlow());
}

void WorldRenderer::SetUpFrame(const Character& player, float fraction) {
    style = DisplayOptions().visualStyle;
    materials = materialSets[style].get();
    ChooseSize();
    PlaceView(player, fraction);

    const auto width = static_cast<float>(targets.Width()), height = static_cast<float>(targets.Height());
    // These are the lengths of the targets, which ChooseSize may have made smaller than the
    // screen, so it has to run first. The last two are the size of one pixel.
    viewParams.screenSize = {width, height, 1 / width, 1 / height};
    viewParams.stepFraction = fraction;
    viewParams.skyPanorama = sky.panorama[style];
    viewParams.CaptureView(mainView);
    materials->surfaces.SetTexture(ShaderProperty::LightImage, lightImage);
    // Every wall reads the grain, and without a graphics card it is dear to blend two of its levels.
    if (Graphics::Device()->IsSoftware()) grainTexture->SetFilterMode(engine::FilterMode::Bilinear);
}

void WorldRenderer::Render(const Character& player, float fraction) {
    // Without a device there is nothing to draw with, and the frame is left out altogether.
    if (!Graphics::Device()) return;
    SetUpFrame(player, fraction);
    DrawFrame(player);
    Composite(player);
}

// By drawing all of it once for nobody.
void WorldRenderer::PrepareLevel(const Character& player) {
    constexpr Vector3 outside{1e6f, 1e6f, 1e6f};
    if (!Graphics::Device()) return;
    // Has to exist before the first draw and is finished after the last, so that it spans all of
    // them.
    engine::Preparation preparation;
    SetUpFrame(player, 1);
    // Lists left from an earlier frame would otherwise be drawn along with those made here.
    ResetFrameLists();
    mainView.SeeAllAround();
    visibleSet.LookFrom(*map, outside);
    ListEntities();
    ListFaces();
    DrawFrame(player);
    // What was listed for nobody must not show up in the next real frame.
    ResetFrameLists();
    preparation.Finish();
}

// Normals and places cost as much as all else that surfaces write.
bool WorldRenderer::ReadsPlaces() const {
    const DynamicLightLayer& lights = Effects().lights;
    // Any single light of the three kinds is enough, since lights are drawn from the normals and
    // places.
    const bool hasLights =
        !lights.MovingLights().empty() || !lights.FadingLights().empty() || !lights.CarriedLamps().empty();
    // hasMirrors must already belong to this frame. Flat shadows do without the places, so they
    // don't count here.
    return hasLights || HasOcclusion() || hasMirrors || (DisplayOptions().shadows && !HasFlatShadows());
}

// Whether water or a pane bends or mirrors what the picture shows. A beam of light doesn't.
bool WorldRenderer::Refracts(const MapFace& face) const {
    const DisplaySettings& options = DisplayOptions();
    if (style == VisualStyle::Plain) return false;
    // Only the low four bits are compared with the kinds; whatever else mode holds is masked off.
    switch (Textures().surfaceTextures.Get(face.textureIndex).mode & 0xF) {
    case SurfaceMode::Water: return options.waterRefraction;
    case SurfaceMode::Lava: return true;
    case SurfaceMode::Pane: return options.paneRefraction && (face.flags & SurfaceFlag::Glass);
    default: return false;
    }
}

bool WorldRenderer::HasMirrors() const {
    const auto refracts = [this](const MapFace& face) {
        // Faces without an ordered mesh are passed over, as DrawAlike draws from that mesh.
        return face.orderedMesh && (face.flags & SurfaceFlag::Translucent) && Refracts(face);
    };
    const auto hasRefractingFace = [&](const Entity* entity) {
        // The count spares a walk over all faces of a model that has no translucent one.
        if (entity->model.entry->translucentFaceCount == 0) return false;
        const MapModel& model = map->models[entity->model.index];
        // The end is reached by adding to a pointer, because indexing one past the last face of
        // the map would be out of bounds.
        return std::any_of(&map->faces[model.firstFace], &map->faces[model.firstFace] + model.faceCount, refracts);
    };
    return std::ranges::any_of(translucentFaces, [&](const MapFace* face) { return refracts(*face); }) ||
           std::ranges::any_of(opaque[DrawKind::Brushes], hasRefractingFace);
}

// True as long as the gamma equals that of freshly made settings, which lets cheaper shader
// variants be chosen.
static bool HasUsualGamma() {
    return DisplayOptions().gamma == DisplaySettings{}.gamma;
}

// Without a graphics card, each target costs as much as all that a surface computes.
bool WorldRenderer::CanDrawStraight() const {
    // Corner shading needs no test of its own: ReadsPlaces already answers true when it is on.
    return Graphics::Device()->IsSoftware() && !readsPlaces && !HasGlow() && !HasFilmTone();
}

void WorldRenderer::DrawFrame(const Character& player) {
    // These three build on each other: ReadsPlaces looks at hasMirrors, and CanDrawStraight looks
    // at readsPlaces. In another order they would use the values of the frame before.
    hasMirrors = HasMirrors();
    readsPlaces = ReadsPlaces();
    isStraight = CanDrawStraight();
    isStraight ? targets.BindPicture(false) : targets.BindScene(readsPlaces);
    // The defines hold for every shader until they are cleared below, so they cover exactly the
    // opaque part of the frame.
    engine::Shader::SetGlobalDefines(!isStraight ? "" : HasUsualGamma() ? "STRAIGHT USUAL" : "STRAIGHT");
    Graphics::DrawMesh(materials->clear, 0, *fullScreenQuad);
    sky.DrawWalls(BeginPass(materials->sky));
    DrawHeldWeapon(player);
    // Few of them are behind walls, and the walls behind them then cost little.
    DrawOpaqueModels();
    DrawBrushModels();
    DrawWorldSurfaces();
    Effects().DrawOpaque(viewParams, style, isStraight);
    if (!opaqueLiquidFaces.empty()) DrawOpaqueLiquids(BeginPass(materials->opaqueLiquids), opaqueLiquidFaces);
    DrawOpaqueLiquidBrushes();
    sky.DrawBox(BeginPass(materials->sky), mainView.Origin(), style);
    DrawGroundShadows();
    // What follows isn't part of the straight drawing and must not pick up its variants.
    engine::Shader::SetGlobalDefines("");
    // When drawn straight, the picture already holds the opaque world. There are no lights or
    // corner shading to add then, or CanDrawStraight would have refused.
    if (!isStraight) {
        DrawDynamicLights();
        if (HasOcclusion()) DrawOcclusion();
        targets.BindPicture(hasMirrors);
        Resolve();
        // Tells DrawTranslucentFaces that glass can use the copy as it is. The straight way needs
        // no copy, since anything that refracts sets readsPlaces and so rules it out.
        isCopyWhole = true;
    }
    targets.BindPicture(false);
    DrawTranslucentModels();
    if (!translucentFaces.empty()) DrawTranslucentFaces(BeginPass(materials->translucentSurfaces), translucentFaces);
    DrawTranslucentBrushModels();
    Effects().DrawTranslucent(viewParams, style, readsPlaces);
    Effects().DrawNearest(viewParams, style, PlaceOfHeldWeapon(player));
    // Comes after everything else, so that bright effects and translucent things glow too.
    if (HasGlow()) DrawGlow();
}

// The setting is a level: 0 is off, 1 is coarse and any other value is fine, as DrawOcclusion
// reads it.
bool WorldRenderer::HasOcclusion() const {
    return style == VisualStyle::Rich && DisplayOptions().cornerShading != 0;
}

bool WorldRenderer::HasGlow() const {
    return style == VisualStyle::Rich && DisplayOptions().glow;
}

bool WorldRenderer::HasFilmTone() const {
    return style == VisualStyle::Rich && DisplayOptions().filmTone;
}

// Call it before drawing map geometry with a material. Map geometry needs no placing of its own,
// so the model matrix is set to the default one.
Material& WorldRenderer::BeginPass(Material& material) const {
    viewParams.ApplyToMaterial(material);
    material.SetMatrix(ShaderProperty::ModelMatrix, {});
    return material;
}

void WorldRenderer::DrawWorldSurfaces() {
    Material& material = BeginPass(materials->surfaces);
    // The plain style takes the glowing pass whether or not glow is on; the others take it only
    // with glow.
    const int pass = style == VisualStyle::Plain || HasGlow() ? SurfacePass::Glowing : SurfacePass::Usual;
    DrawBatches(material, map->surfaceBatches, pass);
    DrawBatches(material, map->cutoutBatches, pass + SurfacePass::Cutout);
}

void WorldRenderer::DrawBatches(Material& material, const std::vector<std::shared_ptr<SurfaceBatchMesh>>& batches,
                                int pass) const {
    for (const auto& batch : batches) {
        // Batches of which nothing is listed cost no change of textures.
        if (batch->shown.empty() && batch->plain.empty()) continue;
        const TextureSet& textures = Textures().surfaceTextures.Get(batch->textureIndex);
        material.SetTexture(ShaderProperty::MainTexture, textures.colours[style]);
        if (!batch->shown.empty()) material.SetTexture(ShaderProperty::GlowTexture, textures.glow);
        // Smoothness is asked first: a batch that is both smooth and glowing gets 0.35, and one
        // that only glows gets no grain.
        material.SetFloat(ShaderProperty::GrainDepth, batch->isSmooth ? 0.35f : batch->glows ? 0 : 1);
        // Carries the cutout bit over from the pass asked for, so that the plain parts of a cutout
        // batch are drawn as cutouts as well.
        const int plainPass = SurfacePass::Plain + (pass & SurfacePass::Cutout);
        for (const auto& [number, parts] : {std::pair{pass, &batch->shown}, {plainPass, &batch->plain}}) {
            if (parts->empty()) continue;
            Graphics::DrawMesh(material, number, batch->mesh, *parts);
        }
    }
}

static void SetWaves(Material& material, const TextureSet& textures, int style) {
    material.SetTexture(ShaderProperty::WaveTexture, textures.waves[style]);
    material.SetVector(ShaderProperty::WaveParams, textures.waveParams);
}

static int LiquidPassOf(const MapFace& face) {
    return face.flags & SurfaceFlag::Flowing ? LiquidPass::Flowing : LiquidPass::Still;
}

// Only under the open sky does water mirror it, though not all of it need lie there.
static bool IsUnderSky(const MapData& map, const MapFace& face) {
    constexpr float height = 8000, aside = 64;
    Vector3 centre;
    // The mean of the corners: with four edges, each adds a quarter of itself.
    for (int32_t i = 0; i < face.edgeCount; ++i)
        centre += map.CornerOf(face, i) * (1 / static_cast<float>(face.edgeCount));
    const auto seesSky = [&](float x, float y) {
        // Starts one unit above the face, so that the trace doesn't begin in the surface itself.
        const Vector3 place = centre + Vector3{x, y, 1};
        const TraceResult above =
            Collision().Trace(place, {}, {}, place + Vector3{0, 0, height}, nullptr, ContentMask::Opaque);
        // Either nothing is in the way for the whole height, or what the trace hits first is sky.
        return above.fraction == 1 || (above.surface->flags & SurfaceFlag::Sky);
    };
    // One open place out of five is enough, so a pool whose middle lies under a roof can still
    // mirror the sky.
    return seesSky(0, 0) || seesSky(aside, 0) || seesSky(-aside, 0) || seesSky(0, aside) || seesSky(0, -aside);
}

static bool IsWater(const MapFace& face) {
    return Textures().surfaceTextures.Get(face.textureIndex).mode & SurfaceMode::Water;
}

static bool MirrorsSky(const MapData& map, const MapFace& face) {
    if (!IsWater(face)) return false;
    // The traces are made the first time a water face is asked about and the answer is kept in the
    // face, so later frames only read it.
    if (!face.isUnderSky) face.isUnderSky = IsUnderSky(map, face);
    return *face.isUnderSky;
}

// The first one, for which the material is set, and in the same go all that follow and look like it. Answers the rest.
static std::span<const MapFace* const> DrawAlike(const MapData& map, const Material& material, int pass,
                                                 std::span<const MapFace* const> faces) {
    // The list must not be empty. The first face always matches itself, so each call uses up at
    // least one and the callers' loops come to an end.
    const MapFace& first = *faces.front();
    // Stops at the first face that differs instead of collecting all alike, which keeps the order
    // of the list: faces of looks A, A, B, A make three draws.
    const auto end = std::ranges::find_if(faces, [&](const MapFace* face) {
        return face->orderedMesh != first.orderedMesh || face->textureIndex != first.textureIndex ||
               face->flags != first.flags || MirrorsSky(map, *face) != MirrorsSky(map, first);
    });
    std::vector<engine::IndexRange> parts(end - faces.begin());
    std::transform(faces.begin(), end, parts.begin(), [](const MapFace* face) { return face->Triangles(); });
    Graphics::DrawMesh(material, pass, *first.orderedMesh, parts);
    return {end, faces.end()};
}

void WorldRenderer::DrawOpaqueLiquids(Material& material, Faces faces) const {
    while (!faces.empty()) {
        const MapFace& face = *faces.front();
        // What is set from the first face suits the whole run, because DrawAlike goes on only
        // while texture and flags stay the same.
        const TextureSet& textures = Textures().surfaceTextures.Get(face.textureIndex);
        material.SetTexture(ShaderProperty::MainTexture, textures.colours[style]);
        SetWaves(material, textures, style);
        faces = DrawAlike(*map, material, LiquidPassOf(face), faces);
    }
}

void WorldRenderer::DrawOcclusion() {
    const bool isCoarse = DisplayOptions().cornerShading == 1;
    Material& material = materials->occlusion;
    material.SetVector(ShaderProperty::TargetSize, viewParams.screenSize);
    // Surfaces have written both textures by now, since corner shading makes ReadsPlaces answer
    // true.
    material.SetTexture(ShaderProperty::NormalTexture, targets.GetTexture(ScreenTarget::Normal));
    material.SetTexture(ShaderProperty::PlaceTexture, targets.GetTexture(ScreenTarget::Place));
    targets.BindTarget(ScreenTarget::Occlusion);
    Graphics::DrawMesh(material, isCoarse ? OcclusionPass::Coarse : OcclusionPass::Fine, *fullScreenQuad);
    // fewer samples need more smoothing
    Blur().Blur(targets.GetTexture(ScreenTarget::Occlusion), targets.GetTexture(ScreenTarget::OcclusionScratch),
                isCoarse ? 4 : 2, BlurKernel::Narrow);
}

void WorldRenderer::Resolve() {
    Material& material = BeginPass(materials->resolve);
    material.SetTexture(ShaderProperty::MainTexture, targets.GetTexture(ScreenTarget::Colour));
    material.SetTexture(ShaderProperty::LightTexture, targets.GetTexture(ScreenTarget::Light));
    material.SetTexture(ShaderProperty::OcclusionTexture, targets.GetTexture(ScreenTarget::Occlusion));
    int pass = ResolvePass::Usual;
    // The extras add up, so each mixture of shading and film tone has a pass of its own.
    if (HasOcclusion()) pass += ResolvePass::Occluded;
    if (HasFilmTone()) pass += ResolvePass::FilmTone;
    // The shortcut for usual gamma exists only for the pass without extras, so it is chosen after
    // both have been added.
    if (pass == ResolvePass::Usual && HasUsualGamma()) pass = ResolvePass::UsualGamma;
    Graphics::DrawMesh(material, pass, *fullScreenQuad);
}

// What glass shows has to have the water behind it.
void WorldRenderer::CopyPicture() {
    targets.BindTarget(ScreenTarget::PictureCopy);
    Blur().Copy(targets.GetTexture(ScreenTarget::Picture));
    // The caller is in the middle of drawing into the picture and goes on with it.
    targets.BindPicture(false);
    isCopyWhole = true;
}

// Draws run by run in the order given, and renews the copy of the picture only when glass needs
// it. With water, glass, glass it is copied once, before the first pane; with glass, water, glass
// it is copied again before the last.
void WorldRenderer::DrawTranslucentFaces(Material& material, Faces faces) {
    constexpr Vector4 thirdTint{1, 1, 1, 0.333f}, twoThirdsTint{1, 1, 1, 0.666f};
    constexpr int32_t thinFlag = 0x10;
    while (!faces.empty()) {
        const MapFace& face = *faces.front();
        const TextureSet& textures = Textures().surfaceTextures.Get(face.textureIndex);
        const bool refracts = Refracts(face), isGlass = face.flags & SurfaceFlag::Glass;
        if (refracts && isGlass && !isCopyWhole) CopyPicture();
        if (!isGlass) isCopyWhole = false; // of several panes behind each other one sees the nearest
        material.SetTexture(ShaderProperty::MainTexture, textures.colours[style]);
        material.SetTexture(ShaderProperty::RefractionTexture, targets.GetTexture(ScreenTarget::PictureCopy));
        material.SetTexture(ShaderProperty::PlaceTexture, targets.GetTexture(ScreenTarget::Place));
        material.SetTexture(ShaderProperty::DistortionTexture, textures.distortion);
        material.SetVector(ShaderProperty::TintColour, face.flags & thinFlag ? thirdTint : twoThirdsTint);
        SetWaves(material, textures, style);
        material.SetFloat(ShaderProperty::MirrorStrength, IsWater(face) ? 0.8f : 0);
        material.SetFloat(ShaderProperty::SkyShare, MirrorsSky(*map, face) ? 1 : 0);
        // Waves overrule this first choice: a flowing face with waves takes the flowing liquid
        // pass, and only one without them is drawn as falls. Refracting is then added to whichever
        // was chosen.
        int pass = face.flags & SurfaceFlag::Flowing ? PanePass::Falls : PanePass::Glass;
        if (face.flags & SurfaceFlag::Waves) pass = PanePass::Liquid + LiquidPassOf(face);
        if (refracts) pass += PanePass::Refracting;
        faces = DrawAlike(*map, material, pass, faces);
    }
}

static Vector4 TexelSize(const engine::Texture& texture) {
    return {1 / static_cast<float>(texture.Width()), 1 / static_cast<float>(texture.Height()), 0, 0};
}

// What is brighter than full light spreads over its surroundings.
void WorldRenderer::DrawGlow() {
    Material& material = materials->glow;
    // Draws one target over another. The size of a texel is that of the source, since the shader
    // steps through the source and not through what it writes.
    const auto shrink = [&](ScreenTarget from, ScreenTarget to, int pass) {
        material.SetTexture(ShaderProperty::SourceTexture, targets.GetTexture(from));
        material.SetVector(ShaderProperty::Direction, TexelSize(*targets.GetTexture(from)));
        targets.BindTarget(to);
        Graphics::DrawMesh(material, pass, *fullScreenQuad);
    };
    shrink(ScreenTarget::Picture, ScreenTarget::GlowQuarter, GlowPass::ShrinkBrightest);
    shrink(ScreenTarget::GlowQuarter, ScreenTarget::GlowEighth, GlowPass::Shrink);
    Blur().Blur(targets.GetTexture(ScreenTarget::GlowEighth), targets.GetTexture(ScreenTarget::GlowEighthScratch), 1,
                BlurKernel::Wide);
    // The same helper serves for the way back: the blurred small picture is the source, and the
    // pass adds it onto the full one.
    shrink(ScreenTarget::GlowEighth, ScreenTarget::Picture, GlowPass::Add);
}

// By rows: what of red, green and blue makes the new red, green and blue.
static Matrix4x4 FilterFromRows(Vector3 red, Vector3 green, Vector3 blue) {
    // The matrix is built from columns, so the rows are turned over: for sepia the first column is
    // (0.393, 0.349, 0.272), what red gives to each channel.
    return Matrix4x4::FromColumns({red.x, green.x, blue.x, 0}, {red.y, green.y, blue.y, 0}, {red.z, green.z, blue.z, 0},
                                  {});
}

static Matrix4x4 ColourFilter(int32_t choice) {
    // The weights add up to 1, so white stays white.
    constexpr Vector3 grey{0.299f, 0.587f, 0.114f};
    switch (choice) {
    case 1:
        return FilterFromRows({0.393f, 0.769f, 0.189f}, {0.349f, 0.686f, 0.168f}, {0.272f, 0.534f, 0.131f}); // sepia
    case 2: return FilterFromRows(grey, grey, grey);
    case 3: return FilterFromRows({0.8f, 0, 0}, {0, 1.2f, 0}, {0, 0, 0.8f}); // greenish
    // Any number without a filter of its own leaves the colours as they are.
    default: return FilterFromRows({1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    }
}

void WorldRenderer::Composite(const Character& player) {
    const DisplaySettings& options = DisplayOptions();
    Material& material = materials->composite;
    material.SetTexture(ShaderProperty::SourceTexture, targets.GetTexture(ScreenTarget::Picture));
    // Contrast becomes a factor from 0.5 to 1.5 and brightness an offset from -0.25 to 0.25; a
    // contrast of 0.5 gives 1.25.
    material.SetVector(ShaderProperty::ContrastAndBrightness, {1 + FloatMath::Clamp(options.contrast, -1, 1) / 2,
                                                               FloatMath::Clamp(options.brightness, -1, 1) / 4, 0, 0});
    material.SetVector(ShaderProperty::ScreenBlend, player.Record().viewState.blend);
    material.SetMatrix(ShaderProperty::ColourFilter, ColourFilter(options.colourFilter));
    int pass = Graphics::Device()->IsSoftware() ? CompositePass::Quick : CompositePass::AsItIs;
    // Replaces either choice above, so adjusted colours take this pass with or without a graphics
    // card.
    if (options.brightness != 0 || options.contrast != 0) pass = CompositePass::Adjusted;
    Graphics::SetRenderTarget(nullptr);
    Graphics::DrawMesh(material, pass, *fullScreenQuad);
    // Reading the request also clears it, so each one captures a single frame.
    if (!std::exchange(Game().pauseCaptureRequested, false)) return;
    // The same material and pass are drawn once more, so the paused frame has the same filter and
    // blend as the screen, but at the size of the targets.
    Graphics::SetRenderTarget(&Blur().BeginPausedFrame(targets.Width(), targets.Height()));
    Graphics::DrawMesh(material, pass, *fullScreenQuad);
    Game().pausedFrameCaptured = true;
}
