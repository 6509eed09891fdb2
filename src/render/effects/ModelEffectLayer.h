#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "foundation/Matrix4x4.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <cstdint>

struct ModelTag;

// What leaves the weapon in the player's hand: the fire at its muzzle or a stream of flames. There is one at a time, in
// the space of the weapon: x is forward, z up.
class ModelEffectLayer {
public:
    // In each step in which the weapon's model shows the tag.
    void ShowTag(const ModelTag& tag, Vector3 position);
    // Flies on for some steps. The tag says how wide it is.
    void SpawnShot(int32_t kind, int32_t weaponFrame, const ModelTag& tag);
    void ShowStream();

    void Update();
    void Draw(const ViewShaderParams& view, int style, const Matrix4x4& weapon);

private:
    enum class Mode { Nothing, Ribbon, Stream };

    void SetWidths(const ModelTag& tag, float scale);
    void SetBrightness();

    Mode mode = Mode::Nothing;
    int32_t stepsLeft = 0;
    int32_t picture = 0;
    Vector3 step;
    RibbonVertex ribbon;
    Vector3 tagPosition;
    float streamRoll = 0; // radians

    engine::Mesh ribbonMesh, streamMesh;
    engine::Material ribbonMaterial{EffectShaders::muzzleFlash}, streamMaterial{EffectShaders::stream};
};
