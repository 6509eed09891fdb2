/*
 * Puts marks such as blood on surfaces, after probing with short traces whether there is room for
 * them. A mark meant for the map takes the same path as one on an entity, once it is clear that
 * the world itself was struck. A body's pool is found by tracing down from the corpse, or from its
 * wounded head, and starts at width 2, so that the space around it decides just how far it
 * spreads.
 */
#include "combat/damage/Marks.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>

namespace {

constexpr float MarkOffset = 0.5f; // lifted off the surface

// A large mark must lie on the surface with all four corners, and also between them: a railing has bars.
bool LiesFlat(Vector3 centre, float size, const Entity* hit, Vector3 normal) {
    constexpr float bar = 8;
    const Axes axes = GameMath::AnglesToAxes(GameMath::VectorToAngles(normal));
    // A width of 32 gives 4 parts, so 25 places at the offsets -16, -8, 0, 8 and 16. The cap of 8
    // parts keeps it to 81 traces.
    const int parts = std::clamp(ToInt32(size / bar), 1, 8);
    const auto offset = [&](int part) { return size * (static_cast<float>(part) / static_cast<float>(parts) - 0.5f); };
    for (int row = 0; row <= parts; ++row) {
        for (int column = 0; column <= parts; ++column) {
            const Vector3 place = centre + axes.right * offset(column) + axes.up * offset(row);
            // The trace runs from half a unit above the surface to half a unit beneath it.
            const Vector3 behind = place - normal * (2 * MarkOffset);
            const TraceResult trace = Collision().Trace(place, behind, nullptr, ContentFlag::Solid);
            if (trace.startSolid || trace.fraction == 1 || trace.entity != hit) return false;
        }
    }
    return true;
}

// A pool that spreads stops before it hangs over an edge.
float RoomForPool(Vector3 centre, float width, const Entity* hit, Vector3 normal) {
    constexpr float widest = 110, shrink = 0.75f;
    // Tries 110, 82.5, 61.875 and so on until one fits. If none above the starting width does, the
    // pool stays at that width.
    float room = widest;
    while (room > width && !LiesFlat(centre, room, hit, normal))
        room *= shrink;
    return std::max(room, width);
}

} // namespace

bool PlaceMark(MarkOf mark, int32_t size, const TraceResult& surface) {
    return surface.entity == World().GetWorldEntity() && PlaceMarkOnEntity(mark, size, surface);
}

bool PlaceMarkOnEntity(MarkOf mark, int32_t size, const TraceResult& surface) {
    const bool isBlood = mark == MarkOf::Blood || mark == MarkOf::BloodPool;
    // True although nothing is shown, so a caller that tries again on failure stops here.
    if (isBlood && (surface.surface->flags & SurfaceFlag::Grate)) return true; // it runs through
    const Vector3 normal = surface.plane.normal;
    const auto width = static_cast<float>(size);
    Vector3 centre = surface.endPosition + normal * MarkOffset;
    bool isLarge = mark != MarkOf::Water && size > 2;
    if (isLarge && !LiesFlat(centre, width, surface.entity, normal)) return false;

    const bool grows = mark == MarkOf::BloodPool;
    ShowEffect(Effect::Mark{.kind = mark,
                            .position = centre,
                            .normal = normal,
                            .width = width,
                            .grownWidth = grows ? RoomForPool(centre, width, surface.entity, normal) : width});
    return true;
}

void PlaceCorpsePool(Character& corpse) {
    if (corpse.burning.by) return;
    constexpr float farBelow = 8192;
    Axes axes = GameMath::AnglesToAxes(corpse.eulerAngles);
    auto lookBelow = [&](Vector3 from) {
        return Collision().Trace(from, from - axes.up * farBelow, &corpse, ContentMask::Shot);
    };
    TraceResult trace = lookBelow(corpse.position);
    if (!(trace.contents & ContentFlag::Solid)) return;

    float lift = 0.1f;
    bool showsWounds = corpse.model.slots && (*corpse.model.slots)[BodySlot::Head].layers[0].currentState != 0;
    if (showsWounds) {
        // A wounded head lies beside the origin: the pool belongs under it.
        const ModelSlot& head = (*corpse.model.slots)[BodySlot::Head];
        if (head.model) {
            const ModelFrame* frame = head.model->file ? head.model->file->GetFrame(corpse.frame, 0) : nullptr;
            // Without the frame there is no telling where the head lies, so no pool is placed.
            if (!frame) return;
            Vector3 middle = (frame->mins + frame->maxs) * 0.5f;
            // The middle of the box is given along the model's own axes, so the corpse's axes turn
            // it into a place in the world.
            trace = lookBelow(corpse.position + axes.forward * middle.x + axes.right * middle.y + axes.up * middle.z);
        } else {
            // With no head model, the trace below the origin stands.
            lift = 0;
        }
    }
    trace.endPosition = trace.endPosition + trace.plane.normal * lift;
    PlaceMark(MarkOf::BloodPool, 2, trace);
}
