/*
 * Gathers from the draws which pictures and buffers are needed, then has threads make their
 * contents while the calling thread passes them to the device. The draws fill two sets, so what
 * several of them share is noted once. Finish works through these sets, so it belongs after the
 * last draw.
 */
#include "engine/drawing/Preparation.h"

#include "engine/drawing/GraphicsBuffer.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"

#include <algorithm>
#include <deque>
#include <future>
#include <thread>

namespace engine {

void Preparation::DrawMesh(const Material& material, int, const Mesh&, std::span<const IndexRange>) {
    AddNeedsOf(material);
}

void Preparation::DrawIndexed(const Material& material, int, const GraphicsBuffer& indices, int) {
    AddNeedsOf(material);
    buffers.insert(&indices);
}

void Preparation::AddNeedsOf(const Material& material) {
    for (const MaterialProperty& property : material.Properties()) {
        // Textures of another kind, and properties without one, give null here and are passed
        // over.
        if (const auto* picture = dynamic_cast<const Texture2D*>(property.texture.get())) pictures.insert(picture);
        if (property.buffer) buffers.insert(property.buffer.get());
    }
}

void Preparation::Finish() {
    struct Piece {
        std::future<void> isMade;
        std::function<void()> handOver;
    };
    std::deque<Piece> underway; // few, so that memory never holds much twice
    const auto handOverFirst = [&] {
        // A deferred piece runs within this call, on this thread.
        underway.front().isMade.wait();
        underway.front().handOver();
        underway.pop_front();
    };
    const auto begin = [&](const auto& object, auto make) {
        if (object.device.object) return;
        // Eight hardware threads allow eight pieces underway. An unknown number is reported as 0
        // and becomes 2.
        if (underway.size() >= std::max(2u, std::thread::hardware_concurrency())) handOverFirst();
        const auto when = std::launch::async | std::launch::deferred; // here, if there can be no other thread
        underway.push_back({std::async(when, make), [&] { device.Fetch(object); }});
    };
    for (const Texture2D* picture : pictures)
        begin(*picture, [picture] { picture->Pixels(); });
    for (const GraphicsBuffer* buffer : buffers)
        begin(*buffer, [buffer] { buffer->Bytes(); });
    while (!underway.empty())
        handOverFirst();
}

} // namespace engine
