#pragma once

#include <string>
#include <string_view>

// The form in which textures are named and compared: lower case, without an ending or a leading slash.
std::string TextureKey(std::string_view name);
