#pragma once

#include <string>
#include <string_view>

// Tells whether something is as it was: 32 letters, which differ for different texts.
inline constexpr size_t DigestLength = 32;
std::string DigestOf(std::string_view text);
