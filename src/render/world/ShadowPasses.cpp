#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Texture2D.h"
#include "entities/Entity.h"
#include "entities/EntityWorld.h"
#include "game/Services.h"
#include "persistence/SettingsManager.h"
#include "render/ShaderProperties.h"
#include "render/world/MaterialSet.h"
#include "render/world/SurfaceBatchMesh.h"
#include "render/WorldRenderer.h"
#include "world/map/MapData.h"
#include "world/map/MapFormat.h"

#include <algorithm>

using engine::Graphics;
using engine::Material;

// What lights see of the level. Whatever lies behind that is in shadow.

static int LightViewSize() {
    constexpr int SoftwareSize = 256;
    if (Graphics::Device()->IsSoftware()) return SoftwareSize;
    return 512 << std::clamp(Settings().applied.display.shadowDetail, 0, 2);
}

static bool Reaches(const LightSource& light, Vector3 mins, Vector3 maxs) {
    const auto apart = [](float at, float low, float high) { return std::max({low - at, at - high, 0.0f}); };
    const Vector3 way{apart(light.place.x, mins.x, maxs.x), apart(light.place.y, mins.y, maxs.y),
                      apart(light.place.z, mins.z, maxs.z)};
    return Dot(way, way) < light.range * light.range;
}

// Items do when the player wants it.
static bool CastsShadow(const Entity& entity) {
    if (entity.drawKind == DrawKind::Nothing || (entity.worldFlags & WorldFlag::Hidden)) return false;
    if (entity.renderFlags & RenderFlag::Translucent) return false;
    const bool isItem = entity.allowLitGlow && Settings().applied.display.flaggedLights;
    return !(entity.renderFlags & RenderFlag::NoLightSampling) || isItem;
}

void WorldRenderer::ListCasters(const LightSource& light) {
    constexpr int32_t FirstListed = 2;
    casters.clear();
    for (int32_t slot = FirstListed; slot < World().GetEntityCount(); ++slot) {
        const Entity* entity = World().GetEntity(slot);
        if (!entity || !entity->isActive || entity == light.carrier || !CastsShadow(*entity)) continue;
        if (Reaches(light, entity->drawBoundsMin, entity->drawBoundsMax)) casters.push_back(entity);
    }
}

void WorldRenderer::DrawLightCube(const LightSource& light) {
    constexpr float NearDistance = 0.1f;
    const Vector3 eye{light.eye.x, light.eye.y, light.eye.z};
    const Matrix4x4 projection = ProjectionBuilder::Build(90, 1, NearDistance, light.range).gpu;
    targets.SetLightViewSize(LightViewSize());
    ListCasters(light);
    for (int face = 0; face < ProjectionBuilder::CubeFaceCount; ++face) {
        targets.BindLightCubeFace(face);
        DrawCasters(light,
                    projection * ProjectionBuilder::BuildWorldToCamera(ProjectionBuilder::CubeFaceVectors(face), eye));
    }
}

void WorldRenderer::DrawLightView(const LightSource& light, const Matrix4x4& viewProjection) {
    targets.SetLightViewSize(LightViewSize());
    targets.BindLightView();
    ListCasters(light);
    DrawCasters(light, viewProjection);
}

void WorldRenderer::DrawCasters(const LightSource& light, const Matrix4x4& viewProjection) {
    materials->clear.SetPass(1);
    Graphics::DrawMeshNow(*fullScreenQuad);
    DrawSurfaceCasters(light, viewProjection);
    DrawModelCasters(light, viewProjection);
}

Material& WorldRenderer::BeginCasters(Material& material, const LightSource& light,
                                      const Matrix4x4& viewProjection) const {
    BeginPass(material);
    material.SetMatrix(ShaderProperty::ViewProjection, viewProjection);
    material.SetVector(ShaderProperty::LightPosition, light.eye);
    material.SetFloat(ShaderProperty::LightRange, light.range);
    return material;
}

void WorldRenderer::DrawSurfaceCasters(const LightSource& light, const Matrix4x4& viewProjection) {
    Material& material = BeginCasters(materials->surfaces, light, viewProjection);
    const auto draw = [&](const std::vector<std::shared_ptr<SurfaceBatchMesh>>& batches) {
        for (const auto& batch : batches) {
            const TextureSet& textures = Textures().surfaceTextures.Get(batch->textureKey);
            material.SetTexture(ShaderProperty::MainTexture, textures.layer1->variants[style].texture);
            material.SetPass(WorldShaders::CasterPassNumber);
            Graphics::DrawMeshNow(batch->mesh);
        }
    };
    draw(map->surfaceBatches);
    draw(map->altSurfaceBatches);
    for (const Entity* entity : casters) {
        if (entity->drawKind != DrawKind::Brushes) continue;
        PlaceBrushModel(*entity, material);
        draw(entity->model->subMeshes);
        draw(entity->model->altSubMeshes);
    }
}
