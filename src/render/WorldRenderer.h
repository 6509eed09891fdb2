#pragma once

#include "foundation/Matrix4x4.h"
#include "foundation/Service.h"
#include "render/targets/RenderTargets.h"
#include "render/views/ViewCamera.h"
#include "render/world/IdlePoses.h"
#include "render/world/Sky.h"
#include "render/world/ViewShaderParams.h"
#include "render/world/VisibleSet.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

class Character;
class Entity;
class MapData;
struct LevelRecord;
struct MapFace;
struct MaterialSet;
struct DynamicLight;
struct LightSource;
struct LightView;
struct CarriedLamp;
struct SurfaceBatchMesh;
namespace engine {
class Material;
class Mesh;
class Texture;
class Texture2D;
} // namespace engine

// Draws the current level: first everything opaque into four targets, from which light and colour are resolved into one
// picture, then what is translucent onto that.
class WorldRenderer {
public:
    WorldRenderer();
    ~WorldRenderer();

    RenderTargets targets;
    ViewCamera mainView;
    ViewShaderParams viewParams;

    void SetMap(MapData* newMap) {
        map = newMap;
        visibleSet.Forget();
        idlePoses.Forget();
    }

    // Before a map is first entered: those that nobody visits need none.
    static void BuildLevelMeshes(MapData& level);
    // When a level becomes current or is about to go.
    void ResetFrameLists();
    // Its sky and its light.
    void LoadLevelPictures(const LevelRecord& level);

    // Has threads read all that the level shows, so that nobody waits for it while he plays.
    void PrepareLevel(const Character& player);

    // After the steps of a frame: places the view and finds what it shows. The fraction says how far between the last
    // two states it stands.
    void UpdateView(const Character& player, float fraction);
    void Render(const Character& player, float fraction);

    // Where a thing with these angles (in degrees) and place stands for the shaders, in their axes.
    static Matrix4x4 MatrixFromAngles(Vector3 angles, Vector3 origin, float scale = 1);

private:
    using Entities = std::vector<Entity*>;
    using Faces = std::span<const MapFace* const>;

    // WorldRenderer.cpp: what the view shows
    void PlaceView(const Character& player, float fraction);
    void ListEntities();
    void ListFaces();
    // Neither outside the view nor behind a closed door.
    bool IsVisible(Vector3 mins, Vector3 maxs) const;

    // FramePasses.cpp: a frame from the first draw to the last, and the surfaces of the level
    void ChooseSize();
    void SetUpFrame(const Character& player, float fraction);
    bool ReadsPlaces() const;
    bool CanDrawStraight() const;
    // Only the rich visual style has these.
    bool HasOcclusion() const;
    bool HasGlow() const;
    bool HasFilmTone() const;
    bool HasMirrors() const;
    void DrawFrame(const Character& player);
    engine::Material& BeginPass(engine::Material& material) const;
    void DrawWorldSurfaces();
    void DrawBatches(engine::Material& material, const std::vector<std::shared_ptr<SurfaceBatchMesh>>& batches,
                     int pass) const;
    void DrawOpaqueLiquids(engine::Material& material, Faces faces) const;
    void DrawOcclusion();
    void Resolve();
    void DrawTranslucentFaces(engine::Material& material, Faces faces);
    bool Refracts(const MapFace& face) const;
    void CopyPicture();
    void DrawGlow();
    void Composite(const Character& player);

    // LightPasses.cpp: lights that move or fade, and the shadows at the feet of what moves
    void DrawGroundShadows();
    void DrawGroundShadow(engine::Material& material, const Entity& entity);
    // Without a graphics card: on the floor at a thing's feet, whatever its shape.
    static bool HasFlatShadows();
    void DrawDynamicLights();
    void DrawPointLight(const DynamicLight& light);
    void DrawCarriedLamp(const CarriedLamp& light);
    void DrawLightVolume(engine::Material& material, const Matrix4x4& volume, const engine::Mesh& mesh,
                         bool hasShadows) const;

    // ShadowPasses.cpp: what such a light sees
    static bool HasLightViews();
    void DrawLightCube(const LightSource& light);
    // One view, or the six of a cube.
    void DrawLightViews(const LightSource& light, std::span<const LightView> views);
    void ListCasters(const LightSource& light);
    void DrawCasters(const LightSource& light, const LightView& view);
    engine::Material& BeginCasters(engine::Material& material, const LightSource& light, const LightView& view) const;
    void DrawSurfaceCasters(const LightSource& light, const LightView& view);

    // ModelPasses.cpp: people and things
    // Between the last two places where it was.
    Vector3 ShownPlace(const Entity& entity) const;
    void PlaceModel(const Entity& entity, engine::Material& material) const;
    void DrawModel(engine::Material& material, int pass, const Entity& entity) const;
    // Sets the light of the entity and answers the pass for it.
    using PassChoice = int (*)(engine::Material& material, const Entity& entity);
    void DrawModels(const Entities& models, engine::Material& material, PassChoice choosePass);
    void DrawOpaqueModels();
    void DrawTranslucentModels();
    void DrawModelCasters(const LightSource& light, const LightView& view);
    Matrix4x4 PlaceOfHeldWeapon(const Character& player) const;
    void DrawHeldWeapon(const Character& player);

    // BrushPasses.cpp: doors, lifts and all else that is made of a map's brushes and moves
    void PlaceBrushModel(const Entity& entity, engine::Material& material) const;
    void DrawBrushModels();
    void DrawOpaqueLiquidBrushes();
    void DrawTranslucentBrushModels();
    void ListTranslucentFaces(int32_t node, std::vector<const MapFace*>& faces) const;

    MapData* map = nullptr;
    std::pair<int, int> screenSize;
    float sizeShare = 1;                 // of the screen's size, that the world is drawn in
    int slowFrames = 0, quickFrames = 0; // one after another
    int style = 0;                       // VisualStyle of the frame being drawn
    bool readsPlaces = true;             // the frame being drawn
    bool isStraight = false;             // it is drawn into the picture at once, which nothing else needs
    bool hasMirrors = false;             // it shows something that refracts
    bool isCopyWhole = true;             // what refracts sees all that has been drawn

    // Found by the view update.
    Vector3 viewOrigin, viewAngles;              // in the game's axes
    VisibleSet visibleSet;                       // of the view, but while a light's shadows are drawn, of that light
    std::array<Entities, 7> opaque, translucent; // by their DrawKind
    std::vector<const Entity*> casters;          // of the light whose shadows are being drawn
    IdlePoses idlePoses;
    std::vector<const MapFace*> translucentFaces, opaqueLiquidFaces; // the farthest first

    std::array<std::unique_ptr<MaterialSet>, 2> materialSets; // by style
    MaterialSet* materials = nullptr;                         // of the frame being drawn

    const std::unique_ptr<engine::Mesh> fullScreenQuad, lightSphere, lightPyramid;
    const std::shared_ptr<engine::Texture2D> grainTexture;
    Sky sky;
    std::shared_ptr<engine::Texture2D> lightImage; // of the map below
    std::string litMap;
};

inline WorldRenderer& Renderer() {
    return The<WorldRenderer>();
}
