/*
 * Chooses and advances the frame of the player's body. UpdateAnimationFrame sums up the player's
 * state in a BodyPose, compares it with the animation that is running, and either moves one frame
 * on or calls StartAnimation, which picks a range of frames by movement, stance and crouching. In
 * the air the jump plays out first, then ClimbAnimation takes over and sounds the rungs. The
 * running animation is shared state: its end and the current frame still describe the old
 * animation while StartAnimation picks the new one.
 */
#include "player/BodyAnimation.h"

#include "assets/map/MapFormat.h"
#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponDef.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/Senses.h"

#include <cstdlib>

// Which frame the player's body stands in. Nobody sees it, but one hears him climb.

enum class BodyStance : int32_t { Relaxed = 0, Striking = 1, Armed = 2, Handgun = 3 };

// What decides on an animation.
struct BodyPose {
    bool isCrouched = false;
    int32_t run = 0;    // -2 to 2: back or forward, 2 when running
    int32_t strafe = 0; // -1 to the left, 1 to the right
    BodyStance stance = BodyStance::Relaxed;
    bool isAttacking = false;
};

namespace {

constexpr BodyFrames Jump{215, 221};
constexpr BodyFrames Ladder{222, 229};

// By stance: walking, running. Who strikes always runs.
constexpr BodyFrames Forward[4][2] = {
    {{105, 114}, {209, 214}},
    {{209, 214}, {209, 214}},
    {{115, 124}, {125, 130}},
    {{143, 152}, {153, 158}},
};
constexpr BodyFrames StrikingForward{203, 208};

// Needs a run other than 0: a run of 1 or 2, either way, becomes column 0 or 1 of the table.
BodyFrames ForwardFrames(const BodyPose& pose) {
    bool isHandgun = pose.stance == BodyStance::Handgun;
    BodyFrames frames = isHandgun ? BodyFrames{368, 373} : BodyFrames{340, 344};
    if (!pose.isCrouched) {
        bool isStriking = pose.stance == BodyStance::Striking && pose.isAttacking;
        frames = isStriking ? StrikingForward : Forward[static_cast<int32_t>(pose.stance)][std::abs(pose.run) - 1];
    }
    return pose.run < 0 ? frames.Reversed() : frames;
}

BodyFrames StrafeFrames(const BodyPose& pose, int32_t previousEnd) {
    bool isHandgun = pose.stance == BodyStance::Handgun;
    if (pose.isCrouched) return isHandgun ? BodyFrames{368, 373} : BodyFrames{340, 344};
    constexpr BodyFrames left[2] = {{137, 142}, {165, 170}}, right[2] = {{131, 136}, {159, 164}};
    // Two frames lead over from one side to the other. After a strafe to the left, whose end is
    // 142, a step to the right first gives 125 to 126; that end matches neither side, so the next
    // start goes on with 131 to 136.
    constexpr BodyFrames changeOfSide[2] = {{125, 126}, {153, 154}};
    const auto& other = pose.strafe < 0 ? right : left;
    if (previousEnd == other[0].last || previousEnd == other[1].last) return changeOfSide[isHandgun];
    return pose.strafe < 0 ? left[isHandgun] : right[isHandgun];
}

BodyFrames StandingFrames(const BodyPose& pose) {
    if (pose.isCrouched) return pose.stance == BodyStance::Armed ? BodyFrames{307, 333} : BodyFrames{345, 362};
    if (pose.stance == BodyStance::Striking) return {171, 189};
    return pose.stance == BodyStance::Handgun ? BodyFrames{78, 100} : BodyFrames{0, 31};
}

BodyFrames AttackFrames(const BodyPose& pose) {
    bool isOrdinary = pose.stance == BodyStance::Relaxed || pose.stance == BodyStance::Armed;
    if (pose.isCrouched) return isOrdinary ? BodyFrames{334, 339} : BodyFrames{363, 367};
    if (isOrdinary) return {32, 36};
    if (pose.stance == BodyStance::Handgun) return {101, 104};
    return Random().RandomInt(2) == 0 ? BodyFrames{197, 202} : BodyFrames{190, 196};
}

// A run goes on with the foot that the animation before it had put forward.
int32_t FirstRunFrame(BodyFrames frames, int32_t framesLeft) {
    constexpr int32_t runLength = 5;
    if (std::abs(frames.last - frames.first) != runLength || framesLeft > runLength) return frames.first;
    // An old run with 2 frames left stood on its fourth frame of six, so the new one starts 4
    // frames in: 125 to 130 starts at 129. With 0 left the advance is 6, past the end, and the run
    // starts afresh.
    int32_t advance = runLength + 1 - framesLeft;
    if (advance > runLength) return frames.first;
    return frames.IsReversed() ? frames.first - advance : frames.first + advance;
}

// A diagonal has about 0.7 of a unit vector both ways, so it counts as forward and sideways at
// once.
int32_t Direction(float part) {
    return part < -0.5f ? -1 : part > 0.5f ? 1 : 0;
}

bool AdvanceFrame(int32_t& frame, const PlayerAnimation& running) {
    // Comparing by order, not for equality, also stops a frame that lies beyond the end, as the
    // ladder's frames do after a jump.
    if (running.isReversed ? frame <= running.end : frame >= running.end) return false;
    frame += running.isReversed ? -1 : 1;
    return true;
}

BodyStance StanceOf(const PlayerCharacter& player) {
    constexpr float readyFor = 0.5f; // seconds after a shot
    const ItemDef* weapon = player.Record().carried.weapon;
    bool hasJustFired = player.Record().weaponState == WeaponState::Firing || HasFiredWithin(player, readyFor);
    // Carrying a weapon isn't enough: half a second after the last shot he is relaxed again.
    if (!weapon || !hasJustFired) return BodyStance::Relaxed;
    if (weapon->inHand->isHandgun) return BodyStance::Handgun;
    return weapon->ammunition == 0 ? BodyStance::Striking : BodyStance::Armed;
}

BodyPose PoseOf(const PlayerCharacter& player, const Axes& view) {
    constexpr float runningSpeed = 200;
    const PlayerRecord& record = player.Record();
    BodyPose pose;
    pose.isCrouched = (record.viewState.moveState.flags & PlayerMoveFlag::Crouched) != 0;
    pose.stance = StanceOf(player);
    pose.isAttacking = (record.buttons & UserButton::Attack) != 0;

    Vector3 direction = player.velocity;
    // The length that the velocity had is the speed; at 1 or less he counts as standing. Going
    // straight back at 250 gives a run of -2.
    float speed = GameMath::NormalizeInPlace(direction);
    if (speed > 1) {
        pose.run = Direction(Dot(view.forward, direction)) * (speed > runningSpeed ? 2 : 1);
        pose.strafe = Direction(Dot(view.right, direction));
    }
    // The striking stance has no frames for going sideways, so a step to the side becomes a
    // forward run of 2.
    if (pose.stance == BodyStance::Striking && (pose.run != 0 || pose.strafe != 0)) {
        pose.run = pose.run < 0 ? -2 : 2;
        pose.strafe = 0;
    }
    return pose;
}

// Whether the running animation no longer fits.
bool NeedsNewAnimation(const PlayerAnimation& running, const BodyPose& pose, bool isAirborne) {
    if (static_cast<int32_t>(pose.stance) != running.stance || pose.isCrouched != running.isCrouched) return true;
    if (isAirborne != (running.priority == BodyAnimation::Airborne)) return true;
    // In the air the jump or the climb goes on, whatever the direction.
    if (isAirborne) return false;
    bool wasStanding = running.forward == 0 && running.sideways == 0;
    // Sideways movement matters just while he goes neither forward nor back, as StartAnimation
    // prefers those too. An attack breaks in on one who stands; once it runs its priority is no
    // longer Ordinary, so holding the button doesn't restart it before its end.
    return pose.run != running.forward || (running.forward == 0 && pose.strafe != running.sideways) ||
           (running.priority == BodyAnimation::Ordinary && wasStanding && pose.isAttacking);
}

} // namespace

void PlayerEntity::UpdateAnimationFrame() {
    PlayerAnimation& running = animation;
    // A death runs to its last frame and stays there; nothing below may replace it.
    if (running.priority == BodyAnimation::Death) {
        if (frame < running.end) ++frame;
        return;
    }
    BodyPose pose = PoseOf(*this, view);
    if (NeedsNewAnimation(running, pose, !standingOn)) {
        StartAnimation(pose);
    } else if (!AdvanceFrame(frame, running)) {
        // The ladder's frames lie above 221, where the jump ends, so AdvanceFrame goes on refusing
        // and later updates in the air come here again.
        if (running.priority == BodyAnimation::Airborne) ClimbAnimation();
        else StartAnimation(pose);
    }
}

void PlayerEntity::StartAnimation(const BodyPose& pose) {
    PlayerAnimation& running = animation;
    // Must be read before frame and end change below, as FirstRunFrame needs what the old
    // animation had left.
    int32_t framesLeft = std::abs(running.end - frame);
    running.priority = BodyAnimation::Ordinary;
    running.isCrouched = pose.isCrouched;
    running.forward = pose.run;
    running.sideways = pose.strafe;
    running.stance = static_cast<int32_t>(pose.stance);

    BodyFrames frames;
    if (!standingOn) {
        running.priority = BodyAnimation::Airborne;
        frames = Jump;
    } else if (pose.run != 0) {
        frames = ForwardFrames(pose);
    } else if (pose.strafe != 0) {
        frames = StrafeFrames(pose, running.end);
    } else if (pose.isAttacking) {
        running.priority = BodyAnimation::Attack;
        frames = AttackFrames(pose);
    } else {
        frames = StandingFrames(pose);
    }
    frame = pose.run != 0 && !pose.isCrouched && standingOn ? FirstRunFrame(frames, framesLeft) : frames.first;
    // Replaced only after the choice above, since StrafeFrames looks at the old end to notice a
    // change of side.
    running.end = frames.last;
    running.isReversed = frames.IsReversed();
}

// Hand over hand, as long as there is a ladder ahead and the height changes.
void PlayerEntity::ClimbAnimation() {
    constexpr float rungPause = 0.2f;
    constexpr int32_t grateSurface = 4;
    float& lastRung = animation.stepHeight;
    TraceResult ahead =
        Collision().Trace(position, boundsMin, boundsMax, position + view.forward, this, ContentFlag::Ladder);
    float climbed = position.z - lastRung;
    bool isOnLadder = ahead.fraction < 1 && (ahead.contents & ContentFlag::Ladder);
    // Up to one unit the old height stays, so that slow climbing adds up: from 64, a height of
    // 64.8 does nothing and 65.2 counts as a rung. Off the ladder the height follows him, so a
    // climb is counted from where he gets on.
    if (isOnLadder && std::abs(climbed) <= 1) return;
    lastRung = position.z;
    if (!isOnLadder) return;

    // The pause holds back the sound alone; the frame changes with the rung regardless.
    if (footsteps.lastTime < Level().levelTime - rungPause) TakeStepOn(grateSurface);
    if (frame < Ladder.first || frame > Ladder.last) {
        frame = Ladder.first;
    } else {
        frame += climbed < 0 ? -1 : 1;
    }
}
