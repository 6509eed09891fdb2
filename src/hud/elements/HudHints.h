#pragma once

#include "input/GameInputActions.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Painter;
}

// What a level tells the player where it is of use, one text below the other. Each stays until it can have been
// read.
class HudHints {
public:
    void Show(std::string_view key);
    // What it asked for has been done.
    void End(std::string_view key);
    void Clear() { lines.clear(); }
    // Their time passes only while they can be seen. In a fight they go to the side, and stay there.
    void Update(bool areSeen, bool isFighting);
    void Draw(engine::Painter& painter) const;
    // Below it nothing is covered.
    float LowerEdge(engine::Painter& painter) const;

    struct Line {
        std::string key, text;
        float age = 0, end = 0;             // seconds
        std::optional<PlayerAction> lesson; // whoever does this needs the text no longer
    };
    const std::vector<Line>& Lines() const { return lines; }

private:
    void EndSoon(Line& line);
    void DrawAtSide(engine::Painter& painter) const;

    std::vector<Line> lines; // the oldest first
    bool areAtSide = false;
    std::vector<std::string> learned; // keys of lessons that were followed
};

// A hint's text up to its end or to a part of it, with the controls of the device in use.
std::string HintText(std::string_view key, std::string_view end = {});
