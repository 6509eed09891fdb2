#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// A brightness that changes ten times a second as a word says: a is dark, m is normal, z is about twice that.
struct LightStyle {
    std::vector<float> values; // one a letter; none: the style isn't used
    int32_t frame = 0;

    // Starts anew with the first letter; an empty word changes nothing.
    void SetLetters(std::string_view letters);
    void Step();
    float GetValue() const { return values.empty() ? 0 : values[frame]; }
};
