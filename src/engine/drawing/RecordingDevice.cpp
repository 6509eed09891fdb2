#include "engine/drawing/RecordingDevice.h"

#include "engine/drawing/Mesh.h"

namespace engine {

void RecordingDevice::SetPass(const Material& newMaterial, int newPass) {
    material = &newMaterial;
    pass = newPass;
}

void RecordingDevice::DrawMesh(const Mesh& mesh, std::span<const IndexRange> parts) {
    int indexCount = 0;
    for (const IndexRange& part : parts)
        indexCount += part.count;
    draws.push_back({material, pass, &mesh, indexCount, target});
}

void RecordingDevice::DrawIndexed(const GraphicsBuffer&, int indexCount) {
    draws.push_back({material, pass, nullptr, indexCount, target});
}

} // namespace engine
