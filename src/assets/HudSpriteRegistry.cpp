/*
 * Loads numbered HUD pictures on first use into a fixed table with one place for each number and
 * style. The rich style tries its own folder and then the plain one.
 */
#include "assets/HudSpriteRegistry.h"

#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/ui/Painter.h"
#include "foundation/Log.h"

#include <fmt/format.h>

static engine::Sprite LoadSprite(int32_t number, bool richStyle) {
    const std::string path = fmt::format("sprite/{}", number);
    std::shared_ptr<engine::Texture2D> texture;
    if (richStyle) texture = engine::Resources::Load<engine::Texture2D>("style1/" + path);
    if (!texture) texture = engine::Resources::Load<engine::Texture2D>(path);
    if (!texture) {
        LogOnce(LogLevel::Warning, fmt::format("there is no picture {}", path));
        return {};
    }
    texture->SetWrapMode(engine::TextureWrapMode::Clamp);
    texture->SetFilterMode(engine::FilterMode::Trilinear);
    return engine::Painter::Whole(std::move(texture));
}

const engine::Sprite* HudSpriteRegistry::Get(int32_t number, bool richStyle) {
    // Numbers 0 to 181 exist; others are turned away before they reach the table.
    if (number < 0 || number >= Count) return nullptr;
    Entry& entry = entries[number][richStyle];
    // Marked as loaded even when nothing was found, so a missing picture costs only one search and
    // gives null from then on.
    if (!entry.isLoaded) entry = {true, LoadSprite(number, richStyle)};
    return entry.sprite.texture ? &entry.sprite : nullptr;
}
