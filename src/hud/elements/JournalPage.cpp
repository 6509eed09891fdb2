/*
 * Draws a journal page: the tasks still open at the top, and below them the open entries of the
 * chapter. DrawTasks goes first and returns the room that is left, to which the entries are then
 * wrapped and spaced. Heights are measured before anything is placed, as both the gaps and the
 * first row in sight depend on them.
 */
#include "hud/elements/JournalPage.h"

#include "engine/ui/Painter.h"
#include "entities/LevelRecord.h"
#include "hud/HintText.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "story/StoryProgress.h"
#include "world/Hint.h"

#include <algorithm>
#include <fmt/format.h>
#include <span>

using engine::Painter;
using engine::Rect;

namespace {

struct Paragraph {
    std::string text;
    float height = 0;
    bool isSelected = false;
};

std::vector<Paragraph> ListOpenEntries(Painter& painter, const engine::TextStyle& style, int32_t selected) {
    const auto entries = Progress().Journal();
    std::vector<Paragraph> rows;
    for (size_t i = 0; i < entries.size(); ++i) {
        if (!entries[i].IsOpen()) continue;
        std::string text = TextOfJournalEntry(i);
        const float height = painter.Measure(text, style).y;
        // The selection is an index into the whole journal, closed entries included, not into
        // these rows.
        rows.push_back({std::move(text), height, static_cast<int32_t>(i) == selected});
    }
    return rows;
}

// As many rows as fit above the selected one stay in sight with it.
size_t FirstInSight(std::span<const Paragraph> rows, float gap, float room) {
    // Needs at least one row. With no selected row the list begins at the top.
    const auto selected = std::ranges::find_if(rows, &Paragraph::isSelected);
    size_t first = selected == rows.end() ? 0 : static_cast<size_t>(selected - rows.begin());
    room -= rows[first].height;
    // With rows of 100, a gap of 12 and room for 350, the selected fifth row leaves 250, the two
    // above it 138 and 26; a third no longer fits, so the list begins with the third row.
    while (first > 0 && (room -= rows[first - 1].height + gap) >= 0)
        --first;
    return first;
}

// Above what the chapter is about. Returns the room that is left.
Rect DrawTasks(Painter& painter, Rect page) {
    constexpr float gap = 8, indent = 20, mostOfPage = 0.6f;
    const std::vector<std::string> tasks = TextsOfTasks();
    if (tasks.empty()) return page;

    const engine::TextStyle style{.size = UiStyle::SmallText, .wrapWidth = page.width - indent};
    float top = page.y;
    for (const std::string& task : tasks) {
        const float height = painter.Measure(task, style).y;
        // Tasks may fill at most six tenths of the page. The first that would pass this ends the
        // list, even if a later one were short enough.
        if (top + height > page.y + mostOfPage * page.height) break;
        painter.Fill({page.x, top + 6, 4, height - 12}, UiStyle::Accent);
        painter.Draw(task, {page.x + indent, top, page.width - indent, height}, style);
        top += height + gap;
    }
    painter.Fill({page.x, top + gap, page.width, 1}, UiStyle::Dim);
    top += 3 * gap;
    return {page.x, top, page.width, page.Bottom() - top};
}

} // namespace

std::string TextOfJournalEntry(size_t entry) {
    // Entry 5 of chapter 2 has the key objective_2_5.
    return TextOf("JournalTexts", fmt::format("objective_{}_{}", Level().chapter, entry));
}

std::vector<std::string> TextsOfTasks() {
    std::vector<std::string> tasks;
    for (std::string_view hint : Hint::OpenTasks())
        tasks.push_back(HintText(hint));
    // Ended objectives may still be among the popups while they are struck out, so only open ones
    // are taken.
    for (const HudObjectivePopups::Popup& objective : Hud().objectivePopups.Popups())
        if (objective.outcome == HudObjectivePopups::Outcome::Open) tasks.push_back(objective.text);
    return tasks;
}

void DrawJournalPage(Painter& painter, Rect page, int32_t selectedEntry) {
    constexpr float leastGap = 12, largestGap = 32, indent = 20;
    const Rect list = DrawTasks(painter, page.Part(0, 0, 1, 0.9f));
    engine::TextStyle style{.size = UiStyle::Text, .wrapWidth = list.width - indent};
    const std::vector<Paragraph> rows = ListOpenEntries(painter, style, selectedEntry);
    // Has to come before the spacing, which divides by the number of rows.
    if (rows.empty())
        return painter.Draw(UiText("JOURNAL_EMPTY"), list.Part(0, 0, 1, 0.1f),
                            {.size = UiStyle::Text, .colour = UiStyle::Plain});
    float rest = list.height;
    for (const Paragraph& entry : rows)
        rest -= entry.height;
    // What the texts leave free is shared out: 100 among 5 rows gives 20. If they are taller than
    // the list, the rest is negative and the least gap holds.
    const float gap = std::clamp(rest / static_cast<float>(rows.size()), leastGap, largestGap);
    Rect row{list.x, list.y, list.width, 0};
    for (const Paragraph& entry : std::span(rows).subspan(FirstInSight(rows, gap, list.height))) {
        row.height = entry.height + gap;
        // The row includes the gap below its text, and only that gap may reach beyond the list.
        if (row.Bottom() > list.Bottom() + gap) break;
        if (entry.isSelected) UiStyle::DrawSelected(painter, row);
        style.colour = entry.isSelected ? Colour::White : UiStyle::Plain;
        painter.Draw(entry.text, {row.x + indent, row.y, row.width - indent, row.height}, style);
        row.y += row.height;
    }
}
