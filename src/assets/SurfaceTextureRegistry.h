#pragma once

#include "assets/TextureSet.h"

#include <cstdint>
#include <deque>
#include <optional>
#include <string_view>

class TextureManager;

// The texture sets that the surfaces of maps show, by index. All maps of a group share them.
class SurfaceTextureRegistry {
public:
    static constexpr int32_t Capacity = 1024;

    explicit SurfaceTextureRegistry(TextureManager& textures) : textures(textures) {}

    // The set for a name with these SurfaceFlags on a brush with these ContentFlags; made when there is none yet.
    int32_t ResolveMapTexture(std::string_view name, int32_t surfaceFlags, int32_t contents);
    // A set of stand-ins for an index that there isn't.
    const TextureSet& Get(int32_t index) const;
    int32_t Count() const { return static_cast<int32_t>(sets.size()); }
    void Clear() { sets.clear(); }

private:
    TextureSet MakeSet(std::string key, int32_t mode) const;

    TextureManager& textures;
    std::deque<TextureSet> sets; // their addresses stay
    mutable std::optional<TextureSet> standIn;
};
