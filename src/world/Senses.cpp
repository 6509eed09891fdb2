/*
 * Answers what characters see, hit, face and hear, and where they have room, mostly by traces
 * through the collision world. Questions of sight and of a clear shot both run through Sees to
 * IsInView, and differ in the Look they bring along. CanStep asks for a clear shot from the place
 * where the step would end, and FindFreeSide tries CanStep to both sides. Noise isn't sent to
 * anybody: MakeNoise leaves a record with the character, and WasHeardShooting compares its end
 * with the level time.
 */
#include "world/Senses.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <cmath>

// What characters see and where they could go.

namespace {

// What is swept from eye to eye, what stops it and what it passes.
struct Look {
    Vector3 mins, maxs;
    int32_t mask;
    // Taken off the looker's eye height, and given to EyesOf for the other end.
    float eyeLowering;
    int32_t passedSurfaces; // with holes, which stop a bullet
};

constexpr Look ThinLook{{}, {}, ContentMask::Solid, 0, SurfaceFlag::Cutout};
// The shots are boxes, so a gap must be wide enough: 16 units here, 4 for the narrow one, 24 for
// the wide one.
constexpr Look ShotLook{{-8, -8, -4}, {8, 8, 4}, ContentMask::LineOfFire, 8, 0};
constexpr Look NarrowShotLook{{-2, -2, -2}, {2, 2, 2}, ContentMask::LineOfFire, 8, 0};
constexpr Look WideShotLook{{-12, -12, -12}, {12, 12, 12}, ContentMask::LineOfFire, 8, 0};

// Reads the entity and the surface that were hit, so it is asked only when a trace was stopped.
bool LetsThrough(const Look& look, const TraceResult& hit, const Entity& looker) {
    constexpr int32_t frostedWindow = ContentFlag::Translucent | ContentFlag::Window;
    return (hit.entity->drawn.flags & DrawFlag::LetsShotsThrough) || (hit.contents & ContentFlag::Sheer) ||
           (hit.surface->flags & look.passedSurfaces) ||
           ((hit.contents & frostedWindow) == frostedWindow && looker.AsCharacter() && looker.AsCharacter()->isImmune);
}

// Goes on behind each thing that lets the look through, until something else stops it or it
// arrives.
bool IsInView(const Entity& looker, Vector3 place, int32_t eyeHeight, const Entity& target, const Look& look) {
    constexpr float steepest = 0.8f;
    constexpr float thickness = 12; // of what is looked through
    constexpr float nearEnough = 14;
    Vector3 start = place + Vector3{0, 0, static_cast<float>(eyeHeight) - look.eyeLowering};
    Vector3 end = EyesOf(target, look.eyeLowering);
    Vector3 direction = end - start;
    GameMath::NormalizeInPlace(direction);
    // The height of a unit vector is the sine of its slope: 0.8 is about 53 degrees up or down.
    if (std::fabs(direction.z) > steepest) return false;

    TraceResult trace = Collision().Trace(start, look.mins, look.maxs, end, &looker, look.mask);
    while (trace.fraction < 1 && LetsThrough(look, trace, looker)) {
        // Must come before the next start is set: from 10 units short of the end, a step of 12
        // would land behind it and the trace would run backwards. From 14 short it still starts 2
        // before it.
        if (Distance(trace.endPosition, end) < nearEnough) return true;
        start = trace.endPosition + direction * thickness;
        trace = Collision().Trace(start, look.mins, look.maxs, end, &looker, look.mask);
    }
    // Striking the target's body on the way to its eyes counts as well.
    return trace.entity == &target || trace.fraction == 1;
}

// 1 is straight ahead, 0 at a right angle and -1 behind; a difference in height counts.
float CosineTo(Vector3 angles, Vector3 from, Vector3 to) {
    Vector3 direction = to - from;
    GameMath::NormalizeInPlace(direction);
    return Dot(direction, GameMath::AnglesToAxes(angles).forward);
}

bool Sees(const Entity& looker, Vector3 place, int32_t eyeHeight, const Entity& target, const Look& look) {
    if (IsInView(looker, place, eyeHeight, target, look)) return true;
    constexpr int32_t lyingEyes = 32; // a body looks over what it lies behind
    // Eyes at 10 get a second try from 32. The living, and eyes at 32 or above, have only the
    // first.
    if (looker.deathState == DeathState::Alive || eyeHeight >= lyingEyes) return false;
    return IsInView(looker, place, lyingEyes, target, look);
}

} // namespace

bool CanSee(const Entity& looker, const Entity& target) {
    return CanSeeFrom(looker, looker.position, looker.eyeHeight, target);
}

bool HasClearShot(const Entity& shooter, const Entity& target) {
    return HasClearShotFrom(shooter, shooter.position, target);
}

bool CanSeeFrom(const Entity& looker, Vector3 place, int32_t eyeHeight, const Entity& target) {
    return Sees(looker, place, eyeHeight, target, ThinLook);
}

// Who finds no way to a better place shoots through a gap.
static const Look& LookAlongGun(const Character* character) {
    if (!character) return ShotLook;
    // Asked before the routes, so a flamethrower keeps the wide box even when it finds no way.
    if (character->attack.range == FlameReach) return WideShotLook;
    return character->travel.noRouteCount > 0 ? NarrowShotLook : ShotLook;
}

bool HasClearShotFrom(const Entity& shooter, Vector3 place, const Entity& target) {
    return Sees(shooter, place, shooter.eyeHeight, target, LookAlongGun(shooter.AsCharacter()));
}

bool HasClearLineBetweenEyes(const Entity& first, const Entity& second) {
    // A single trace: unlike CanSee it goes on behind nothing, and has no limit of steepness.
    return Collision().Trace(EyesOf(first), EyesOf(second), &first, ContentMask::Opaque).fraction == 1;
}

bool IsInFront(const Entity& entity, const Entity& other) {
    // About 78 degrees to each side.
    return CosineTo(entity.eulerAngles, entity.position, other.position) > 0.2f;
}

// Heights don't matter: from a wall one faces people in the yard.
bool IsFacingTarget(const Entity& entity, const Entity& other) {
    constexpr float farAway = 1024;
    float distance = Distance(entity.position, other.position);
    // Close by, the cone is wider: the cosine needed is 0.88 at no distance, 0.93 at 512 and 0.98
    // from 1024 on, or about 28, 22 and 11 degrees.
    float needed = distance < farAway ? 0.98f - 0.1f * (1 - distance / farAway) : 0.98f;
    Vector3 levelAngles{0, entity.eulerAngles.y, entity.eulerAngles.z};
    Vector3 levelPlace{other.position.x, other.position.y, entity.position.z};
    return CosineTo(levelAngles, entity.position, levelPlace) > needed;
}

void MakeNoise(Entity& source, NoiseOf kind) {
    Character* character = source.AsCharacter();
    if (!character) return;
    // A character has one record, and each noise replaces the last. Once the shot's time is over,
    // a step does wipe it out, and WasHeardShooting no longer finds it, whatever the memory.
    if (kind == NoiseOf::Movement && WasHeardShooting(*character, 0)) return; // the shot drowns it
    // In an inn every noise is recorded as movement, so nobody is heard shooting there.
    character->noise = {.until = Level().levelTime + NoiseTime,
                        .place = source.position,
                        .angles = source.eulerAngles,
                        .kind = Level().isInn ? NoiseOf::Movement : kind};
}

bool WasHeardShooting(const Character& shooter, float memory) {
    // A shot at 100 sounds until 102; a memory of 3 stretches that to 105, and one of -1 cuts it
    // to 101.
    return shooter.noise.until > Level().levelTime - memory && shooter.noise.kind != NoiseOf::Movement;
}

bool IsInAimCone(Vector3 angles, const Entity& from, const Entity& to) {
    return CosineTo(angles, from.position, to.position) > 0.98f;
}

LeftOrRight LeftOrRightOf(const Entity& entity, const Entity& other) {
    Vector3 arm = GameMath::AnglesToAxes(entity.eulerAngles).right * 16;
    // Runs from -32, straight to the right, to 32. Below 8 either way it is neither side: for
    // somebody far off, about 14 degrees around straight ahead or behind.
    float difference =
        Distance(other.position, entity.position + arm) - Distance(other.position, entity.position - arm);
    return difference < -8 ? LeftOrRight::Right : difference > 8 ? LeftOrRight::Left : LeftOrRight::Neither;
}

bool IsBoxFree(Vector3 position, Vector3 mins, Vector3 maxs, const Entity* ignored, int32_t mask) {
    // A trace that doesn't move only tests the place.
    return !Collision().Trace(position, mins, maxs, position, ignored, mask).allSolid;
}

bool CanStep(const Character& character, float distance, float angle) {
    constexpr Vector3 overSteps{0, 0, 16};
    constexpr Vector3 deepestStep{0, 0, 64};
    // The raised bottom lets the box pass over steps up to 16 high.
    Vector3 mins = character.boundsMin + overSteps;
    auto sweep = [&](Vector3 from, Vector3 to) {
        return Collision().Trace(from, mins, character.boundsMax, to, &character, ContentMask::Player).fraction;
    };
    Vector3 direction = GameMath::AnglesToAxes(character.eulerAngles + Vector3{0, angle, 0}).forward;
    Vector3 end = character.position + direction * distance;
    if (sweep(character.position, end) != 1) return false;
    if (character.enemy && !HasClearShotFrom(character, end, *character.enemy)) return false;
    // Something must stop the fall. As the bottom was raised by 16, the sweep of 64 finds ground
    // down to 48 below the character's own box.
    return sweep(end, end - deepestStep) < 1;
}

LeftOrRight FindFreeSide(const Character& character, float distance, float angle) {
    // The right side wins when both are free.
    for (LeftOrRight side : {LeftOrRight::Right, LeftOrRight::Left})
        if (CanStep(character, distance, YawAside(side, angle))) return side;
    return LeftOrRight::Neither;
}
