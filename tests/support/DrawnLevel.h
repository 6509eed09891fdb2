#pragma once

#include "assets/map/MapData.h"
#include "engine/drawing/gl/GlDevice.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/Host.h"
#include "support/TestGame.h"

#include <memory>
#include <string>

class MapSource;

// A level as somebody who stands in it sees it, drawn without a window.
class DrawnLevel {
public:
    DrawnLevel(int width, int height, std::string mapName = "test", const std::string& contentFolder = "");

    // False where there is no OpenGL 4.5; then nothing else may be called.
    bool CanDraw() const { return device != nullptr; }

    void Load(const MapSource& source);
    // The built level of that name, with all that stands in it.
    void LoadBuilt();

    void Draw(Vector3 eye, Vector3 angles);
    // What was drawn last. x and y run from 0 to 1, from the upper left corner.
    Colour At(float x, float y) const;
    engine::Picture TakePicture() const;

    engine::Host host;
    TestGame game;

private:
    void UseMap();

    const std::string mapName;
    std::unique_ptr<engine::GlDevice> device;
    MapData map;
    engine::RenderTexture target;
    std::vector<float> texels;
};

engine::Picture ReadPicture(const std::string& path);
// On average over all colours of all texels, from 0 to 1; 1 for pictures of different sizes.
double Difference(const engine::Picture& a, const engine::Picture& b);
