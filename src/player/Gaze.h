#pragma once

#include "entities/Character.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

// Where the player looks from, and what lies there.
struct Gaze {
    static constexpr float Reach = 96; // of the player's arms
    static constexpr float TalkingDistance = 128;

    explicit Gaze(const Character& player)
        : player(player), eye(EyesOf(player)),
          forward(GameMath::AnglesToAxes(player.Record().viewState.viewAngles).forward) {}

    TraceResult Look(float distance, int32_t mask) const { return LookAt(eye + forward * distance, mask); }
    TraceResult LookAt(Vector3 point, int32_t mask) const {
        return Collision().Trace(eye, {}, {}, point, &player, mask);
    }

    const Character& player;
    Vector3 eye, forward;
};
