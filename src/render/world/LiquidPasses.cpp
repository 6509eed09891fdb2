/*
 * Draws liquids and panes: the opaque ones, then the translucent ones over the finished picture.
 * In both cases the map's own faces go first and those of brush models follow, each model with its
 * own matrix. Runs of faces that look alike are drawn in one call by DrawAlike, which keeps the
 * order of the list, as translucent faces depend on it. Refracting faces read a copy of the
 * picture. isCopyWhole tells whether that copy is still good for glass, and it carries over from
 * the map's faces to the models.
 */
#include "render/world/LiquidPasses.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Texture2D.h"
#include "entities/Entity.h"
#include "render/post/BlurEffect.h"
#include "render/ShaderProperties.h"
#include "render/world/Frame.h"
#include "render/world/MaterialSet.h"
#include "render/world/ShownPlaces.h"
#include "render/world/ShownThings.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>

using engine::Graphics;
using engine::Material;
using namespace WorldShaders;

namespace {

void SetWaves(Material& material, const TextureSet& textures, int style) {
    material.SetTexture(ShaderProperty::WaveTexture, textures.waves[style]);
    material.SetVector(ShaderProperty::WaveParams, textures.waveParams);
}

int LiquidPassOf(const MapFace& face) {
    return face.flags & SurfaceFlag::Flowing ? LiquidPass::Flowing : LiquidPass::Still;
}

// Only under the open sky does water mirror it, though not all of it need lie there. A ship above it may leave.
bool IsUnderSky(const MapData& map, const MapFace& face) {
    constexpr float height = 8000, aside = 64;
    // The mean of the corners, from which five traces go up: one there and one 64 to each side.
    Vector3 centre;
    for (int32_t i = 0; i < face.edgeCount; ++i)
        centre += map.CornerOf(face, i) * (1 / static_cast<float>(face.edgeCount));
    const auto seesSky = [&](float x, float y) {
        // Starts 1 above the face, so that the trace doesn't begin in its plane.
        const Vector3 place = centre + Vector3{x, y, 1};
        const TraceResult above =
            Collision().TraceThroughWorld(place, {}, {}, place + Vector3{0, 0, height}, ContentMask::Opaque);
        // To hit nothing within the height counts as sky. Only when something was hit is its
        // surface looked at.
        return above.fraction == 1 || (above.surface->flags & SurfaceFlag::Sky);
    };
    return seesSky(0, 0) || seesSky(aside, 0) || seesSky(-aside, 0) || seesSky(0, aside) || seesSky(0, -aside);
}

bool IsWater(const MapFace& face) {
    return Textures().surfaceTextures.Get(face.textureIndex).mode & SurfaceMode::Water;
}

bool MirrorsSky(const MapData& map, const MapFace& face) {
    if (!IsWater(face)) return false;
    // Found out at the first question and kept in the face, as up to five traces for each face in
    // every frame would be dear.
    if (!face.isUnderSky) face.isUnderSky = IsUnderSky(map, face);
    return *face.isUnderSky;
}

// The first one, for which the material is set, and in the same go all that follow and look like it. Answers the rest.
std::span<const MapFace* const> DrawAlike(const MapData& map, const Material& material, int pass,
                                          std::span<const MapFace* const> faces) {
    // The list must not be empty.
    const MapFace& first = *faces.front();
    // Stops at the first face that differs, even if like ones follow later: A A B A makes three
    // calls. Sorting them together would upset the order from back to front. Whatever the callers
    // set in the material by face must depend on nothing but what is compared here.
    const auto end = std::ranges::find_if(faces, [&](const MapFace* face) {
        return face->orderedMesh != first.orderedMesh || face->textureIndex != first.textureIndex ||
               face->flags != first.flags || MirrorsSky(map, *face) != MirrorsSky(map, first);
    });
    std::vector<engine::IndexRange> parts(end - faces.begin());
    std::transform(faces.begin(), end, parts.begin(), [](const MapFace* face) { return face->Triangles(); });
    Graphics::DrawMesh(material, pass, *first.orderedMesh, parts);
    // The first face always equals itself, so the rest is shorter each time and the callers' loops
    // come to an end.
    return {end, faces.end()};
}

// The faces of a brush model lie in a row in the map's list, so this is a view into the map and
// copies nothing.
std::span<const MapFace> FacesOf(const MapData& map, const Entity& brushes) {
    const MapModel& model = map.models[brushes.model.index];
    return std::span(map.faces).subspan(model.firstFace, model.faceCount);
}

} // namespace

void LiquidPasses::DrawOpaque(Material& material, Faces faces) const {
    while (!faces.empty()) {
        const MapFace& face = *faces.front();
        const TextureSet& textures = Textures().surfaceTextures.Get(face.textureIndex);
        // Set for the first face and good for the whole run that DrawAlike takes.
        material.SetTexture(ShaderProperty::MainTexture, textures.colours[frame.view.style]);
        SetWaves(material, textures, frame.view.style);
        faces = DrawAlike(*frame.map, material, LiquidPassOf(face), faces);
    }
}

void LiquidPasses::DrawOpaque() const {
    if (shown.opaqueLiquidFaces.empty() && shown.opaque[DrawKind::Brushes].empty()) return;
    Material& material = frame.Begin(frame.materials->opaqueLiquids);
    // Before the loop, which sets the matrix of one model after another in the same material.
    DrawOpaque(material, shown.opaqueLiquidFaces);
    for (const Entity* entity : shown.opaque[DrawKind::Brushes]) {
        if (entity->model.entry->opaqueLiquidFaceCount == 0) continue;
        material.SetMatrix(ShaderProperty::ModelMatrix, MatrixOfBrushes(*entity, frame.view.stepFraction));
        std::vector<const MapFace*> faces;
        // Without an orderedMesh a face can't be drawn here, as DrawAlike reads the mesh through
        // that pointer.
        for (const MapFace& face : FacesOf(*frame.map, *entity))
            if (face.orderedMesh && !(face.flags & SurfaceFlag::Translucent)) faces.push_back(&face);
        DrawOpaque(material, faces);
    }
}

// Whether water or a pane bends or mirrors what the picture shows. A beam of light doesn't.
bool LiquidPasses::Refracts(const MapFace& face) const {
    const DisplaySettings& options = DisplayOptions();
    // The plain style shows none of it, whatever the options say.
    if (frame.view.style == VisualStyle::Plain) return false;
    switch (Textures().surfaceTextures.Get(face.textureIndex).mode & 0xF) {
    case SurfaceMode::Water: return options.waterRefraction;
    // Lava has no option of its own, and a pane needs both its option and the Glass flag.
    case SurfaceMode::Lava: return true;
    case SurfaceMode::Pane: return options.paneRefraction && (face.flags & SurfaceFlag::Glass);
    default: return false;
    }
}

bool LiquidPasses::HasMirrors() const {
    // The same question that DrawTranslucent asks of each face. If the two differed, faces could
    // refract though nobody had been told to get the picture ready.
    const auto refracts = [this](const MapFace& face) {
        return face.orderedMesh && (face.flags & SurfaceFlag::Translucent) && Refracts(face);
    };
    const auto hasRefractingFace = [&](const Entity* entity) {
        // The count spares a walk through all faces of models that have no translucent one.
        return entity->model.entry->translucentFaceCount > 0 &&
               std::ranges::any_of(FacesOf(*frame.map, *entity), refracts);
    };
    return std::ranges::any_of(shown.translucentFaces, [&](const MapFace* face) { return refracts(*face); }) ||
           std::ranges::any_of(shown.opaque[DrawKind::Brushes], hasRefractingFace);
}

// What glass shows has to have the water behind it.
void LiquidPasses::CopyPicture() {
    frame.targets.BindTarget(ScreenTarget::PictureCopy);
    Blur().Copy(frame.targets.GetTexture(ScreenTarget::Picture));
    // Without this, what follows would be drawn into the copy instead of the picture.
    frame.targets.BindPicture(false);
    isCopyWhole = true;
}

void LiquidPasses::DrawTranslucent(Material& material, Faces faces) {
    constexpr Vector4 thirdTint{1, 1, 1, 0.333f}, twoThirdsTint{1, 1, 1, 0.666f};
    constexpr int32_t thinFlag = 0x10; // the other bit of SurfaceFlag::Translucent is thicker
    while (!faces.empty()) {
        const MapFace& face = *faces.front();
        const TextureSet& textures = Textures().surfaceTextures.Get(face.textureIndex);
        const bool refracts = Refracts(face), isGlass = face.flags & SurfaceFlag::Glass;
        // Glass takes a new copy only if something other than glass was drawn since the last one.
        // With water, pane, pane, water, pane, and a whole copy at the start, that makes two:
        // before the first pane and before the third.
        if (refracts && isGlass && !isCopyWhole) CopyPicture();
        if (!isGlass) isCopyWhole = false; // of several panes behind each other one sees the nearest
        material.SetTexture(ShaderProperty::MainTexture, textures.colours[frame.view.style]);
        material.SetTexture(ShaderProperty::RefractionTexture, frame.targets.GetTexture(ScreenTarget::PictureCopy));
        material.SetTexture(ShaderProperty::DistanceTexture, frame.targets.GetTexture(ScreenTarget::Distance));
        material.SetTexture(ShaderProperty::DistortionTexture, textures.distortion);
        // The alpha tells how much the face covers: a third if it is thin, else two thirds.
        material.SetVector(ShaderProperty::TintColour, face.flags & thinFlag ? thirdTint : twoThirdsTint);
        SetWaves(material, textures, frame.view.style);
        material.SetFloat(ShaderProperty::MirrorStrength, IsWater(face) ? 0.8f : 0);
        material.SetFloat(ShaderProperty::SkyShare, MirrorsSky(*frame.map, face) ? 1 : 0);
        // Passes are reckoned by adding, so PanePass must keep its order: the still and flowing
        // liquids follow Liquid as in LiquidPass, and each refracting pass lies Refracting places
        // after its plain one. Waves outweigh what was chosen for a pane: a flowing, refracting
        // liquid gets Liquid + Flowing + Refracting.
        int pass = face.flags & SurfaceFlag::Flowing ? PanePass::Falls : PanePass::Glass;
        if (face.flags & SurfaceFlag::Waves) pass = PanePass::Liquid + LiquidPassOf(face);
        if (refracts) pass += PanePass::Refracting;
        faces = DrawAlike(*frame.map, material, pass, faces);
    }
}

void LiquidPasses::DrawTranslucent(bool copyIsWhole) {
    // The caller tells whether the copy already shows all that has been drawn so far.
    isCopyWhole = copyIsWhole;
    if (!shown.translucentFaces.empty())
        DrawTranslucent(frame.Begin(frame.materials->translucentSurfaces), shown.translucentFaces);
    if (!shown.opaque[DrawKind::Brushes].empty()) DrawTranslucentBrushModels();
}

void LiquidPasses::DrawTranslucentBrushModels() {
    Material& material = frame.Begin(frame.materials->translucentSurfaces);
    const bool isUnderWater = Collision().PointContents(frame.eye) & ContentFlag::Water;
    const auto isSideOfWater = [&](const MapFace* face) {
        // A normal with z below 0.5 belongs to a face that is steeper than 60 degrees or looks
        // down.
        return (face->flags & SurfaceFlag::Waves) && frame.map->NormalOf(*face).z < 0.5f;
    };
    for (const Entity* entity : shown.opaque[DrawKind::Brushes]) {
        if (entity->model.entry->translucentFaceCount == 0) continue;
        material.SetMatrix(ShaderProperty::ModelMatrix, MatrixOfBrushes(*entity, frame.view.stepFraction));
        std::vector<const MapFace*> faces;
        // Gathered anew in each frame, as the order depends on where the eye is.
        ListTranslucentFaces(*entity->model.entry->headNode, faces);
        // Who swims in water that rises and sinks sees its surface, but not its sides before the walls.
        if (isUnderWater) std::erase_if(faces, isSideOfWater);
        DrawTranslucent(material, faces);
    }
}

// The tree stands where the map has it, also when the model has moved: its faces keep their order among themselves.
void LiquidPasses::ListTranslucentFaces(int32_t node, std::vector<const MapFace*>& faces) const {
    const MapData& map = *frame.map;
    if (node >= 0) {
        const MapNode& split = map.nodes[node];
        // An eye exactly in the plane counts as in front. With a level plane at height 64 and the
        // eye at 100 the distance is 36, so child 1, behind the plane, is listed first.
        const bool inFront = Dot(split.plane->normal, frame.eye) - split.plane->distance >= 0;
        // First the side away from the eye, then its own: so the list runs from the farthest face
        // to the nearest, and each is blended over what lies behind it.
        ListTranslucentFaces(split.children[inFront ? 1 : 0], faces);
        ListTranslucentFaces(split.children[inFront ? 0 : 1], faces);
        return;
    }
    // Negative numbers stand for leaves, counted from -1: -1 is leaf 0 and -4 is leaf 3.
    const MapLeafView& leaf = map.leafViews[-1 - node];
    for (int32_t i = 0; i < leaf.leafFaceCount; ++i) {
        // A leaf names its faces through leafFaces, not directly. Opaque ones are left out here,
        // as DrawOpaque draws the liquids among them.
        const MapFace& face = map.faces[map.leafFaces[leaf.firstLeafFace + i]];
        if (face.orderedMesh && (face.flags & SurfaceFlag::Translucent)) faces.push_back(&face);
    }
}
