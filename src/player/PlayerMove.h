#pragma once

#include "entities/LiquidLevel.h"
#include "entities/PlayerMoveState.h"
#include "foundation/GameMath.h"
#include "foundation/Service.h"
#include "world/collision/TraceResult.h"

#include <array>
#include <cstdint>
#include <vector>

class CollisionWorld;
class Character;
class Entity;

// What goes into the movement of one command and what comes out of it.
struct PlayerCommandState {
    static constexpr int32_t TouchLimit = 32;

    PlayerMoveState state;  // in and out
    UserCommand command;    // in; comes back with its pitch limited
    bool runActive = false; // in: the player runs

    int32_t touchCount = 0;
    std::array<Entity*, TouchLimit> touched{}; // in the order of the hits, with repeats
    Vector3 viewAngles;
    float viewHeight = 0; // of the eyes above the origin
    Vector3 mins, maxs;
    Entity* groundEntity = nullptr; // none in the air
    int32_t liquidKind = 0;         // ContentFlag at the feet
    int32_t liquidLevel = LiquidLevel::Dry;
};

// Moves the player's box by one command: walking, falling, climbing, swimming, flying. Of the player it knows only
// whether he lives.
class PlayerMove {
public:
    explicit PlayerMove(CollisionWorld& world) : world(world) {}

    void Run(PlayerCommandState& commandState, Character& character);

private:
    // The working state of the running command.
    struct PlayerMoveLocals {
        Vector3 origin;
        Vector3 velocity;
        Axes axes; // of the view; on foot looking up or down changes them little
        float deltaTime = 0;
        const MapTextureInfo* groundSurface = nullptr;
        int32_t groundContents = 0;
        Vector3 previousOrigin;
        bool onLadder = false;
    };

    // PlayerMove.cpp: the order of one command
    void ClampAngles();
    void CommitPosition();
    void RunTimer();
    void Move();
    void RecordStairStep();

    // MoveModes.cpp: from the command to a velocity
    void ApplyFriction();
    void Accelerate(Vector3 wishDirection, float wishSpeed, float acceleration);
    void AddCurrents(Vector3& wish) const;
    void ClimbLadder(Vector3& wish) const;
    void AirMove();
    void SwimMove();
    void FlyMove();
    void DeadMove();

    // SlideMove.cpp: the box among surfaces
    TraceResult TraceBox(Vector3 start, Vector3 end) const;
    void RecordTouch(Entity* entity);
    void SlideMove();
    void StepSlideMove();
    void SlipPastCorner(Vector3 way, float speed);
    bool IsNewSlip(Vector3 way);
    Vector3 FindWayPast(Vector3 ahead);
    bool GoesOn(Vector3 from, Vector3 ahead);

    // GroundChecks.cpp: what the player stands on and in
    void CheckCrouch();
    void ClassifyPosition();
    void CheckGround();
    bool IsWedgedOn(Vector3 slope) const;
    void CheckLiquid();
    void CheckJump();
    void CheckSpecialMovement();
    void EndTimedState();

    bool IsMoveType(PlayerMoveType type) const { return moving->state.moveType == type; }
    bool HasFlag(int32_t flag) const { return (moving->state.flags & flag) != 0; }

    CollisionWorld& world;
    Character* player = nullptr;
    PlayerCommandState* moving = nullptr;
    // Where he has slipped past something since he went this way.
    std::vector<Vector3> slips;
    Vector3 slipWay;
    PlayerMoveLocals locals;
};

inline PlayerMove& PlayerMovement() {
    return The<PlayerMove>();
}
