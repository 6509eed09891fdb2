/*
 * Finds what an entity rests on by sweeping its box a short way down, and sets position, velocity,
 * standingOn, footsteps and liquid level by the answer. CheckGround makes the choice: it lets go
 * of the ground, has a body freed from solid, throws it off an actor, or settles it on the surface
 * and hands characters on to footsteps and tilting. DropToFloor comes before that for things
 * placed above a floor: it lowers and links the entity first, so that CheckGround and
 * UpdateLiquidLevel both work from the new place.
 */
#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Footprint.h"
#include "world/physics/LyingBody.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <array>

// What is under the feet of characters and props.

namespace {

constexpr float ProbeDepth = 0.25f;
constexpr float SteepSlope = 0.5f;

void LoseGround(Entity& entity) {
    entity.standingOn = nullptr;
}

// A step counts only when more than 0.2 of level time and more than 40 units across the level have
// passed since the last; height is left out. The event is made from the surface kind stored at the
// step before, and the sweep at the end stores the kind for the next one. A voiceless character
// makes no event but still has its place and time brought up to date.
void Footstep(Character& character, Vector3 below) {
    constexpr float shortestTime = 0.2f;
    constexpr float shortestWay = 40;
    float now = Level().levelTime;
    Vector3 way = character.footsteps.lastPlace - character.position;
    if (now - shortestTime <= character.footsteps.lastTime || Length(Vector2(way)) <= shortestWay) return;
    if (character.isPlayer || character.voice.set != VoiceSet::None)
        character.footsteps.event = StepEvent::Footstep + character.footsteps.surfaceKind;
    character.footsteps.lastPlace = character.position;
    character.footsteps.lastTime = now;
    character.footsteps.surfaceKind = SurfaceUnderfoot(
        Collision().Sweep(character, character.position, below, ContentMask::Walker | ContentFlag::Liquids));
}

// Characters on four legs lean the way the ground does, a little with each step.
void TiltToSlope(Entity& entity) {
    Vector3 forward = GameMath::AnglesToAxes(entity.eulerAngles).forward;
    float reach = entity.boundsMax.x - 4;
    auto groundAt = [&](Vector3 start) {
        Vector3 end = start + Vector3{0, 0, entity.boundsMin.z - 32};
        return Collision().Trace(start, {-4, -4, 0}, {4, 4, 4}, end, &entity, ContentMask::Walker).endPosition;
    };
    Vector3 slope = groundAt(entity.position + forward * reach) - groundAt(entity.position - forward * reach);
    GameMath::NormalizeInPlace(slope);
    // Only half the slope is followed: ground rising at 45 degrees gives about 0.71 along and 0.35
    // up after this, a lean of some 27 degrees.
    slope.z *= 0.5f;
    float change = GameMath::AngleDelta(entity.eulerAngles.x, GameMath::VectorToAngles(slope).x);
    entity.eulerAngles.x += std::clamp(change, -2.0f, 2.0f);
}

} // namespace

// The result is a place in the list, 0 to 7, or 8 for liquid and wet ground, and Footstep adds it
// to the first step event, so the order of the list matters. Liquid comes before any material, and
// an earlier material before a later one. The wet flag counts only when no material is found:
// metal that is also wet gives 3, wet alone gives 8, and no surface at all gives 0, like stone.
int32_t SurfaceUnderfoot(const TraceResult& ground) {
    constexpr int32_t wet = 8;
    constexpr std::array materials{SurfaceFlag::Stone, SurfaceFlag::Cloth,      SurfaceFlag::Soil,  SurfaceFlag::Metal,
                                   SurfaceFlag::Grate, SurfaceFlag::SheetMetal, SurfaceFlag::Glass, SurfaceFlag::Wood};
    if (ground.contents & ContentFlag::Liquids) return wet;
    const int32_t flags = ground.surface ? ground.surface->flags : 0;
    const auto found = std::ranges::find_if(materials, [&](int32_t material) { return (flags & material) != 0; });
    if (found != materials.end()) return static_cast<int32_t>(found - materials.begin());
    return flags & SurfaceFlag::Wet ? wet : 0;
}

void ThrowOff(Entity& entity, Character& below) {
    auto sideways = [] { return static_cast<float>(Random().RandomInt(400) - 200); };
    float x = sideways();
    float y = sideways();
    entity.velocity = {x, y, 200};
    // Only a box at full height is lowered. One whose kind has no move for crouching down gets the
    // lower box all the same, and the link makes it count for collision.
    if (below.boundsMax.z == below.stance.uprightHeight) {
        if (int32_t move = below.roleMoves[MoveRole::CrouchDown]) below.SetMove(move);
        below.boundsMax.z = CrouchedHeight;
        Collision().LinkEntity(below);
    }
    below.GiveWay(&entity);
}

void CheckGround(Entity& entity) {
    constexpr float leaping = 100;
    if (entity.stateFlags & (StateFlag::Flying | StateFlag::Swimming) || LiesForGood(entity)) return;
    // The sweep is so short that it would still find the floor at the start of a leap, and
    // settling on it would set the upward speed to zero.
    if (entity.velocity.z > leaping) return LoseGround(entity);

    Character* character = entity.AsCharacter();
    Vector3 feet = entity.position - Vector3{0, 0, ProbeDepth};
    TraceResult ground = Collision().Sweep(entity, entity.position, feet, ContentMask::Walker);
    Vector3 normal = ground.plane.normal;
    bool isStuck = ground.allSolid || ground.startSolid;
    // The upward part of the normal is below 0.5 on ground steeper than 60 degrees. The entity is
    // then pushed off along the normal: with 0.4 the speed is 200 * 0.5 = 100, of which 40 goes
    // upward.
    if (ground.fraction < 1 && normal.z < SteepSlope && !isStuck) {
        entity.velocity = normal * (200 * (normal.z + 0.1f));
        return LoseGround(entity);
    }
    // Nothing was met on the way down, or the whole sweep lay in solid. Only the second calls for
    // freeing, and either way the entity has no ground until a later check finds some.
    if (ground.fraction == 1) {
        if (ground.allSolid && entity.IsAlive()) FreeFromSolid(entity);
        return LoseGround(entity);
    }
    if (Character* below = ground.entity->AsActor()) {
        ThrowOff(entity, *below);
        return LoseGround(entity);
    }
    // A box that starts in something is neither moved nor given new ground, though a living
    // character may still be tilted below.
    if (!isStuck) {
        entity.position = ground.endPosition;
        entity.StandOn(*ground.entity);
        entity.velocity.z = 0;
        if (character) Footstep(*character, feet);
    }
    if (character && character->stance.tiltsToSlope && entity.IsAlive()) TiltToSlope(entity);
}

// To the nearest free place on the same side of all walls.
void FreeFromSolid(Entity& entity) {
    const auto isFree = [&](Vector3 place) {
        return !Collision().Sweep(entity, place, place, ContentMask::Walker).allSolid;
    };
    // A single point must get from here to there through the world unhindered, which keeps the
    // entity from ending up behind a wall. Only then is the whole box tried at the new place.
    const auto moveTo = [&](Vector3 place) {
        const TraceResult way = Collision().TraceThroughWorld(entity.position, {}, {}, place, ContentMask::Solid);
        if (way.startSolid || way.fraction < 1 || !isFree(place)) return false;
        entity.position = place;
        Collision().LinkEntity(entity);
        return true;
    };
    constexpr Vector3 offTheFloor{0, 0, 1};
    if (isFree(entity.position) || moveTo(entity.position + offTheFloor)) return;
    // Smaller distances come first, so the nearest ring with a free place wins. Of the 27
    // directions, 0 to 8 are level, 9 to 17 point down and 18 to 26 up; number 5, for example,
    // gives x 0, y 1 and height 0. If none will do, the entity stays where it is.
    for (float radius : {4.0f, 28.0f, 52.0f}) {
        for (int i = 0; i < 27; ++i) { // first those on its own level
            constexpr std::array heights{0.0f, -1.0f, 1.0f};
            Vector3 direction{static_cast<float>(i / 3 % 3 - 1), static_cast<float>(i % 3 - 1), heights[i / 9]};
            GameMath::NormalizeInPlace(direction);
            if (moveTo(entity.position + direction * radius)) return;
        }
    }
}

bool IsBottomSupported(const Entity& entity) {
    Footprint footprint = entity.pushing.fitsGround ? Footprint(entity, 1 / 8.0f, 8) : Footprint(entity, 1, 28);
    if (footprint.RestsOnSolid()) return true;
    // Without a height there is no support, and one corner that isn't carried at that height is
    // enough for a no.
    auto height = footprint.GroundHeight();
    return height && std::ranges::count(footprint.CarriedCorners(*height), false) == 0;
}

// The probes lie 1, 27 and 49 units above the bottom of the box. They stop at the first dry one,
// so liquid at the lower two gives one level above Feet, and liquid higher up never counts when
// the feet are dry. The kind keeps the full contents found at the feet.
void UpdateLiquidLevel(Entity& entity) {
    Vector3 point = entity.position + Vector3{0, 0, entity.boundsMin.z + 1};
    int32_t atFeet = Collision().PointContents(point);
    auto isLiquid = [](int32_t contents) { return (contents & ContentFlag::Liquids) != 0; };
    entity.liquid.level = LiquidLevel::Dry;
    entity.liquid.kind = 0;
    if (!isLiquid(atFeet)) return;
    entity.liquid.kind = atFeet;
    entity.liquid.level = LiquidLevel::Feet;
    constexpr std::array heights{26.0f, 22.0f}; // from the feet to the waist, from there to the head
    for (float height : heights) {
        point.z += height;
        if (!isLiquid(Collision().PointContents(point))) break;
        ++entity.liquid.level;
    }
}

void DropToFloor(Entity& entity) {
    // Lifted a little, so that a box lying right on the floor doesn't start its sweep inside it.
    entity.position.z += 1;
    TraceResult floor =
        Collision().Sweep(entity, entity.position, entity.position - Vector3{0, 0, 256}, ContentMask::Walker);
    if (floor.fraction == 1 || floor.allSolid) return;
    entity.position = floor.endPosition;
    // A trigger takes only the new position; it is neither linked here nor checked for ground and
    // liquid.
    if (entity.collisionKind == CollisionKind::Trigger) return;
    Collision().LinkEntity(entity);
    CheckGround(entity);
    UpdateLiquidLevel(entity);
}
