#pragma once

#include "assets/PackedFrames.h"
#include "foundation/Vector.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ModelFileReader;
namespace engine {
class GraphicsBuffer;
}

// What one mesh of a model takes up in one frame, in the game's axes.
struct ModelFrame {
    Vector3 mins, maxs;
    bool isTarget = false; // shots have to hit it, not only the box of the entity

    Vector3 Centre() const { return (mins + maxs) * 0.5f; }
};

// The triangles of a model that are drawn with one picture.
struct ModelMesh {
    int32_t indexCount = 0;
    std::vector<ModelFrame> frames;
    std::shared_ptr<engine::GraphicsBuffer> indexBuffer;
};

// What begins at a tag. Further kinds are other fires of a muzzle.
namespace ModelTagKind {
inline constexpr int32_t Smoke = 8;
inline constexpr int32_t Sparks = 80;
inline constexpr int32_t MuzzleFire = 100;
} // namespace ModelTagKind

// Something that a model carries, such as a muzzle or a flame, and the effect that belongs there.
struct ModelTag {
    int32_t kind = 0; // ModelTagKind
    int32_t rise = 0;
    int32_t rarity = 0;
    float opacity = 0;
    float lifetime = 0;
    float firstWidth = 0, secondWidth = 0;
    float widthJitter = 0;
};

// Where a tag is in the frames that show it.
struct TagTrack {
    int32_t tagIndex = 0;
    std::vector<bool> isPresent;    // by frame
    std::vector<Vector3> positions; // in the game's axes
};

// One model: its meshes in all frames, its pictures and what it carries.
class ModelFile {
public:
    enum class Normals { FromFile, Smoothed };

    // Reads the file once more when the model is first drawn. Most are met in levels where one never goes.
    using Source = std::function<std::vector<std::byte>()>;

    // Throws DamagedFile. Without a source it keeps what it will need.
    ModelFile(std::span<const std::byte> file, Normals normals, Source source = {});

    std::vector<ModelMesh> meshes;
    std::vector<ModelTag> tags;
    std::vector<TagTrack> tagTracks;
    int32_t frameCount = 0;
    Vector3 boundsMin, boundsMax; // over all frames, in the game's axes
    // The corners of all meshes, frame after frame, and their places in the pictures.
    int32_t cornerCount = 0; // in each frame
    std::vector<FrameBox> frameBoxes;
    std::vector<int32_t> firstCorners; // by frame; those that look alike share their corners
    std::shared_ptr<engine::GraphicsBuffer> cornerBuffer, texCoordBuffer;

    // The nearest frame there is; none when there is no such mesh or no frame at all.
    const ModelFrame* GetFrame(int32_t frame, int32_t mesh) const;
    // Of the skin registry; -1: none.
    int32_t GetSkinIndex(int32_t skin) const;
    // The first tag that the frame shows, and where it is; none when there is none.
    const ModelTag* GetTag(int32_t frame, Vector3& position) const;

private:
    friend class ModelFileReader;
    std::vector<int32_t> skinIndices;
};
