#pragma once

#include "render/world/ShadowPasses.h"

#include <memory>

class Character;
class ShownThings;
struct CarriedLamp;
struct DynamicLight;
struct Matrix4x4;
namespace engine {
class Mesh;
}

// Lights what the opaque passes have left: by lights that move or fade, as the light images know nothing of them.
// Neither do they know of the shadows at the feet of what moves, without which people and things seem to hang over the
// floor.
class LightPasses {
public:
    LightPasses(Frame& frame, const ShownThings& shown, const ModelPasses& models);
    ~LightPasses();

    void DrawGroundShadows() const;
    void DrawLights();
    // Some of it is to be drawn, for which it reads the normals and places of all that is seen.
    static bool ReadPlaces();
    // Before another map.
    void Forget() { shadows.Forget(); }

private:
    void DrawGroundShadow(engine::Material& material, const Entity& entity) const;
    void DrawPointLight(const DynamicLight& light);
    void DrawCarriedLamp(const CarriedLamp& light);
    void DrawVolume(engine::Material& material, const Matrix4x4& volume, const engine::Mesh& mesh,
                    bool hasShadows) const;
    engine::Material& Begin(engine::Material& material) const;

    const Frame& frame;
    const ShownThings& shown;
    ShadowPasses shadows;
    const std::unique_ptr<engine::Mesh> sphere, pyramid;
};
