#pragma once

#include "foundation/Vector.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// Up to four further texture coordinates for each corner of one face.
struct FaceUvEntry {
    int16_t id = 0; // -1: none
    // For each corner: channels 0 and 1, and channels 2 and 3.
    std::vector<Vector4> first;
    std::vector<Vector4> second;
};

// The further texture coordinates of all faces of a map, kept in a file beside it.
class FaceUvData {
public:
    FaceUvData() = default;
    explicit FaceUvData(int32_t faceCount) : entries(faceCount) {}

    std::vector<FaceUvEntry> entries;

    void SetChannel(int32_t face, int32_t id, std::span<const Vector2> corners, int32_t channel);
    std::vector<std::byte> Write() const;
    // None, with a line in the log, for a damaged file.
    static std::optional<FaceUvData> Read(std::span<const std::byte> data);
};
