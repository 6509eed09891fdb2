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
#include "render/post/BlurEffect.h"
#include "render/ShaderProperties.h"
#include "render/world/LightView.h"
#include "render/world/MaterialSet.h"
#include "render/WorldRenderer.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <array>

using engine::Graphics;
using engine::Material;

// What lights see of the level. Whatever lies behind that is in shadow.

// 0: none, as a machine without a graphics card begins.
static int LightViewSize(float range) {
    constexpr float wide = 300; // less far, a small view has as much detail
    static constexpr std::array sizes{512, 1024, 2048}, softwareSizes{0, 128, 256};
    const auto detail = static_cast<size_t>(std::clamp(DisplayOptions().shadowDetail, 0, 2));
    return Graphics::Device()->IsSoftware() ? softwareSizes[detail] : range < wide ? sizes[0] : sizes[detail];
}

bool WorldRenderer::HasLightViews() {
    return DisplayOptions().shadows && LightViewSize(0) > 0;
}

static bool Reaches(const LightSource& light, Vector3 mins, Vector3 maxs) {
    const auto apart = [](float at, float low, float high) { return std::max({low - at, at - high, 0.0f}); };
    const Vector3 way{apart(light.place.x, mins.x, maxs.x), apart(light.place.y, mins.y, maxs.y),
                      apart(light.place.z, mins.z, maxs.z)};
    return Dot(way, way) < light.range * light.range;
}

// Some items do only when the player wants it.
static bool CastsShadow(const Entity& entity) {
    if (entity.drawn.kind == DrawKind::Nothing || (entity.worldFlags & WorldFlag::Hidden)) return false;
    if (entity.renderFlags & RenderFlag::Translucent) return false;
    const bool isPlainItem = (entity.renderFlags & RenderFlag::NoLightSampling) && IsPickup(entity.kindId);
    return !isPlainItem || DisplayOptions().itemShadows;
}

void WorldRenderer::ListCasters(const LightSource& light) {
    casters.clear();
    for (const Entity* entity : ActiveEntities()) {
        if (entity == light.carrier || !CastsShadow(*entity)) continue;
        const Vector3 &mins = entity->drawn.boundsMin, &maxs = entity->drawn.boundsMax;
        if (Reaches(light, mins, maxs) && visibleSet.ContainsBox(mins, maxs)) casters.push_back(entity);
    }
}

void WorldRenderer::DrawLightCube(const LightSource& light) {
    std::vector<LightView> faces;
    for (int face = 0; face < ProjectionBuilder::CubeFaceCount; ++face)
        faces.emplace_back(light, ProjectionBuilder::CubeFaceVectors(face), 90.0f);
    DrawLightViews(light, faces);
}

void WorldRenderer::DrawLightViews(const LightSource& light, std::span<const LightView> views) {
    targets.SetLightViewSize(LightViewSize(light.range));
    visibleSet.LookFrom(*map, light.place);
    ListCasters(light);
    const bool isCube = views.size() > 1;
    constexpr int finest = 2;
    const int rounds = !isCube && DisplayOptions().shadowDetail == finest ? 2 : 1;
    for (size_t i = 0; i < views.size(); ++i) {
        targets.BindLightView();
        DrawCasters(light, views[i]);
        Blur().Blur(targets.LightView(), targets.LightScratch(), rounds, BlurKernel::Narrow); // for soft edges
        if (!isCube) continue;
        targets.BindLightCubeFace(static_cast<int>(i));
        Blur().Copy(targets.LightView());
    }
    visibleSet.LookFrom(*map, viewOrigin);
}

void WorldRenderer::DrawCasters(const LightSource& light, const LightView& view) {
    Graphics::DrawMesh(materials->clear, 0, *fullScreenQuad);
    DrawSurfaceCasters(light, view);
    DrawModelCasters(light, view);
}

Material& WorldRenderer::BeginCasters(Material& material, const LightSource& light, const LightView& view) const {
    BeginPass(material);
    material.SetMatrix(ShaderProperty::ViewProjection, view.viewProjection);
    material.SetVector(ShaderProperty::LightPosition, light.eye);
    material.SetFloat(ShaderProperty::LightRange, light.range);
    return material;
}

void WorldRenderer::DrawSurfaceCasters(const LightSource& light, const LightView& view) {
    using Batches = std::vector<std::shared_ptr<SurfaceBatchMesh>>;
    Material& material = BeginCasters(materials->surfaces, light, view);
    const auto draw = [&](const Batches& batches, std::vector<engine::IndexRange> SurfaceBatchMesh::*parts) {
        for (const auto& batch : batches) {
            if (((*batch).*parts).empty()) continue;
            const TextureSet& textures = Textures().surfaceTextures.Get(batch->textureIndex);
            material.SetTexture(ShaderProperty::MainTexture, textures.colours[style]);
            Graphics::DrawMesh(material, WorldShaders::CasterPass, batch->mesh, (*batch).*parts);
        }
    };
    for (const Batches* batches : {&map->surfaceBatches, &map->cutoutBatches})
        for (const auto& batch : *batches)
            batch->lit.clear();
    for (const MapFace* face : visibleSet.FindFaces(view.frustum))
        if (face->batch) SurfaceBatchMesh::AddFace(face->batch->lit, *face);
    draw(map->surfaceBatches, &SurfaceBatchMesh::lit);
    draw(map->cutoutBatches, &SurfaceBatchMesh::lit);
    for (const Entity* entity : casters) {
        if (entity->drawn.kind != DrawKind::Brushes || !view.Sees(*entity)) continue;
        PlaceBrushModel(*entity, material);
        draw(entity->model.entry->surfaceBatches, &SurfaceBatchMesh::shown);
        draw(entity->model.entry->cutoutBatches, &SurfaceBatchMesh::shown);
    }
}
