#pragma once

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>

// Where the player looks from, and what lies there.
struct Gaze {
    static constexpr float Reach = 96; // of the player's arms
    static constexpr float TalkingDistance = 128;
    static constexpr float BodyRadius = 15; // of what one sees of people

    explicit Gaze(const PlayerCharacter& player)
        : player(player), eye(EyesOf(player)),
          forward(GameMath::AnglesToAxes(player.Record().viewState.viewAngles).forward) {}

    TraceResult Look(float distance, int32_t mask) const { return LookAt(eye + forward * distance, mask); }
    TraceResult LookAt(Vector3 point, int32_t mask) const { return Collision().Trace(eye, point, &player, mask); }
    // Of what stands upright, as a person or a switch does: the place in its middle that is as high as the gaze there.
    Vector3 NearestOn(const Entity& entity) const {
        Vector3 nearest = entity.Middle();
        const float ahead = eye.z + forward.z * Distance(eye, nearest);
        nearest.z = std::clamp(ahead, entity.absBoundsMin.z, entity.absBoundsMax.z);
        return nearest;
    }

    // What stands or lies there, as far as he speaks to people.
    TraceResult LookAtThings() const {
        return Look(TalkingDistance, ContentFlag::Solid | ContentFlag::Box | ContentFlag::Body);
    }
    // On a body within his reach.
    bool SeesLoot() const {
        const TraceResult seen = LookAtThings();
        const Character* body = seen.entity ? seen.entity->AsActor() : nullptr;
        return body && !body->IsAlive() && body->money > 0 && !(body->worldFlags & WorldFlag::Hidden) &&
               seen.fraction * TalkingDistance <= Reach;
    }

    const PlayerCharacter& player;
    Vector3 eye, forward;
};
