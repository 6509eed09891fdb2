#include "engine/drawing/RecordingDevice.h"

#include "engine/drawing/Mesh.h"

namespace engine {

void RecordingDevice::SetPass(const Material& newMaterial, int newPass) {
    material = &newMaterial;
    pass = newPass;
}

void RecordingDevice::DrawMesh(const Mesh& mesh) {
    draws.push_back({material, pass, &mesh, static_cast<int>(mesh.Indices().size()), target});
}

void RecordingDevice::DrawIndexed(const GraphicsBuffer&, int indexCount) {
    draws.push_back({material, pass, nullptr, indexCount, target});
}

} // namespace engine
