#include "characters/base/Actor.h"
#include "characters/base/MoveActions.h"
#include "characters/decisions/CharacterDecisions.h"
#include "entities/Character.h"

#include <algorithm>

// Record i of a move belongs to its lowest frame plus i, also when it plays backwards. While another move's frame still
// shows, the first record counts.
size_t Actor::CurrentFrameIndex(bool firstRecord) const {
    const AnimationMove& move = currentMove;
    auto [low, high] = std::minmax(move.firstFrame, move.lastFrame);
    return firstRecord || frame < low || frame > high ? 0 : static_cast<size_t>(frame - low);
}

const AnimationFrame& Actor::FrameRecord(bool firstRecord) const {
    static constexpr AnimationFrame none;
    size_t index = CurrentFrameIndex(firstRecord);
    std::span<const AnimationFrame> frames = currentMove.frames;
    return index < frames.size() ? frames[index] : none;
}

float Actor::FrameDistance(bool firstRecord) {
    return FrameRecord(firstRecord).distance;
}

int32_t Actor::FrameAiId(bool firstRecord) {
    return FrameRecord(firstRecord).aiRoutine;
}

bool Actor::IsOnPatrol(bool firstRecord) {
    return FrameAiId(firstRecord) == Routine::Patrol;
}

int32_t Actor::FrameEventId(bool firstRecord) {
    return FrameRecord(firstRecord).eventId;
}

int32_t Actor::MoveEndActionId() {
    return currentMove.endAction;
}

void Actor::RunFrameAi(bool firstRecord, float scale) {
    const AnimationFrame& record = FrameRecord(firstRecord);
    float distance = record.distance * scale;
    CharacterDecisions& ai = Decisions();
    switch (record.aiRoutine) {
    case Routine::Stand: return ai.Stand(*this, distance);
    case Routine::Idle: return ai.Idle(*this);
    case Routine::FaceEnemy: return ai.FaceEnemy(*this, distance);
    case Routine::Chase: return ai.Chase(*this, distance);
    case Routine::Strafe: return ai.Strafe(*this, distance);
    case Routine::Burn: return ai.Burn(*this, distance);
    case Routine::StepFacing: return ai.StepFacing(*this, distance);
    case Routine::Go: return ai.Go(*this, distance);
    case Routine::StepFacingEnemy: return ai.StepFacingEnemy(*this, distance);
    case Routine::GoToTarget: return ai.GoToTarget(*this, distance);
    case Routine::Patrol: return ai.Patrol(*this, distance);
    default: return;
    }
}

AnimationMove Actor::GetMove(int32_t move) {
    bool exists = move >= 1 && static_cast<size_t>(move) <= moves.size();
    return exists ? moves[static_cast<size_t>(move - 1)] : AnimationMove{};
}

// The frame stays: the next step begins the move, or goes on in it when it contains the frame.
void Actor::SetMove(int32_t move) {
    if (move < 1 || static_cast<size_t>(move) > moves.size()) return;
    currentMove = GetMove(move);
    currentMoveId = move;
}

void Actor::WalkTo(Vector3 place) {
    Decisions().SendWalking(*this, place, 0);
}

void Actor::SteerClearOf(const Entity& other) {
    Decisions().SteerClearOf(*this, other);
}

void Actor::SeekCover(Entity& from) {
    if (from.isPlayer) Decisions().HideFrom(*this, &from);
    else Decisions().StayHiddenFrom(*this, &from);
}
