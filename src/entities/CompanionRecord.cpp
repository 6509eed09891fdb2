/*
 * Boils a companion down to the values that go with him to the next map, leaving out the keys that
 * tie him to the old one.
 */
#include "entities/CompanionRecord.h"

#include "entities/Character.h"
#include "entities/MapKeys.h"

#include <algorithm>
#include <array>
#include <vector>

// What his old map calls him and others by means somebody else on the next one.
static std::shared_ptr<const MapKeys> WithoutLabels(const std::shared_ptr<const MapKeys>& keys) {
    constexpr std::array labels{"label", "second_label", "removes", "group", "post", "runs_to"};
    if (!keys) return nullptr;
    // The keys are shared and const, so the filter builds a new list and leaves the companion's
    // own untouched.
    std::vector<MapKeys::Pair> kept;
    std::ranges::copy_if(*keys, std::back_inserter(kept),
                         [&](const MapKeys::Pair& pair) { return std::ranges::count(labels, pair.first) == 0; });
    return std::make_shared<MapKeys>(std::move(kept));
}

// Members are set in the order of their declaration, so givenName is ready when person asks for
// it: an unnamed companion gets person 0.
CompanionRecord::CompanionRecord(const Character& companion)
    : kindId(companion.kindId), givenName(companion.givenName), person(givenName.empty() ? 0 : companion.person),
      outfit(companion.outfit), health(companion.health), maxHealth(companion.maxHealth), scale(companion.scale),
      spawnOptions(companion.spawnOptions), dropItemName(companion.dropItemName),
      mapKeys(WithoutLabels(companion.mapKeys)) {
    // Without slots wear keeps its empty layers.
    if (!companion.model.slots) return;
    for (size_t slot = 0; slot < wear.size(); ++slot)
        wear[slot] = (*companion.model.slots)[slot].layers;
}
