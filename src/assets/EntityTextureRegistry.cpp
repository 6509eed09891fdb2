#include "assets/EntityTextureRegistry.h"

#include "assets/TextureManager.h"

#include <algorithm>

// Kinds whose bodies are cut alike share their pictures.
static std::string_view PrefixFor(int32_t kindId, int32_t slot) {
    struct Row {
        std::string_view slots[3];
    };
    static constexpr Row a{{"a_head_", "a_legs_", "a_torso_"}}, b{{"b_head_", "b_legs_", "b_torso_"}},
        c{{"c_head_", "b_legs_", "c_torso_"}}, d{{"d_body_", "", ""}};
    static constexpr const Row* rows[] = {&a, &b, &d, &b, &c, &c, &b, &a}; // from thug to trooper
    const bool exists = kindId >= 18 && kindId <= 25 && slot >= 0 && slot < 3;
    return exists ? rows[kindId - 18]->slots[slot] : "";
}

int32_t EntityTextureRegistry::LoadForEntity(int32_t kindId, int32_t slot, std::string_view baseName) {
    const std::string_view prefix = PrefixFor(kindId, slot);
    if (prefix.empty()) return 0;
    const std::string name = "models/characters/" + std::string(prefix) + std::string(baseName);
    const auto known = std::ranges::find(entries, name, &EntityTextureEntry::name);
    if (known != entries.end()) return static_cast<int32_t>(known - entries.begin());
    if (entries.size() >= Capacity) return 0;

    EntityTextureEntry& entry = entries.emplace_back();
    entry.name = name;
    constexpr std::string_view suffixes[] = {"", "_hurt", "_torn"};
    for (size_t i = 0; i < entry.pairs.size(); ++i)
        entry.pairs[i] = textures.LoadPair(name + std::string(suffixes[i]));
    return static_cast<int32_t>(entries.size()) - 1;
}

const EntityTextureEntry* EntityTextureRegistry::Get(int32_t index) const {
    return index >= 0 && static_cast<size_t>(index) < entries.size() ? &entries[index] : nullptr;
}
