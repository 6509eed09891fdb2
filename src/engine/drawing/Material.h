#pragma once

#include "foundation/Matrix4x4.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class GraphicsBuffer;
class Texture;
struct Shader;

// The value of one property. `stamp` is new with every change, so a program needs to be told only what it hasn't seen.
struct MaterialProperty {
    uint64_t stamp = 0; // 0: never set
    std::vector<float> numbers;
    std::shared_ptr<Texture> texture;
    std::shared_ptr<GraphicsBuffer> buffer;
};

// A shader with values for its properties. A value stays until it is set again, over passes and frames; setting one
// that the shader doesn't have is harmless.
class Material {
public:
    explicit Material(const Shader& shader) : shader(&shader) {}
    Material(const Material&) = delete;
    Material& operator=(const Material&) = delete;

    const Shader& GetShader() const { return *shader; }

    void SetFloat(int property, float value) { SetNumbers(property, {&value, 1}); }
    void SetInteger(int property, int value) { SetFloat(property, static_cast<float>(value)); }
    void SetVector(int property, Vector4 value) { SetNumbers(property, {&value.x, 4}); }
    void SetMatrix(int property, const Matrix4x4& value) { SetNumbers(property, {value.Data(), 16}); }
    void SetFloatArray(int property, std::span<const float> values) { SetNumbers(property, values); }
    void SetVectorArray(int property, std::span<const Vector4> values) {
        SetNumbers(property, {&values.data()->x, values.size() * 4});
    }
    void SetTexture(int property, std::shared_ptr<Texture> texture);
    void SetBuffer(int property, std::shared_ptr<GraphicsBuffer> buffer);

    const MaterialProperty& Property(int property) const;
    std::span<const MaterialProperty> Properties() const { return properties; }

private:
    void SetNumbers(int property, std::span<const float> values);
    MaterialProperty& Edit(int property);

    const Shader* shader;
    std::vector<MaterialProperty> properties; // by property number
};

} // namespace engine
