/*
 * Applies breath, lava, slime and splashes to one character per call of ApplyLiquidEffects, from
 * the liquid state already stored in it. Breathing comes first and may hurt the character or move
 * it ashore; contact with the liquid follows. Timers in vitals space out the damage, and
 * StateFlag::InLiquid remembers between calls whether it was inside, so that the sounds mark going
 * in and coming out.
 */
#include "characters/base/LiquidEffects.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

// What liquids do to characters.

namespace {

// The world is both inflictor and attacker, so no character gets the blame.
void Hurt(Entity& entity, float damage, DamageCause cause, int32_t flags = 0) {
    Entity* world = World().GetWorldEntity();
    Damage().ApplyDamage(entity, {.inflictor = world,
                                  .attacker = world,
                                  .point = entity.position,
                                  .damage = damage,
                                  .flags = flags,
                                  .cause = cause});
}

bool IsInView(Vector3 place) {
    constexpr float edge = 0.4f; // cosine of the angle between there and the picture's middle
    const PlayerCharacter& player = *Player();
    const Vector3 eye = ViewpointOf(player);
    // In view means within about 66 degrees of the middle of the picture, with nothing opaque
    // between.
    return Dot(Normalized(place - eye), GameMath::AnglesToAxes(player.eulerAngles).forward) > edge &&
           Collision().Trace(eye, place, &player, ContentMask::Opaque).fraction == 1;
}

// The nearest dry place for him; for a companion, one from where he gets to his leader.
const NavNode* FindShore(const Character& swimmer, bool mayBeSeen) {
    const auto wayTo = [&](const NavNode& node) { return Distance(node.position, swimmer.position); };
    const auto isGood = [&](const NavNode& node) {
        NavNextHop hop;
        return !node.IsLow() && !(node.flags & NavNodeFlag::Lift) &&
               !(Collision().PointContents(node.position) & ContentFlag::Liquids) &&
               IsBoxFree(node.position, BodyMins, BodyMaxs, &swimmer, ContentMask::Walker) &&
               (mayBeSeen || !IsInView(node.position)) &&
               (!swimmer.leader || Navigation().RouteFromNodeToEntity(node, *swimmer.leader, hop) != RouteResult::None);
    };
    const NavNode* nearest = nullptr;
    if (const NavNodeSet* nodes = Navigation().GetNodes())
        for (const NavNode& node : nodes->nodes)
            if ((!nearest || wayTo(node) < wayTo(*nearest)) && isGood(node)) nearest = &node;
    return nearest;
}

// The story needs those with a name who aren't on an enemy's side.
bool IsNeeded(const Character& person) {
    return person.person != 0 && person.side <= Side::Player;
}

// Gets out of the water by himself while nobody looks, and in his last moment anyway.
bool ClimbAshore(Character& swimmer, bool isLastMoment) {
    // The last moment drops both demands for secrecy: the swimmer may be seen leaving and seen
    // arriving.
    if (!isLastMoment && IsInView(swimmer.position)) return false;
    const NavNode* shore = FindShore(swimmer, isLastMoment);
    if (!shore) return false;
    // The earlier position and the drawn one change too, so that nothing still refers to the place
    // in the water.
    swimmer.position = swimmer.previousPosition = swimmer.renderSnapshot.origin = shore->position;
    swimmer.velocity = {};
    swimmer.routeState.node = -1;
    swimmer.SetMove(swimmer.roleMoves[MoveRole::Stand]);
    // Linked again after the move, so that collision finds it at the shore.
    Collision().LinkEntity(swimmer);
    return true;
}

// Some breathe air and drown, others breathe water and choke outside it.
void Breathe(Character& entity) {
    float now = Level().levelTime;
    bool breathesLiquid = entity.stateFlags & StateFlag::Swimming;
    // One that breathes liquid has air at any depth but dry; the others have it until they are
    // fully under.
    bool hasAir = breathesLiquid ? entity.liquid.level != LiquidLevel::Dry : entity.liquid.level != LiquidLevel::Under;
    if (hasAir) {
        // Pushed ahead on every call with air, so the supply starts to run down when the air is
        // lost.
        entity.vitals.airUntil = now + (breathesLiquid ? 9 : Vitals::AirSupply);
        return;
    }
    if (now <= entity.vitals.airUntil || now <= entity.vitals.painUntil) return;
    constexpr float worst = 15;
    // Grows with each full second without air: 0.5 seconds over gives 2, 3.2 seconds give 8, and
    // from 7 seconds on the limit of 15 holds.
    float damage = std::min(2 + 2 * std::floor(now - entity.vitals.airUntil), worst);
    // The last moment is when two more such hits would kill: with damage 8, at a health of 16 or
    // less. If no shore is found, the damage follows as usual.
    if (IsNeeded(entity) && ClimbAshore(entity, 2 * damage >= entity.health)) return;
    Hurt(entity, damage, DamageCause::Drowning, DamageFlag::NoArmour);
    entity.vitals.painUntil = now + 1;
}

} // namespace

void ApplyLiquidEffects(Character& entity) {
    if (entity.IsAlive()) Breathe(entity);
    // Asked after breathing and again after each burn, because damage may have taken the entity
    // out of play.
    if (!entity.isActive) return;

    bool wasInside = entity.stateFlags & StateFlag::InLiquid;
    if (entity.liquid.level == LiquidLevel::Dry) {
        if (wasInside) Sound().Play(ThingSound::OutOfWater, &entity);
        entity.stateFlags &= ~StateFlag::InLiquid;
        return;
    }

    auto burns = [&](int32_t liquid) {
        // Lava and slime share one timer. Where both are present, lava sets it first and slime
        // does nothing in that call.
        return (entity.liquid.kind & liquid) && Level().levelTime > entity.vitals.liquidHurtsAgainAt;
    };
    constexpr float share = 1.0f / 6;
    auto depth = static_cast<float>(entity.liquid.level);
    if (burns(ContentFlag::Lava)) {
        entity.vitals.liquidHurtsAgainAt = Level().levelTime + 0.2f;
        // Damage rises with depth: a level with the value 3 makes 10 * 3 / 6 = 5 for lava, and 2
        // for slime below.
        Hurt(entity, 10 * depth * share, DamageCause::Lava);
        if (!entity.isActive) return;
    }
    if (burns(ContentFlag::Slime)) {
        entity.vitals.liquidHurtsAgainAt = Level().levelTime + 1;
        Hurt(entity, 4 * depth * share, DamageCause::Slime);
        if (!entity.isActive) return;
    }
    // What follows belongs to the moment of entry. Bodies, and anything that enters lava, make no
    // splash.
    if (wasInside) return;
    bool splashes = !(entity.worldFlags & WorldFlag::Body) && !(entity.liquid.kind & ContentFlag::Lava);
    if (splashes) Sound().Play(ThingSound::Splash, &entity);
    entity.stateFlags |= StateFlag::InLiquid;
    // Also drops a wait that lava or slime has just set above, so the next call can hurt again.
    entity.vitals.liquidHurtsAgainAt = 0;
}
