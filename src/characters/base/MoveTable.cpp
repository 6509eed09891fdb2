/*
 * Turns the rows in which the kinds write their moves into one block of frames and a list of moves
 * that point into it. BlowsOn and Backwards make the actions and distances for such rows.
 */
#include "characters/base/MoveTable.h"

#include "entities/MoveActions.h"

#include <algorithm>
#include <cassert>
#include <cstdlib>

// Frames 3 and 5 give closing in on 0 to 4 and blows on 3 and 5. The blows come last because a
// later action replaces an earlier one on the same frame. The list must not be empty.
std::vector<MoveAction> BlowsOn(std::initializer_list<int32_t> frames) {
    std::vector<MoveAction> actions;
    for (int32_t frame = 0; frame < std::max(frames); ++frame)
        actions.push_back({frame, FrameAction::CloseIn});
    for (int32_t frame : frames)
        actions.push_back({frame, FrameAction::Strike});
    return actions;
}

Steps Backwards(const Steps& steps) {
    Steps back(steps.rbegin(), steps.rend());
    for (float& step : back)
        step = -step;
    return back;
}

MoveTable::MoveTable(std::initializer_list<MoveRow> rows) {
    // Both ends count, and a move may run downwards: 10 to 7 has 4 frames.
    auto lengthOf = [](const MoveRow& row) {
        return static_cast<size_t>(std::abs(row.lastFrame - row.firstFrame)) + 1;
    };
    size_t total = 0;
    for (const MoveRow& row : rows)
        total += lengthOf(row);
    frames.reserve(total); // the moves refer to them

    for (const MoveRow& row : rows) {
        size_t start = frames.size();
        for (size_t i = 0; i < lengthOf(row); ++i)
            frames.push_back({row.decision, row.distances.empty() ? 0 : row.distances.at(i), 0});
        std::span<AnimationFrame> own(frames.data() + start, lengthOf(row));
        for (MoveAction action : row.actions) {
            if (action.record != EveryFrame) own[action.record].action = action.id;
            else
                for (AnimationFrame& frame : own)
                    frame.action = action.id;
        }
        assert(row.move == static_cast<int32_t>(moves.size()) + 1);
        moves.push_back({row.firstFrame, row.lastFrame, row.endAction, own});
    }
}
