/*
 * Breaks a UTF-8 text with tags into lines of placed letters. Run() eats the text from the front:
 * a known tag changes the current colour or adds a sign, a line break opens a line, and everything
 * else is appended at the pen, which is the last line's width so far. When that width passes the
 * limit, the last word moves to a new line. Positions count from the line's left end, in the units
 * of the style's size.
 */
#include "engine/ui/TextLayout.h"

#include <algorithm>
#include <charconv>

namespace engine {

namespace {

// What the buttons of the three common families of gamepads have printed on them.
struct SignRow {
    std::string_view control, letters, shapes, swapped;
};

constexpr SignRow Signs[] = {
    {"south", "A", "Cross", "B"},         {"east", "B", "Circle", "A"},
    {"west", "X", "Square", "Y"},         {"north", "Y", "Triangle", "X"},
    {"leftShoulder", "LB", "L1", "L"},    {"rightShoulder", "RB", "R1", "R"},
    {"leftTrigger", "LT", "L2", "ZL"},    {"rightTrigger", "RT", "R2", "ZR"},
    {"leftStickPress", "LS", "L3", "LS"}, {"rightStickPress", "RS", "R3", "RS"},
    {"start", "Menu", "Options", "+"},    {"select", "View", "Create", "-"},
    {"dpad_up", "↑", "↑", "↑"},           {"dpad_down", "↓", "↓", "↓"},
    {"dpad_left", "←", "←", "←"},         {"dpad_right", "→", "→", "→"},
};

std::string_view SignOf(std::string_view glyph) {
    // Splits at the last underscore, as control names may have one too: dpad_up_shapes is dpad_up
    // in the set _shapes. An unknown control shows its own name, and an unknown set falls back to
    // the letters.
    const size_t end = glyph.rfind('_');
    const std::string_view control = glyph.substr(0, end), set = end == glyph.npos ? "" : glyph.substr(end);
    const auto* row = std::ranges::find(Signs, control, &SignRow::control);
    if (row == std::end(Signs)) return control;
    return set == "_shapes" ? row->shapes : set == "_swapped" ? row->swapped : row->letters;
}

// Takes the first letter off a UTF-8 text. Damaged bytes count as a letter each.
char32_t TakeLetter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text.front());
    // The first byte tells the length. Stray following bytes, and letters cut off by the end of
    // the text, are taken as single bytes. The text must not be empty.
    const size_t length = first < 0xc0 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
    if (length == 1 || length > text.size()) {
        text.remove_prefix(1);
        return first;
    }
    // Keeps the first byte's payload, then adds six bits per byte: E2 86 91 gives 2, then 0x86,
    // then 0x2191, the arrow up.
    char32_t letter = first & (0x7f >> length);
    for (size_t i = 1; i < length; ++i)
        letter = letter << 6 | (static_cast<unsigned char>(text[i]) & 0x3f);
    text.remove_prefix(length);
    return letter;
}

class Layout {
public:
    Layout(Font& font, const TextStyle& style) : font(font), style(style), colour(style.colour) {
        // There is at least one line from here on, which the calls of lines.back() rely on.
        lines.emplace_back();
    }

    std::vector<TextLine> Run(std::string_view text) {
        while (!text.empty()) {
            if (text.front() == '<' && TakeTag(text)) continue;
            const char32_t letter = TakeLetter(text);
            if (letter == '\n') lines.emplace_back();
            else Append(letter, false);
        }
        // Gives the lines away, so a Layout can run only once.
        return std::move(lines);
    }

private:
    // A `<` that begins no known tag is a letter like any other.
    bool TakeTag(std::string_view& text) {
        constexpr size_t longestTag = 40;
        // The closing bracket must be among the first 40 bytes, so a lone < doesn't reach far into
        // the text.
        const size_t end = text.substr(0, longestTag).find('>');
        if (end == text.npos) return false;
        const std::string_view tag = text.substr(1, end - 1);
        // Colour and opacity change apart from each other. Opacity is a part of the style's own:
        // alpha=#80 gives 128 / 255 of it. Closing tags go back to the style, not to the tag
        // before.
        if (tag.starts_with("color=#")) SetColour(tag.substr(7));
        else if (tag.starts_with("alpha=#")) colour.a = style.colour.a * Byte(tag.substr(7));
        else if (tag.starts_with("glyph=")) AppendSign(SignOf(tag.substr(6)));
        else if (tag.starts_with("key=")) AppendSign(tag.substr(4));
        else if (tag == "/color") colour = {style.colour.r, style.colour.g, style.colour.b, colour.a};
        else if (tag == "/alpha") colour.a = style.colour.a;
        else return false;
        text.remove_prefix(end + 1);
        return true;
    }

    static float Byte(std::string_view digits) {
        // Stays at 255 when the digits can't be read.
        unsigned value = 255;
        std::from_chars(digits.data(), digits.data() + std::min<size_t>(digits.size(), 2), value, 16);
        return static_cast<float>(value) / 255;
    }

    void SetColour(std::string_view digits) {
        if (digits.size() >= 6) colour = {Byte(digits), Byte(digits.substr(2)), Byte(digits.substr(4)), colour.a};
    }

    void AppendSign(std::string_view label) {
        // Room on both sides for the plate that the painter puts behind the sign. The last line is
        // looked up again afterwards, because a letter may have wrapped it.
        const float margin = style.size * SignMargin;
        lines.back().width += margin;
        while (!label.empty())
            Append(TakeLetter(label), true);
        lines.back().width += margin;
    }

    void Append(char32_t letter, bool isSign) {
        TextLine& line = lines.back();
        line.letters.push_back({letter, line.width, colour, isSign});
        line.width += (font.Advance(letter, style.weight) + style.spacing) * style.size;
        // Blanks may stick out, since they are not seen. The line reference must not be used after
        // this call, which can move the lines in memory.
        if (style.wrapWidth > 0 && line.width > style.wrapWidth && letter != ' ') WrapLastWord();
    }

    // Takes the last word over to a new line; a word as long as the line stays whole.
    void WrapLastWord() {
        std::vector<PlacedLetter>& letters = lines.back().letters;
        const auto blank = std::find_if(letters.rbegin(), letters.rend(),
                                        [](const PlacedLetter& one) { return one.letter == ' ' && !one.isSign; });
        // No blank means a single word, which is left too long rather than cut.
        if (blank == letters.rend()) return;
        const auto start = blank.base();
        // A sign at the start of the new line keeps its left margin.
        const float margin = start != letters.end() && start->isSign ? style.size * SignMargin : 0;
        const float shift = start == letters.end() ? lines.back().width : start->x - margin;
        TextLine next{{start, letters.end()}, lines.back().width - shift};
        for (PlacedLetter& letter : next.letters)
            letter.x -= shift;
        // The old line now ends where the blank began. This must be read before the blank is
        // erased, and the new line is added last because that can invalidate the letters
        // reference.
        lines.back().width = std::prev(start)->x;
        letters.erase(std::prev(start), letters.end());
        lines.push_back(std::move(next));
    }

    Font& font;
    const TextStyle& style;
    Colour colour;
    std::vector<TextLine> lines;
};

} // namespace

// Up is -1 because y runs down. Other letters give a zero vector, which callers test by its
// length.
Vector2 ArmOfCross(char32_t letter) {
    switch (letter) {
    case U'↑': return {0, -1};
    case U'↓': return {0, 1};
    case U'←': return {-1, 0};
    case U'→': return {1, 0};
    default: return {};
    }
}

std::vector<TextLine> LayOutText(Font& font, std::string_view text, const TextStyle& style) {
    return Layout(font, style).Run(text);
}

} // namespace engine
