/*
 * Compiles a level in memory, bakes its light, and looks down on it once for each point of a
 * picture. DrawPlan runs these steps in order, since light is baked into the compiled file before
 * that is read as a map, and traces need the map attached to the staged game. InhabitedPart
 * chooses the stretch to draw, and LookDown turns one trace into a colour.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "engine/drawing/Picture.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "levelreader/LevelReader.h"
#include "lightbaker/LightBaker.h"
#include "lightbaker/LightSources.h"
#include "mapcompiler/MapCompiler.h"
#include "render/world/FloorLight.h"
#include "stagedgame/StagedGame.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>

#include <fmt/format.h>

// Draws the plan of a level while its source is being written: what one looks down on from a height, in the light that
// falls there, as far as things and people stand about.

namespace {

// Only entities without brushes count, and the world itself doesn't, so empty outskirts don't
// shrink the plan. The box grows by 250 units sideways.
Bounds InhabitedPart(const MapSource& source) {
    constexpr Vector3 around{250, 250, 0};
    Bounds part;
    for (const SourceEntity& entity : source.entities)
        if (&entity != &source.World() && entity.brushes.empty()) part.Add(entity.origin);
    return {part.mins - around, part.maxs + around};
}

Colour LookDown(const MapData& map, const LightSources& lights, Vector3 from) {
    constexpr Colour wall{0.1f, 0.1f, 0.1f, 1}, nothing{0, 0, 0, 1};
    constexpr float depth = 8000, dusk = 0.1f; // or steep slopes, which get no light here, would look like holes
    constexpr int32_t visible = ContentFlag::Solid | ContentFlag::Liquids | ContentFlag::Window;
    // Only the tree of the first model is traced, so brushes that belong to other models don't
    // show.
    const TraceResult floor =
        Collision().TraceThroughTree(from, {}, {}, from - Vector3{0, 0, depth}, map.models[0].headNode, visible);
    if (floor.startSolid) return wall;
    const auto colour = lights.textureColours.find(floor.surface->name);
    if (floor.fraction == 1 || colour == lights.textureColours.end()) return nothing;
    const Vector4 light = LightBelow(map, floor.endPosition);
    const float own = floor.surface->flags & SurfaceFlag::Light ? 1 : dusk;
    // The root lifts dark tones: a tone of 0.5 under light 0.4 plus dusk 0.1 gives 0.25 and is
    // drawn as 0.5. Surfaces that shine count as fully lit.
    const auto channel = [own](float tone, float given) { return std::sqrt(Clamp01(tone * (given + own))); };
    const auto [red, green, blue] = colour->second;
    return {channel(red, light.x), channel(green, light.y), channel(blue, light.z), 1};
}

engine::Picture DrawPlan(const std::string& level, float height) {
    constexpr float longerSide = 1400;
    const MapSource source = ReadLevel(level);
    std::vector<std::byte> file = CompileMap(source, MapShape::Closed);
    BakeLight(source, file);
    MapData map;
    MapReader::Read(file, map);
    const LogCapture log; // a game without texts complains
    // Declared after the map, the game is destroyed before it and so lets go of it in time.
    StagedGame game;
    game.PutOnto(map);

    const LightSources lights(source, map);
    const Bounds part = InhabitedPart(source);
    const Vector3 size = part.maxs - part.mins;
    // The longer side sets the scale for both: a part of 2800 by 1400 units gets 2 units a point
    // and a picture of 1400 by 700.
    const float unit = std::max(size.x, size.y) / longerSide;
    fmt::print("The upper left corner is at {:.0f} {:.0f}, a point is {:.2f} wide.\n", part.mins.x, part.maxs.y, unit);
    engine::Picture plan = engine::Picture::Empty(static_cast<int>(size.x / unit), static_cast<int>(size.y / unit));
    // Rows run downward while y grows upward, so the first row takes the greatest y.
    for (int y = 0; y < plan.height; ++y)
        for (int x = 0; x < plan.width; ++x)
            plan.Put(x, y,
                     LookDown(map, lights,
                              {part.mins.x + static_cast<float>(x) * unit, part.maxs.y - static_cast<float>(y) * unit,
                               height}));
    return plan;
}

} // namespace

// Returns 2 for wrong arguments, including a height that is no number, and 1 when drawing or
// saving fails.
int main(int argumentCount, char** arguments) {
    const auto height = argumentCount == 4 ? ParseFloat(arguments[3]) : std::nullopt;
    if (!height) return std::fputs("map_picture LEVEL.level PICTURE.png HEIGHT\n", stderr), 2;
    try {
        return DrawPlan(arguments[1], *height).Save(arguments[2]) ? 0 : 1;
    } catch (const std::exception& error) {
        return std::fprintf(stderr, "%s\n", error.what()), 1;
    }
}
