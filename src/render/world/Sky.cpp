/*
 * Loads what a level's sky is drawn with and draws it as walls of the level or as a box of six
 * pictures around the eye. Load names the files after the level's skyName, except for the panorama
 * of an inn, and fills look with the values that materials need. It must run before the drawing,
 * as there are no pictures or walls until then.
 */
#include "render/world/Sky.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "entities/Entity.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "render/ShaderProperties.h"
#include "render/shaders/WorldShaders.h"
#include "render/world/BuiltInMeshes.h"
#include "world/EntityWorld.h"

#include <algorithm>

using engine::Resources;
using engine::Texture2D;
namespace SkyPass = WorldShaders::SkyPass;

// Defined here because the header only declares Mesh, and a unique_ptr needs the whole type to
// delete one.
Sky::Sky() : sides(BuildSkyBoxMeshes()) {}
Sky::~Sky() = default;

// A picture of three texels tells them.
void Sky::LoadAir(const std::string& path, const MapData& map) {
    constexpr float densest = 0.001f;
    // Cleared first, so a level without the file or without a sky texture doesn't keep the air and
    // sun of the one before.
    look.air = look.sun = look.sunPath = {};
    const auto isSky = [](const MapTextureInfo& side) { return side.flags & SurfaceFlag::Sky; };
    const auto file = Resources::ReadFile(path);
    if (!file || std::ranges::none_of(map.textureInfos, isSky)) return;
    const engine::Picture picture = engine::Picture::Decode(*file);
    const auto texel = [&](int x) {
        const uint8_t* t = picture.At(x, 0);
        return Vector4{t[0] / 255.0f, t[1] / 255.0f, t[2] / 255.0f, t[3] / 255.0f};
    };
    look.air = texel(0);
    // The fourth channel scales the density: 255 gives 0.001 for each unit, 51 gives 0.0002.
    look.air.w *= densest;
    const Vector4 place = texel(1);
    // Bytes have no sign, so 0 to 255 stands for -1 to 1. The third channel goes second, as the
    // height does in the engine's axes.
    look.sun = {2 * place.x - 1, 2 * place.z - 1, 2 * place.y - 1, 0};
    look.sunPath = texel(2);
}

void Sky::Load(const LevelRecord& level, const MapData& map) {
    // The order must be that of the meshes in sides, as DrawBox pairs both by number.
    constexpr std::array<std::string_view, 6> endings{"_north", "_south", "_west", "_east", "_up", "_down"};
    const std::string name = "sky/" + level.skyName;
    for (size_t i = 0; i < endings.size(); ++i) {
        const std::string side = name + std::string(endings[i]);
        sidePictures[VisualStyle::Plain][i] = Resources::Load<Texture2D>(side);
        sidePictures[VisualStyle::Rich][i] = Resources::Load<Texture2D>(std::string(RichFolder) + side);
    }
    look.panorama = Textures().LoadPair(level.isInn ? "sky/rest_all" : name + "_all");
    look.turn = {level.skyAxis.x, level.skyAxis.y, level.skyAxis.z, level.skyRotation};
    LoadAir(name + "_air.png", map);
    const Entity* world = World().GetWorldEntity();
    walls = BuildSkyWalls(world && world->mapKeys ? world->mapKeys->Text("sky_walls") : "");
}

void Sky::DrawWalls(engine::Material& material) const {
    if (walls) engine::Graphics::DrawMesh(material, SkyPass::Wall, *walls);
}

void Sky::DrawBox(engine::Material& material, Vector3 eye, int style) const {
    // Moved along with the eye, the box never comes nearer.
    material.SetMatrix(ShaderProperty::ModelMatrix, Matrix4x4::Translate(eye));
    for (size_t i = 0; i < sides.size(); ++i) {
        material.SetTexture(ShaderProperty::SkyTexture, sidePictures[style][i]);
        engine::Graphics::DrawMesh(material, SkyPass::Box, *sides[i]);
    }
}
