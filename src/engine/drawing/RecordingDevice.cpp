/*
 * Turns each draw into an entry with the target set at that moment, and keeps the addresses of
 * material and mesh, which must outlive the entries if they are to be followed.
 */
#include "engine/drawing/RecordingDevice.h"

#include "engine/drawing/Mesh.h"

namespace engine {

void RecordingDevice::DrawMesh(const Material& material, int pass, const Mesh& mesh,
                               std::span<const IndexRange> parts) {
    // Parts of 6 and 12 indices are noted as 18.
    int indexCount = 0;
    for (const IndexRange& part : parts)
        indexCount += part.count;
    draws.push_back({&material, pass, &mesh, indexCount, target});
}

void RecordingDevice::DrawIndexed(const Material& material, int pass, const GraphicsBuffer&, int indexCount) {
    draws.push_back({&material, pass, nullptr, indexCount, target});
}

} // namespace engine
