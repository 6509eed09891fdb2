#pragma once

#include "characters/base/KindLook.h"
#include "characters/base/MoveTable.h"
#include "entities/Character.h"
#include "foundation/RandomNumbers.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>

// By chance.
template <class Moves> auto OneOf(const Moves& moves) {
    return moves[Random().RandomInt(static_cast<int>(moves.size()))];
}

// One of these moves, by chance.
using MovePair = std::array<int32_t, 2>;

struct RoleMove {
    MoveRole::Index role;
    int32_t move;
};

// `Move` names the moves of a kind. All kinds have the first ones; a role that isn't named has no move.
template <class Move>
constexpr std::array<int32_t, MoveRole::Count> MovesOfRoles(std::initializer_list<RoleMove> others) {
    std::array<int32_t, MoveRole::Count> moves{};
    moves[MoveRole::Stand] = Move::Stand;
    moves[MoveRole::Walk] = Move::Walk;
    moves[MoveRole::Run] = Move::Run;
    moves[MoveRole::CrouchStand] = Move::CrouchStand;
    moves[MoveRole::CrouchRun] = Move::CrouchRun;
    moves[MoveRole::CrouchDown] = Move::CrouchDown;
    moves[MoveRole::StandUp] = Move::StandUp;
    moves[MoveRole::Airborne] = Move::Airborne;
    moves[MoveRole::PathJump] = Move::Jump;
    moves[MoveRole::JumpLand] = Move::Land;
    moves[MoveRole::SideStepRight] = Move::StepRight;
    moves[MoveRole::GoalWalk] = Move::GoalWalk;
    moves[MoveRole::GoalWalkBack] = Move::GoalWalkBack;
    moves[MoveRole::GoalRun] = Move::GoalRun;
    moves[MoveRole::StoryWalk] = Move::StoryWalk;
    for (auto [role, move] : others)
        moves[role] = move;
    return moves;
}

// How a character reacts to whom it turns to, or whose way it leaves.
struct DodgeMoves {
    int32_t crouched;
    int32_t stepRight, stepLeft; // of one that holds its position
    int32_t walk, walkBack;
    int32_t run = 0, runBack = 0; // instead of walking, unless it is a fierce one
};

template <class Move>
inline constexpr DodgeMoves UsualDodge{.crouched = Move::GoalCrouchWalk,
                                       .stepRight = Move::StepRight,
                                       .stepLeft = Move::StepLeft,
                                       .walk = Move::GoalWalk,
                                       .walkBack = Move::GoalWalkBack};

struct PainMoves {
    int32_t crouched, crouchedLeft, crouchedRight;
    int32_t crouchedAnywhere = 0; // instead, for a hit on the head, a blast or a blow; 0: none of its own
    std::array<int32_t, 4> torso; // one of them, also for a blow
    MovePair front, behind, left, right;
    int32_t anywhere;
};

template <class Move>
inline constexpr PainMoves UsualPain{.crouched = Move::CrouchedPain,
                                     .crouchedLeft = Move::CrouchedPainLeft,
                                     .crouchedRight = Move::CrouchedPainRight,
                                     .torso = {Move::PainB, Move::PainA, Move::PainB, Move::PainA},
                                     .front = {Move::PainFront, Move::PainFront},
                                     .behind = {Move::PainBehind, Move::PainBehind},
                                     .left = {Move::PainLeft, Move::PainLeft},
                                     .right = {Move::PainRight, Move::PainRight},
                                     .anywhere = Move::PainD};

// A death, and when the body hits the floor, in tenths of a second. 0: not a second time.
struct DeathFall {
    int32_t move;
    float firstImpact, secondImpact;
};

// What the kinds of armed characters differ in. The rest they share.
struct CharacterKind {
    int32_t kind;
    int32_t voiceSet; // VoiceSet
    KindLook look;
    const MoveTable& moves;
    std::array<int32_t, MoveRole::Count> roleMoves;
    DodgeMoves dodge;
    int32_t burningMove;
    std::span<const int32_t> gestures; // while it talks; a move that stands twice comes twice as often
    PainMoves painMoves;
    DeathFall usualFall;
    std::span<const DeathFall> falls, crouchedFalls;
    DeathFall thrownFall{}; // by a missile
};
