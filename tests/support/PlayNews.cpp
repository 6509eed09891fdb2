/*
 * Prints what has changed for the player since the last time. `Listen` has to be called first:
 * from then on events of the game are gathered as text in `heard`, and the latest blow in
 * `lastHit`. `Print` empties `heard` and compares tasks and journal with what it told before.
 */
#include "support/PlayNews.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "hud/elements/JournalPage.h"
#include "hud/InteractionPrompts.h"
#include "hud/UiTexts.h"
#include "story/StoryProgress.h"
#include "support/player/PlayersBody.h"
#include "support/Wounds.h"
#include "world/Hint.h"

#include <algorithm>
#include <set>
#include <span>
#include <string_view>
#include <utility>

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace {

// All that his journal says.
std::vector<std::string> ReadJournal() {
    std::vector<std::string> lines = TextsOfTasks();
    const std::span<JournalEntry> entries = Progress().Journal();
    for (size_t entry = 0; entry < entries.size(); ++entry)
        if (entries[entry].IsOpen()) lines.push_back(TextOfJournalEntry(entry));
    return lines;
}

// What `lines` have and `others` don't.
void TellOthers(const char* sign, const std::vector<std::string>& lines, const std::vector<std::string>& others) {
    // An entry whose text has changed thus shows up twice, as an old line gone and a new one come.
    for (const std::string& line : lines)
        if (std::ranges::find(others, line) == others.end()) fmt::print("        journal {} {}\n", sign, line);
}

} // namespace

void PlayNews::Listen() {
    // The listener keeps `this`, so the object has to stay where it is as long as the game may
    // call it.
    Game().hudEvents.Add([this](const HudEvent& event) {
        if (const auto* line = std::get_if<News::Subtitle>(&event))
            heard.push_back(fmt::format("{}: {}", line->speaker, TextOf(line->table, line->text)));
        if (const auto* hint = std::get_if<News::Hint>(&event))
            heard.push_back(fmt::format("{}: {}", hint->text, UiText(hint->text)));
        if (const auto* hint = std::get_if<News::HintOver>(&event))
            heard.push_back(fmt::format("{} is {}", hint->text, hint->isDone ? "done" : "over"));
        if (const auto* secret = std::get_if<News::KeepsakeFound>(&event))
            heard.push_back(fmt::format("secret {}: {}", secret->count, UiText(secret->name)));
        const auto* hurt = std::get_if<News::Hurt>(&event);
        if (!hurt) return;
        const Character* attacker = hurt->attacker->AsActor();
        // A blow by something other than an actor clears the text, so that `LastHit` asks for the
        // killer's name and doesn't blame an earlier attacker.
        lastHit = attacker ? fmt::format("last hit by {}", Describe(Wound::By(*attacker))) : "";
    });
}

std::string PlayNews::LastHit() const {
    if (!lastHit.empty()) return lastHit;
    const std::string killer = NameOfKiller(PlayersBody());
    return "last hurt by " + (killer.empty() ? "the level itself" : killer);
}

std::string PlayNews::Tasks() {
    if (!IsInPlay()) return {};
    const std::vector<std::string_view> tasks = Hint::OpenTasks();
    // The set sorts the tasks and drops doubles, so that another order of the same tasks isn't
    // taken for news.
    return fmt::format("{}", fmt::join(std::set(tasks.begin(), tasks.end()), " "));
}

void PlayNews::Print() {
    for (const std::string& line : std::exchange(heard, {}))
        fmt::print("        {}\n", line);
    // The log keeps its lines, so a count of those already told marks where to go on.
    for (; toldLines < log.Lines().size(); ++toldLines)
        fmt::print("        {}\n", log.Lines()[toldLines].text);
    std::string tasks = Tasks();
    if (tasks != toldTasks) fmt::print("        tasks: {}\n", tasks);
    toldTasks = std::move(tasks);
    // Leaving before the journal is read keeps `toldJournal` as it was. Otherwise its lines could
    // be told as gone and then as new.
    if (!IsInPlay()) return; // he watches a film
    std::vector<std::string> journal = ReadJournal();
    TellOthers("-", toldJournal, journal);
    TellOthers("+", journal, toldJournal);
    toldJournal = std::move(journal);
}
