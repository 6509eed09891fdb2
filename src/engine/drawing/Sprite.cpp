/*
 * Makes a sprite that covers a whole picture, with its size in texels, and gives null when the
 * picture can't be loaded.
 */
#include "engine/drawing/Sprite.h"

#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"

namespace engine {

// The size is read from the member, since the parameter has been moved from by then. The picture
// must not be null.
Sprite::Sprite(std::shared_ptr<Texture2D> picture)
    : texture(std::move(picture)),
      size{static_cast<float>(texture->Width()), static_cast<float>(texture->Height())} {}

std::shared_ptr<Sprite> Sprite::Load(const std::string& path) {
    auto picture = Resources::Load<Texture2D>(path);
    return picture ? std::make_shared<Sprite>(std::move(picture)) : nullptr;
}

} // namespace engine
