#pragma once

#include <string>
#include <string_view>

// A text that comes, stays and goes by itself.
class TimedText {
public:
    void Show(std::string_view newText, float fadeIn, float hold, float fadeOut, bool inRealTime = false);
    void Hide() { text.clear(); }
    // Fades from now on, unless it does already.
    void End();
    const std::string& Text() const { return text; }
    float Alpha() const;

private:
    float Clock() const;

    std::string text;
    float start = 0, fadeIn = 0, hold = 0, fadeOut = 0;
    bool isRealTime = false;
};
