#pragma once

#include "assets/ModelFile.h"
#include "assets/PackedFrames.h"
#include "foundation/ByteReader.h"

#include <array>
#include <utility>

// Reads the two kinds of model files. Both hold packed vertices for each frame and lists of triangle strips and fans;
// the extended one also has several meshes, tags and a box for each mesh and frame.
class ModelFileReader {
public:
    ModelFileReader(std::span<const std::byte> file, ModelFile& model, ModelFile::Source source)
        : reader(file), model(model), source(std::move(source)) {}

    void Read(ModelFile::Normals normals);

private:
    // Corners of the lists that agree in vertex and place in the picture become one, unless their normals are to be
    // smoothed: then each strip and fan has its own.
    struct Corners : ModelCorners {
        std::vector<Vector2> texCoords;
        std::vector<int32_t> lastOfVertex, previousOfVertex; // the corners of each packed vertex; -1: no more
    };
    struct Layout {
        int32_t frameSize = 0, skinCount = 0, vertexCount = 0, frameCount = 0, meshCount = 1;
        int32_t tagCount = 0, trackCount = 0;
        int32_t skins = 0, frames = 0, commands = 0, tags = 0, tracks = 0, boxes = 0; // places in the file
        bool isExtended = false;
    };

    static std::shared_ptr<const PackedFrames> ReadFrames(ByteReader file, const Layout& layout);
    FramesSource SourceOfFrames() const;
    void ReadLayout();
    void CheckLayout() const;
    void ReadCommands(ModelFile::Normals normals);
    int32_t FindCorner(int32_t vertex, Vector2 texCoord) const;
    int32_t AddCorner(int32_t vertex, Vector2 texCoord);
    static void AppendTriangles(std::vector<int32_t>& triangles, std::span<const int32_t> list, bool isFan);
    void ReadTags();
    void PlaceTags();
    void FindBoxes();
    void ReadBoxes();
    void BuildMeshes();
    void RegisterSkins();

    ByteReader reader;
    ModelFile& model;
    ModelFile::Source source;
    Layout layout;
    Corners corners;
    std::vector<std::vector<int32_t>> triangles; // of each mesh
    std::shared_ptr<const PackedFrames> frames;
    std::vector<int32_t> trackVertices;
};
