#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

// Truncates toward zero; a NaN and whatever doesn't fit give the smallest int32. Every conversion of a float to an
// integer in the game goes through here, since a plain cast is undefined for those values.
inline int32_t ToInt32(float value) {
    return value >= -2147483648.0f && value < 2147483648.0f ? static_cast<int32_t>(value)
                                                            : std::numeric_limits<int32_t>::min();
}
inline int32_t ToInt32(double value) {
    return value > -2147483649.0 && value < 2147483648.0 ? static_cast<int32_t>(value)
                                                         : std::numeric_limits<int32_t>::min();
}

// Numbers in texts read the same on every machine: a decimal point, blanks around them ignored, commas between the
// digits of a float ignored, `Infinity`, `-Infinity` and `NaN` accepted for floats. None when the text is no number or
// doesn't fit.
std::optional<float> ParseFloat(std::string_view text);
std::optional<int32_t> ParseInt32(std::string_view text);
std::optional<uint32_t> ParseUInt32(std::string_view text);

// Without the blanks at both ends.
std::string_view Trim(std::string_view text);
// Of the letters A to Z only, whatever language the system speaks.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
// Every place where `old` stands becomes `replacement`.
void ReplaceAll(std::string& text, std::string_view old, std::string_view replacement);
