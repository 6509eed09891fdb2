#pragma once

#include "foundation/Vector.h"

#include <string_view>

class Entity;
class MapData;
namespace engine {
class Camera;
}

// Draws the current level.
class WorldRenderer {
public:
    void SetMap(MapData* newMap) { map = newMap; }
    MapData* GetMap() const { return map; }

    // Once for each unit: counting the faces of all its maps, then the meshes.
    void ResetFaceTallies();
    void ClearSurfaceTallies();
    void CountLevelSurfaces(MapData& level);
    void BuildMapBatches(MapData& level);
    void BuildLevelMeshes(MapData& level);
    void RebuildFaceLists();
    void ClearBatchLists();

    // When a level becomes current.
    void ResetFrameLists();
    void LoadSkyTextures(std::string_view mapName, std::string_view skyName, bool isRestMap, Vector3 axis,
                         float rotation);

    void SetFov(float degrees);

    void CollectVisibleLights(Entity& player);
    // After the steps of a frame. The fraction says how far between two states the view stands.
    void UpdateView(Entity& player, engine::Camera& camera, float fraction);
    void Render(Entity& player, engine::Camera& camera, float fraction);

private:
    MapData* map = nullptr;
};
