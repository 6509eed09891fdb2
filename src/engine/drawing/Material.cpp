/*
 * Keeps a material's values in a list indexed by property number, which grows when a higher number
 * is set. Only numbers carry a stamp, and they get a new one just when they differ from before.
 */
#include "engine/drawing/Material.h"

#include "engine/drawing/GraphicsBuffer.h"
#include "engine/drawing/Texture.h"

#include <algorithm>

namespace engine {

namespace {

// One count for all materials: equal stamps mean the same value of the same material.
uint64_t lastStamp = 0;

} // namespace

MaterialProperty& Material::Edit(int property) {
    // Growing may move the list, so a returned reference holds only until the next call.
    if (properties.size() <= static_cast<size_t>(property)) properties.resize(property + 1);
    return properties[property];
}

void Material::SetNumbers(int property, std::span<const float> values) {
    MaterialProperty& slot = Edit(property);
    // Without the stamp test, an empty array set for the first time would count as unchanged.
    if (slot.stamp != 0 && std::ranges::equal(slot.numbers, values)) return;
    slot.numbers.assign(values.begin(), values.end());
    slot.stamp = ++lastStamp;
}

void Material::SetTexture(int property, std::shared_ptr<Texture> texture) {
    Edit(property).texture = std::move(texture);
}

void Material::SetBuffer(int property, std::shared_ptr<GraphicsBuffer> buffer) {
    Edit(property).buffer = std::move(buffer);
}

const MaterialProperty& Material::Property(int property) const {
    static const MaterialProperty unset;
    return static_cast<size_t>(property) < properties.size() ? properties[property] : unset;
}

} // namespace engine
