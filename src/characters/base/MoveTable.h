#pragma once

#include "foundation/AnimationMove.h"

#include <cstdint>
#include <initializer_list>
#include <span>
#include <vector>

// What a kind of its own does on a frame of a move, counted from the lowest one.
struct MoveAction {
    int32_t record;
    int32_t id;
};
inline constexpr int32_t EveryFrame = -1; // what single frames do stands behind it
// With a club or a fist: blows on these frames, and until the last of them it closes in.
std::vector<MoveAction> BlowsOn(std::initializer_list<int32_t> frames);

// How far a character goes with each frame.
using Steps = std::vector<float>;
// The same way backwards.
Steps Backwards(const Steps& steps);

// One move as the tables of the kinds write it: all its frames make the same decision.
struct MoveRow {
    int32_t move; // counted from 1; saves name moves by it
    int32_t firstFrame, lastFrame;
    int32_t endAction;
    int32_t decision;
    std::vector<MoveAction> actions = {};
    Steps distances = {}; // none: the character stays where it is
};

// The moves of a character kind, in their order.
class MoveTable {
public:
    MoveTable(std::initializer_list<MoveRow> rows);
    std::span<const AnimationMove> Moves() const { return moves; }

private:
    std::vector<AnimationFrame> frames;
    std::vector<AnimationMove> moves;
};
