/*
 * Sorts what the view sees into lists for the drawing code. Find sets the visible set to the eye,
 * then puts entities into lists by kind and faces into two ordered lists or the batches of the
 * map. Those batches hold only the result of the latest Find, so they must be drawn before another
 * one.
 */
#include "render/world/ShownThings.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "engine/drawing/Graphics.h"
#include "entities/Entity.h"
#include "render/views/ViewCamera.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <ranges>

void ShownThings::Clear() {
    for (auto* lists : {&opaque, &translucent})
        for (Entities& list : *lists)
            list.clear();
    translucentFaces.clear();
    opaqueLiquidFaces.clear();
}

void ShownThings::Find(MapData& map, Vector3 eye, bool withHidden) {
    Clear();
    visibleSet.LookFrom(map, eye);
    // The visible set is ready by now, so Contains answers even without a device. The lists stay
    // empty then.
    if (!engine::Graphics::Device()) return; // nobody draws them
    FindEntities(withHidden);
    FindFaces(map);
}

void ShownThings::FindEntities(bool withHidden) {
    for (Entity* entity : ActiveEntities()) {
        if ((entity->worldFlags & WorldFlag::Hidden) && !withHidden) continue;
        const int32_t kind = entity->drawn.kind;
        if (kind <= DrawKind::Nothing || kind > DrawKind::Brushes) continue;
        if (!Contains(entity->drawn.boundsMin, entity->drawn.boundsMax)) continue;
        // From Character on, a kind counts as opaque even with the Translucent flag.
        const bool isOpaque = !(entity->drawn.flags & DrawFlag::Translucent) || kind >= DrawKind::Character;
        (isOpaque ? opaque : translucent)[kind].push_back(entity);
    }
}

// Most faces. They need far less work for each pixel.
static bool IsPlain(const MapFace& face) {
    constexpr uint8_t noLightImage = 64; // from there on
    // Lit by just one image: the first style is below 64 and the second is not.
    return face.isLit && face.lightStyles[0] < noLightImage && face.lightStyles[1] >= noLightImage &&
           !(face.flags & SurfaceFlag::Light) && !face.batch->glows;
}

void ShownThings::FindFaces(MapData& map) {
    for (const auto* batches : {&map.surfaceBatches, &map.cutoutBatches})
        for (const auto& batch : *batches) {
            batch->shown.clear(), batch->plain.clear();
            batch->faceCount = batch->placeSum = 0;
        }
    const std::vector<MapFace*>& faces = visibleSet.FindFaces(view);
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
        // Places count from the nearest face: a batch with the 1st and the 3rd has a sum of 4 over
        // 2 faces, a mean of 2.
        batch->placeSum += ++place;
    }
    // An empty batch is divided by 1 instead of 0 and sorts to the front, where the drawing skips
    // it.
    const auto meanPlace = [](const auto& batch) { return batch->placeSum / std::max(batch->faceCount, 1.0f); };
    for (auto* batches : {&map.surfaceBatches, &map.cutoutBatches})
        std::ranges::sort(*batches, {}, meanPlace);
}

bool ShownThings::Contains(Vector3 mins, Vector3 maxs) const {
    return view.BoxInFrustum(mins, maxs) && visibleSet.ContainsBox(mins, maxs);
}
