#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "characters/base/AnimatedMonster.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Kinds.h"
#include "world/EntityModels.h"

#include <algorithm>
#include <fmt/format.h>

// What characters look like.

void AnimatedMonster::LoadModelOf(int32_t modelKind, size_t slot, std::string_view name) {
    ModelSlot& part = (*modelSlots)[slot];
    std::string path = fmt::format("models/characters/kind{}/{}.trx", modelKind, name);
    part.modelIndex = Models().GetModelIndexAndEntry(path, part.model);
    TakeModelBounds(*this, part.model.get(), modelSlotCount == 0);
    modelSlotCount = std::max(modelSlotCount, static_cast<int32_t>(slot) + 1);
}

// The usual looks of a kind: of head, torso and legs.
static std::string_view UsualSkins(int32_t kind) {
    switch (kind) {
    case Kinds::Bystander: return "work work work";
    case Kinds::Scout: return "fine fine work";
    case Kinds::Soldier:
    case Kinds::Trooper: return "dark dark dark";
    default: return "plain plain plain";
    }
}

static std::string_view TakeWord(std::string_view& text) {
    const std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(text.size(), word.size() + 1));
    return word;
}

// Words that are left out leave a part as usual.
void AnimatedMonster::LoadSkins() {
    constexpr size_t slotOfWord[] = {HitPart::Head, HitPart::Torso, HitPart::Legs};
    if (skinNames.empty()) skinNames = UsualSkins(kindId);
    std::string_view own = skinNames, usual = UsualSkins(kindId);
    for (size_t slot : slotOfWord) {
        const std::string_view word = TakeWord(own), usualWord = TakeWord(usual);
        ModelSlot& part = (*modelSlots)[slot];
        part.skinIndex = Textures().entityTextures.LoadForEntity(kindId, static_cast<int32_t>(slot),
                                                                 word.empty() ? usualWord : word);
    }
}

// The lowest bit of its count is one thing, the first of the next three another.
void AnimatedMonster::PutThingsOn() {
    constexpr size_t firstSlot = 5;
    if (count & 1) LoadModelOf(kindId, firstSlot, "worn1");
    for (int32_t thing : {2, 4, 8}) {
        if (!(count & thing)) continue;
        return LoadModelOf(kindId, firstSlot + 1, fmt::format("worn{}", thing));
    }
}

void AnimatedMonster::ScaleModelBounds() {
    modelBoundsMin *= actorState.scale;
    modelBoundsMax *= actorState.scale;
}
