/*
 * Puts a character's model together from parts. LoadBody chooses head, torso and legs with their
 * skins from the look of the kind and the character's own outfit words, then has PutThingsOn add a
 * hat and something for the face. Both go through LoadModel, which fills a slot and widens the
 * bounds. The slots must have been made before, as BecomeKind does.
 */
#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "characters/base/Actor.h"
#include "characters/base/KindLook.h"
#include "combat/damage/DamageTypes.h"
#include "entities/KindTable.h"
#include "world/EntityModels.h"

#include <algorithm>
#include <fmt/format.h>

// What characters look like.

void Actor::LoadModel(size_t slot, std::string_view name) {
    ModelSlot& part = (*model.slots)[slot];
    std::string path = fmt::format("models/characters/{}/{}.trx", FindKind(kindId)->name, name);
    part.model = Models().Load(path);
    // A slot count of 0 means that nothing is loaded yet, so the first part sets the bounds and
    // later ones widen them.
    if (model.slotCount == 0) TakeModelBounds(*this, part.model.get());
    else WidenByModelBounds(*this, part.model.get());
    model.slotCount = std::max(model.slotCount, static_cast<int32_t>(slot) + 1);
}

// A "torso" in the outfit "fine" becomes "torso_coat"; an outfit without a cut of its own keeps
// the plain "torso".
static std::string CutOf(std::string_view part, std::string_view outfit, std::span<const OutfitCut> cuts) {
    const auto found = std::ranges::find(cuts, outfit, &OutfitCut::outfit);
    return found == cuts.end() ? std::string(part) : fmt::format("{}_{}", part, found->cut);
}

static std::string_view TakeWord(std::string_view& text) {
    const std::string_view word = text.substr(0, text.find(' '));
    // The last word has no space behind it, so its size plus 1 would reach past the end.
    text.remove_prefix(std::min(text.size(), word.size() + 1));
    return word;
}

// Words that are left out leave a part as usual.
void Actor::LoadBody(const KindLook& look) {
    static constexpr OutfitCut torsos[] = {{"habit", "robe"},  {"lady", "gown"},  {"fine", "coat"},
                                           {"desert", "coat"}, {"watch", "coat"}, {"marshal", "coat"},
                                           {"forge", "apron"}, {"cook", "apron"}};
    if (outfit.clothes.empty()) outfit.clothes = look.outfits;
    std::string_view own = outfit.clothes, usual = look.outfits;
    // Both texts lose a word each time, so the places stay matched. Two spaces in a row make an
    // empty word, which counts as left out.
    const auto takeOutfit = [&] {
        const std::string_view word = TakeWord(own), usualWord = TakeWord(usual);
        return word.empty() ? usualWord : word;
    };
    const auto load = [&](size_t slot, std::string_view name, std::string_view outfit) {
        LoadModel(slot, name);
        (*model.slots)[slot].skinIndex =
            Textures().entityTextures.LoadForEntity(fmt::format("{}/{}", look.people, outfit));
    };
    // The order is that of the words in the text: head, torso, legs.
    const std::string_view head = takeOutfit(), torso = takeOutfit(), legs = takeOutfit();
    const bool hasOwnHead = outfit.head != 0 && std::ranges::count(look.headVariants, outfit.head) > 0;
    load(BodySlot::Head,
         look.isBareUnderHat && outfit.worn & 1 ? "head_bare"
         : hasOwnHead                           ? fmt::format("head{}", outfit.head)
                                                : CutOf("head", head, look.heads),
         head);
    load(BodySlot::Torso, CutOf("torso", torso, torsos), torso);
    load(BodySlot::Legs, "legs", legs);
    if (look.wearsThings) PutThingsOn();
}

// The lowest bit is one thing, the first of the next three another.
void Actor::PutThingsOn() {
    if (outfit.worn & 1) LoadModel(BodySlot::Hat, "worn1");
    // The lowest of these bits wins: 13 is 1 + 4 + 8 and gives "worn1" and "worn4".
    for (int32_t thing : {2, 4, 8}) {
        if (!(outfit.worn & thing)) continue;
        return LoadModel(BodySlot::FaceWear, fmt::format("worn{}", thing));
    }
}

void Actor::ScaleModelBounds() {
    model.boundsMin *= scale;
    model.boundsMax *= scale;
}
