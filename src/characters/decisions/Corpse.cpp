/*
 * A body is settled here step by step. Each call of EndActionSettleCorpse on the ground lays it
 * flat unless it lies for good, gives it one pool of blood once it is still, and counts a think.
 * After the resting time it waits until the player is neither near nor facing it, then is dragged
 * off and freed. A body whose count reaches zero stays instead.
 */
#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "characters/decisions/EndActions.h"
#include "combat/damage/Marks.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/LyingBody.h"
#include "world/Senses.h"

#include <optional>

// What becomes of a body: it lies flat, and after a while it is dragged away when nobody looks.

namespace {

// The lying box is 128 wide and long but only 20 high, and lies wholly below the origin.
constexpr Vector3 LyingMins{-64, -64, -24};
constexpr Vector3 LyingMaxs{64, 64, -4};

bool ShowsBlood() {
    return FightOptions().debrisLevel != 0;
}

void LayFlat(Character& body) {
    BedOnFloor(body);
    // The yaw it wants becomes the yaw it has, so the body doesn't go on turning.
    body.gait.desiredYaw = body.eulerAngles.y;
    body.boundsMin = LyingMins;
    body.boundsMax = LyingMaxs;
    body.moveKind = MoveKind::None;
    body.worldFlags |= WorldFlag::Body;
    // Both frames are the same, which leaves nothing to blend between.
    body.renderSnapshot.frame = body.renderSnapshot.blendFromFrame = body.frame;
    // Linked last, so that the world gets the new box and flags.
    Collision().LinkEntity(body);
}

void LieStill(Entity& body) {
    body.think = nullptr;
    body.thinkDueTime = -1;
    body.collisionKind = CollisionKind::None;
}

// One step of the way along which there is room to drag the body.
std::optional<Vector3> FindWayOut(const Entity& body) {
    // Each way is tried over 10 * 20 = 200 units, and the first with more than 100 free is taken.
    // When all four are blocked there is no way out.
    constexpr float steps = 20;
    constexpr float shortestWay = 100;
    for (Vector3 step : {Vector3{-10, 0, 0}, {10, 0, 0}, {0, -10, 0}, {0, 10, 0}}) {
        Vector3 end =
            Collision().Trace(body.position, body.position + step * steps, &body, ContentMask::Shot).endPosition;
        if (Distance(body.position, end) > shortestWay) return step;
    }
    return {};
}

void DragAway(Entity& body, Vector3 step) {
    constexpr int32_t markCount = 11;
    constexpr int32_t widestMark = 16;
    // The trail gets thinner as it goes: the marks shrink from 16 to 6 over the eleven steps.
    for (int32_t i = 0; i < markCount; ++i) {
        TraceResult floor =
            Collision().Trace(body.position, body.position - Vector3{0, 0, 40}, &body, ContentMask::Shot);
        int32_t size = widestMark - i;
        if (ShowsBlood()) PlaceMark(MarkOf::Blood, size, floor);
        body.position += step;
        body.position.y += static_cast<float>(2 * (PictureRandom().RandomBits(3) - 2));
    }
}

bool IsWatched(const Entity& body) {
    constexpr float closeBy = 1024;
    const Character* player = Player();
    // Without a player nobody looks, and the body can go at once.
    return player && (IsInFront(*player, body) || Distance(player->position, body.position) < closeBy);
}

// A body that a map gives -1 thinks stays.
void SettleCorpseStep(Character& character) {
    constexpr int32_t restSteps = 60;
    float now = Level().levelTime;
    int32_t& steps = character.death.corpseThinks;
    // A count of -1 becomes 0 at the first call: the body stops thinking and stays. One that
    // starts at 0 goes to 1 and rests for 60 thinks of a sixth of a second, about ten seconds.
    if (++steps == 0) return LieStill(character);
    if (steps <= restSteps) {
        character.thinkDueTime = now + 1.0f / 6;
        return;
    }
    if (IsWatched(character)) {
        character.thinkDueTime = now + 1.0f / 3;
        return;
    }
    // With no way out the body is freed where it lies.
    if (std::optional<Vector3> step = FindWayOut(character)) DragAway(character, *step);
    LieStill(character);
    World().Free(character);
}

} // namespace

void EndActionSettleCorpse(Character& character) {
    if (!character.standingOn) return;
    if (!LiesForGood(character)) LayFlat(character);
    // The flag is set even when no blood is shown, so turning blood on later brings no pool to
    // this body.
    if (!(character.stateFlags & StateFlag::LiesInBlood) && character.velocity == ZeroVector) {
        if (ShowsBlood()) PlaceCorpsePool(character);
        character.stateFlags |= StateFlag::LiesInBlood;
    }
    // This must stay the last step, since the body may have been freed when it returns.
    SettleCorpseStep(character);
}
