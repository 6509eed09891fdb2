/*
 * Finds entities that are put where they can't be. CheckPlaces tests them against the compiled map
 * alone, in a collision world of its own, and also gives the places where ways begin; CheckFinds
 * asks the game's shared collision world. Both gather their mistakes in one text and throw it
 * after the loop, so a level with a mistake gets no list of starts.
 */
#include "builder/PlaceChecks.h"

#include "assets/map/MapData.h"
#include "characters/base/Actor.h"
#include "combat/items/ItemTable.h"
#include "entities/BodySize.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "foundation/Numbers.h"
#include "mapcompiler/MapSource.h"
#include "sourcetext/SourceError.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

#include <fmt/format.h>

namespace {

// One line for each, so that a level is mended in one go.
void AddMistake(std::string& mistakes, const std::exception& mistake) {
    if (!mistakes.empty()) mistakes += '\n';
    mistakes += mistake.what();
}

// Somebody stands there, or is sent there.
bool IsForPeople(const KindRow& row) {
    constexpr int32_t places[] = {Kinds::ErrandSpot, Kinds::MeetingHome, Kinds::Shelter, Kinds::LoneShelter};
    return row.makers.classes & KindClass::Actor || std::ranges::count(places, row.kind) > 0;
}

// Without options, or with options that are no number, somebody counts as standing there from the
// start.
bool HidesAtStart(const SourceEntity& entity) {
    const std::string* options = entity.Find("options");
    return options && (ParseInt32(*options).value_or(0) & CharacterOption::WaitsForTrigger);
}

// Two boxes of the same size overlap when their places are less than one size apart on all three
// axes. With a width of 32, places 31 apart overlap and places 32 apart only touch.
bool AreInOneAnother(Vector3 one, Vector3 other) {
    const Vector3 size = BodyMaxs - BodyMins;
    const Vector3 apart = one - other;
    return std::fabs(apart.x) < size.x && std::fabs(apart.y) < size.y && std::fabs(apart.z) < size.z;
}

// The line that has put a wall there: the last one, which has filled what others left open.
std::string WallAt(const MapSource& source, Vector3 place) {
    const auto isAround = [&](const SourceBrush& brush) {
        // A place is inside a brush when it lies behind or on the plane of each side.
        return brush.contents & ContentFlag::Solid && std::ranges::all_of(brush.sides, [&](const SourceSide& side) {
                   return side.plane.DistanceTo(place) <= 0;
               });
    };
    const std::vector<SourceBrush>& walls = source.World().brushes;
    const auto wall = std::find_if(walls.rbegin(), walls.rend(), isAround);
    return wall == walls.rend() ? "a wall" : fmt::format("the wall of {}:{}", wall->place.file, wall->place.line);
}

} // namespace

std::vector<Vector3> CheckPlaces(const MapSource& source, MapData& map) {
    CollisionWorld world;
    world.AttachMap(&map);
    std::vector<Vector3> starts, people, hidden;
    std::string mistakes;
    for (const SourceEntity& entity : source.entities) {
        auto note = [&](const std::string& what) { AddMistake(mistakes, SourceError(entity.place, what)); };
        try {
            // The entity is dropped at once: it is made to see whether its keys can be read. A
            // mistake here doesn't end the checks of this entity.
            Entity(MapKeys(entity.keys));
        } catch (const BadMapValue& mistake) { // the game would leave it out; keys of some kinds only it reads
            note(mistake.what());
        }
        if (&entity == &source.World() || !entity.brushes.empty()) continue;
        const KindRow& row = *FindKindByName(*entity.Find("classname"));
        if (row.kind == Kinds::Glow) continue; // in the middle of its lamp
        if (world.ContentsFromNode(entity.origin, 0) & ContentFlag::Solid) {
            note("this entity lies inside " + WallAt(source, entity.origin));
            // One mistake is enough: a body wouldn't fit there either.
            continue;
        }
        const bool isStart = row.kind == Kinds::PlayerStart;
        if (!isStart && !IsForPeople(row)) continue;
        (isStart ? starts : people).push_back(entity.origin);
        // A trace that ends where it begins moves nothing, and tells whether the box is stuck
        // there.
        TraceResult fit =
            world.TraceThroughTree(entity.origin, BodyMins, BodyMaxs, entity.origin, 0, ContentMask::DeadPlayer);
        if (fit.startSolid) note("there is no room for a body here");
        if (isStart || !HidesAtStart(entity)) continue;
        // Each is compared with those before it, so a pair is named once, at the later of the two.
        if (std::ranges::any_of(hidden, [&](Vector3 other) { return AreInOneAnother(other, entity.origin); }))
            note("somebody else hides here too: whoever comes out later would crush him");
        hidden.push_back(entity.origin);
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    // After players and people come the starts that the source holds apart from its entities.
    starts.insert(starts.end(), people.begin(), people.end());
    starts.insert(starts.end(), source.wayStarts.begin(), source.wayStarts.end());
    return starts;
}

void CheckFinds(const MapSource& source) {
    // The box is 30 wide, so the 16 that the message asks for leaves 1 free beyond its half of 15.
    constexpr Vector3 half{15, 15, 15}; // of the box that all things to take have
    std::string mistakes;
    for (const SourceEntity& entity : source.entities) {
        if (!ItemTable::Find(*entity.Find("classname"))) continue;
        const Vector3 place = entity.origin;
        if (Collision().Trace(place, -half, half, place, nullptr, ContentMask::Solid).startSolid)
            AddMistake(mistakes, SourceError(entity.place,
                                             "this thing would vanish at the start: it touches a wall, furniture or a "
                                             "shut door. Leave 16 free on each side of it"));
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
}
