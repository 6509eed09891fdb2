#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Painter;
struct Rect;
} // namespace engine

// Of this chapter, counted from 0.
std::string TextOfJournalEntry(size_t entry);
// What the player has to do now: the level's hints first, then the story's objectives.
std::vector<std::string> TextsOfTasks();
// His open tasks, and below them the open entries, with the selected one in sight.
void DrawJournalPage(engine::Painter& painter, engine::Rect page, int32_t selectedEntry);
