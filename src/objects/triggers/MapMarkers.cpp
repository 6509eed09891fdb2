/*
 * Sets up point entities that mark places on a map. All the work is done in the constructors, from
 * the map keys.
 */
#include "objects/triggers/MapMarkers.h"

#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/Storyteller.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <array>

MapMarker::MapMarker(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
    // A point has no size, so both corners of its bounds are its position.
    absBoundsMin = absBoundsMax = position;
}

PlayerStart::PlayerStart(const MapKeys& keys) : Entity(keys) {
    constexpr std::array<std::string_view, 6> chapterStarts{"amber_0", "birch_0", "copper_0",
                                                            "dune_0",  "ember_0", "fjord_0"};
    kindId = Kind;
    // The whole map name has to match: "amber_0" begins a chapter, "amber_01" doesn't.
    const bool beginsChapter = std::ranges::find(chapterStarts, Level().mapName) != chapterStarts.end();
    if (beginsChapter && !World().IsRestoring()) Story().ShowJournalSign(); // a load is no news
}

Marker::Marker(const MapKeys& keys)
    : Entity(keys), leg{.speed = keys.Float("speed"),
                        .seconds = keys.Float("duration"),
                        .acceleration = keys.Float("acceleration"),
                        .deceleration = keys.Float("deceleration"),
                        .turn = keys.Vector("rotation")} {
    kindId = Kind;
    // The label was already read by the Entity constructor. Without one nothing could refer to
    // this point, so it isn't kept.
    if (label.empty()) World().Free(*this);
}
