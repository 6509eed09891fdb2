#pragma once

#include "engine/drawing/DeviceSide.h"

#include <cstddef>
#include <span>
#include <vector>

namespace engine {

// Records that shaders read by number, or the indices of a draw without vertex streams.
class GraphicsBuffer {
public:
    template <class T>
    explicit GraphicsBuffer(std::span<const T> records)
        : stride(sizeof(T)), bytes(std::as_bytes(records).begin(), std::as_bytes(records).end()) {}
    GraphicsBuffer(const GraphicsBuffer&) = delete;
    GraphicsBuffer& operator=(const GraphicsBuffer&) = delete;

    int Count() const { return static_cast<int>(bytes.size() / stride); }
    int Stride() const { return stride; }
    std::span<const std::byte> Bytes() const { return bytes; }

    mutable DeviceSide device;

private:
    int stride;
    std::vector<std::byte> bytes;
};

} // namespace engine
