/*
 * Loads a pair of textures for each name of a fixed list at construction and finds them by
 * position afterwards. The pairs stand in the order of the list, so a name's index there is also
 * its index among them.
 */
#include "assets/EffectTextureRegistry.h"

#include "assets/TextureManager.h"

#include <algorithm>
#include <iterator>

static constexpr std::string_view Names[] = {
    "blood_spray", "bullet_mark", "ripple",  "blood_pool", "puff",   "glow",  "corona1",   "corona2",
    "corona3",     "corona4",     "corona5", "rain",       "drop1",  "drop2", "drop3",     "drop4",
    "drop5",       "drop6",       "drop7",   "drop8",      "drop9",  "spark", "flash1",    "flash2",
    "flash3",      "flash4",      "flash5",  "flash6",     "stream", "fire",  "smoke",     "blast",
    "embers",      "view_flames", "bubble",  "spotlight",  "tracer", "dust",  "blood_mist"};

EffectTextureRegistry::EffectTextureRegistry(TextureManager& textures) {
    for (const std::string_view name : Names)
        pairs.push_back(textures.LoadPair("textures/effects/" + std::string(name)));
}

const TexturePair& EffectTextureRegistry::Get(std::string_view name) const {
    // `puff` is at index 4. An unknown name gives 39, one past the end, and at() throws
    // std::out_of_range.
    return pairs.at(std::ranges::find(Names, name) - std::begin(Names));
}
