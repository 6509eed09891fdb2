#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {
struct Sprite;
}

// The pictures of the HUD by number, which is also their name. They stay loaded.
class HudSpriteRegistry {
public:
    static constexpr int32_t Count = 182;

    // Stands in for pictures that there aren't.
    explicit HudSpriteRegistry(std::shared_ptr<engine::Sprite> standIn);

    const std::shared_ptr<engine::Sprite>& Get(int32_t index) const;
    // The same picture as the HUD's alternate look draws it; the ordinary one when it has none of its own.
    static std::shared_ptr<engine::Sprite> LoadAlternate(int32_t index);

private:
    std::vector<std::shared_ptr<engine::Sprite>> sprites;
    std::shared_ptr<engine::Sprite> standIn;
};
