#pragma once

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
    ShadowPasses(Frame& frame, ShownThings& shown, const ModelPasses& models)
        : frame(frame), shown(shown), models(models) {}

    // As the player wants it, and the machine allows.
    static bool AreOn();

    // All around a light, into the targets' cube.
    void DrawCube(const LightSource& light);
    // In one direction.
    void DrawView(const LightSource& light, const LightView& view);

private:
    void Draw(const LightSource& light, std::span<const LightView> views);
    void FindCasters(const LightSource& light);
    void DrawSurfaces(const LightSource& light, const LightView& view);
    void DrawModels(const LightSource& light, const LightView& view) const;
    engine::Material& Begin(engine::Material& material, const LightSource& light, const LightView& view) const;

    Frame& frame;
    ShownThings& shown;
    const ModelPasses& models;
    std::vector<const Entity*> casters; // of the light at hand
};
