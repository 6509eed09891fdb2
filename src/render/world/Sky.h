#pragma once

#include "render/world/ViewShaderParams.h"

#include <array>
#include <memory>
#include <string>

class MapData;
struct LevelRecord;

namespace engine {
class Material;
class Mesh;
class Texture2D;
} // namespace engine

// What a level has above and around it.
class Sky {
public:
    Sky();
    ~Sky();

    void Load(const LevelRecord& level, const MapData& map);

    // These show the sky and hide what lies behind them, so they come before all else.
    void DrawWalls(engine::Material& material) const;
    // Round the eye, which stands there in the engine's axes.
    void DrawBox(engine::Material& material, Vector3 eye, int style) const;

    SkyLook look;

private:
    void LoadAir(const std::string& path, const MapData& map);

    std::array<std::unique_ptr<engine::Mesh>, 6> sides;
    std::array<std::array<std::shared_ptr<engine::Texture2D>, 6>, 2> sidePictures; // by style
    std::unique_ptr<engine::Mesh> walls;                                           // if the level has any
};
