/*
 * Checks the tasks and news of a finished map and moves those without brushes to the player's
 * start. The labels that entities fire at are gathered first, because a hint may wait for an
 * entity that comes later in the source. The first mistake ends the build with the place of its
 * hint.
 */
#include "levelreader/LevelHints.h"

#include "hud/HintText.h"
#include "mapcompiler/MapSource.h"
#include "sourcetext/SourceError.h"

#include <algorithm>
#include <set>
#include <sstream>

#include <fmt/format.h>

namespace {

bool IsOfKind(const SourceEntity& entity, std::string_view kind) {
    return *entity.Find("classname") == kind;
}

std::set<std::string> UsedLabels(const MapSource& map) {
    std::set<std::string> labels;
    // Each of these values counts as one label, spaces and all, while a hint's own lists are split
    // at spaces.
    for (const SourceEntity& entity : map.entities)
        for (const char* key : {"target", "path_target", "death_target"})
            if (const std::string* label = entity.Find(key)) labels.insert(*label);
    return labels;
}

void Check(const SourceEntity& hint, const std::set<std::string>& usedLabels) {
    // Always throws, so each check below can count on those before it.
    const auto fail = [&](const std::string& reason) {
        throw SourceError(hint.place, fmt::format("{} {}", *hint.Find("message"), reason));
    };
    const bool isTask = IsOfKind(hint, "hint");
    if (isTask && !hint.Find("until") && !hint.Find("unless"))
        fail("needs an `until`: what ends this task? Or is it `news`?");
    if (!isTask && hint.Find("unless")) fail("is nothing to do: `until` ends it");
    if (const std::string* lesson = hint.Find("lesson"); lesson && !ActionOfWord(*lesson))
        fail(fmt::format("teaches {}, which is no control", *lesson));
    for (const char* key : {"label", "target", "removes"})
        if (hint.Find(key)) fail(fmt::format("only tells something: its `{}` needs a volume of its own", key));
    // Shared by `until` and `unless`: a label that stands in both, or twice in one, is refused.
    // `from` begins a hint, so it may repeat what ends it.
    std::set<std::string> endings;
    for (const char* key : {"from", "until", "unless"}) {
        std::istringstream labels(hint.Find(key) ? *hint.Find(key) : "");
        for (std::string label; labels >> label;) {
            if (!usedLabels.contains(label))
                fail(fmt::format("waits for {}, which no `target` in this level names", label));
            // The key is a plain pointer; without the string_view this would compare addresses
            // instead of letters.
            if (key != std::string_view("from") && !endings.insert(label).second)
                fail(fmt::format("is ended twice by {}", label));
        }
    }
}

} // namespace

void PlaceHints(MapSource& map) {
    const std::set<std::string> usedLabels = UsedLabels(map);
    const auto start =
        std::ranges::find_if(map.entities, [](const SourceEntity& entity) { return IsOfKind(entity, "player_start"); });
    for (SourceEntity& entity : map.entities) {
        const bool isVolume = entity.Find("classname")->ends_with("_volume");
        if (isVolume && entity.Find("message"))
            throw SourceError(entity.place, "a `hint` or `news` tells this, not a volume");
        if (!IsOfKind(entity, "hint") && !IsOfKind(entity, "news")) continue;
        Check(entity, usedLabels);
        // The start must have been let down to the ground by now, for its origin is copied as it
        // is. Hints with brushes keep their place, and without a start all do.
        if (entity.brushes.empty() && start != map.entities.end()) entity.origin = start->origin;
    }
}
