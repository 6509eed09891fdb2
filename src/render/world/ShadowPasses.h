#pragma once

#include "render/world/VisibleSet.h"

#include <span>
#include <vector>

class Entity;
class Frame;
class ModelPasses;
class ShownThings;
struct LightSource;
struct LightView;
namespace engine {
class Material;
}

// Draws what a light sees of the level. Whatever lies behind that is in its shadow.
class ShadowPasses {
public:
    ShadowPasses(Frame& frame, const ShownThings& shown, const ModelPasses& models)
        : frame(frame), shown(shown), models(models) {}

    // As the player wants it, and the machine allows.
    static bool AreOn();

    // All around a light, into the targets' cube.
    void DrawCube(const LightSource& light);
    // In one direction.
    void DrawView(const LightSource& light, const LightView& view);
    // Before another map.
    void Forget() { seen.Forget(); }

private:
    void Draw(const LightSource& light, std::span<const LightView> views);
    bool IsInPicture(const LightSource& light, int face) const;
    void FindCasters(const LightSource& light);
    void DrawSurfaces(const LightSource& light, const LightView& view);
    void DrawModels(const LightSource& light, const LightView& view) const;
    engine::Material& Begin(engine::Material& material, const LightSource& light, const LightView& view) const;

    Frame& frame;
    const ShownThings& shown;
    const ModelPasses& models;
    VisibleSet seen;                    // by the light at hand
    std::vector<const Entity*> casters; // in its way
};
