/*
 * Finds out what the player stands on, swims in or climbs, and turns his wish to crouch or jump
 * into size and speed. The checks share locals and the flags and timer in the moving state, and
 * they build on one another: CheckCrouch sets the view height that CheckLiquid probes up to, and
 * CheckJump goes by the ground and liquid that ClassifyPosition found.
 */
#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "foundation/Numbers.h"
#include "player/PlayerMove.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityMovement.h"

#include <algorithm>

void PlayerMove::CheckCrouch() {
    // The standing size comes first, so that the trace below can tell whether he has room to get
    // up; the box is lowered once the flag is settled.
    moving->mins = BodyMins;
    moving->maxs = BodyMaxs;
    int32_t& flags = moving->state.flags;
    if (IsMoveType(PlayerMoveType::Dead) || moving->command.upMove < 0) {
        flags |= PlayerMoveFlag::Crouched;
    } else if (HasFlag(PlayerMoveFlag::Crouched) && !TraceBox(locals.origin, locals.origin).allSolid) {
        flags &= ~PlayerMoveFlag::Crouched;
    }
    if (HasFlag(PlayerMoveFlag::Crouched)) moving->maxs.z = CrouchedHeight;
    moving->viewHeight = HasFlag(PlayerMoveFlag::Crouched) ? 18 : 36;
}

void PlayerMove::ClassifyPosition() {
    CheckGround();
    CheckLiquid();
}

void PlayerMove::CheckGround() {
    constexpr float risingSpeed = 180;
    int32_t& flags = moving->state.flags;
    moving->groundEntity = nullptr;
    // A jump sets at least 270, above this limit, so the ground just below can't catch him again
    // at once.
    if (locals.velocity.z > risingSpeed) {
        flags &= ~PlayerMoveFlag::Grounded;
        return;
    }

    TraceResult trace = TraceBox(locals.origin, locals.origin - Vector3{0, 0, 0.25f});
    locals.groundSurface = trace.surface;
    locals.groundContents = trace.contents;
    RecordTouch(trace.entity);
    // Starting inside something solid counts as ground whatever the slope; too steep a slope holds
    // him just when there is no way down it.
    const bool holds = trace.plane.normal.z >= FloorSlope || trace.startSolid || IsWedgedOn(trace.plane.normal);
    if (!trace.entity || !holds) {
        flags &= ~PlayerMoveFlag::Grounded;
        return;
    }

    moving->groundEntity = trace.entity;
    player->footsteps.surfaceKind = SurfaceUnderfoot(trace);
    if (HasFlag(PlayerMoveFlag::LeavingLiquidTimer)) EndTimedState();
    // Only the change from air to ground is a landing: falling at 300 starts a timer of 0.018, at
    // 450 one of 0.025, and at 200 or less none.
    if (!HasFlag(PlayerMoveFlag::Grounded)) {
        flags |= PlayerMoveFlag::Grounded;
        if (locals.velocity.z < -200) {
            flags |= PlayerMoveFlag::LandingTimer;
            moving->state.timer = locals.velocity.z < -400 ? 0.025f : 0.018f;
        }
    }
}

// Where the way down a steep slope ends at once at another or at a wall, the player stands: he could neither slide nor
// jump out of there else.
bool PlayerMove::IsWedgedOn(Vector3 slope) const {
    constexpr float lift = 0.1f; // off the slope itself
    if (slope.z <= 0) return false;
    // Straight down without its part across the slope, which leaves the way along it: a normal of
    // (0.8, 0, 0.6) gives (0.6, 0, -0.8). He is wedged if less than half of that one unit is free.
    const Vector3 downhill = Normalized(slope * slope.z - Vector3{0, 0, 1});
    return TraceBox(locals.origin, locals.origin + downhill + slope * lift).fraction < 0.5f;
}

void PlayerMove::CheckLiquid() {
    moving->liquidLevel = LiquidLevel::Dry;
    moving->liquidKind = 0;
    // Heights count from the bottom of the box. The probes go upwards and stop at the first dry
    // one, so wet feet and middle with dry eyes raise the level by two; the kind comes from the
    // lowest probe.
    int32_t eyes = ToInt32(moving->viewHeight - moving->mins.z);
    for (int32_t height : {1, eyes / 2, eyes}) {
        Vector3 probe = locals.origin;
        probe.z += moving->mins.z + static_cast<float>(height);
        int32_t contents = world.PointContents(probe);
        if (!(contents & ContentFlag::Liquids)) return;
        if (moving->liquidLevel++ == LiquidLevel::Dry) moving->liquidKind = contents;
    }
}

void PlayerMove::CheckJump() {
    constexpr float jumpSpeed = 270;
    constexpr float sinkingSpeed = -300; // too fast to swim against
    if (HasFlag(PlayerMoveFlag::LandingTimer)) return;
    if (!moving->command.Jumps()) {
        moving->state.flags &= ~PlayerMoveFlag::JumpLatched;
        return;
    }
    // The key must be let go between jumps from the ground. Swimming up sets no latch, so holding
    // it keeps him rising.
    if (HasFlag(PlayerMoveFlag::JumpLatched) || IsMoveType(PlayerMoveType::Dead)) return;

    float& rise = locals.velocity.z;
    if (moving->liquidLevel >= LiquidLevel::Waist) {
        moving->groundEntity = nullptr;
        if (rise <= sinkingSpeed) return;
        rise = moving->liquidKind == ContentFlag::Water ? 100 : moving->liquidKind == ContentFlag::Slime ? 80 : 50;
    } else if (moving->groundEntity) {
        moving->state.flags |= PlayerMoveFlag::JumpLatched;
        moving->groundEntity = nullptr;
        // Rising at 50 he leaves the ground at 320, while sinking at 40 still gives the full 270.
        rise = std::max(rise + jumpSpeed, jumpSpeed);
    }
}

// Ladders, and the leap from the water onto a ledge.
void PlayerMove::CheckSpecialMovement() {
    constexpr float ledgeReach = 30;
    if (moving->state.timer != 0) return;
    Vector3 flat = Normalized(Vector3{locals.axes.forward.x, locals.axes.forward.y, 0});
    TraceResult ahead = TraceBox(locals.origin, locals.origin + flat);
    locals.onLadder = ahead.fraction < 1 && (ahead.contents & ContentFlag::Ladder) != 0;

    if (moving->liquidLevel != LiquidLevel::Waist) return;
    Vector3 spot = locals.origin + flat * ledgeReach + Vector3{0, 0, 4};
    // The leap needs a ledge: something solid 30 ahead and 4 up, with nothing at all 16 above
    // that.
    if (!(world.PointContents(spot) & ContentFlag::Solid)) return;
    if (world.PointContents(spot + Vector3{0, 0, 16}) != 0) return;
    locals.velocity = flat * 50;
    locals.velocity.z = 350;
    moving->state.flags |= PlayerMoveFlag::LeavingLiquidTimer;
    // CheckGround ends this state early once he has ground under him.
    moving->state.timer = 0.255f;
}
