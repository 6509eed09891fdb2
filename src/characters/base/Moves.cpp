/*
 * Runs what the current frame of a move decides and lets other code change the move, the heading
 * or the goal. RunFrameDecision hands over to the free functions for decisions, and the last
 * methods do the same for walking, keeping clear and taking cover.
 */
#include "characters/base/Actor.h"
#include "characters/decisions/FrameDecisions.h"
#include "characters/decisions/NavigationGoals.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MoveActions.h"
#include "foundation/GameMath.h"

void Actor::RunFrameDecision() {
    const AnimationFrame& now = CurrentFrame();
    // Larger characters take longer steps in the same move.
    float distance = now.distance * scale;
    switch (now.decision) {
    case Decision::Stand: return Stand(*this, distance);
    case Decision::Idle: return Idle(*this);
    case Decision::FaceEnemy: return FaceEnemy(*this, distance);
    case Decision::Approach: return Approach(*this, distance);
    case Decision::Strafe: return Strafe(*this, distance);
    case Decision::Burn: return Burn(*this, distance);
    case Decision::StepFacing: return StepFacing(*this, distance);
    case Decision::Go: return Go(*this, distance);
    case Decision::StepFacingEnemy: return StepFacingEnemy(*this, distance);
    case Decision::GoToTarget: return GoToTarget(*this, distance);
    case Decision::Stroll: return Stroll(*this, distance);
    default: return;
    }
}

// Moves count from 1. For 0 or a number past the end the answer is a move without frames, which
// SetMove takes as a reason to change nothing.
AnimationMove Actor::GetMove(int32_t move) {
    bool exists = move >= 1 && static_cast<size_t>(move) <= moves.size();
    return exists ? moves[move - 1] : AnimationMove{};
}

// The frame stays: the next step begins the move, or goes on in it when it contains the frame.
void Actor::SetMove(int32_t move) {
    const AnimationMove next = GetMove(move);
    if (next.frames.empty()) return;
    currentMove = {next, move};
}

// Away from the other, the yaw is that of the line from him to here, and there is nobody to attend
// to.
void Actor::BeginTurn(Entity& other, bool toward) {
    attention.since = Level().levelTime;
    attention.to = toward ? &other : nullptr;
    gait.desiredYaw =
        toward ? GameMath::YawToward(position, other.position) : GameMath::YawToward(other.position, position);
}

void Actor::WalkTo(Vector3 place) {
    SendWalking(*this, place, 0);
}

void Actor::SteerClearOf(const Entity& other) {
    ::SteerClearOf(*this, other);
}

void Actor::SeekCover(Entity& from) {
    if (from.isPlayer) HideFrom(*this, &from);
    else StayHiddenFrom(*this, &from);
}
