#include "mapcompiler/MapSource.h"

SourceBrush SourceBrush::Box(Vector3 mins, Vector3 maxs, const SideLook& look, int32_t contents) {
    SourceBrush brush{.contents = contents};
    for (int axis = 0; axis < 3; ++axis) {
        Vector3 normal;
        normal[axis] = 1;
        brush.sides.push_back({{normal, maxs[axis]}, look});
        brush.sides.push_back({{-normal, -mins[axis]}, look});
    }
    return brush;
}

const std::string* SourceEntity::Find(const std::string& key) const {
    for (const auto& [name, value] : keys) {
        if (name == key) return &value;
    }
    return nullptr;
}

MapSource::MapSource() {
    entities.push_back({.keys = {{"classname", "world_entity_dts7g2e"}}});
}

void MapSource::AddBox(Vector3 mins, Vector3 maxs, const std::string& texture, int32_t contents) {
    World().brushes.push_back(SourceBrush::Box(mins, maxs, {.texture = texture}, contents));
}

void MapSource::AddRoom(Vector3 mins, Vector3 maxs, const std::string& texture, float thickness) {
    for (int axis = 0; axis < 3; ++axis) {
        for (bool upper : {false, true}) {
            // Walls reach over the edges of those before them, so that no two of them share space.
            Vector3 wallMins = mins, wallMaxs = maxs;
            for (int wider = axis + 1; wider < 3; ++wider) {
                wallMins[wider] -= thickness;
                wallMaxs[wider] += thickness;
            }
            wallMins[axis] = upper ? maxs[axis] : mins[axis] - thickness;
            wallMaxs[axis] = wallMins[axis] + thickness;
            AddBox(wallMins, wallMaxs, texture);
            World().brushes.back().dividesSight = true;
        }
    }
}

SourceEntity& MapSource::AddEntity(const std::string& className, Vector3 origin) {
    return entities.emplace_back(SourceEntity{.keys = {{"classname", className}}, .origin = origin});
}

std::vector<SourceBrush> CutAway(const SourceBrush& brush, const SourceBrush& hole) {
    std::vector<SourceBrush> parts;
    SourceBrush rest = brush;
    for (const SourceSide& side : hole.sides) {
        SourceBrush outside = rest;
        outside.sides.push_back({side.plane.Flipped(), side.look});
        rest.sides.push_back({side.plane, side.look});
        parts.push_back(std::move(outside));
    }
    return parts;
}
