/*
 * Draws the models made of map faces, in separate passes for opaque surfaces, opaque liquids and
 * translucent faces. All three go through the same list of entities, since one model can have
 * faces of several kinds. Each pass begins with its material, places one entity after another
 * through a matrix in that material, and draws the entity's batches or faces before the next one
 * is placed.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/ModelCache.h"
#include "entities/Entity.h"
#include "foundation/GameMath.h"
#include "render/ShaderProperties.h"
#include "render/world/FloorLight.h"
#include "render/world/MaterialSet.h"
#include "render/WorldRenderer.h"
#include "world/collision/CollisionWorld.h"

#include <ranges>

using engine::Material;
namespace SurfacePass = WorldShaders::SurfacePass;

// Blends from the place in the snapshot to the present one, by how much of the step has passed, so
// that movement stays smooth when frames come more often than steps.
void WorldRenderer::PlaceBrushModel(const Entity& entity, Material& material) const {
    const EntityRenderSnapshot& before = entity.renderSnapshot;
    const float fraction = viewParams.stepFraction;
    const Vector3 origin = GameMath::LerpVector(before.blendFromOrigin, entity.position, fraction);
    const Vector3 angles = GameMath::LerpAngles(before.blendFromAngles, entity.eulerAngles, fraction);
    material.SetMatrix(ShaderProperty::ModelMatrix, MatrixFromAngles(angles, origin));
}

void WorldRenderer::DrawBrushModels() {
    if (opaque[DrawKind::Brushes].empty()) return;
    Material& material = BeginPass(materials->surfaces);
    // Where two coincide, what is drawn first stays, and that shall be the later one of the level.
    for (const Entity* entity : opaque[DrawKind::Brushes] | std::views::reverse) {
        if (entity->model.entry->surfaceBatches.empty() && entity->model.entry->cutoutBatches.empty()) continue;
        PlaceBrushModel(*entity, material);
        // One light for the whole model, taken at the middle of its drawn bounds.
        material.SetVector(ShaderProperty::FloorLight,
                           LightAround(*map, (entity->drawn.boundsMin + entity->drawn.boundsMax) * 0.5f));
        DrawBatches(material, entity->model.entry->surfaceBatches, SurfacePass::Glowing);
        DrawBatches(material, entity->model.entry->cutoutBatches, SurfacePass::Glowing + SurfacePass::Cutout);
    }
    // The value stays in the material and would carry over to whatever is drawn with it next.
    material.SetVector(ShaderProperty::FloorLight, {});
}

void WorldRenderer::DrawOpaqueLiquidBrushes() {
    if (opaque[DrawKind::Brushes].empty()) return;
    Material& material = BeginPass(materials->opaqueLiquids);
    for (const Entity* entity : opaque[DrawKind::Brushes]) {
        if (entity->model.entry->opaqueLiquidFaceCount == 0) continue;
        PlaceBrushModel(*entity, material);
        const MapModel& model = map->models[entity->model.index];
        std::vector<const MapFace*> faces;
        for (int32_t i = 0; i < model.faceCount; ++i) {
            const MapFace& face = map->faces[model.firstFace + i];
            // The opposite test on Translucent stands in ListTranslucentFaces, so a face with an
            // orderedMesh belongs to just one of the two passes. Change them together.
            if (face.orderedMesh && !(face.flags & SurfaceFlag::Translucent)) faces.push_back(&face);
        }
        DrawOpaqueLiquids(material, faces);
    }
}

void WorldRenderer::DrawTranslucentBrushModels() {
    if (opaque[DrawKind::Brushes].empty()) return;
    Material& material = BeginPass(materials->translucentSurfaces);
    const bool isUnderWater = Collision().PointContents(viewOrigin) & ContentFlag::Water;
    const auto isSideOfWater = [&](const MapFace* face) {
        // A z of 0.5 is a tilt of 60 degrees from straight up, so walls count as sides, and so do
        // faces that look down.
        return (face->flags & SurfaceFlag::Waves) && map->NormalOf(*face).z < 0.5f;
    };
    // Models are drawn in the order of the list; only the faces within one are sorted by distance.
    for (const Entity* entity : opaque[DrawKind::Brushes]) {
        if (entity->model.entry->translucentFaceCount == 0) continue;
        PlaceBrushModel(*entity, material);
        std::vector<const MapFace*> faces;
        ListTranslucentFaces(*entity->model.entry->headNode, faces);
        // Who swims in water that rises and sinks sees its surface, but not its sides before the walls.
        if (isUnderWater) std::erase_if(faces, isSideOfWater);
        DrawTranslucentFaces(material, faces);
    }
}

// The tree stands where the map has it, also when the model has moved: its faces keep their order among themselves.
void WorldRenderer::ListTranslucentFaces(int32_t node, std::vector<const MapFace*>& faces) const {
    // Visits the half away from the eye first, then the nearer one, which lists the faces from
    // back to front, as blending needs. Child 0 is the half in front of the plane, and an eye
    // exactly on the plane counts as in front.
    if (node >= 0) {
        const MapNode& split = map->nodes[node];
        const bool inFront = Dot(split.plane->normal, viewOrigin) - split.plane->distance >= 0;
        ListTranslucentFaces(split.children[inFront ? 1 : 0], faces);
        ListTranslucentFaces(split.children[inFront ? 0 : 1], faces);
        return;
    }
    // Negative numbers stand for leaves: -1 is leaf 0, -5 is leaf 4.
    const MapLeafView& leaf = map->leafViews[-1 - node];
    for (int32_t i = 0; i < leaf.leafFaceCount; ++i) {
        const MapFace& face = map->faces[map->leafFaces[leaf.firstLeafFace + i]];
        if (face.orderedMesh && (face.flags & SurfaceFlag::Translucent)) faces.push_back(&face);
    }
}
