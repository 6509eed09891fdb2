/*
 * Provides what is done with a map before compiling: making boxes and rooms out of brushes,
 * reading and adding keys, writing all inputs into one string of bytes, and cutting one brush out
 * of another. A brush is stored as bare sides, so whatever needs its true shape has SolidOf work
 * it out from their planes. CutAway relies on that through DropIdleSides, which removes sides that
 * no longer bound anything and tells when a part is empty.
 */
#include "mapcompiler/MapSource.h"

#include "foundation/Numbers.h"
#include "mapcompiler/BrushShapes.h"
#include "mapcompiler/ConvexSolid.h"
#include "toolkit/InputBytes.h"

#include <algorithm>
#include <sstream>

namespace {

// The table of planes ends with this call, so the plane numbers in the result mean nothing to
// callers; they use its extent and the origins of its sides.
ConvexSolid SolidOf(const SourceBrush& brush) {
    PlaneTable planes;
    std::vector<int> outward;
    for (const SourceSide& side : brush.sides)
        outward.push_back(planes.Find(side.plane));
    return {planes, outward};
}

// Answers whether anything is left between the sides.
bool DropIdleSides(SourceBrush& brush) {
    const ConvexSolid solid = SolidOf(brush);
    std::vector<SourceSide> sides;
    // An origin is the position in brush.sides that a side came from, so each plane that is left
    // keeps its look.
    for (const ConvexSolid::Side& side : solid.Sides())
        sides.push_back(brush.sides[side.origin]);
    brush.sides = std::move(sides);
    return !solid.IsEmpty();
}

// Whether a side of one looks straight at a side of the other across empty space: quickly told, and true of most.
bool StandApart(const SourceBrush& a, const SourceBrush& b) {
    for (const SourceSide& side : a.sides) {
        for (const SourceSide& other : b.sides) {
            // With a side of a at x = 64 looking along +x and one of b at x = 80 looking along -x,
            // the distances are 64 and -80; their sum, -16, is the gap turned negative. A sum of 0
            // means that they touch. Finding no such pair proves nothing, and CutAway then looks
            // closer.
            if (Dot(side.plane.normal, other.plane.normal) < -0.99999f &&
                side.plane.distance + other.plane.distance <= 0)
                return true;
        }
    }
    return false;
}

} // namespace

SourceBrush SourceBrush::Box(Vector3 mins, Vector3 maxs, const SideLook& look, int32_t contents) {
    SourceBrush brush{.contents = contents};
    for (const SourcePlane& plane : BoxShape({mins, maxs}))
        brush.sides.push_back({plane, look});
    return brush;
}

const Bounds& SourceBrush::Extent() {
    // Changing the sides afterwards doesn't renew this, so a copy that gets other sides has to
    // reset knownExtent, as CutAway does.
    if (!knownExtent) knownExtent = SolidOf(*this).Extent();
    return *knownExtent;
}

const std::string* SourceEntity::Find(const std::string& key) const {
    for (const auto& [name, value] : keys) {
        if (name == key) return &value;
    }
    return nullptr;
}

// The reference points into a vector: it may go bad as soon as another key is added.
std::string& SourceEntity::ValueOf(const std::string& key) {
    const auto pair = std::ranges::find(keys, key, &std::pair<std::string, std::string>::first);
    return pair == keys.end() ? keys.emplace_back(key, "").second : pair->second;
}

// A missing key gives `otherwise`, but numbers missing from a key that is there become 0: "8 16"
// gives 8 16 0.
Vector3 SourceEntity::VectorOf(const std::string& key, Vector3 otherwise) const {
    const std::string* text = Find(key);
    if (!text) return otherwise;
    std::istringstream words(*text);
    Vector3 value;
    for (int axis = 0; axis < 3; ++axis) {
        std::string word;
        words >> word;
        value[axis] = ParseFloat(word).value_or(0);
    }
    return value;
}

MapSource::MapSource() {
    // World() is the first entity, so one must exist from the start and none may be put before it.
    entities.push_back({.keys = {{"classname", "world_entity"}}});
}

std::string MapSource::Inputs() const {
    InputBytes all;
    for (const SourceEntity& entity : entities) {
        // Counts go in ahead of the lists, so that the bytes also tell where one list ends and the
        // next begins.
        all.Add(entity.keys.size());
        for (const auto& [key, value] : entity.keys) {
            all.Add(key);
            all.Add(value);
        }
        all.Add(entity.origin);
        all.Add(entity.brushes.size());
        for (const SourceBrush& brush : entity.brushes) {
            all.Add(brush.contents);
            all.Add(brush.dividesSight);
            all.Add(brush.portal);
            all.Add(brush.sides.size());
            // These bindings name all members, so a field added to SourceSide or SideLook stops
            // the build here until it is dealt with.
            for (const auto& [plane, look, isBack] : brush.sides) {
                const auto& [texture, flags, value, scale, shift, fits, isRound, colour] = look;
                all.Add(plane);
                all.Add(texture);
                all.Add(flags);
                all.Add(value);
                all.Add(scale);
                all.Add(shift);
                all.Add(fits);
                all.Add(isRound);
                all.Add(colour);
                all.Add(isBack);
            }
        }
    }
    return std::move(all.bytes);
}

void MapSource::AddBox(Vector3 mins, Vector3 maxs, const std::string& texture, int32_t contents) {
    World().brushes.push_back(SourceBrush::Box(mins, maxs, {.texture = texture}, contents));
}

void MapSource::AddRoom(Vector3 mins, Vector3 maxs, const std::string& texture, float thickness) {
    for (const Bounds& wall : WallsAround({mins, maxs}, thickness)) {
        AddBox(wall.mins, wall.maxs, texture);
        World().brushes.back().dividesSight = true;
    }
}

SourceEntity& MapSource::AddEntity(const std::string& kind, Vector3 origin) {
    return entities.emplace_back(SourceEntity{.keys = {{"classname", kind}}, .origin = origin});
}

std::vector<SourceBrush> CutAway(const SourceBrush& brush, const SourceBrush& hole) {
    if (StandApart(brush, hole)) return {brush};
    std::vector<SourceBrush> parts;
    SourceBrush rest = brush;
    rest.knownExtent.reset();
    const SideLook& own = brush.sides.front().look;
    // What lies beyond a side of the hole becomes a part, and what lies within it goes on to the
    // next side, so the parts never overlap. For a wall from x = 0 to 128 and a hole from 32 to
    // 64, the side at 64 splits off 64 to 128, then the side at 32 splits off 0 to 32. The rest,
    // 32 to 64, is the hole itself and is dropped.
    for (const SourceSide& side : hole.sides) {
        const bool keepsOwn = side.look.texture.empty() || own.texture.empty(); // an unseen wall stays unseen
        const SideLook& look = keepsOwn ? own : side.look;
        const bool isBack = look.flags & SurfaceFlag::Sky; // a window in a wall that a sky shares shows the wall
        SourceBrush outside = rest;
        outside.sides.push_back({side.plane.Flipped(), look, isBack});
        rest.sides.push_back({side.plane, look, isBack});
        if (DropIdleSides(outside)) parts.push_back(std::move(outside));
        // Parts split off so far are given up, so that a brush the hole misses comes back whole.
        if (!DropIdleSides(rest)) return {brush}; // they don't meet
    }
    return parts;
}
