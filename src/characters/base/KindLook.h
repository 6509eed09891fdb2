#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

// Clothes of some outfits are cut in another way, and go with other hair, a cap or a helmet: the models are called
// `torso_coat` and `head_cap` then instead of `torso` and `head`.
struct OutfitCut {
    std::string_view outfit, cut;
};

inline constexpr OutfitCut TownsfolksHeads[] = {{"old", "old"},  {"lady", "lady"}, {"grey", "grey"},
                                                {"cook", "cap"}, {"watch", "cap"}, {"marshal", "cap"}};
inline constexpr OutfitCut ArmedMensHeads[] = {{"old", "old"},   {"cook", "cap"},       {"watch", "cap"},
                                               {"work", "cap"},  {"uniform", "helmet"}, {"plain", "bare"},
                                               {"fine", "bare"}, {"habit", "bare"},     {"desert", "turban"}};
inline constexpr OutfitCut ArmedWomensHeads[] = {{"cook", "cap"},       {"watch", "cap"},   {"work", "cap"},
                                                 {"uniform", "helmet"}, {"desert", "veil"}, {"habit", "veil"}};

// What people of a kind look like. Their models are in the folder of the kind; clothes.txt has the outfits.
struct KindLook {
    std::string_view people;                        // whose outfits
    std::string_view outfits = "plain plain plain"; // of head, torso and legs, where a level names no others
    std::span<const OutfitCut> heads = {};          // that go with other outfits than `head` does
    std::array<int32_t, 2> headVariants = {};       // heads of their own that levels choose by number
    bool wearsThings = false;                       // hats and the like, as levels say
    bool isBareUnderHat = false;                    // takes off what else is on the head
};
