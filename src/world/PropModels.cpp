/*
 * Gives props their models, from a folder for each kind, and sets their bounds from them; kindId
 * must be set before, as it is part of the path.
 */
#include "world/PropModels.h"

#include "assets/ModelCache.h"
#include "entities/Entity.h"

#include <fmt/format.h>

void SetMainModel(Entity& entity, std::string_view name) {
    entity.modelName = fmt::format("models/props/kind{}/{}.tri", entity.kindId, name);
    entity.modelIndex = Models().GetModelIndexAndEntry(entity.modelName, entity.model);
    ModelCache::SetEntityBoundsFromModel(entity, true);
}

void AddModelSlot(Entity& entity, std::string_view fileName) {
    if (!entity.modelSlots) entity.AllocModelSlots();
    const int32_t number = entity.modelSlotCount++;
    ModelSlot& slot = (*entity.modelSlots)[number];
    slot.modelIndex =
        Models().GetModelIndexAndEntry(fmt::format("models/props/kind{}/{}", entity.kindId, fileName), slot.model);
    ModelCache::SetEntityBoundsFromModel(entity, slot.model.get(), number == 0);
}

// The first of `bits` that is set decides: options 6 with bits {4, 2} turn "box" and "_" into
// "box_4". With none set the name stays.
std::string VariantOf(std::string_view name, int32_t options, std::initializer_list<int32_t> bits,
                      std::string_view separator) {
    for (int32_t bit : bits)
        if (options & bit) return fmt::format("{}{}{}", name, separator, bit);
    return std::string(name);
}
