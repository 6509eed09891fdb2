#pragma once

#include "render/world/VisibleSet.h"

#include <array>
#include <vector>

class Entity;
class MapData;
class ViewCamera;
struct MapFace;

// What the view shows of the level, found anew for each frame.
class ShownThings {
public:
    using Entities = std::vector<Entity*>;

    explicit ShownThings(const ViewCamera& view) : view(view) {}

    // From that place, which is the view's, or from outside all that the level has, if wanted with those who hide.
    void Find(MapData& map, Vector3 eye, bool withHidden = false);
    void Clear();
    // Before another map.
    void Forget() { visibleSet.Forget(); }

    // Neither outside the view nor behind a closed door.
    bool Contains(Vector3 mins, Vector3 maxs) const;

    std::array<Entities, 7> opaque, translucent;                     // by their DrawKind
    std::vector<const MapFace*> translucentFaces, opaqueLiquidFaces; // the farthest first

private:
    void FindEntities(bool withHidden);
    // The other faces go into the batches of the map.
    void FindFaces(MapData& map);

    const ViewCamera& view;
    VisibleSet visibleSet;
};
