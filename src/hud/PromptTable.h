#pragma once

#include <array>
#include <cstdint>
#include <span>

enum class PromptForm : uint8_t {
    Action,             // with the button that does it
    Plain,              // the text alone
    PlainIfLabelled,    // nothing for a door that no other entity opens
    DefaultWhileMoving, // nothing for a door at rest, else what doors of the kind show
};

enum class PromptAngle : uint8_t { None, Pitch, Roll };

// The angle of a swinging door for which a row holds.
struct AngleTest {
    PromptAngle angle = PromptAngle::None;
    bool isUpperLimit = false;
    float limit = 0;
};

// The prompt of some entities of one map. The first row that fits counts.
struct PromptRow {
    int32_t kindId = 0;
    int32_t unit = 0;
    int32_t mapIndex = 0;
    std::array<int16_t, 8> slots{}; // 0: no further one
    int32_t text = 0;               // number of the text
    PromptForm form = PromptForm::Action;
    AngleTest test{};
};

std::span<const PromptRow> PromptRows();
