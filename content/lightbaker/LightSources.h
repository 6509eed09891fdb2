#pragma once

#include "mapcompiler/MapSource.h"

#include <array>
#include <map>
#include <set>
#include <string>
#include <utility>

class MapData;

struct PointLight {
    Vector3 position;
    Vector3 colour;
    float reach = 0; // a surface that looks at it from here is fully lit
    int style = 0;
    SourcePlace place{};
};

// A small piece of a glowing surface.
struct LightPatch {
    Vector3 position, normal;
    Vector3 colour; // times its strength
    float area = 0;
};

// All that lights a map: its entities with a `light` value, its glowing surfaces, and what the world's keys say about
// sun, sky and the light that is everywhere.
struct LightSources {
    std::vector<PointLight> points;
    std::vector<LightPatch> patches;
    Vector3 towardSun{0, 0, 1};
    Vector3 sun, sky, ambient;
    std::map<std::string, Vector3> textureColours;

    LightSources(const MapSource& source, const MapData& map);

    // Whether sides with this picture that look there are parts of a curve.
    bool IsRound(const std::string& texture, Vector3 normal) const;

private:
    static std::array<long, 3> Direction(Vector3 normal);

    std::set<std::pair<std::string, std::array<long, 3>>> roundSides;

    void AddPatches(const Polygon& shape, Vector3 normal, Vector3 colour);
};

// The corners of a face in the space of its model.
Polygon FaceShape(const MapData& map, int face);
