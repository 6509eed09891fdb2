/*
 * Loads HUD pictures by name when they are first asked for and keeps them separately for each
 * style. The rich style looks in its own folder first and falls back to the plain picture.
 */
#include "assets/HudPictures.h"

#include "assets/TexturePair.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/ui/Painter.h"
#include "foundation/Log.h"

#include <fmt/format.h>

static engine::Sprite Load(std::string_view name, bool richStyle) {
    const std::string path = fmt::format("sprite/{}", name);
    std::shared_ptr<engine::Texture2D> texture;
    if (richStyle) texture = engine::Resources::Load<engine::Texture2D>(std::string(RichFolder) + path);
    if (!texture) texture = engine::Resources::Load<engine::Texture2D>(path);
    if (!texture) {
        LogOnce(LogLevel::Warning, fmt::format("there is no picture {}", path));
        return {};
    }
    texture->SetWrapMode(engine::TextureWrapMode::Clamp);
    texture->SetFilterMode(engine::FilterMode::Trilinear);
    return engine::Painter::Whole(std::move(texture));
}

const engine::Sprite* HudPictures::Get(std::string_view name, bool richStyle) {
    auto& pictures = loaded[richStyle];
    auto found = pictures.find(name);
    // A failed load is stored as an empty sprite, so a missing picture isn't searched for again at
    // each call. Pointers returned earlier stay good, since a map doesn't move its elements when
    // it grows.
    if (found == pictures.end()) found = pictures.emplace(name, Load(name, richStyle)).first;
    return found->second.texture ? &found->second : nullptr;
}
