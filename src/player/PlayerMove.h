#pragma once

#include "foundation/Vector.h"
#include "player/PlayerMoveState.h"
#include "world/collision/TraceResult.h"

#include <array>
#include <cstdint>

class CollisionWorld;
class Entity;

// One command's movement: what goes in and what comes out.
struct PlayerCommandState {
    static constexpr int32_t TouchLimit = 32;

    PlayerMoveState state;    // in and out
    UserCommand command;      // in; comes back with its pitch limited
    bool runActive = false;   // in: the player runs
    bool snapInitial = false; // in: look for a free place first
    int32_t touchCount = 0;
    std::array<Entity*, TouchLimit> touched{}; // in the order of the hits, with repeats
    Vector3 viewAngles;
    float viewHeight = 0; // of the eyes above the origin
    Vector3 mins, maxs;
    Entity* groundEntity = nullptr; // none in the air
    int32_t waterType = 0;          // contents at the feet
    int32_t waterLevel = 0;         // 0 dry, 1 feet, 2 waist, 3 head under
};

// Moves the player's box by one command: walking, falling, climbing, swimming, flying. It knows the record, the
// collision world and whether the player lives, nothing else.
class PlayerMove {
public:
    explicit PlayerMove(CollisionWorld& world) : world(world) {}

    void Run(PlayerCommandState& commandState, Entity& entity);

private:
    // The working state of the running command.
    struct PlayerMoveLocals {
        Vector3 origin;
        Vector3 velocity;
        Vector3 forward, right, up;
        float deltaTime = 0;
        const MapTexInfo* groundSurface = nullptr;
        int32_t groundContents = 0;
        Vector3 previousOrigin;
        bool onLadder = false;
    };

    void ClampAngles();
    void CommitPosition();
    void RememberStairStep();

    void ApplyFriction();
    void Accelerate(Vector3 wishDirection, float wishSpeed, float acceleration);
    void AddCurrents(Vector3& wish) const;
    void AirMove();
    void WaterMove();
    void FlyMove();
    void DeadMove();

    TraceResult TraceBox(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end) const;
    void SlideMove();
    void StepSlideMove();
    bool IsGoodPosition() const;
    void InitialSnap();
    void RecordTouch(Entity* touched);

    void CheckDuck();
    void ClassifyPosition();
    void CheckJump();
    void CheckSpecialMovement();
    void EndTimedState();

    CollisionWorld& world;
    Entity* player = nullptr;
    PlayerCommandState* record = nullptr;
    PlayerMoveLocals locals;
};
