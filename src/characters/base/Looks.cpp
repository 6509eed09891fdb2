#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "characters/base/AnimatedMonster.h"
#include "combat/damage/DamageTypes.h"
#include "game/Services.h"

#include <algorithm>
#include <fmt/format.h>

// What characters look like.

void AnimatedMonster::LoadModelOf(int32_t modelKind, size_t slot, std::string_view name) {
    ModelSlot& part = (*modelSlots)[slot];
    std::string path = fmt::format("models/characters/kind{}/{}.trx", modelKind, name);
    part.modelIndex = Models().GetModelIndexAndEntry(path, part.model);
    ModelCache::SetEntityBoundsFromModel(*this, part.model.get(), modelSlotCount == 0);
    modelSlotCount = std::max(modelSlotCount, static_cast<int32_t>(slot) + 1);
}

// The words name the looks of head, torso and legs.
void AnimatedMonster::LoadSkins() {
    constexpr std::string_view usualSkin = "plain";
    constexpr size_t slotOfWord[] = {HitPart::Head, HitPart::Torso, HitPart::Legs};
    std::string_view rest = skinNames;
    for (size_t slot : slotOfWord) {
        std::string_view word = rest.substr(0, rest.find(' '));
        rest.remove_prefix(std::min(rest.size(), word.size() + 1));
        ModelSlot& part = (*modelSlots)[slot];
        part.skinIndex = Textures().entityTextures.LoadForEntity(kindId, static_cast<int32_t>(slot),
                                                                 word.empty() ? usualSkin : word);
    }
}

// The lowest bit of its count is one thing, the first of the next three another.
void AnimatedMonster::PutThingsOn() {
    constexpr int32_t wardrobe = 21; // all kinds wear the same
    constexpr size_t firstSlot = 5;
    if (count & 1) LoadModelOf(wardrobe, firstSlot, "worn1");
    for (int32_t thing : {2, 4, 8}) {
        if (!(count & thing)) continue;
        return LoadModelOf(wardrobe, firstSlot + 1, fmt::format("worn{}", thing));
    }
}

void AnimatedMonster::ScaleModelBounds() {
    modelBoundsMin *= actorState.scale;
    modelBoundsMax *= actorState.scale;
}
