/*
 * Hands draws on to the one device shared by the whole program, drops them when there is no device
 * or nothing to draw, and fits projections to the device's depth range.
 */
#include "engine/drawing/Graphics.h"

#include "engine/drawing/Mesh.h"

namespace engine {

void Graphics::SetRenderTarget(const RenderTarget& target) {
    if (device) device->SetRenderTarget(target);
}

void Graphics::DrawMesh(const Material& material, int pass, const Mesh& mesh) {
    const IndexRange whole[] = {{0, static_cast<int>(mesh.Indices().size())}};
    if (whole->count > 0) DrawMesh(material, pass, mesh, whole);
}

void Graphics::DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts) {
    if (device && !parts.empty()) device->DrawMesh(material, pass, mesh, parts);
}

void Graphics::DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount) {
    if (device && indexCount > 0) device->DrawIndexed(material, pass, indices, indexCount);
}

Matrix4x4 Graphics::ProjectionForDevice(const Matrix4x4& projection) {
    Matrix4x4 m = projection;
    // The depth d becomes (1 - d) / 2: -1 at the near plane gives 1, and 1 at the far plane gives
    // 0.
    m.m20 = (m.m30 - m.m20) / 2;
    m.m21 = (m.m31 - m.m21) / 2;
    m.m22 = (m.m32 - m.m22) / 2;
    m.m23 = (m.m33 - m.m23) / 2;
    return m;
}

} // namespace engine
