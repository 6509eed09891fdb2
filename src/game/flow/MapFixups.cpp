/*
 * Hangs hand-placed quads on the maps that need them. AddMapQuads picks the rows whose map is the
 * level's own, turns their corners into engine space and gives them to the map data as one mesh.
 */
#include "assets/map/MapData.h"
#include "foundation/SpaceConversions.h"
#include "game/flow/GameFlowController.h"
#include "game/LevelInstance.h"
#include "render/world/ExtraQuadMesh.h"

#include <array>
#include <string_view>
#include <vector>

// What single maps need beside their files.

// Walls of sky where one would see other rooms through the sky: the upper corners, then the lower ones.
struct MapQuad {
    std::string_view map;
    std::array<Vector3, 4> corners{};
};
// A map can have several rows. The two of fjord_2 share the edge at x -200, y 200 and so close a
// corner.
static constexpr MapQuad MapQuads[] = {
    {"amber_1", {{{-640, 768, 1408}, {-640, -1600, 1408}, {-640, 768, 512}, {-640, -1600, 512}}}},
    {"birch_1", {{{-384, 1216, 832}, {1088, 1216, 832}, {-384, 1216, 512}, {1088, 1216, 512}}}},
    {"birch_1", {{{896, 1344, 832}, {320, 1344, 832}, {896, 1344, 448}, {320, 1344, 448}}}},
    {"copper_2", {{{-1088, 2560, -480}, {-448, 2560, -480}, {-1088, 2815, -480}, {-448, 2815, -480}}}},
    {"fjord_2", {{{1344, 200, 3328}, {-200, 200, 3328}, {1344, 200, 1664}, {-200, 200, 1664}}}},
    {"fjord_2", {{{-200, 200, 3328}, {-200, -912, 3328}, {-200, 200, 1664}, {-200, -912, 1664}}}},
};

void GameFlowController::AddMapQuads(LevelInstance& level) {
    std::vector<ExtraQuadMesh::Quad> quads;
    for (const MapQuad& quad : MapQuads) {
        if (quad.map != level.mapName) continue;
        ExtraQuadMesh::Quad& corners = quads.emplace_back();
        for (size_t i = 0; i < corners.size(); ++i)
            corners[i] = GameToEngineSpace(quad.corners[i], false);
    }
    // Maps without a row keep extraQuads as it was, so no empty mesh is made for them.
    if (!quads.empty()) level.mapData->extraQuads = std::make_shared<ExtraQuadMesh>(quads);
}
