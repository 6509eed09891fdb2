/*
 * Gives the yaw that keeps the view on the character under the crosshair. The first frame on a new
 * one only stores him as the target, and turning starts with the next.
 */
#include "menus/AimAssist.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "player/Gaze.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>

float UpdateAimAssist(const PlayerEntity& player, float seconds) {
    EntityRef& target = Game().aimAssistTarget;
    constexpr float reach = 5000;
    constexpr float divisor = 0.0075f;
    const Gaze gaze(player);
    Character* seen = gaze.Look(reach, ContentFlag::Solid | ContentFlag::Box).entity->AsActor();
    if (seen && Follows(*seen, player)) target = nullptr;
    if (!seen || Follows(*seen, player)) return 0;
    if (seen != target) {
        target = seen;
        return 0;
    }

    constexpr Vector3 up{0, 0, 1};
    const Vector3 way = Normalized(seen->position - gaze.eye);
    const float angle = -SignedAngle(ProjectOnPlane(gaze.forward, up), ProjectOnPlane(way, up), up);
    // Far ones are followed more slowly.
    const float rate = GameMath::RadToDeg(std::atan2(1.0f, Distance(gaze.eye, seen->position))) / divisor * seconds;
    // At a distance of 500 the rate is about 15 degrees a second, at 1000 about 7.6. The minimum
    // keeps the turn from passing him.
    return FloatMath::Sign(angle) * std::min(rate, std::abs(angle));
}
