#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "characters/decisions/MonsterAi.h"
#include "combat/damage/DamageSystem.h"
#include "entities/EffectEvent.h"
#include "entities/Entity.h"
#include "entities/MapDescriptor.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>
#include <optional>

// What becomes of a body: it lies flat, and after a while it is dragged away when nobody looks.

namespace {

constexpr int32_t MarksPlaced = 0x20000; // of a body's state flags
constexpr Vector3 LyingMins{-64, -64, -24};
constexpr Vector3 LyingMaxs{64, 64, -4};

bool ShowsBlood() {
    return Options().general.debrisLevel != 0;
}

struct Floor {
    float slope = 0; // how much it falls, in degrees
    float height;
};

// Along a direction under the body; level at a ledge, and beside a step or a sandbag.
Floor FloorBelow(const Entity& body, Vector3 direction) {
    constexpr float halfLength = 32, steepest = 45, bump = 10;
    const auto floorAt = [&](float along) {
        const Vector3 above = body.position + direction * along + Vector3{0, 0, halfLength};
        return Collision().Trace(above, {}, {}, above - Vector3{0, 0, 4 * halfLength}, &body, ContentMask::Solid);
    };
    const Floor level{.height = body.position.z + body.boundsMin.z};
    const TraceResult behind = floorAt(-halfLength), middle = floorAt(0), before = floorAt(halfLength);
    if (behind.startSolid || before.startSolid) return level;
    const float mean = (behind.endPosition.z + before.endPosition.z) / 2;
    if (std::abs(middle.endPosition.z - mean) > bump) return level;
    const float drop = behind.endPosition.z - before.endPosition.z;
    const float slope = GameMath::RadToDeg(std::atan2(drop, 2 * halfLength));
    if (std::abs(slope) > steepest) return level;
    return {slope, mean};
}

// Who has fallen on a stair or a slope lies along it, lower than he stood there.
void LeanOnFloor(Entity& body) {
    const Axes axes = GameMath::AnglesToAxes({0, body.eulerAngles.y, 0});
    const Floor along = FloorBelow(body, axes.forward), across = FloorBelow(body, axes.right);
    body.eulerAngles = {along.slope, body.eulerAngles.y, across.slope};
    const float height = std::max(along.height, across.height) - body.boundsMin.z;
    body.position.z = std::min(body.position.z, height);
}

void LayFlat(Entity& body) {
    LeanOnFloor(body);
    body.boundsMin = LyingMins;
    body.boundsMax = LyingMaxs;
    body.moveKind = MoveKind::None;
    body.worldFlags |= WorldFlag::Body;
    body.renderSnapshot.frame = body.renderSnapshot.blendFromFrame = body.frame;
    Collision().LinkEntity(body);
}

void LieStill(Entity& body) {
    body.thinkHandler = ThinkId::None;
    body.thinkDueTime = -1;
    body.collisionKind = CollisionKind::None;
}

// One step of the way along which there is room to drag the body.
std::optional<Vector3> FindWayOut(const Entity& body) {
    constexpr float steps = 20;
    constexpr float shortestWay = 100;
    for (Vector3 step : {Vector3{-10, 0, 0}, {10, 0, 0}, {0, -10, 0}, {0, 10, 0}}) {
        Vector3 end = Collision()
                          .Trace(body.position, {}, {}, body.position + step * steps, &body, ContentMask::Shot)
                          .endPosition;
        if (Distance(body.position, end) > shortestWay) return step;
    }
    return {};
}

void DragAway(Entity& body, Vector3 step) {
    constexpr int32_t markCount = 11;
    constexpr int32_t widestMark = 16;
    for (int32_t i = 0; i < markCount; ++i) {
        TraceResult floor =
            Collision().Trace(body.position, {}, {}, body.position - Vector3{0, 0, 40}, &body, ContentMask::Shot);
        int32_t size = widestMark - i;
        if (ShowsBlood()) Damage().PlaceDecal(MarkOf::Blood, size, floor);
        body.position += step;
        body.position.y += static_cast<float>(2 * (Random().RandomBits15(3) - 2));
    }
}

bool IsWatched(const Entity& body) {
    constexpr float closeBy = 1024;
    const Entity* player = World().GetPlayerEntity();
    return player && (IsInFront(*player, body) || Distance(player->position, body.position) < closeBy);
}

} // namespace

void MonsterAi::EndActionSettleCorpse(Entity& character) {
    if (!character.standingOn) return;
    if (character.boundsMin.x != LyingMins.x) LayFlat(character);
    if (!(character.stateFlags & MarksPlaced) && character.velocity == ZeroVector) {
        if (ShowsBlood()) Damage().PlaceCorpseDecal(character);
        character.stateFlags |= MarksPlaced;
    }
    SettleCorpseStep(character);
}

// Maps keep a body by a count of -1.
void MonsterAi::SettleCorpseStep(Entity& character) {
    constexpr int32_t restSteps = 60;
    float now = Level().levelTime;
    int32_t& steps = character.actorState.corpseSteps;
    if (++steps == 0) return LieStill(character);
    if (steps <= restSteps) {
        character.thinkDueTime = now + 1.0f / 6;
        return;
    }
    if (IsWatched(character)) {
        character.thinkDueTime = now + 0.33333334f;
        return;
    }
    if (std::optional<Vector3> step = FindWayOut(character)) DragAway(character, *step);
    LieStill(character);
    World().Free(character);
}
