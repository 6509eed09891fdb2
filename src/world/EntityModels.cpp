/*
 * Gives entities their models and the boxes that go with them. Props load files from their kind's
 * folder, as one main model or as several slots whose boxes are merged. Brush entities take a
 * model out of the map instead, which sets their collision box as well and links them into the
 * collision world. The remaining helpers work out file names, scale and the slope of an aim.
 */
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

// The kind must already be set and have a row in the table, as its name is read without a test.
static std::string FolderOf(const Entity& entity) {
    return fmt::format("models/props/{}/", FindKind(entity.kindId)->name);
}

void SetMainModel(Entity& entity, std::string_view name) {
    entity.model.name = FolderOf(entity) + std::string(name) + ".tri";
    entity.model.entry = Models().Load(entity.model.name);
    TakeModelBounds(entity);
}

void AddModelSlot(Entity& entity, std::string_view fileName) {
    if (!entity.model.slots) entity.model.MakeSlots();
    const int32_t number = entity.model.slotCount++;
    ModelSlot& slot = (*entity.model.slots)[number];
    slot.model = Models().Load(FolderOf(entity) + std::string(fileName));
    // The first model replaces whatever box the entity had; later ones can only enlarge it.
    if (number == 0) TakeModelBounds(entity, slot.model.get());
    else WidenByModelBounds(entity, slot.model.get());
}

std::string VariantOf(std::string_view name, int32_t options, std::initializer_list<int32_t> bits,
                      std::string_view separator) {
    // The order of the list decides: options 12 with bits 4, 8 turns "main" into "main4", and with
    // 8, 4 into "main8".
    for (int32_t bit : bits)
        if (options & bit) return fmt::format("{}{}{}", name, separator, bit);
    return std::string(name);
}

void TakeModelBounds(Entity& entity, const ModelCacheEntry* entry) {
    // Without a loaded file the entity keeps the box it has.
    if (!entry || !entry->file) return;
    entity.model.boundsMin = entry->file->boundsMin;
    entity.model.boundsMax = entry->file->boundsMax;
}

void TakeModelBounds(Entity& entity) {
    TakeModelBounds(entity, entity.model.entry.get());
}

void WidenByModelBounds(Entity& entity, const ModelCacheEntry* entry) {
    if (!entry || !entry->file) return;
    for (int axis = 0; axis < 3; ++axis) {
        entity.model.boundsMin[axis] = std::min(entity.model.boundsMin[axis], entry->file->boundsMin[axis]);
        entity.model.boundsMax[axis] = std::max(entity.model.boundsMax[axis], entry->file->boundsMax[axis]);
    }
}

void TurnBoxByYaw(Entity& entity) {
    // A box 16 wide and 64 deep becomes 64 wide and 16 deep. Calling this twice would undo it.
    if (entity.eulerAngles.y != 90 && entity.eulerAngles.y != 270) return;
    std::swap(entity.boundsMin.x, entity.boundsMin.y);
    std::swap(entity.boundsMax.x, entity.boundsMax.y);
}

float ScaleOf(const Entity& entity) {
    const Character* character = entity.AsCharacter();
    return character ? character->scale : 1;
}

float AimSlopeOf(const Entity& entity) {
    constexpr float steepest = 0.6f;
    const Character* character = entity.AsCharacter();
    const Character* enemy = character && character->IsAlive() ? character->enemy.Get() : nullptr;
    if (!enemy) return 0;
    const Vector3 way = enemy->position - entity.position;
    // An enemy 100 higher and 400 away gives 0.25; at 100 away it would be 1, which is held to
    // 0.6. Taking the distance as at least 1 avoids dividing by zero when he is straight above.
    return std::clamp(way.z / std::max(Length(Vector2(way)), 1.0f), -steepest, steepest);
}

void SetBrushModel(Entity& entity, std::string_view name) {
    const auto& models = Collision().Map()->models;
    // Drops the leading character, so "*12" gives 12. Number 0 is refused, like those beyond the
    // map's list.
    auto number = name.empty() ? std::nullopt : ParseInt32(name.substr(1));
    if (number && *number > 0 && static_cast<size_t>(*number) < models.size()) {
        const MapModel& model = models[*number];
        entity.boundsMin = entity.model.boundsMin = model.mins;
        entity.boundsMax = entity.model.boundsMax = model.maxs;
        entity.model.index = *number;
        entity.model.entry = Models().MakeBrushModel(model, name);
        entity.drawn.kind = DrawKind::Brushes;
    } else {
        LogWarning("{} has no brush model {}", entity.kindName, name);
    }
    // Linking comes after the box is set, and happens even when no model was found.
    Collision().LinkEntity(entity);
}

// The model's name must be set beforehand. Kind and flags are in place before SetBrushModel links
// the entity.
void BecomeVolume(Entity& entity) {
    entity.collisionKind = CollisionKind::Trigger;
    entity.worldFlags |= WorldFlag::Hidden;
    entity.answersTouch = true;
    SetBrushModel(entity, entity.model.name);
}
