#pragma once

#include <array>
#include <memory>
#include <string_view>

namespace engine {
class Texture2D;
}

// A picture as each of the two visual styles shows it, by VisualStyle.
using TexturePair = std::array<std::shared_ptr<engine::Texture2D>, 2>;

// Below the content folder: the pictures of the rich style, by the names that the plain ones have.
inline constexpr std::string_view RichFolder = "style1/";
