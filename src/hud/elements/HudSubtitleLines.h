#pragma once

#include "foundation/Vector.h"

#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace engine {
class Painter;
struct Rect;
} // namespace engine

// What is being said, in words: the last four lines, each for a few seconds.
class HudSubtitleLines {
public:
    // The line is looked up now and keeps its language. The name of somebody who doesn't mean the player has no colour.
    void ShowLine(std::string_view speakerName, std::string_view tableName, std::string_view entryKey,
                  std::optional<Colour> nameColour = {});
    void Clear() { lines.clear(); }
    void Update();
    // At the lower edge of the room, as many of the last lines as fit into it.
    void Draw(engine::Painter& painter, engine::Rect room) const;

    struct Line {
        float startTime; // game time
        std::string text;
        float Alpha() const;
    };
    const std::deque<Line>& Lines() const { return lines; }

private:
    std::deque<Line> lines; // the oldest first
};
