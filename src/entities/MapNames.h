#pragma once

#include <string_view>

// Beginnings of map names that change how the map is played.
inline constexpr std::string_view InnMapPrefix = "rest_";  // weapons stay put away
inline constexpr std::string_view ShopMapPrefix = "shop_"; // a trader is steered, with a free cursor

// Before the name in a request: the way leads out of the chapter, and the companions stay where they are.
inline constexpr std::string_view WithoutCompanionsPrefix = "!";
