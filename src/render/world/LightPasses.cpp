/*
 * Draws shadows on the ground and the light of moving, fading and carried lamps over what the
 * opaque passes have left. For each of them a sphere or pyramid is placed around the space it
 * reaches, and DrawVolume draws it in two passes that read the normals and distances on the
 * screen. Lights that cast shadows first have ShadowPasses draw what stands in their way, into a
 * target that the next light uses again. So shadow and light must be drawn in turn, light by
 * light. On a software device the ground shadows are flat shapes on the floor instead.
 */
#include "render/world/LightPasses.h"

#include "assets/map/MapFormat.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Texture2D.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "render/effects/EffectsManager.h"
#include "render/ShaderProperties.h"
#include "render/world/BuiltInMeshes.h"
#include "render/world/Frame.h"
#include "render/world/LightView.h"
#include "render/world/MaterialSet.h"
#include "render/world/ShownPlaces.h"
#include "render/world/ShownThings.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>

using engine::Material;
namespace LightPass = WorldShaders::LightPass;

// The engine has its height in y, the game in z: {1, 2, 3} becomes {1, 3, 2, 0}.
static Vector4 InEngineAxes(Vector3 v) {
    return {v.x, v.z, v.y, 0};
}

// Without a graphics card: on the floor at a thing's feet, whatever its shape.
static bool HasFlatShadows() {
    return engine::Graphics::Device()->IsSoftware();
}

static bool HasLights() {
    const DynamicLightLayer& lights = Effects().lights;
    return !lights.MovingLights().empty() || !lights.FadingLights().empty() || !lights.CarriedLamps().empty();
}

bool LightPasses::ReadPlaces() {
    // Flat shadows find the floor by a trace, so on their own they don't call for the places.
    return HasLights() || (DisplayOptions().shadows && !HasFlatShadows());
}

LightPasses::LightPasses(Frame& frame, const ShownThings& shown, const ModelPasses& models)
    : frame(frame), shown(shown), shadows(frame, shown, models), sphere(BuildLightSphere()),
      pyramid(BuildLightPyramid()) {}
// Defined here, where engine::Mesh is a complete type. The header only declares it, and the
// unique_ptrs couldn't delete it there.
LightPasses::~LightPasses() = default;

// Lights every pixel inside the volume once, wherever the eye stands.
void LightPasses::DrawVolume(Material& material, const Matrix4x4& volume, const engine::Mesh& mesh,
                             bool hasShadows) const {
    // Bound anew for each volume, so callers may have drawn into other targets before.
    frame.targets.BindLight();
    material.SetMatrix(ShaderProperty::ModelMatrix, volume);
    // Mark has to come first, as the second pass lights what it has marked.
    for (const int pass : {LightPass::Mark, hasShadows ? LightPass::Shadowed : LightPass::Lit}) {
        engine::Graphics::DrawMesh(material, pass, mesh);
    }
}

// What is drawn into these lies in the places that surfaces have left.
Material& LightPasses::Begin(Material& material) const {
    // Sets what stays the same for all volumes of a material. Place, colour and range are set for
    // each one later.
    frame.Begin(material);
    material.SetTexture(ShaderProperty::NormalTexture, frame.targets.GetTexture(ScreenTarget::Normal));
    material.SetTexture(ShaderProperty::DistanceTexture, frame.targets.GetTexture(ScreenTarget::Distance));
    return material;
}

void LightPasses::DrawGroundShadows() const {
    if (!DisplayOptions().shadows) return;
    Material& material = Begin(frame.materials->groundShadow);
    // Takes in every kind between Model and Character, so the order of DrawKind matters here.
    for (int32_t kind = DrawKind::Model; kind <= DrawKind::Character; ++kind)
        for (const Entity* entity : shown.opaque[kind])
            DrawGroundShadow(material, *entity);
}

void LightPasses::DrawGroundShadow(Material& material, const Entity& entity) const {
    constexpr float spread = 1.3f, characterRadius = 30, height = 24, least = 2, stair = 8;
    const Vector3 &mins = entity.drawn.boundsMin, &maxs = entity.drawn.boundsMax;
    // The drawn bounds lie in the world, at the place of the last step. This is how far the
    // picture has the entity away from there.
    const Vector3 moved = ShownPlace(entity, frame.view.stepFraction) - entity.position;
    Vector3 place = moved + Vector3{(mins.x + maxs.x) / 2, (mins.y + maxs.y) / 2, mins.z};
    // Half the box, a little wider, in the engine's axes with the height in the middle: a box 40
    // wide reaches 20 * 1.3 = 26 to each side.
    Vector3 reach{(maxs.x - mins.x) / 2 * spread, height, (maxs.y - mins.y) / 2 * spread};
    if (entity.drawn.kind == DrawKind::Character) {
        // People get the same round shadow whatever their pose does to the box. Its middle lies a
        // stair's height above the feet: at z 100 with a boundsMin.z of -24 it is at 84.
        place = moved + entity.position + Vector3{0, 0, entity.boundsMin.z + stair};
        reach = {characterRadius, height, characterRadius};
    }
    const Vector4 middle = InEngineAxes(place);
    // Keeps thin things from giving a reach of 0, by which the inverse below would divide.
    reach = {std::max(reach.x, least), reach.y, std::max(reach.z, least)};
    if (HasFlatShadows()) {
        constexpr float above = 2;
        // From a little above the place, so that a floor at just that height is still hit, down to
        // the shadow's height below it. The entity itself is left out, or it would be hit first.
        const TraceResult below = Collision().Trace(place + Vector3{0, 0, above}, {}, {}, place - Vector3{0, 0, height},
                                                    &entity, ContentMask::Opaque);
        if (below.fraction == 1) return; // or what flies would darken the sky
        // A trace that starts inside something solid has no floor to tell, so the place itself
        // serves.
        const float floor = below.startSolid ? place.z : below.endPosition.z;
        frame.isStraight ? frame.targets.BindPicture(false) : frame.targets.BindLight();
        // Scaled first and then moved. The height stays at 1, as the shape is flat.
        material.SetMatrix(ShaderProperty::ModelMatrix,
                           Matrix4x4::Translate({middle.x, floor, middle.z}) * Matrix4x4::Scale({reach.x, 1, reach.z}));
        return frame.Fill(material, LightPass::FlatGround);
    }
    const Vector3 inverse{1 / reach.x, 1 / reach.y, 1 / reach.z};
    // Brings a place into the shadow's own measure, with 0 in the middle and 1 at the edge: with a
    // reach of 26, a point 13 aside is at 0.5.
    material.SetMatrix(ShaderProperty::GroundMatrix,
                       Matrix4x4::Scale(inverse) * Matrix4x4::Translate({-middle.x, -middle.y, -middle.z}));
    constexpr float meshReserve = 1.5f; // the corners of the ground's shape lie outside the sphere
    DrawVolume(material, Matrix4x4::Translate({middle.x, middle.y, middle.z}) * Matrix4x4::Scale(reach * meshReserve),
               *sphere, false);
}

void LightPasses::DrawLights() {
    if (!HasLights()) return;
    const DynamicLightLayer& lights = Effects().lights;
    // Both materials get the screen's textures once, before the loops, as the lights below set
    // only their own values.
    Begin(frame.materials->pointLight);
    Begin(frame.materials->spotlight);
    for (const DynamicLight& light : lights.MovingLights())
        DrawPointLight(light);
    for (const DynamicLight& light : lights.FadingLights())
        DrawPointLight(light);
    for (const CarriedLamp& light : lights.CarriedLamps())
        DrawCarriedLamp(light);
}

void LightPasses::DrawPointLight(const DynamicLight& light) {
    constexpr float meshReserve = 1.1f; // the sphere's flat sides lie inside the light's reach
    // Between the last two steps of the game, so that the light glides along with what is drawn: a
    // stepFraction of 0.25 is a quarter of the way.
    const Vector3 place = GameMath::LerpVector(light.previousPosition, light.position, frame.view.stepFraction);
    const Vector3 reach{light.radius, light.radius, light.radius};
    // Tested before the shadows, which would otherwise be drawn for a light that reaches nothing
    // in the picture.
    if (!shown.Contains(place - reach, place + reach)) return;
    constexpr float leastShadowRadius = 50;
    const bool hasShadows = ShadowPasses::AreOn() && light.radius >= leastShadowRadius;
    // There is one cube for all lights, so this must be followed by this light's volume before the
    // next cube is drawn.
    if (hasShadows) shadows.DrawCube({InEngineAxes(place), place, light.radius, light.carrier});
    Material& material = frame.materials->pointLight;
    material.SetTexture(ShaderProperty::ShadowTexture, frame.targets.LightCube());
    material.SetVector(ShaderProperty::LightPosition, InEngineAxes(place));
    material.SetVector(ShaderProperty::LightColour, {light.colour.x, light.colour.y, light.colour.z, 0});
    material.SetFloat(ShaderProperty::LightRange, light.radius);
    // The mesh is a tenth larger, but LightRange stays the true radius: 110 and 100 for a radius
    // of 100.
    DrawVolume(material, MatrixFromAngles({}, place, light.radius * meshReserve), *sphere, hasShadows);
}

void LightPasses::DrawCarriedLamp(const CarriedLamp& light) {
    struct Lamp {
        float coneDegrees, range, focus, strength;
    };
    constexpr Lamp playersLamp{45, 1000, 5, 2}, charactersLamp{55, 1500, 8, 1};
    // Turns the whole angle of the cone into half of it in radians.
    constexpr float halfRadians = 0.0087266463f, behindEye = 10;
    const Lamp& lamp = light.isPlayers ? playersLamp : charactersLamp;

    Vector3 place = GameMath::LerpVector(light.previousPosition, light.position, frame.view.stepFraction);
    Vector3 angles = GameMath::LerpAngles(light.previousAngles, light.angles, frame.view.stepFraction);
    if (light.isPlayers) {
        angles = frame.eyeAngles;
        // The player's lamp follows the eye of this frame rather than the steps of the game, or it
        // would lag behind his view. It starts a little behind the eye, so that the cone already
        // has some width there.
        place = frame.eye - GameMath::AnglesToAxes(angles).forward * behindEye;
    }
    const ProjectionBuilder::ViewAxes axes = ProjectionBuilder::AngleVectors(angles);
    const Vector4 eye = InEngineAxes(place);
    // Half the cone's width at its far end: 1000 * tan(22.5 degrees), about 414, for the player's
    // lamp and about 781 for the others.
    const float width = lamp.range * std::tan(lamp.coneDegrees * halfRadians);
    const LightSource source{eye, place, lamp.range, light.carrier};
    // Built for the player's lamp as well, since the material takes its matrix even without
    // shadows.
    const LightView view(source, axes, lamp.coneDegrees);

    const bool hasShadows = ShadowPasses::AreOn() && !light.isPlayers; // the player wouldn't see them
    if (hasShadows) shadows.DrawView(source, view);

    Material& material = frame.materials->spotlight;
    material.SetTexture(ShaderProperty::MainTexture, Textures().effectTextures.Get("spotlight")[frame.view.style]);
    material.SetTexture(ShaderProperty::ShadowTexture, frame.targets.LightView());
    material.SetVector(ShaderProperty::LightPosition, eye);
    material.SetVector(ShaderProperty::LightColour, {lamp.strength, lamp.strength, lamp.strength, 0});
    material.SetVector(ShaderProperty::LightDirection, {axes.forward.x, axes.forward.y, axes.forward.z, 0});
    material.SetFloat(ShaderProperty::LightRange, lamp.range);
    material.SetFloat(ShaderProperty::LightFocus, lamp.focus);
    material.SetMatrix(ShaderProperty::LightViewProjection, view.viewProjection);
    // The pyramid is stretched to the range along its first axis and to the width along the other
    // two, then turned and moved to the lamp.
    DrawVolume(material, MatrixFromAngles(angles, place) * Matrix4x4::Scale({lamp.range, width, width}), *pyramid,
               hasShadows);
}
