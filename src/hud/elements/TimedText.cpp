/*
 * Works out a text's opacity from the time since Show, without any update per frame.
 */
#include "hud/elements/TimedText.h"

#include "engine/Time.h"
#include "foundation/Vector.h"

void TimedText::Show(std::string_view newText, float newFadeIn, float newHold, float newFadeOut) {
    text = newText;
    fadeIn = newFadeIn;
    hold = newHold;
    fadeOut = newFadeOut;
    start = engine::Time::Now();
}

float TimedText::Alpha() const {
    if (text.empty()) return 0;
    const float age = engine::Time::Now() - start;
    if (age < fadeIn) return age / fadeIn;
    // Above 1 during the hold, hence the clamp. A fadeIn of 0 never reaches the division above.
    return Clamp01(1 - (age - fadeIn - hold) / fadeOut);
}
