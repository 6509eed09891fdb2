#pragma once

#include "render/targets/RenderTargets.h"
#include "render/world/ViewShaderParams.h"

#include <memory>

class MapData;
struct MaterialSet;
namespace engine {
class Material;
class Mesh;
} // namespace engine

// What all that draws a frame shares.
class Frame {
public:
    Frame();
    ~Frame();

    RenderTargets targets;
    MapData* map = nullptr;
    Vector3 eye, eyeAngles; // in the game's axes
    ViewShaderParams view;
    MaterialSet* materials = nullptr; // in the visual style of the view
    bool hasMirrors = false;          // it shows something that refracts
    bool readsPlaces = true;          // something reads the normals and places that surfaces write
    bool isStraight = false;          // it is drawn into the picture at once, which nothing else needs

    // Only the rich visual style has these.
    bool HasOcclusion() const;
    bool HasGlow() const;
    bool HasFilmTone() const;
    static bool HasUsualGamma();

    // Gives a material what it needs to know of the frame, and things that stand where the map has them.
    engine::Material& Begin(engine::Material& material) const;
    // Draws all over the target.
    void Fill(const engine::Material& material, int pass) const;

private:
    const std::unique_ptr<engine::Mesh> wholeTarget;
};
