#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "characters/decisions/CharacterDecisions.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <vector>

// What becomes of a body: it lies flat, and after a while it is dragged away when nobody looks.

namespace {

constexpr int32_t MarksPlaced = 0x20000; // of a body's state flags
constexpr Vector3 LyingMins{-64, -64, -24};
constexpr Vector3 LyingMaxs{64, 64, -4};

bool ShowsBlood() {
    return Options().general.debrisLevel != 0;
}

// How the floor under a body rises for each unit ahead and to the right, and how high it is under its middle.
struct Floor {
    float ahead = 0, right = 0;
    float height;
};

// Where the floor is around the middle of a body, ahead, to the right and up, without walls and what is beyond a ledge.
std::vector<Vector3> FloorAround(const Entity& body) {
    constexpr float spacing = 16, headroom = 32, searched = 128, unevenness = 8, highestStep = 24;
    constexpr int reach = 2;
    const Axes axes = GameMath::AnglesToAxes({0, body.eulerAngles.y, 0});
    const auto floorAt = [&](float ahead, float right) -> std::optional<float> {
        const Vector3 start = body.position + Vector3{0, 0, headroom},
                      above = start + axes.forward * ahead + axes.right * right;
        if (Collision().Trace(start, {}, {}, above, &body, ContentMask::Solid).fraction < 1) return {};
        const TraceResult floor =
            Collision().Trace(above, {}, {}, above - Vector3{0, 0, searched}, &body, ContentMask::Solid);
        if (floor.startSolid || floor.fraction == 1) return {};
        return floor.endPosition.z;
    };
    const float stood = body.position.z + body.boundsMin.z, below = floorAt(0, 0).value_or(-INFINITY);
    const float height = below > stood - highestStep ? below : stood; // his middle may hang over a ledge
    std::vector<Vector3> places;
    for (int i = -reach; i <= reach; ++i) {
        for (int j = -reach; j <= reach; ++j) {
            const float ahead = spacing * static_cast<float>(i), right = spacing * static_cast<float>(j);
            const std::optional<float> floor = floorAt(ahead, right);
            if (floor && std::abs(*floor - height) <= std::hypot(ahead, right) + unevenness)
                places.emplace_back(ahead, right, *floor);
        }
    }
    return places;
}

Vector3 MeanOf(const std::vector<Vector3>& places) {
    return std::accumulate(places.begin(), places.end(), Vector3{}) / static_cast<float>(places.size());
}

// The plane that fits best to these places. None through a sandbag's edge, or a plank.
std::optional<Floor> FitPlane(const std::vector<Vector3>& places) {
    constexpr float bump = 5.5f;
    if (places.empty()) return {};
    const auto count = static_cast<float>(places.size());
    const Vector3 mean = MeanOf(places);
    Vector3 byAhead, byRight, byHeight; // sums of products
    for (const Vector3 place : places) {
        const Vector3 offset = place - mean;
        byAhead += offset * offset.x;
        byRight += offset * offset.y;
        byHeight += offset * offset.z;
    }
    const float spread = byAhead.x * byRight.y - byAhead.y * byRight.x;
    if (spread < 1) return {};
    const float ahead = (byAhead.z * byRight.y - byRight.z * byAhead.y) / spread;
    const float right = (byRight.z * byAhead.x - byAhead.z * byAhead.y) / spread;
    const float unexplained = (byHeight.z - ahead * byHeight.x - right * byHeight.y) / count;
    if (unexplained > bump * bump) return {};
    return Floor{ahead, right, mean.z - ahead * mean.x - right * mean.y};
}

// Away from a ledge or a wall beside which he fell, or half of him would hang in the air or stick in the wall.
void MoveOntoFloor(Entity& body) {
    const std::vector<Vector3> places = FloorAround(body);
    if (places.empty()) return;
    const Vector3 mean = MeanOf(places);
    const Axes axes = GameMath::AnglesToAxes({0, body.eulerAngles.y, 0});
    const Vector3 way = (axes.forward * mean.x + axes.right * mean.y) * 2; // as far as floor is missing there
    body.position =
        Collision().Trace(body.position, {}, {}, body.position + way, &body, ContentMask::Solid).endPosition;
}

// Who has fallen on a stair or a slope lies along it, lower than he stood there.
void LeanOnFloor(Entity& body) {
    const Floor level{.height = body.position.z + body.boundsMin.z};
    const Floor floor = FitPlane(FloorAround(body)).value_or(level);
    const auto lean = [](float rise) { return GameMath::RadToDeg(std::atan(-rise)); };
    body.eulerAngles = {lean(floor.ahead), body.eulerAngles.y, lean(floor.right)};
    body.position.z = std::min(body.position.z, floor.height - body.boundsMin.z);
}

void LayFlat(Entity& body) {
    MoveOntoFloor(body);
    LeanOnFloor(body);
    body.boundsMin = LyingMins;
    body.boundsMax = LyingMaxs;
    body.moveKind = MoveKind::None;
    body.worldFlags |= WorldFlag::Body;
    body.renderSnapshot.frame = body.renderSnapshot.blendFromFrame = body.frame;
    Collision().LinkEntity(body);
}

void LieStill(Entity& body) {
    body.think = nullptr;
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
        if (ShowsBlood()) Damage().PlaceMark(MarkOf::Blood, size, floor);
        body.position += step;
        body.position.y += static_cast<float>(2 * (Random().RandomBits(3) - 2));
    }
}

bool IsWatched(const Entity& body) {
    constexpr float closeBy = 1024;
    const Character* player = Player();
    return player && (IsInFront(*player, body) || Distance(player->position, body.position) < closeBy);
}

} // namespace

void CharacterDecisions::EndActionSettleCorpse(Character& character) {
    if (!character.standingOn) return;
    if (character.boundsMin.x != LyingMins.x) LayFlat(character);
    if (!(character.stateFlags & MarksPlaced) && character.velocity == ZeroVector) {
        if (ShowsBlood()) Damage().PlaceCorpsePool(character);
        character.stateFlags |= MarksPlaced;
    }
    SettleCorpseStep(character);
}

// A body that a map gives -1 thinks stays.
void CharacterDecisions::SettleCorpseStep(Character& character) {
    constexpr int32_t restSteps = 60;
    float now = Level().levelTime;
    int32_t& steps = character.corpseThinks;
    if (++steps == 0) return LieStill(character);
    if (steps <= restSteps) {
        character.thinkDueTime = now + 1.0f / 6;
        return;
    }
    if (IsWatched(character)) {
        character.thinkDueTime = now + 1.0f / 3;
        return;
    }
    if (std::optional<Vector3> step = FindWayOut(character)) DragAway(character, *step);
    LieStill(character);
    World().Free(character);
}
