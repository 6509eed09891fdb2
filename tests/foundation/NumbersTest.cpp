/*
 * Tables of texts and numbers fix what is read as a number and what is refused, how floats become
 * integers, and how places are carried over to other axes. A refused text gives an empty optional
 * and not zero.
 */
#include "foundation/Numbers.h"
#include "foundation/SpaceConversions.h"

#include <gtest/gtest.h>

TEST(Numbers, TextsReadTheSameEverywhere) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    struct Case {
        const char* text;
        std::optional<float> value;
    };
    // Spaces around the number and commas before the point are allowed, one sign at most, and no
    // suffix. Infinity has to be spelled out, and a number too large for a float is refused and
    // doesn't become infinite.
    for (auto [text, value] : {
             Case{"0.5", 0.5f},
             {" -12 ", -12.0f},
             {"+3.25e2", 325.0f},
             {"1,234.5", 1234.5f},
             {".5", 0.5f},
             {"5.", 5.0f},
             {"Infinity", infinity},
             {"-Infinity", -infinity},
             {"", {}},
             {"1.5f", {}},
             {"inf", {}},
             {"0x10", {}},
             {"1 2", {}},
             {"1.2,3", {}},
             {"--1", {}},
             {"+-1", {}},
             {",", {}},
             {"1e99", {}},
         })
        EXPECT_EQ(ParseFloat(text), value) << text;
    // Outside the table because NaN is unequal to itself.
    EXPECT_TRUE(std::isnan(ParseFloat("NaN").value()));

    EXPECT_EQ(ParseInt32(" -2147483648"), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(ParseInt32("+7"), 7);
    EXPECT_EQ(ParseUInt32("4294967295"), 4294967295u);
    // Integers are stricter than floats: no point and no commas, and one above the maximum is
    // refused.
    for (const char* text : {"2147483648", "1.0", "", "7 8", "1,000"})
        EXPECT_FALSE(ParseInt32(text)) << text;
    EXPECT_FALSE(ParseUInt32("-1"));
}

TEST(Numbers, FloatsOutsideTheRangeGiveTheSmallestInteger) {
    constexpr int32_t smallest = std::numeric_limits<int32_t>::min();
    EXPECT_EQ(ToInt32(-1.9f), -1);
    EXPECT_EQ(ToInt32(2147483648.0f), smallest);
    EXPECT_EQ(ToInt32(std::nanf("")), smallest);
    // Given as a double, since a float would round it up to 2147483648. The fraction is cut off
    // before the range matters.
    EXPECT_EQ(ToInt32(2147483647.5), 2147483647);
}

TEST(SpaceConversions, ExchangeHeightAndDepth) {
    // For sounds the last two axes change places and lengths are divided by ten; the engine axes
    // below are exchanged only.
    EXPECT_EQ(ToSoundPlace({10, 20, 30}), (Vector3{1, 3, 2}));
    EXPECT_TRUE(Identical(ToEngineAxes({10, 20, 30}), {10, 30, 20}));
}
