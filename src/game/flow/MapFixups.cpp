#include "assets/map/MapData.h"
#include "entities/CharacterNames.h"
#include "entities/Kinds.h"
#include "entities/PairListMap.h"
#include "entities/SpawnKeys.h"
#include "foundation/SpaceConversions.h"
#include "game/flow/GameFlowController.h"
#include "game/LevelInstance.h"
#include "objects/triggers/ItemTriggers.h"
#include "render/world/ExtraQuadMesh.h"
#include "world/EntityWorld.h"

#include <array>
#include <string_view>
#include <vector>

// What single maps need beside their files.

struct SecretPlace {
    std::string_view map;
    Vector3 position{}, mins{}, maxs{};
};
static constexpr SecretPlace SecretPlaces[] = {
    {"amber_0", {-1920, 2800, 256}, {-192, -32, -256}, {192, 32, 256}},
    {"amber_1", {680, -240, 744}, {-136, -112, -24}, {136, 112, 48}},
    {"copper_1", {-160, 816, 216}, {-32, -64, -24}, {32, 64, 48}},
    {"ember_0", {2248, 1764, -176}, {-32, -32, -32}, {32, 32, 32}},
    {"ember_3", {-576, -32, 224}, {-32, -16, -24}, {32, 16, 32}},
    {"fjord_2", {2536, 1116, 864}, {-32, -4, -24}, {32, 4, 32}},
};

// Walls of sky where one would see other rooms through the sky: the upper corners, then the lower ones.
struct MapQuad {
    std::string_view map;
    std::array<Vector3, 4> corners{};
};
static constexpr MapQuad MapQuads[] = {
    {"amber_1", {{{-640, 768, 1408}, {-640, -1600, 1408}, {-640, 768, 512}, {-640, -1600, 512}}}},
    {"birch_1", {{{-384, 1216, 832}, {1088, 1216, 832}, {-384, 1216, 512}, {1088, 1216, 512}}}},
    {"birch_1", {{{896, 1344, 832}, {320, 1344, 832}, {896, 1344, 448}, {320, 1344, 448}}}},
    {"copper_2", {{{-1088, 2560, -480}, {-448, 2560, -480}, {-1088, 2815, -480}, {-448, 2815, -480}}}},
    {"fjord_2", {{{1344, 200, 3328}, {-200, 200, 3328}, {1344, 200, 1664}, {-200, 200, 1664}}}},
    {"fjord_2", {{{-200, 200, 3328}, {-200, -912, 3328}, {-200, 200, 1664}, {-200, -912, 1664}}}},
};

static void AddSecretPlace(const SecretPlace& place) {
    auto* trigger = World().Create<SecretVolume>();
    if (trigger) trigger->Configure(place.position, place.mins, place.maxs, 0);
}

void GameFlowController::ApplyMapFixups(std::string_view map) {
    for (const SecretPlace& place : SecretPlaces)
        if (place.map == map) AddSecretPlace(place);
    if (map == "fjord_0") {
        SpawnKeyScratch scratch;
        World().SpawnByClassName(
            PairListMap({{"classname", "key_item_30_w4qsxv"}, {"origin", "250 330 24"}, {"angle", "0"}}), scratch);
    }
    if (map == "granite_1")
        if (Entity* stranger = World().FindNextByKind(2, Kinds::Trooper))
            CharacterNames::Assign(*stranger, Person::Kade);
}

void GameFlowController::AddMapQuads(LevelInstance& level) {
    std::vector<ExtraQuadMesh::Quad> quads;
    for (const MapQuad& quad : MapQuads) {
        if (quad.map != level.mapName) continue;
        ExtraQuadMesh::Quad& corners = quads.emplace_back();
        for (size_t i = 0; i < corners.size(); ++i)
            corners[i] = GameToEngineSpace(quad.corners[i], false);
    }
    if (!quads.empty()) level.mapData->extraQuads = std::make_shared<ExtraQuadMesh>(quads);
}
