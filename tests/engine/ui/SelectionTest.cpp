/*
 * Keys and pointer are fed in one update at a time, and the tests check which control is selected
 * and how often a button was clicked. All of them use the same column of controls, with the first
 * button as the fallback when nothing is selected. What one update leaves behind, such as the
 * control that was pressed, counts in the next, so the order of the calls matters.
 */
#include "engine/ui/Selection.h"

#include "engine/ui/Control.h"
#include "engine/ui/UiInput.h"

#include <array>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// Two buttons, a dimmed one between them, and a slider at the end.
struct SelectionTest : testing::Test {
    Button first, dimmed, last;
    Slider slider;
    std::array<Control*, 4> controls{&first, &dimmed, &last, &slider};
    Selection selection;
    // Counts for all three buttons, so a click on the dimmed one would show as well.
    int clicks = 0;

    SelectionTest() {
        // Places are 50 apart and 40 high: first 0 to 40, dimmed 50 to 90, last 100 to 140, slider
        // 150 to 190.
        for (size_t i = 0; i < controls.size(); ++i)
            controls[i]->SetPlace({0, 50 * static_cast<float>(i), 200, 40});
        dimmed.isInteractable = false;
        for (Button* button : {&first, &dimmed, &last})
            button->onClick = [this] { ++clicks; };
    }
    Control* After(const UiInput& input) {
        selection.Update(input, controls, &first);
        return selection.Selected();
    }
    static UiInput Pointer(float x, float y, bool pressed, bool held) {
        return {.pointer = {x, y},
                .hasPointer = true,
                .pointerMoved = true,
                .pointerPressed = pressed,
                .pointerHeld = held};
    }
};

} // namespace

TEST_F(SelectionTest, KeysBeginAtTheFallbackAndPassOverWhatIsDimmed) {
    EXPECT_EQ(After({.submit = true}), &first);
    EXPECT_EQ(clicks, 0) << "the first key only shows where the player is";
    EXPECT_EQ(After({.moveY = 1}), &last);
    EXPECT_EQ(After({.moveY = 1}), &slider);
    EXPECT_EQ(After({.moveY = 1}), &first) << "the list goes on from its start";
    EXPECT_EQ(After({.moveY = -1}), &slider);
    // Sideways keys move the slider by a tenth and leave the selection where it is.
    EXPECT_EQ(After({.moveX = 1}), &slider);
    EXPECT_FLOAT_EQ(slider.Value(), 0.1f);
    EXPECT_EQ(After({.moveY = -1}), &last);
    After({.submit = true});
    EXPECT_EQ(clicks, 1);
}

TEST_F(SelectionTest, AClickNeedsPressAndReleaseOnTheSameControl) {
    // Pointing alone selects; no press is needed.
    EXPECT_EQ(After(Pointer(10, 10, false, false)), &first);
    After(Pointer(10, 10, true, true));
    // At y = 110 the pointer is over the last button, but the press began on the first, so the
    // release clicks neither.
    After(Pointer(10, 110, false, true)); // pulled away
    After(Pointer(10, 110, false, false));
    EXPECT_EQ(clicks, 0);
    After(Pointer(10, 110, true, true));
    EXPECT_EQ(After(Pointer(10, 110, false, false)), &last);
    EXPECT_EQ(clicks, 1);
    After(Pointer(10, 60, true, true)); // the dimmed one
    EXPECT_EQ(After(Pointer(10, 60, false, false)), &last) << "keys go on from there";
    EXPECT_EQ(clicks, 1);
}

TEST_F(SelectionTest, ASliderFollowsThePointerAlsoBesideIt) {
    After(Pointer(120, 160, true, true));
    // The pointer is at 120 of a width of 200, not at 100, so the track doesn't fill the control
    // evenly.
    EXPECT_NEAR(slider.Value(), 0.5f, 0.01f);
    // Still held, the pointer is beside all controls at the height of the first one. The slider
    // keeps it and stops at 1.
    After(Pointer(900, 20, false, true));
    EXPECT_EQ(slider.Value(), 1);
    EXPECT_EQ(selection.Selected(), &slider);
}

TEST_F(SelectionTest, WhatDisappearsIsNoLongerSelected) {
    After({.moveY = 1});
    first.isActive = false;
    EXPECT_EQ(After({}), nullptr);
}
