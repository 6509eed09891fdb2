/*
 * Draws the opaque surface batches of the map and of brush models with one material. DrawLevel
 * relies on ShownThings having filled and sorted the map's batches for this view. Both public
 * methods hand solid and cutout batches to DrawBatches, which makes up to two draws of each: the
 * shown parts with the pass asked for, the plain parts with a simpler one.
 */
#include "render/world/SurfacePasses.h"

#include "assets/map/MapData.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Texture2D.h"
#include "entities/Entity.h"
#include "render/ShaderProperties.h"
#include "render/world/FloorLight.h"
#include "render/world/Frame.h"
#include "render/world/MaterialSet.h"
#include "render/world/ShownPlaces.h"
#include "render/world/ShownThings.h"

#include <ranges>
#include <utility>

using engine::Material;
namespace SurfacePass = WorldShaders::SurfacePass;

void SurfacePasses::DrawLevel() const {
    Material& material = frame.Begin(frame.materials->surfaces);
    const int pass =
        frame.view.style == VisualStyle::Plain || frame.HasGlow() ? SurfacePass::Glowing : SurfacePass::Usual;
    DrawBatches(material, frame.map->surfaceBatches, pass);
    DrawBatches(material, frame.map->cutoutBatches, pass + SurfacePass::Cutout);
}

void SurfacePasses::DrawBatches(Material& material, const std::vector<std::shared_ptr<SurfaceBatchMesh>>& batches,
                                int pass) const {
    for (const auto& batch : batches) {
        if (batch->shown.empty() && batch->plain.empty()) continue;
        const TextureSet& textures = Textures().surfaceTextures.Get(batch->textureIndex);
        material.SetTexture(ShaderProperty::MainTexture, textures.colours[frame.view.style]);
        // Plain faces can do without it, as ShownThings puts none of a glowing batch among them.
        if (!batch->shown.empty()) material.SetTexture(ShaderProperty::GlowTexture, textures.glow);
        // A smooth picture gets 0.35 even if it glows; otherwise a glowing one gets no grain and
        // the rest all of it.
        material.SetFloat(ShaderProperty::GrainDepth, batch->isSmooth ? 0.35f : batch->glows ? 0 : 1);
        // Only the cutout bit of the pass is kept, so plain faces ignore the choice between Usual
        // and Glowing. This needs Cutout to be a bit that the other pass numbers leave free.
        const int plainPass = SurfacePass::Plain + (pass & SurfacePass::Cutout);
        for (const auto& [number, parts] : {std::pair{pass, &batch->shown}, {plainPass, &batch->plain}}) {
            if (parts->empty()) continue;
            engine::Graphics::DrawMesh(material, number, batch->mesh, *parts);
        }
    }
}

void SurfacePasses::DrawBrushModels() const {
    if (shown.opaque[DrawKind::Brushes].empty()) return;
    Material& material = frame.Begin(frame.materials->surfaces);
    // Where two coincide, what is drawn first stays, and that shall be the later one of the level.
    for (const Entity* entity : shown.opaque[DrawKind::Brushes] | std::views::reverse) {
        const ModelCacheEntry& model = *entity->model.entry;
        if (model.surfaceBatches.empty() && model.cutoutBatches.empty()) continue;
        material.SetMatrix(ShaderProperty::ModelMatrix, MatrixOfBrushes(*entity, frame.view.stepFraction));
        // One light for the whole model, taken at the middle of its box.
        material.SetVector(ShaderProperty::FloorLight,
                           LightAround(*frame.map, (entity->drawn.boundsMin + entity->drawn.boundsMax) * 0.5f));
        DrawBatches(material, model.surfaceBatches, SurfacePass::Glowing);
        DrawBatches(material, model.cutoutBatches, SurfacePass::Glowing + SurfacePass::Cutout);
    }
    // DrawLevel uses the same material and sets no such light itself, so that of the last model
    // must not stay on it.
    material.SetVector(ShaderProperty::FloorLight, {});
}
