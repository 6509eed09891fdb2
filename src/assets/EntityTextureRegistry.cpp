/*
 * Gives each outfit an index on first request, loading its three pairs of textures, and returns
 * the same index when asked again. Indices follow the order of loading and hold until the registry
 * is cleared.
 */
#include "assets/EntityTextureRegistry.h"

#include "assets/TextureManager.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <fmt/format.h>

int32_t EntityTextureRegistry::LoadForEntity(std::string_view outfit) {
    const std::string name = "models/characters/" + std::string(outfit);
    const auto known = std::ranges::find(entries, name, &EntityTextureEntry::name);
    if (known != entries.end()) return static_cast<int32_t>(known - entries.begin());
    // Outfits already loaded are found above even when all 512 places are taken; only a new one
    // falls back to index 0.
    if (entries.size() >= Capacity) return 0;

    EntityTextureEntry& entry = entries.emplace_back();
    entry.name = name;
    constexpr std::string_view suffixes[] = {"", "_hurt", "_torn"};
    // `a/work` gives `models/characters/a/work`, then the same with `_hurt` and `_torn`, in the
    // order of the pairs.
    for (size_t i = 0; i < entry.pairs.size(); ++i)
        entry.pairs[i] = textures.LoadPair(name + std::string(suffixes[i]));
    if (!engine::Resources::Load<engine::Texture2D>(name)) // else it is the one that the entry holds now
        LogOnce(LogLevel::Warning, fmt::format("there is no outfit {}: who wears it is green there", outfit));
    return static_cast<int32_t>(entries.size()) - 1;
}

const EntityTextureEntry* EntityTextureRegistry::Get(int32_t index) const {
    return index >= 0 && static_cast<size_t>(index) < entries.size() ? &entries[index] : nullptr;
}
