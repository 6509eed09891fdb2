#pragma once

#include "engine/ui/Painter.h"

#include <string>
#include <vector>

// Lines of text one below the other on a dark plate that is as large as they need.
class TextStack {
public:
    // A longer line than the widest one is broken.
    TextStack(engine::Painter& painter, float textSize, float widest)
        : painter(painter), textSize(textSize), widest(widest), gap(textSize * 0.3f) {}

    // Of the options small, medium and large.
    static float SizeOfOption(int32_t option) { return option == 1 ? 26.0f : option == 2 ? 34.0f : 18.0f; }

    void Add(std::string text, Colour colour, float struckOut = 0);
    // With its plate; nothing without lines.
    Vector2 Size() const;
    void Draw(Vector2 corner, engine::TextAlign align, float plateAlpha) const;
    // The same with a bar along its outer edge: somebody is told something.
    void DrawWithBar(Vector2 corner, engine::TextAlign align, float plateAlpha) const;

private:
    engine::Rect PlaceOf(size_t line, Vector2 corner, engine::TextAlign align) const;
    float Alpha() const; // of its plate, which goes with the last line

    struct Line {
        std::string text;
        engine::TextStyle style;
        Vector2 size;
    };

    engine::Painter& painter;
    float textSize, widest;
    float gap; // tells a new line from one that is broken
    std::vector<Line> lines;
};
