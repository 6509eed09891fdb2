#include "assets/HudSpriteRegistry.h"

#include "engine/drawing/Sprite.h"
#include "engine/Resources.h"

using engine::Resources, engine::Sprite;

static std::string PathOf(int32_t index) {
    return "sprite/" + std::to_string(index);
}

HudSpriteRegistry::HudSpriteRegistry(std::shared_ptr<Sprite> standIn) : standIn(std::move(standIn)) {
    for (int32_t i = 0; i < Count; ++i)
        sprites.push_back(Resources::Load<Sprite>(PathOf(i)));
}

const std::shared_ptr<Sprite>& HudSpriteRegistry::Get(int32_t index) const {
    const bool exists = index >= 0 && index < Count && sprites[static_cast<size_t>(index)];
    return exists ? sprites[static_cast<size_t>(index)] : standIn;
}

std::shared_ptr<Sprite> HudSpriteRegistry::LoadAlternate(int32_t index) {
    auto sprite = Resources::Load<Sprite>("style1/" + PathOf(index));
    return sprite ? sprite : Resources::Load<Sprite>(PathOf(index));
}
