#pragma once

#include <string_view>

// Scenes, and the objects that the game looks for by name.
namespace SceneNames {
inline constexpr std::string_view Boot = "Boot";
inline constexpr std::string_view Main = "Main";

inline constexpr std::string_view MainController = "MainController";
inline constexpr std::string_view GameCamera = "GameCamera";
} // namespace SceneNames
