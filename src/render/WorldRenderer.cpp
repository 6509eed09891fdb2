#include "render/WorldRenderer.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/map/SurfaceBuilder.h"
#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "render/ShaderProperties.h"
#include "render/world/BuiltInMeshes.h"
#include "render/world/GrainTexture.h"
#include "render/world/MaterialSet.h"
#include "world/collision/MapVisibility.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <ranges>

using engine::Texture2D;

WorldRenderer::WorldRenderer()
    : fullScreenQuad(BuildFullScreenQuad()), lightSphere(BuildLightSphere()), lightPyramid(BuildLightPyramid()),
      grainTexture(BuildGrainTexture()) {
    for (int i = 0; i < 2; ++i)
        materialSets[i] = std::make_unique<MaterialSet>(i);
    materialSets[VisualStyle::Rich]->surfaces.SetTexture(ShaderProperty::GrainTexture, grainTexture);
    Game().placeOnScreen = [this](Vector3 point) { return mainView.PlaceOnScreen(point); };
}
WorldRenderer::~WorldRenderer() = default;

void WorldRenderer::BuildLevelMeshes(MapData& level) {
    SurfaceBuilder builder(level, level.models.front().headNode);
    level.surfaceBatches = builder.TakeBatches();
    level.cutoutBatches = builder.TakeCutoutBatches();
}

void WorldRenderer::ResetFrameLists() {
    for (auto* lists : {&opaque, &translucent})
        for (Entities& list : *lists)
            list.clear();
    translucentFaces.clear();
    opaqueLiquidFaces.clear();
}

// For a map that nobody has lit.
static std::shared_ptr<Texture2D> FullLight() {
    constexpr uint8_t texel[] = {128, 128, 128, 255};
    auto texture = std::make_shared<Texture2D>(1, 1, engine::TextureFormat::RGBA32);
    texture->SetPixelData(texel);
    return texture;
}

void WorldRenderer::LoadLevelPictures(const LevelRecord& level) {
    sky.Load(level, *map);
    viewParams.skyTurn = sky.turn;
    viewParams.air = sky.air;
    viewParams.sun = sky.sun;
    viewParams.sunPath = sky.sunPath;
    if (std::exchange(litMap, level.mapName) == level.mapName) return;
    lightImage = MapReader::LightImage(*map, level.mapName);
    if (!lightImage) lightImage = FullLight();
}

// Where the eye's height counts from: the view climbs a stair more slowly than the feet.
static Vector3 SmoothedOrigin(const PlayerMoveState& state) {
    constexpr float stepSeconds = 0.2f;
    Vector3 origin = state.origin;
    const float sinceStep = engine::Time::Now() - state.stepTime;
    if (sinceStep >= 0 && sinceStep < stepSeconds)
        origin.z -= state.stepHeight * (stepSeconds - sinceStep) / stepSeconds;
    return origin;
}

void WorldRenderer::PlaceView(const Character& player, float fraction) {
    constexpr Vector3 eyeInShop{0, 0, -27}, crouchingEyeInShop{0, 0, -9};
    const PlayerRecord& record = player.Record();
    const PlayerViewState& view = record.viewState;
    const EntityRenderSnapshot& before = player.renderSnapshot;

    viewAngles = view.viewAngles + GameMath::LerpAngles(before.kickAngles, view.kickAngles, fraction);
    viewOrigin = GameMath::LerpVector(SmoothedOrigin(record.prevMoveState), SmoothedOrigin(view.moveState), fraction) +
                 GameMath::LerpVector(before.viewOffset, view.viewOffset, fraction);
    if (Level().isShop) viewOrigin += Game().crouchActive ? crouchingEyeInShop : eyeInShop;

    mainView.SetViewportSize(engine::Screen::Width(), engine::Screen::Height());
    mainView.SetViewOrigin(viewOrigin, viewAngles);
}

void WorldRenderer::UpdateView(const Character& player, float fraction) {
    PlaceView(player, fraction);
    ResetFrameLists();
    visibleSet.LookFrom(*map, viewOrigin);
    if (!engine::Graphics::Device()) return; // nobody draws them
    ListEntities();
    idlePoses.Update(opaque[DrawKind::Character], Level().levelTime + fraction * StepSeconds);
    ListFaces();
}

// The player walks through his companions, and would see nothing else meanwhile.
static bool HoldsEye(const Entity& entity, Vector3 eye) {
    constexpr float hair = 6;
    if (entity.drawn.kind != DrawKind::Character) return false;
    for (int axis = 0; axis < 3; ++axis)
        if (eye[axis] < entity.absBoundsMin[axis] - hair || eye[axis] > entity.absBoundsMax[axis] + hair) return false;
    return true;
}

void WorldRenderer::ListEntities() {
    for (Entity* entity : ActiveEntities()) {
        if ((entity->worldFlags & WorldFlag::Hidden) || HoldsEye(*entity, viewOrigin)) continue;
        const int32_t kind = entity->drawn.kind;
        if (kind <= DrawKind::Nothing || kind > DrawKind::Brushes) continue;
        if (!IsVisible(entity->drawn.boundsMin, entity->drawn.boundsMax)) continue;
        const bool isOpaque = !(entity->renderFlags & RenderFlag::Translucent) || kind >= DrawKind::Character;
        (isOpaque ? opaque : translucent)[kind].push_back(entity);
    }
}

// Most faces. They need far less work for each pixel.
static bool IsPlain(const MapFace& face) {
    constexpr uint8_t noLightImage = 64; // from there on
    return face.isLit && face.lightStyles[0] < noLightImage && face.lightStyles[1] >= noLightImage &&
           !(face.flags & SurfaceFlag::Light) && !face.batch->glows;
}

void WorldRenderer::ListFaces() {
    for (const auto* batches : {&map->surfaceBatches, &map->cutoutBatches})
        for (const auto& batch : *batches) {
            batch->shown.clear(), batch->plain.clear();
            batch->faceCount = batch->placeSum = 0;
        }
    const std::vector<MapFace*>& faces = visibleSet.FindFaces(mainView);
    for (const MapFace* face : faces)
        if (face->orderedMesh)
            (face->flags & SurfaceFlag::Translucent ? translucentFaces : opaqueLiquidFaces).push_back(face);
    // What is near comes first and hides the rest, which then costs little.
    float place = 0;
    for (const MapFace* face : faces | std::views::reverse) {
        SurfaceBatchMesh* batch = face->batch;
        if (!batch) continue;
        SurfaceBatchMesh::AddFace(IsPlain(*face) ? batch->plain : batch->shown, *face);
        ++batch->faceCount;
        batch->placeSum += ++place;
    }
    const auto meanPlace = [](const auto& batch) { return batch->placeSum / std::max(batch->faceCount, 1.0f); };
    for (auto* batches : {&map->surfaceBatches, &map->cutoutBatches})
        std::ranges::sort(*batches, {}, meanPlace);
}

bool WorldRenderer::IsVisible(Vector3 mins, Vector3 maxs) const {
    return mainView.BoxInFrustum(mins, maxs) && visibleSet.ContainsBox(mins, maxs);
}

Matrix4x4 WorldRenderer::MatrixFromAngles(Vector3 angles, Vector3 origin, float scale) {
    const Axes axes = GameMath::AnglesToAxes(angles);
    const Vector3 ahead = axes.forward * scale, left = axes.right * -scale, up = axes.up * scale;
    Matrix4x4 m;
    m.m00 = ahead.x, m.m01 = up.x, m.m02 = left.x, m.m03 = origin.x;
    m.m10 = ahead.z, m.m11 = up.z, m.m12 = left.z, m.m13 = origin.z;
    m.m20 = ahead.y, m.m21 = up.y, m.m22 = left.y, m.m23 = origin.y;
    return m;
}
