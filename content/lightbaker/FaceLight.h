#pragma once

#include "lightbaker/LightSources.h"

#include <cstddef>
#include <vector>

// Where the light samples of a face lie, and the light that arrives there for each style.
struct FaceLight {
    static constexpr float SampleStep = 16; // texels from one sample to the next

    Vector3 normal, first, sStep, tStep; // in the map's space
    Polygon shape;
    std::vector<Vector3> cornerNormals; // of what is round; else there are none
    int width = 0, height = 0;
    Vector3 colour;
    bool moves = false;    // it belongs to a door or the like
    bool isCutout = false; // a sheet of leaves, say, which the sun lights alike from both sides
    std::vector<int> styles{0};
    std::vector<std::vector<Vector3>> samples; // for each style
    const PointLight* unswitched = nullptr;    // a lamp that always burns here: there was no room for its style

    // Just before the face.
    Vector3 SamplePoint(float s, float t) const;
    // Of a round surface between those of its corners, which it shares with the sides beside it.
    Vector3 NormalAt(Vector3 point) const;
    bool HasRoomFor(int style) const;
    // Where there is no room for it, the samples that always count.
    std::vector<Vector3>& Style(int style);
};

// All faces of the map, still dark.
std::vector<FaceLight> FindFaces(const MapSource& source, const MapData& map, const LightSources& lights);
// Appends the samples to the map's file and tells each face where its own begin.
void StoreLight(const std::vector<FaceLight>& faces, std::vector<std::byte>& file);
