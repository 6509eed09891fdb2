/*
 * Draws a level into a texture and hands out what came of it as single colours or as a picture.
 * Load and LoadBuilt read a map and pass it through UseMap to collision, models and renderer. Draw
 * then moves the player's eyes, renders and copies the pixels into `texels`, which At and
 * TakePicture read. So a level has to be loaded before Draw, and Draw called before either of
 * them.
 */
#include "support/DrawnLevel.h"

#include "assets/map/MapReader.h"
#include "assets/map/SurfaceBuilder.h"
#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "engine/Resources.h"
#include "engine/Screen.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/RenderSnapshots.h"
#include "mapcompiler/MapCompiler.h"
#include "player/PlayerEntity.h"
#include "render/WorldRenderer.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"

#include <cstdlib>
#include <stdexcept>

// Members are made in the order in which the class declares them. `game` therefore reads the
// parameter `mapName` before it is moved into the member of the same name, and the target texture
// is made after the device.
DrawnLevel::DrawnLevel(int width, int height, std::string mapName, const std::string& contentFolder)
    : host({.headless = true, .content = contentFolder}), game(mapName), mapName(std::move(mapName)),
      device(engine::GlDevice::Open(nullptr)), target({.width = width, .height = height}) {}

void DrawnLevel::UseMap() {
    // The map knows its textures by name. Each gets its index here, before the surfaces are built.
    for (MapTextureInfo& info : map.textureInfos)
        info.textureIndex = Textures().surfaceTextures.ResolveMapTexture(info.name, info.flags, info.contents);
    Collision().AttachMap(&map);
    Models().SetMap(&map);
    Renderer().SetMap(&map);
    SurfaceBuilder::BuildLevel(map);
    Level().skyName = "day";
    Renderer().LoadLevelPictures(Level());
}

void DrawnLevel::Load(const MapSource& source) {
    MapReader::Read(CompileMap(source, MapShape::Open), map);
    UseMap();
}

void DrawnLevel::LoadBuilt() {
    const auto bytes = engine::Resources::ReadFile("maps/" + mapName + ".bytes");
    if (!bytes) throw std::runtime_error("there is no built level " + mapName);
    MapReader::Read(*bytes, map);
    UseMap();
    Collision().Visibility().FloodAllAreas();
    World().SpawnMapEntities(map.entityText);
    // UseMap has loaded the pictures already, but before the entities were spawned.
    Renderer().LoadLevelPictures(Level());
    Level().levelTime = 1; // nobody is on his way from elsewhere
    // No step of the game runs here, so lights and snapshots are made by hand. Nothing happens
    // between beginning and finishing a snapshot, so no entity is caught in motion.
    for (Entity* entity : ActiveEntities()) {
        Lights().AssignEntityLights(*entity);
        BeginSnapshot(*entity);
        FinishSnapshot(*entity);
    }
}

void DrawnLevel::Draw(Vector3 eye, Vector3 angles) {
    engine::Screen::SetResolution(target.Width(), target.Height(), engine::FullScreenMode::Windowed);
    PlayerRecord& record = game.Player().Record();
    // The previous place is set along with the present one, so that blending the two gives `eye`
    // whatever the share of each.
    record.viewState.moveState.origin = record.prevMoveState.origin = eye;
    record.viewState.viewAngles = angles;
    device->SetFrame(&target);
    Renderer().UpdateView(game.Player(), 1);
    Renderer().Render(game.Player(), 1);
    texels = device->ReadPixels(target);
}

// Texels lie row by row, four floats each. On a target of 100 by 50, At(0.5, 0.5) is column 50 of
// row 25 and begins at float (25 * 100 + 50) * 4 = 10200. Both x and y must stay below 1, which
// would be one column or row too far. The alpha that was drawn is not passed on.
Colour DrawnLevel::At(float x, float y) const {
    const auto column = static_cast<size_t>(x * static_cast<float>(target.Width()));
    const auto row = static_cast<size_t>(y * static_cast<float>(target.Height()));
    const float* texel = &texels[(row * target.Width() + column) * 4];
    return {texel[0], texel[1], texel[2], 1};
}

engine::Picture DrawnLevel::TakePicture() const {
    engine::Picture picture{target.Width(), target.Height(), {}};
    // Fractions are cut off, so 0.5 becomes 127. The values have to lie between 0 and 1 to fit a
    // byte.
    for (float value : texels)
        picture.texels.push_back(static_cast<uint8_t>(value * 255));
    return picture;
}

engine::Picture ReadPicture(const std::string& path) {
    const auto file = engine::Resources::ReadFromDisk(path);
    if (!file) throw std::runtime_error(path + " can't be read");
    return engine::Picture::Decode(*file);
}

double Difference(const engine::Picture& a, const engine::Picture& b) {
    if (a.texels.size() != b.texels.size()) return 1;
    double sum = 0;
    for (size_t i = 0; i < a.texels.size(); ++i)
        sum += std::abs(a.texels[i] - b.texels[i]);
    return sum / static_cast<double>(a.texels.size()) / 255;
}
