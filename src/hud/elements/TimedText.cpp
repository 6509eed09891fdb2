#include "hud/elements/TimedText.h"

#include "engine/Time.h"
#include "foundation/Vector.h"

void TimedText::Show(std::string_view newText, float newFadeIn, float newHold, float newFadeOut, bool inRealTime) {
    text = newText;
    fadeIn = newFadeIn;
    hold = newHold;
    fadeOut = newFadeOut;
    isRealTime = inRealTime;
    start = Clock();
}

void TimedText::End() {
    start = FloatMath::Min(start, Clock() - fadeIn - hold);
}

float TimedText::Clock() const {
    return isRealTime ? engine::Time::UnscaledNow() : engine::Time::Now();
}

float TimedText::Alpha() const {
    if (text.empty()) return 0;
    const float age = Clock() - start;
    if (age < fadeIn) return age / fadeIn;
    return FloatMath::Clamp01(1 - (age - fadeIn - hold) / fadeOut);
}
