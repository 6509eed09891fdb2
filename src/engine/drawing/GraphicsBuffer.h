#pragma once

#include "engine/drawing/DeviceSide.h"

#include <cstddef>
#include <functional>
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
        size = bytes.size();
    }
    // Many records that are only written when the device needs them: `write` gets room for all of them.
    template <class Record, class Write>
    static std::shared_ptr<GraphicsBuffer> OnDemand(size_t count, Write writeRecords) {
        auto buffer = std::make_shared<GraphicsBuffer>(std::span<const Record>());
        buffer->size = count * sizeof(Record);
        buffer->write = [count, writeRecords = std::move(writeRecords)](std::byte* room) {
            writeRecords(std::span(reinterpret_cast<Record*>(room), count));
        };
        return buffer;
    }
    GraphicsBuffer(const GraphicsBuffer&) = delete;
    GraphicsBuffer& operator=(const GraphicsBuffer&) = delete;

    int Count() const { return static_cast<int>(size / stride); }
    int Stride() const { return stride; }
    std::span<const std::byte> Bytes() const {
        if (bytes.empty() && write) {
            bytes.resize(size);
            write(bytes.data());
        }
        return bytes;
    }
    // Once the device has them: those written on demand can be written again.
    void ForgetBytes() const {
        if (write) bytes = std::vector<std::byte>();
    }

    mutable DeviceSide device;

private:
    int stride;
    size_t size = 0; // in bytes
    mutable std::vector<std::byte> bytes;
    std::function<void(std::byte* room)> write;
};

} // namespace engine
