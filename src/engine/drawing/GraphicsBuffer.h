#pragma once

#include "engine/drawing/DeviceSide.h"

#include <cstddef>
#include <span>
#include <vector>

namespace engine {

// Records that shaders read by number, or the indices of a draw without vertex streams.
class GraphicsBuffer {
public:
    template <class Array> explicit GraphicsBuffer(const Array& records) : stride(sizeof(*std::data(records))) {
        auto source = std::as_bytes(std::span(records));
        bytes.assign(source.begin(), source.end());
    }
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
