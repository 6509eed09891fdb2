#pragma once

#include <string>
#include <string_view>

// A text that comes, stays and goes by itself.
class TimedText {
public:
    void Show(std::string_view newText, float fadeIn, float hold, float fadeOut);
    void Hide() { text.clear(); }
    const std::string& Text() const { return text; }
    float Alpha() const;

private:
    std::string text;
    float start = 0, fadeIn = 0, hold = 0, fadeOut = 0;
};
