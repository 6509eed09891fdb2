#pragma once

#include "foundation/Service.h"
#include "render/targets/FrameSize.h"
#include "render/views/ViewCamera.h"
#include "render/world/Frame.h"
#include "render/world/LightPasses.h"
#include "render/world/LiquidPasses.h"
#include "render/world/ModelPasses.h"
#include "render/world/ShownThings.h"
#include "render/world/Sky.h"
#include "render/world/SurfacePasses.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>

struct LevelRecord;
class MapData;
struct MaterialSet;
class PlayerCharacter;
namespace engine {
class Texture2D;
}

// Draws the current level: first everything opaque into four targets, from which light and colour are resolved into one
// picture, then what is translucent onto that.
class WorldRenderer {
public:
    WorldRenderer();
    ~WorldRenderer();

    ViewCamera mainView;
    const RenderTargets& Targets() const { return frame.targets; }

    void SetMap(MapData* map);
    Vector3 LightOnSmoke(Vector3 place) const;
    // The name of its picture, if it is near.
    std::string_view GroundBelow(Vector3 place) const;
    // Its sky and its light.
    void LoadLevelPictures(const LevelRecord& level);
    // When a level becomes current or is about to go.
    void ForgetEntities() { shown.Clear(); }

    // Has threads read all that the level shows, so that nobody waits for it while he plays.
    void PrepareLevel(const PlayerCharacter& player);

    // After the steps of a frame: places the view and finds what it shows. The fraction says how far between the last
    // two states it stands.
    void UpdateView(const PlayerCharacter& player, float fraction);
    void Render(const PlayerCharacter& player, float fraction);

private:
    void PlaceView(const PlayerCharacter& player, float fraction);
    void SetUpFrame(const PlayerCharacter& player, float fraction);
    void ChooseTargets();
    void DrawFrame(const PlayerCharacter& player);
    void DrawOpaque(const PlayerCharacter& player);
    void DrawTranslucent(const PlayerCharacter& player);

    FrameSize size;
    Frame frame;
    ShownThings shown{mainView};
    SurfacePasses surfaces{frame, shown};
    LiquidPasses liquids{frame, shown};
    ModelPasses models{frame, shown};
    LightPasses lights{frame, shown, models};
    Sky sky;

    std::array<std::unique_ptr<MaterialSet>, 2> materialSets; // by style
    const std::shared_ptr<engine::Texture2D> grainTexture;
    std::shared_ptr<engine::Texture2D> lightImage; // of the map below
    std::string litMap;
};

inline WorldRenderer& Renderer() {
    return The<WorldRenderer>();
}
