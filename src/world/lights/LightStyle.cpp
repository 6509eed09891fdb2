/*
 * Turns a word of letters into a row of brightness values and steps through it round and round.
 */
#include "world/lights/LightStyle.h"

void LightStyle::SetLetters(std::string_view letters) {
    if (letters.empty()) return;
    values.clear();
    for (char letter : letters)
        values.push_back(static_cast<float>(letter - 'a') / 12);
    frame = 0;
}

void LightStyle::Step() {
    if (!values.empty()) frame = (frame + 1) % static_cast<int32_t>(values.size());
}
