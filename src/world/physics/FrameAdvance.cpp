#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "world/physics/EntityMovement.h"

namespace {

constexpr float FrameTime = 0.1f;

bool PlaysFast(Character& entity) {
    constexpr float longestStep = 20;
    return entity.playsFast && entity.IsActor() && entity.currentMove.id != 0 &&
           entity.FirstFrame().distance < longestStep && !entity.enemy;
}

// The next frame of a move, which begins anew after its last one or when it has just been taken up.
int32_t NextFrame(const AnimationMove& move, int32_t frame) {
    if (!move.Contains(frame) || frame == move.lastFrame) return move.firstFrame;
    return move.lastFrame < move.firstFrame ? frame - 1 : frame + 1;
}

} // namespace

void AdvanceFrame(Character& entity) {
    int32_t oldMoveId = entity.currentMove.id;
    // First of all, since each of the calls below may set another time.
    entity.thinkDueTime = Level().levelTime + (PlaysFast(entity) ? FrameTime * 0.4f : FrameTime);

    if (entity.frame == entity.currentMove.lastFrame && entity.currentMove.endAction != 0) {
        entity.RunMoveEndAction();
        if (!entity.isActive || (entity.worldFlags & WorldFlag::Body)) return;
    }
    entity.frame = NextFrame(entity.currentMove, entity.frame);

    if (entity.CurrentFrame().decision != 0) {
        entity.RunFrameDecision();
        if (!entity.isActive) return;
        if (entity.currentMove.id == 0) entity.SetMove(oldMoveId);
    }
    if (entity.CurrentFrame().action != 0) entity.RunFrameAction();
}
