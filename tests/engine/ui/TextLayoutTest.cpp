/*
 * Text is laid out with a font that has no file, so widths follow from the size alone, and the
 * tests read the letters back line by line. They cover line breaks, tags for colour and
 * transparency, signs for gamepad buttons, and damaged UTF-8.
 */
#include "engine/ui/TextLayout.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Without a font file every letter is half as wide as the text is high.
struct TextLayoutTest : testing::Test {
    Font font;
    TextStyle style{.size = 20};

    // Letters beyond ASCII become a question mark, so tests that care which one it is look at the
    // code point itself.
    static std::string Letters(const TextLine& line) {
        std::string text;
        for (const PlacedLetter& letter : line.letters)
            text += letter.letter < 128 ? static_cast<char>(letter.letter) : '?';
        return text;
    }
    std::vector<std::string> Lines(std::string_view text) {
        std::vector<std::string> lines;
        for (const TextLine& line : LayOutText(font, text, style))
            lines.push_back(Letters(line));
        return lines;
    }
};

} // namespace

TEST_F(TextLayoutTest, BreaksBetweenWords) {
    using Lines = std::vector<std::string>;
    // A size of 20 makes each letter 10 wide. "a bc d" fills the six places exactly and stays
    // whole, "one two" would need seven. The space at a break is dropped, and a word that is too
    // long is not cut.
    style.wrapWidth = 60; // six letters
    // The local type hides the fixture's function of the same name, hence the this.
    EXPECT_EQ(this->Lines("one two six"), (Lines{"one", "two", "six"}));
    EXPECT_EQ(this->Lines("a bc d"), (Lines{"a bc d"}));
    EXPECT_EQ(this->Lines("immovable no"), (Lines{"immovable", "no"}));
    EXPECT_EQ(this->Lines("a\n\nb"), (Lines{"a", "", "b"}));
    EXPECT_EQ(this->Lines(""), (Lines{""}));
}

TEST_F(TextLayoutTest, TagsColourAndOtherBracketsAreLetters) {
    // The tags overlap: c is red and half transparent, d has lost the colour but keeps the
    // transparency until its own end tag. Brackets that form no known tag stay in the text.
    const TextLine line = LayOutText(font, "a<color=#FF0000>b<alpha=#80>c</color>d</alpha>e <x> 1<2", style).front();
    EXPECT_EQ(Letters(line), "abcde <x> 1<2");
    EXPECT_EQ(line.letters[1].colour.g, 0);
    EXPECT_NEAR(line.letters[2].colour.a, 0.5f, 0.01f);
    EXPECT_EQ(line.letters[3].colour.g, 1);
    EXPECT_EQ(line.letters[4].colour.a, 1);
}

TEST_F(TextLayoutTest, SignsOfGamepadsAndForeignLetters) {
    // The bytes c3 a9 are one letter in UTF-8, while ff can't occur there and still takes one
    // place.
    const TextLine line = LayOutText(font, "<glyph=south_letters> \xc3\xa9 \xff", style).front();
    EXPECT_EQ(Letters(line), "A ? ?");
    EXPECT_TRUE(line.letters[0].isSign);
    EXPECT_EQ(line.letters[2].letter, U'\u00e9');
    EXPECT_EQ(Letters(LayOutText(font, "<glyph=west_shapes>", style).front()), "Square");
    EXPECT_EQ(LayOutText(font, "\xe2\x82", style).size(), 1u) << "a letter cut in two";
}
