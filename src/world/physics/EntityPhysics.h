#pragma once

#include "foundation/Service.h"
#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"
#include "world/physics/PushTransaction.h"

#include <cstdint>
#include <vector>

class Character;
class Entity;
struct NavNode;

// Moves one entity for one fixed step, each movement type in its own way, and lets it think when its time has come.
class EntityPhysics {
public:
    static constexpr float Gravity = 800;

    // The runner of the entity's movement type. It may leave the entity freed.
    void Run(Entity& entity);
    void RunNone(Entity& entity);
    void RunNoclip(Entity& entity);
    void RunPusher(Entity& entity);
    void RunStep(Entity& entity);
    void RunToss(Entity& entity);

    // True when no think was due, false when the entity's think ran.
    bool RunThink(Entity& entity);
    void AddGravity(Entity& entity);
    void ClampVelocity(Entity& entity);
    // Turns the entity by its spin and slows the spin down.
    void AngularFriction(Entity& entity);
    // What is left of a velocity after it struck a surface: with 1 it slides along, with 2 it is thrown back.
    static Vector3 ClipVelocity(Vector3 velocity, Vector3 normal, float overbounce);
    // A crate goes over the edge it hangs across; one that is being pulled only loses the ground.
    static void ThrowOffEdge(Entity& entity, Vector3 velocity);
    // The mover and what it hit touch each other.
    void TouchPair(Entity& mover, const TraceResult& trace);

private:
    enum class SlideResult { Blocked, Free, ThrownOff };
    struct Rider {
        Entity* entity;
        bool isHeld; // what it stands on hasn't moved since
    };

    // Then it isn't tossed any more.
    bool StaysOnGround(Entity& entity);
    bool FlyOn(Entity& entity);
    TraceResult PushEntity(Entity& entity, Vector3 move);
    void Settle(Entity& entity);
    void AlignToGround(Entity& entity);
    void FallOffEdge(Entity& entity, float groundHeight);

    void ApplyStepForces(Entity& entity, bool onGround);
    SlideResult SlideMove(Entity& entity, float time, int32_t contentMask);
    SlideResult MeetBody(Entity& entity, const Entity& other);
    void CorrectAirborne(Entity& entity, SlideResult result, Vector3 oldPosition, Vector3 oldVelocity);
    void SteerToNode(Entity& entity, const NavNode& node);
    void ClimbToNode(Character& character, const NavNode* node);
    void GiveUpClimb(Character& character);

    bool PushTeam(Entity& pusher, Vector3 move, Vector3 turn);
    void FindRiders(const Entity& pusher);
    bool SettleRiders(const Entity& pusher);
    bool StopAt(Entity& entity);

    // Of the team of pushers that moves at the moment.
    std::vector<Entity*> team;
    std::vector<Rider> riders;
    PushTransaction pushed;
    Entity* obstacle = nullptr;
};

inline EntityPhysics& Physics() {
    return The<EntityPhysics>();
}
