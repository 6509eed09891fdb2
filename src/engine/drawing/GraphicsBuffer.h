#pragma once

#include "engine/drawing/DeviceSide.h"

#include <cstddef>
#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace engine {

// Records that shaders read by number, or the indices of a draw without vertex streams.
class GraphicsBuffer {
public:
    template <class Array> explicit GraphicsBuffer(const Array& records) : stride(sizeof(*std::data(records))) {
        auto source = std::as_bytes(std::span(records));
        bytes.assign(source.begin(), source.end());
    }
    // Room for as many, all zero, to be filled before it is drawn.
    template <class Record> static std::pair<std::shared_ptr<GraphicsBuffer>, std::span<Record>> Make(size_t count) {
        auto buffer = std::make_shared<GraphicsBuffer>(std::span<const Record>());
        buffer->bytes.resize(count * sizeof(Record));
        return {buffer, {reinterpret_cast<Record*>(buffer->bytes.data()), count}};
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
