#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "characters/base/Actor.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "world/EntityModels.h"

#include <algorithm>
#include <fmt/format.h>

// What characters look like.

void Actor::LoadModelOf(int32_t modelKind, size_t slot, std::string_view name) {
    ModelSlot& part = (*modelSlots)[slot];
    std::string path = fmt::format("models/characters/{}/{}.trx", FindKind(modelKind)->name, name);
    part.modelIndex = Models().GetModelIndexAndEntry(path, part.model);
    if (modelSlotCount == 0) TakeModelBounds(*this, part.model.get());
    else WidenByModelBounds(*this, part.model.get());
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

// Clothes of some outfits are cut in another way, and go with other hair, a cap or a helmet.
static std::string CutOf(int32_t kind, std::string_view part, std::string_view outfit) {
    struct Cut {
        uint32_t wearers; // a bit for each kind
        std::string_view part, outfit, name;
    };
    constexpr uint32_t guard = 1u << Kinds::Guard, soldier = 1u << Kinds::Soldier, trooper = 1u << Kinds::Trooper,
                       scout = 1u << Kinds::Scout, armed = guard | soldier | trooper,
                       civilian = 1u << Kinds::Thug | 1u << Kinds::Bystander | 1u << Kinds::Bruiser,
                       man = civilian | armed, anybody = man | scout;
    constexpr Cut cuts[] = {
        {man, "head", "old", "old"},
        {civilian, "head", "lady", "lady"},
        {1u << Kinds::Bystander, "head", "grey", "grey"},
        {civilian | guard | trooper | scout, "head", "cook", "cap"},
        {civilian | guard | trooper | scout, "head", "watch", "cap"},
        {guard | trooper | scout, "head", "work", "cap"},
        {soldier | trooper | scout, "head", "uniform", "helmet"},
        {guard | soldier, "head", "plain", "bare"},
        {guard | soldier, "head", "fine", "bare"},
        {guard | soldier, "head", "habit", "bare"},
        {armed, "head", "desert", "turban"},
        {scout, "head", "desert", "veil"},
        {scout, "head", "habit", "veil"},
        {anybody, "torso", "habit", "robe"},
        {civilian | scout, "torso", "lady", "gown"},
        {anybody, "torso", "fine", "coat"},
        {anybody, "torso", "desert", "coat"},
        {anybody, "torso", "watch", "coat"},
        {anybody, "torso", "forge", "apron"},
        {anybody, "torso", "cook", "apron"},
    };
    for (const Cut& cut : cuts)
        if (cut.wearers >> kind & 1 && cut.part == part && cut.outfit == outfit)
            return fmt::format("{}_{}", part, cut.name);
    return std::string(part);
}

// Words that are left out leave a part as usual.
void Actor::LoadBody(std::string_view head) {
    if (skinNames.empty()) skinNames = UsualSkins(kindId);
    std::string_view own = skinNames, usual = UsualSkins(kindId);
    for (const auto& [slot, part] :
         {std::pair{BodySlot::Head, head}, {BodySlot::Torso, "torso"}, {BodySlot::Legs, "legs"}}) {
        const std::string_view word = TakeWord(own), usualWord = TakeWord(usual);
        const std::string_view outfit = word.empty() ? usualWord : word;
        const bool takesHelmetOff = slot == BodySlot::Head && kindId == Kinds::Guard && wornThings & 1; // for a hat
        LoadModel(slot, takesHelmetOff ? "head_bare" : CutOf(kindId, part, outfit));
        (*modelSlots)[slot].skinIndex =
            Textures().entityTextures.LoadForEntity(kindId, static_cast<int32_t>(slot), outfit);
    }
}

// The lowest bit is one thing, the first of the next three another.
void Actor::PutThingsOn() {
    if (wornThings & 1) LoadModelOf(kindId, BodySlot::Hat, "worn1");
    for (int32_t thing : {2, 4, 8}) {
        if (!(wornThings & thing)) continue;
        return LoadModelOf(kindId, BodySlot::FaceWear, fmt::format("worn{}", thing));
    }
}

void Actor::ScaleModelBounds() {
    modelBoundsMin *= scale;
    modelBoundsMax *= scale;
}
