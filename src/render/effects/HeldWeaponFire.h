#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "entities/EffectEvent.h"
#include "foundation/Matrix4x4.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <cstdint>

struct ModelTag;

// What leaves the weapon in the player's hand: the fire at its muzzle, and a flash or a stream of flames. All is in the
// space of the weapon: x is forward, z up.
class HeldWeaponFire {
public:
    // In each step in which the weapon's model shows the tag.
    void ShowTag(const ModelTag& tag, Vector3 position);
    // Flies on for some steps. The tag says how wide it is.
    void SpawnShot(const Effect::HeldWeaponFire& fire, const ModelTag& tag);
    void ShowStream();

    void Update();
    void Draw(const ViewShaderParams& view, const Matrix4x4& weapon);

private:
    struct Fire {
        int32_t stepsLeft = 0; // 0: out
        std::string_view picture;
        Vector3 step;
        Vector3 place;
        RibbonVertex ribbon;
        engine::Mesh mesh;

        void Light(std::string_view newPicture, int32_t steps, const ModelTag& tag, float scale);
        void Burst();
        void Update();
    };

    Fire atMuzzle, shot;
    Vector3 tagPosition;
    int32_t streamStepsLeft = 0;
    float streamRoll = 0; // radians

    engine::Mesh streamMesh;
    engine::Material ribbonMaterial{EffectShaders::muzzleFlash}, streamMaterial{EffectShaders::stream};
};
