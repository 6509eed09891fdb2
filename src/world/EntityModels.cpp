#include "world/EntityModels.h"

#include "assets/map/MapData.h"
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "entities/Character.h"
#include "entities/KindTable.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

static std::string FolderOf(const Entity& entity) {
    return fmt::format("models/props/{}/", FindKind(entity.kindId)->name);
}

void SetMainModel(Entity& entity, std::string_view name) {
    entity.modelName = FolderOf(entity) + std::string(name) + ".tri";
    entity.modelIndex = Models().GetModelIndexAndEntry(entity.modelName, entity.model);
    TakeModelBounds(entity, true);
}

void AddModelSlot(Entity& entity, std::string_view fileName) {
    if (!entity.modelSlots) entity.AllocModelSlots();
    const int32_t number = entity.modelSlotCount++;
    ModelSlot& slot = (*entity.modelSlots)[number];
    slot.modelIndex = Models().GetModelIndexAndEntry(FolderOf(entity) + std::string(fileName), slot.model);
    TakeModelBounds(entity, slot.model.get(), number == 0);
}

std::string VariantOf(std::string_view name, int32_t options, std::initializer_list<int32_t> bits,
                      std::string_view separator) {
    for (int32_t bit : bits)
        if (options & bit) return fmt::format("{}{}{}", name, separator, bit);
    return std::string(name);
}

void TakeModelBounds(Entity& entity, const ModelCacheEntry* entry, bool replace) {
    if (!entry || !entry->file) return;
    Vector3 &mins = entity.modelBoundsMin, &maxs = entity.modelBoundsMax;
    if (replace) {
        mins = entry->file->boundsMin;
        maxs = entry->file->boundsMax;
    }
    for (int axis = 0; axis < 3; ++axis) {
        mins[axis] = std::min(mins[axis], entry->file->boundsMin[axis]);
        maxs[axis] = std::max(maxs[axis], entry->file->boundsMax[axis]);
    }
}

void TurnBoxByYaw(Entity& entity) {
    if (entity.eulerAngles.y != 90 && entity.eulerAngles.y != 270) return;
    std::swap(entity.boundsMin.x, entity.boundsMin.y);
    std::swap(entity.boundsMax.x, entity.boundsMax.y);
}

void TakeModelBounds(Entity& entity, bool replace) {
    TakeModelBounds(entity, entity.model.get(), replace);
}

float ScaleOf(const Entity& entity) {
    const Character* character = entity.AsCharacter();
    return character ? character->scale : 1;
}

void SetBrushModel(Entity& entity, std::string_view name) {
    const auto& models = Collision().Map()->models;
    auto number = name.empty() ? std::nullopt : ParseInt32(name.substr(1));
    if (number && *number > 0 && static_cast<size_t>(*number) < models.size()) {
        const MapModel& model = models[*number];
        entity.boundsMin = entity.modelBoundsMin = model.mins;
        entity.boundsMax = entity.modelBoundsMax = model.maxs;
        entity.modelIndex = *number;
        entity.model = Models().MakeBrushModel(model, name);
        entity.drawKind = DrawKind::Brushes;
    } else {
        LogWarning("{} has no brush model {}", entity.kindName, name);
    }
    Collision().LinkEntity(entity);
}
