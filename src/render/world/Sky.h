#pragma once

#include "assets/TexturePair.h"
#include "foundation/Vector.h"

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

    TexturePair panorama; // all of it in one picture, for what mirrors it
    Vector4 turn;         // the axis that it turns about, in the game's axes, and its degrees a second
    Vector4 air;          // its colour, and how much of it lies in a unit of the way: none under a roof
    Vector4 sun;          // towards it, in the engine's axes
    Vector4 sunPath;      // the colour of its path on water

private:
    void LoadAir(const std::string& path, const MapData& map);

    std::array<std::unique_ptr<engine::Mesh>, 6> sides;
    std::array<std::array<std::shared_ptr<engine::Texture2D>, 6>, 2> sidePictures; // by style
    std::unique_ptr<engine::Mesh> walls;                                           // if the level has any
};
