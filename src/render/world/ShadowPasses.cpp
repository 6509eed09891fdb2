/*
 * Draws what a light sees, as one view or as the six faces of a cube, and softens it by blurring.
 * Draw sets the size of the view, finds what the light can see of the map, gathers the casters
 * from that, and then clears, fills and blurs view after view. The views share one target, and a
 * cube face receives its blurred copy before the next view begins. The materials are those of the
 * visible world, so passes that follow have to begin them anew.
 */
#include "render/world/ShadowPasses.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Texture2D.h"
#include "entities/Entity.h"
#include "entities/KindTable.h"
#include "foundation/SpaceConversions.h"
#include "render/post/BlurEffect.h"
#include "render/ShaderProperties.h"
#include "render/world/Frame.h"
#include "render/world/LightView.h"
#include "render/world/MaterialSet.h"
#include "render/world/ModelPasses.h"
#include "render/world/ShownPlaces.h"
#include "render/world/ShownThings.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using engine::Graphics;
using engine::Material;

// 0: none, as a machine without a graphics card begins.
static int LightViewSize(float range) {
    constexpr float wide = 300; // less far, a small view has as much detail
    static constexpr std::array sizes{512, 1024, 2048}, softwareSizes{0, 128, 256};
    const auto detail = static_cast<size_t>(std::clamp(DisplayOptions().shadowDetail, 0, 2));
    // At detail 2 a light of range 200 gets 512 and one of range 500 gets 2048; without a graphics
    // card both get 256.
    return Graphics::Device()->IsSoftware() ? softwareSizes[detail] : range < wide ? sizes[0] : sizes[detail];
}

bool ShadowPasses::AreOn() {
    // Range 0 counts as near and gives 512 on a graphics card, so the size can only forbid shadows
    // without one, at detail 0.
    return DisplayOptions().shadows && LightViewSize(0) > 0;
}

static bool Reaches(const LightSource& light, Vector3 mins, Vector3 maxs) {
    // Distance to the box along one axis, 0 between its sides: from 5 to a box of 10 to 20 it is
    // 5, from 15 it is 0. Together the three lead to the nearest point of the box.
    const auto apart = [](float at, float low, float high) { return std::max({low - at, at - high, 0.0f}); };
    const Vector3 way{apart(light.place.x, mins.x, maxs.x), apart(light.place.y, mins.y, maxs.y),
                      apart(light.place.z, mins.z, maxs.z)};
    return Dot(way, way) < light.range * light.range;
}

// Some items do only when the player wants it.
static bool CastsShadow(const Entity& entity) {
    if (entity.drawn.kind == DrawKind::Nothing || (entity.worldFlags & WorldFlag::Hidden)) return false;
    if (entity.drawn.flags & DrawFlag::Translucent) return false;
    const bool isPlainItem = (entity.drawn.flags & DrawFlag::NoLightSampling) && IsPickup(entity.kindId);
    return !isPlainItem || DisplayOptions().itemShadows;
}

// Needs seen to have looked from this light already. The carrier is left out, or it would stand in
// its own light.
void ShadowPasses::FindCasters(const LightSource& light) {
    casters.clear();
    for (const Entity* entity : ActiveEntities()) {
        if (entity == light.carrier || !CastsShadow(*entity)) continue;
        const Vector3 &mins = entity->drawn.boundsMin, &maxs = entity->drawn.boundsMax;
        if (Reaches(light, mins, maxs) && seen.ContainsBox(mins, maxs)) casters.push_back(entity);
    }
}

// The order of the faces counts: Draw uses the index of a view both to test its side and to choose
// the cube face it writes.
void ShadowPasses::DrawCube(const LightSource& light) {
    std::vector<LightView> faces;
    for (int face = 0; face < ProjectionBuilder::CubeFaceCount; ++face)
        faces.emplace_back(light, ProjectionBuilder::CubeFaceVectors(face), 90.0f);
    Draw(light, faces);
}

void ShadowPasses::DrawView(const LightSource& light, const LightView& view) {
    Draw(light, {&view, 1});
}

// Some of what lies on that side of the light. Behind the player, whose own shots are the most frequent lights, nobody
// sees any shadow. A side is a pyramid; this cuts it into boxes.
bool ShadowPasses::IsInPicture(const LightSource& light, int face) const {
    const Vector3 way = ToEngineAxes(ProjectionBuilder::CubeFaceVectors(face).forward); // the same exchange leads back
    constexpr float growth = 1.25f;
    // Each slice begins where the last one ended and is a quarter deeper in reach: 0 to 1, 1 to
    // 1.25, 1.25 to 1.5625 and so on until the range is covered.
    for (float near = 0, far = 1; near < light.range; near = std::exchange(far, far * growth)) {
        const float middle = (near + far) / 2;
        // Along the way of the face this gives half the depth of the slice, far - middle; across
        // it gives far, the half width that a pyramid of 90 degrees has at its far end.
        const auto reach = [&](float along) { return far - std::abs(along) * middle; };
        const Vector3 half{reach(way.x), reach(way.y), reach(way.z)}, centre = light.place + way * middle;
        if (shown.Contains(centre - half, centre + half)) return true;
    }
    return false;
}

// More than one view means a cube. A single view stays in the light view target, for there is no
// cube face to copy it to.
void ShadowPasses::Draw(const LightSource& light, std::span<const LightView> views) {
    // Six views would take longer than all else in a frame. Half as large and blurred half as much they show the same;
    // without a graphics card they are small already.
    const bool isCube = views.size() > 1, isHalved = isCube && !Graphics::Device()->IsSoftware();
    frame.targets.SetLightViewSize(LightViewSize(light.range) / (isHalved ? 2 : 1));
    // Must come before FindCasters and DrawSurfaces, which both ask seen what can be seen from the
    // light.
    seen.LookFrom(*frame.map, light.place);
    FindCasters(light);
    constexpr int finest = 2;
    const int rounds = !isCube && DisplayOptions().shadowDetail == finest ? 2 : 1;
    for (size_t i = 0; i < views.size(); ++i) {
        // A side whose shadows would not be in the picture is neither cleared nor drawn.
        if (isCube && !IsInPicture(light, static_cast<int>(i))) continue;
        frame.targets.BindLightView();
        frame.Fill(frame.materials->clear, 0);
        DrawSurfaces(light, views[i]);
        DrawModels(light, views[i]);
        const engine::RenderTarget cubeFace = frame.targets.LightCubeFace(static_cast<int>(i));
        Blur().Blur(frame.targets.LightView(), frame.targets.LightScratch(), rounds,
                    isHalved ? BlurKernel::Slight : BlurKernel::Narrow, isCube ? &cubeFace : nullptr); // for soft edges
    }
}

// The light's matrix is set after frame.Begin, so that it is the one that holds for the drawing.
Material& ShadowPasses::Begin(Material& material, const LightSource& light, const LightView& view) const {
    frame.Begin(material);
    material.SetMatrix(ShaderProperty::ViewProjection, view.viewProjection);
    material.SetVector(ShaderProperty::LightPosition, light.eye);
    material.SetFloat(ShaderProperty::LightRange, light.range);
    return material;
}

void ShadowPasses::DrawSurfaces(const LightSource& light, const LightView& view) {
    using Batches = std::vector<std::shared_ptr<SurfaceBatchMesh>>;
    Material& material = Begin(frame.materials->surfaces, light, view);
    // The pointer to member chooses the index ranges: lit for the map's faces that this view sees,
    // shown for brushes that move.
    const auto draw = [&](const Batches& batches, std::vector<engine::IndexRange> SurfaceBatchMesh::*parts) {
        for (const auto& batch : batches) {
            if (((*batch).*parts).empty()) continue;
            const TextureSet& textures = Textures().surfaceTextures.Get(batch->textureIndex);
            material.SetTexture(ShaderProperty::MainTexture, textures.colours[frame.view.style]);
            Graphics::DrawMesh(material, WorldShaders::CasterPass, batch->mesh, (*batch).*parts);
        }
    };
    // The lit lists live in the map's batches and AddFace adds to them, so without clearing, the
    // faces of the view before would be drawn again.
    for (const Batches* batches : {&frame.map->surfaceBatches, &frame.map->cutoutBatches})
        for (const auto& batch : *batches)
            batch->lit.clear();
    for (const MapFace* face : seen.FindFaces(view.frustum))
        if (face->batch) SurfaceBatchMesh::AddFace(face->batch->lit, *face);
    draw(frame.map->surfaceBatches, &SurfaceBatchMesh::lit);
    draw(frame.map->cutoutBatches, &SurfaceBatchMesh::lit);
    // Brushes that move come after the map, because their matrix stays in the material and would
    // shift the map's surfaces too.
    for (const Entity* entity : casters) {
        if (entity->drawn.kind != DrawKind::Brushes || !view.Sees(*entity)) continue;
        material.SetMatrix(ShaderProperty::ModelMatrix, MatrixOfBrushes(*entity, frame.view.stepFraction));
        draw(entity->model.entry->surfaceBatches, &SurfaceBatchMesh::shown);
        draw(entity->model.entry->cutoutBatches, &SurfaceBatchMesh::shown);
    }
}

void ShadowPasses::DrawModels(const LightSource& light, const LightView& view) const {
    // Both materials are begun up front, as still and animated casters come mixed in one list.
    Material& still = Begin(frame.materials->staticModels, light, view);
    Material& animated = Begin(frame.materials->animatedModels, light, view);
    for (const Entity* entity : casters) {
        // Brushes were drawn by DrawSurfaces, and IsAnimated would take them for animated models.
        if (entity->drawn.kind == DrawKind::Brushes || !view.Sees(*entity)) continue;
        models.Draw(ModelPasses::IsAnimated(*entity) ? animated : still, WorldShaders::CasterPass, *entity);
    }
}
