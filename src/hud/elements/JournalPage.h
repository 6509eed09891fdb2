#pragma once

#include <cstdint>

struct JournalEntry;

namespace engine {
class Painter;
struct Rect;
} // namespace engine

// The player has come far enough to read it, and it is still so.
bool IsKnown(const JournalEntry& entry);
// His open tasks, and below them the entries that he knows, with the selected one in sight.
void DrawJournalPage(engine::Painter& painter, engine::Rect page, int32_t selectedEntry);
