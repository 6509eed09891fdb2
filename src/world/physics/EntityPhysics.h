#pragma once

#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"

#include <cstdint>

class Entity;

// Moves one entity for one fixed step, each movement type in its own way, and lets it think when its time has come.
class EntityPhysics {
public:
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
    void AngularFriction(Entity& entity);
    // What is left of a velocity after it struck a surface: 1 slides along it, 2 is thrown back.
    static Vector3 ClipVelocity(Vector3 velocity, Vector3 normal, float overbounce);
    // The mover and what it hit touch each other.
    void TouchPair(Entity& mover, const TraceResult& trace);

    // Tears a body apart: a character leaves the game, a player's body stays. False when the settings don't want that;
    // then nothing has happened and the entity dies in the ordinary way.
    bool ShatterEntity(Entity& entity, Entity* attacker, int32_t damage);
};
