/*
 * Keeps the two ends between which the picture blends an entity's place and animation frame.
 * BeginSnapshot stores the state before a step; FinishSnapshot compares it with the state after
 * the step and starts, prolongs or settles the blends. Both work on the snapshot inside the
 * entity, so they must be called in that order around each step.
 */
#include "game/RenderSnapshots.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"

#include <algorithm>
#include <cmath>

void BeginSnapshot(Entity& entity) {
    EntityRenderSnapshot& snapshot = entity.renderSnapshot;
    entity.previousPosition = entity.position;
    snapshot.origin = entity.position;
    snapshot.frame = entity.frame;
    snapshot.angles = entity.eulerAngles;
    // A player is drawn from his view state, so his view angles replace the body angles stored
    // above.
    const PlayerCharacter* player = entity.AsPlayer();
    if (!player) return;
    const PlayerViewState& view = player->Record().viewState;
    snapshot.angles = view.viewAngles;
    snapshot.kickAngles = view.kickAngles;
    snapshot.viewOffset = view.viewOffset;
    snapshot.heldAngles = view.heldAngles;
    snapshot.heldFrame = view.heldFrame;
}

void ShowInPlace(Entity& entity) {
    entity.renderSnapshot.blendFromOrigin = entity.position;
    entity.renderSnapshot.blendFromAngles = entity.eulerAngles;
}

// Measured on each axis by itself: a move of (400, 400, 0) is about 566 long but still no
// teleport, while 513 along x alone is one.
static bool HasTeleported(const Entity& entity) {
    constexpr float longestStep = 512;
    const Vector3 way = entity.position - entity.renderSnapshot.origin;
    return std::abs(way.x) > longestStep || std::abs(way.y) > longestStep || std::abs(way.z) > longestStep;
}

static bool HasFrames(const Entity& entity) {
    return entity.model.entry || entity.model.slotCount > 0;
}

// Characters walk once in a tenth of a second, but fall and ride in every step, as all else moves. Where a leap begins
// or ends they are put farther than they fly. Whoever falls or leaps in the middle of that tenth goes on from where he
// is seen, but for those whom a blast throws, who would lag far behind, and whom a film has put elsewhere.
static void BlendPlace(Entity& entity, float now) {
    constexpr float farInAStep = 14, elsewhere = 64;
    EntityRenderSnapshot& snapshot = entity.renderSnapshot;
    const float way = Distance(entity.position, snapshot.origin);
    // For one at rest the limit is 14 units. Speed raises it to one and a half times the way that
    // the velocity covers in a step, so a fast fall is no leap.
    const bool leaps = way >= std::max(farInAStep, 1.5f * StepSeconds * Length(entity.velocity));
    const bool wasMoving = snapshot.blendFromOrigin != snapshot.origin || snapshot.blendFromAngles != snapshot.angles;
    // An actor moves on only if his last blend began no more than about one step ago; otherwise he
    // gets the longer blend of a walk.
    const bool movesOn =
        !entity.IsActor() || (wasMoving && !leaps && now < snapshot.placeBlendStart + 1.5f * StepSeconds);
    const bool isThrown = movesOn && way > farInAStep;
    const bool isElsewhere = Distance(snapshot.blendFromOrigin, snapshot.origin) >= elsewhere;
    // Both must be taken before placeBlendSeconds changes below. With a share of 0.25 in a blend
    // of 0.1 seconds, 0.075 seconds are left.
    const float share = entity.PlaceBlendFraction(0), left = (1 - share) * snapshot.placeBlendSeconds;
    snapshot.placeBlendSeconds = movesOn ? StepSeconds : EntityRenderSnapshot::BlendSeconds;
    if (entity.IsActor() && !isThrown && !isElsewhere && left > StepSeconds / 2) {
        // The new blend starts at the point the old one had reached, and lasts at least as long as
        // the old one had left, so the actor neither jumps nor hurries.
        snapshot.blendFromOrigin = GameMath::LerpVector(snapshot.blendFromOrigin, snapshot.origin, share);
        snapshot.blendFromAngles = GameMath::LerpAngles(snapshot.blendFromAngles, snapshot.angles, share);
        snapshot.placeBlendSeconds = std::max(snapshot.placeBlendSeconds, left);
    } else {
        snapshot.blendFromOrigin = snapshot.origin;
        snapshot.blendFromAngles = snapshot.angles;
    }
    snapshot.placeBlendStart = now;
}

void FinishSnapshot(Entity& entity) {
    EntityRenderSnapshot& snapshot = entity.renderSnapshot;
    const float now = Level().levelTime;
    // Taking the snapshot again at the new place puts both ends of the blend there, so the entity
    // is not seen gliding across the map. It moves previousPosition along too.
    if (HasTeleported(entity)) {
        BeginSnapshot(entity);
        snapshot.blendFromOrigin = snapshot.origin;
        snapshot.blendFromAngles = snapshot.angles;
        snapshot.blendFromFrame = snapshot.frame;
    }

    const bool hasMoved = entity.position != snapshot.origin || entity.eulerAngles != snapshot.angles;
    // An actor who stands still is left alone until his blend has run out; the call after that
    // settles its start on his place.
    if (hasMoved || !entity.IsActor() || now > snapshot.placeBlendStart + EntityRenderSnapshot::BlendSeconds)
        BlendPlace(entity, now);

    if (!HasFrames(entity)) return;
    // The second test catches a frame that was changed between steps: both ends then become the
    // current frame, and nothing blends from an outdated one.
    if (entity.frame != snapshot.frame || entity.frame != snapshot.blendToFrame) {
        snapshot.blendFromFrame = snapshot.frame;
        snapshot.blendToFrame = entity.frame;
        snapshot.frameBlendStart = now;
    } else if (now > snapshot.frameBlendStart + EntityRenderSnapshot::BlendSeconds) {
        snapshot.blendFromFrame = entity.frame;
        snapshot.frameBlendStart = now;
    }
}
