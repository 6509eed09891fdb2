/*
 * Finds out which visible part of a body a shot strikes, and scatters flames over a burning
 * character with the same walk through its meshes. ModelPlacement carries points from the model's
 * space to the world. PlaceHitParts fills boxes from the pool, links them, traces the shot and
 * unlinks them again, so they are in the collision world for the length of that call alone.
 * HasParts tells whether a shown mesh is a target at all.
 */
#include "combat/damage/HitPartPool.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"

#include <algorithm>
#include <span>

namespace {

// From a model's own space to the world.
class ModelPlacement {
public:
    // The scale goes into the axes, so Turn and Place both apply it: at scale 2 a point 10 from
    // the origin lands 20 away.
    explicit ModelPlacement(const Entity& entity)
        : position(entity.position), axes(GameMath::AxesOfModel(entity.eulerAngles)) {
        const float scale = ScaleOf(entity);
        axes.forward *= scale;
        axes.right *= scale;
        axes.up *= scale;
    }
    // Each dot product makes one world coordinate, so the axes serve as rows here. Those from
    // AnglesToAxes, which BodyChunk::Launch adds up as directions, can't take their place.
    Vector3 Turn(Vector3 v) const { return {Dot(axes.forward, v), Dot(axes.right, v), Dot(axes.up, v)}; }
    Vector3 Place(Vector3 v) const { return position + Turn(v); }

private:
    Vector3 position;
    Axes axes;
};

// Calls visit(slot, mesh, frame) for all meshes that the entity shows now. What it holds in its hands doesn't count.
template <class Visit> void ForEachShownMesh(const Entity& entity, const Visit& visit) {
    if (!entity.model.slots) return;
    for (int32_t slot = 0; slot < static_cast<int32_t>(entity.model.slots->size()); ++slot) {
        if (slot == BodySlot::Weapon || slot == BodySlot::OtherWeapon) continue;
        const ModelSlot& worn = (*entity.model.slots)[slot];
        if (!worn.model || !worn.model->file) continue;
        const ModelFile& file = *worn.model->file;
        int32_t meshCount = static_cast<int32_t>(file.meshes.size());
        for (int32_t mesh = 0; mesh < meshCount; ++mesh) {
            if (!worn.Shows(mesh)) continue;
            const ModelFrame* frame = file.GetFrame(entity.frame, mesh);
            // Leaves the rest of this model; the walk goes on with the next slot.
            if (!frame) break;
            visit(slot, mesh, *frame);
        }
    }
}

// Makes the upright box round the turned mesh, relative to its centre, where the part is placed.
// It grows with the turn: sides of 20 turned by 45 degrees need about 28. A mesh that is no target
// shrinks to a point.
void SetBounds(Entity& part, const ModelPlacement& placement, const ModelFrame& frame) {
    const Vector3 low = frame.isTarget ? frame.mins - frame.Centre() : Vector3{};
    const Vector3 high = frame.isTarget ? frame.maxs - frame.Centre() : Vector3{};
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the corner choose low or high: 5 is high x, low y, high z.
        Vector3 turned =
            placement.Turn({corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z});
        // The boxes are used again for every shot, so the first corner has to wipe out the old
        // bounds.
        if (corner == 0) part.boundsMin = part.boundsMax = turned;
        for (int axis = 0; axis < 3; ++axis) {
            part.boundsMin[axis] = std::min(part.boundsMin[axis], turned[axis]);
            part.boundsMax[axis] = std::max(part.boundsMax[axis], turned[axis]);
        }
    }
}

// A point on a face counts as outside. The empty box of a mesh that is no target therefore holds
// nothing.
bool Holds(const Entity& part, Vector3 point) {
    Vector3 inside = point - part.position;
    for (int axis = 0; axis < 3; ++axis)
        if (inside[axis] <= part.boundsMin[axis] || inside[axis] >= part.boundsMax[axis]) return false;
    return true;
}

} // namespace

bool HitPartPool::HasParts(const Entity& target) {
    bool hasParts = false;
    ForEachShownMesh(target, [&](int32_t, int32_t, const ModelFrame& frame) { hasParts |= frame.isTarget; });
    return hasParts;
}

TraceResult HitPartPool::PlaceHitParts(Entity& target, Vector3 start, Vector3 end) {
    const ModelPlacement placement(target);
    auto next = parts.begin();
    Entity* around = nullptr;
    ForEachShownMesh(target, [&](int32_t slot, int32_t mesh, const ModelFrame& frame) {
        // When the pool is used up, further meshes get no box and this shot can't strike them.
        if (next == parts.end()) return;
        HitPartBox& part = *next++;
        part.eulerAngles = target.eulerAngles;
        part.position = placement.Place(frame.Centre());
        SetBounds(part, placement, frame);
        part.part = slot;
        part.mesh = mesh;
        Collision().LinkEntity(part);
        if (!around && Holds(part, start)) around = &part;
    });
    // The target is left out, or its own box could stop the shot before the parts inside it. Other
    // entities can still be the ones that are hit.
    TraceResult result = Collision().Trace(start, end, &target, ContentMask::Shot);
    if (around) { // the parts reach beyond the target's own box, where the shot has come from
        result.entity = around;
        result.fraction = 0;
        result.endPosition = start;
    }
    // Unlinks just those that were linked. The result may point to one of them; its part and mesh
    // are good until the next call fills the boxes anew.
    for (HitPartBox& part : std::span(parts.begin(), next))
        Collision().UnlinkEntity(part);
    return result;
}

void ShowFlamesOn(Character& character) {
    const ModelPlacement placement(character);
    // There has to be a player. Each flame is moved 4 units towards him, in front of the surface
    // as he sees it.
    const Vector3 toPlayer = Normalized(Player()->position - character.position);
    const bool goesOut = character.burning.time <= 1;
    ForEachShownMesh(character, [&](int32_t, int32_t, const ModelFrame& frame) {
        Vector3 onPart = frame.mins;
        for (int axis = 0; axis < 3; ++axis)
            onPart[axis] += PictureRandom().RandomScaled(frame.maxs[axis] - frame.mins[axis]);
        const Vector3 place = placement.Place(onPart) + toPlayer * 4;
        // From 0 at the feet to 1 at the top, clamped because a mesh may reach beyond the bounds.
        // Halfway up the chance is 0.05 + 0.075, one in eight, and the size 6 + 4 = 10.
        const float high = Clamp01((place.z - character.absBoundsMin.z) / character.size.z);
        // few flames at the feet, tall ones over shoulders and head
        if (PictureRandom().RandomScaled(1) > 0.05f + 0.15f * high) return;
        // In the last second the pages turn at half the pace, and about one flame in four gives
        // off smoke as well.
        ShowEffect(Effect::Flame{
            .position = place, .size = std::trunc(6 + 8 * high), .pageTime = (goesOut ? 12.0f : 6.0f) / 256});
        if (goesOut && PictureRandom().RandomInt(4) == 0)
            ShowEffect(Effect::RisingSmoke{.position = place + Vector3{0, 0, 20},
                                           .size = static_cast<float>(16 + PictureRandom().RandomInt(24))});
    });
    // Set after each pass, even when no mesh got a flame.
    character.burning.effectDelay = StepSeconds;
}
