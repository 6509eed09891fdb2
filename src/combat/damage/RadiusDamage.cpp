/*
 * Deals damage around a point. A shared walk over the entities in reach hands each one its share
 * of the damage, and the blast and the burning variant decide what to do with it. Both ask
 * CanDamage whether the way is clear before anything is applied. Fire in a blast doesn't wound a
 * living character directly but builds up in burning.time until SetOnFire takes over. Separate
 * from this, KillBoxOccupants kills whoever is stuck inside an entity's shape.
 */
#include "assets/map/MapFormat.h"
#include "combat/damage/DamageSystem.h"
#include "combat/shots/Projectiles.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <array>
#include <cmath>
#include <span>

// Blasts and fire that hurt whatever they reach.

namespace {

Vector3 BoxCentre(const Entity& entity) {
    return entity.position + (entity.boundsMin + entity.boundsMax) * 0.5f;
}

// Calls `hurt` with each entity that a blast at the inflictor's place may hurt, and its share of the damage, which
// falls with the distance.
template <class Hurt> void ForEachInBlast(Entity& inflictor, const Entity* ignore, float radius, const Hurt& hurt) {
    Vector3 centre = inflictor.position;
    for (Entity* entity : EntitiesWithin(centre, radius, EntityTable::PlayerSlot)) {
        bool isFilmed = entity->isPlayer && IsFilmRunning(); // his entity stands at the camera then
        // With a radius of 100, a box centre 25 units away gets 0.75. The centre may lie beyond
        // the radius, which gives a share below 0, so callers must drop points that aren't above
        // 0.
        if (entity != ignore && entity->damageMode != DamageMode::None && !isFilmed)
            hurt(*entity, 1 - Length(centre - BoxCentre(*entity)) / radius);
    }
}

// None for what doesn't burn.
Character* WhoBurns(Entity& entity) {
    return entity.IsAlive() ? entity.AsCharacter() : nullptr;
}

// Whoever catches fire cries out, whatever he was about to say.
void CryOut(Character& entity, Character* attacker) {
    entity.voice.isSilent = false;
    const int32_t relief = entity.health > 80 ? 2 : entity.health > 40 ? 1 : 0;
    VoiceLines().Say(entity, attacker, LinesOf(entity, Occasion::OnFire).Line(relief));
    const SoundEventId& cry = entity.voice.lastLine.lastVoiceLineEvent;
    if (entity.voice.spokeUntil == Level().levelTime && cry.IsSet()) Sound().Play(cry, &entity, {.distance = 30});
    entity.vitals.painUntil = Level().levelTime + 5;
    // Silenced after the cry, which needed the silence lifted above.
    if (entity.IsActor()) entity.voice.isSilent = true;
}

// Fire builds up below 0 and breaks out when a second blast comes within the same step. Whoever burns already burns a
// little shorter.
void BuildUpFire(Character& entity, Entity* attacker, float share) {
    // A share of 0.8 takes time from 0 to -2, since 2.4 loses its fraction, and the next blast
    // then finds it below 0. A share under a third takes nothing off. Someone with 25 left goes
    // down to 23.
    if (entity.burning.time < 0) Damage().SetOnFire(entity, attacker);
    else entity.burning.time -= std::trunc(3 * share);
}

} // namespace

void DamageSystem::SetOnFire(Character& entity, Entity* attacker) {
    // Fire that the world or a thing has started is put down to nobody.
    bool isSomebody = attacker && (attacker->isPlayer || attacker->IsActor());
    entity.burning.by = isSomebody ? attacker : nullptr;
    entity.burning.time = entity.isPlayer ? 25 : 50;
    entity.RunBurning();
    // What follows, the lamp light and the cry, is for other characters than the player.
    if (entity.isPlayer) return;
    entity.drawn.flags &= ~DrawFlag::LitByLamps;
    CryOut(entity, ToCharacter(attacker));
}

void DamageSystem::RadiusDamage(Entity& inflictor, Entity* attacker, float damage, Entity* ignore, float radius,
                                DamageCause cause) {
    // Done first, because the lines below and the hits read the attacker without asking whether
    // there is one.
    if (!attacker || !attacker->isActive) attacker = World().GetWorldEntity();
    bool isCharactersShot = inflictor.kindId == Grenade::Thrown && attacker->IsActor();
    bool isFire = cause == DamageCause::Fire;

    ForEachInBlast(inflictor, ignore, radius, [&](Entity& entity, float share) {
        // Fire spares whoever started it, while other blasts hurt him as well.
        if (isFire && &entity == attacker) return;
        float points = damage * share;
        if (isCharactersShot && entity.IsActor()) points *= 0.5f;
        // The cheap test comes first, since CanDamage may need several traces. Written this way
        // round, it also turns away points that aren't a number, as from a radius of 0.
        if (!(points > 0) || !CanDamage(entity, inflictor)) return;
        Character* burning = isFire ? WhoBurns(entity) : nullptr;
        // A living character gets no hit from this blast. Dead bodies and things fall through to
        // ordinary damage with fire as its cause.
        if (burning) return BuildUpFire(*burning, attacker, share);
        ApplyDamage(entity, {.inflictor = &inflictor,
                             .attacker = attacker,
                             .direction = entity.position - inflictor.position,
                             .point = inflictor.position,
                             .damage = std::trunc(points),
                             .knockback = ToInt32(points),
                             .cause = cause});
    });
}

void DamageSystem::Burst(Entity& thing, Entity* attacker, DamageCause cause) {
    // A thing with 100 damage reaches 140 units. At 70 units the share is a half, which makes 50
    // points.
    constexpr int32_t beyondDamage = 40; // units of its reach
    RadiusDamage(thing, attacker, static_cast<float>(thing.damage), nullptr,
                 static_cast<float>(thing.damage + beyondDamage), cause);
}

void DamageSystem::BurnAround(Entity& inflictor, Entity* attacker, float damage, Entity* ignore, float radius) {
    ForEachInBlast(inflictor, ignore, radius, [&](Entity& entity, float share) {
        float points = damage * share;
        // Unlike a fire blast, this wounds living characters at once and leaves out everything
        // else.
        if (!(points > 0) || !WhoBurns(entity) || !CanDamage(entity, inflictor)) return;
        // Damage of 60 at a share of 0.5 makes 30 points: 5 are taken from the health, while the
        // knockback gets all 30.
        ApplyDamage(entity, {.inflictor = &inflictor,
                             .attacker = attacker,
                             .point = entity.position,
                             .damage = points / 6,
                             .knockback = ToInt32(points),
                             .cause = DamageCause::Fire});
    });
}

namespace {

// Glass, grates and the like shield nobody: the way goes on behind what was struck.
bool ReachesThrough(const TraceResult& blocked, Entity& target, Entity& inflictor) {
    bool isEntity = blocked.entity->drawn.flags & DrawFlag::LetsShotsThrough;
    if (!isEntity && !(blocked.contents & ContentFlag::Sheer)) return false;
    Vector3 direction = Normalized(target.position - inflictor.position);
    // Starts a little beyond the point that was struck, 12 units for an entity and 8 for the map,
    // to get past the obstacle's thickness. There is no third trace, so a second obstacle behind
    // the first does shield the target.
    Vector3 start = blocked.endPosition + direction * (isEntity ? 12.0f : 8.0f);
    const Entity* passed = target.isPlayer ? nullptr : &inflictor;
    return Collision().Trace(start, target.position, passed, ContentMask::Shot).entity == &target;
}

} // namespace

bool DamageSystem::CanDamage(Entity& target, Entity& inflictor) {
    // What bursts doesn't hurt itself, so a blast can't set off its own source again.
    if (&target == &inflictor) return false;
    Vector3 from = inflictor.position;
    // A pushing mover is tried once, at its middle. Striking the mover itself counts as reaching
    // it, because it is solid to this very trace.
    if (target.moveKind == MoveKind::Push) {
        Vector3 centre = target.Middle();
        TraceResult trace = Collision().Trace(from, centre, &inflictor, ContentMask::Solid);
        return trace.fraction == 1 || trace.entity == &target;
    }
    // The target's origin and four places 15 units to the sides of it. One clear way is enough, so
    // somebody half behind a corner is still hurt.
    constexpr Vector3 offsets[] = {{0, 0, 0}, {15, 15, 0}, {15, -15, 0}, {-15, 15, 0}, {-15, -15, 0}};
    for (Vector3 offset : offsets) {
        TraceResult trace = Collision().Trace(from, target.position + offset, &inflictor, ContentMask::Solid);
        if (trace.fraction == 1 || ReachesThrough(trace, target, inflictor)) return true;
    }
    return false;
}

void DamageSystem::KillBoxOccupants(Entity& entity) {
    constexpr Vector3 margin{1, 1, 1}; // who only touches it may stay
    // Other shapes than brushes are tested without any turn.
    const Vector3 angles = entity.collisionKind == CollisionKind::Brush ? entity.eulerAngles : ZeroVector;
    std::array<Entity*, 64> near;
    const int32_t count = Collision().QueryEntitiesInBox(
        entity.position + entity.boundsMin, entity.position + entity.boundsMax, near, SectorListKind::Solid);
    for (Entity* other : std::span(near).first(static_cast<size_t>(count))) {
        const auto shape = Collision().ModelHeadNodeFor(entity);
        // The list was gathered before the first kill, and a kill may take others out of the
        // world, so each is checked again.
        if (other == &entity || !other->isActive || !shape) continue;
        const auto isHeldIn = [&](int32_t contents) {
            // Start and end are the same place, so startSolid alone tells whether the two overlap.
            // The margin shrinks the other's box by 1 on each side.
            return Collision()
                .TraceInModel(other->position, other->boundsMin + margin, other->boundsMax - margin, other->position,
                              *shape, contents, entity.position, angles)
                .startSolid;
        };
        // People walk through what stops only the player.
        if (!isHeldIn(ContentMask::Player) || (other->IsActor() && !isHeldIn(ContentMask::Walker))) continue;
        ApplyDamage(*other, {.inflictor = &entity,
                             .attacker = &entity,
                             .point = entity.position,
                             .damage = 100000,
                             .flags = DamageFlag::NoProtection,
                             .cause = DamageCause::KillBox});
    }
}
