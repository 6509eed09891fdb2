/*
 * Gives grenades, missiles and flames their behaviour from launch to end. Constructors set shape,
 * movement and the function to be called when time is up; Launch then sets place, velocity, owner,
 * damage and due time, and must come before the first Touch or Think. Grenades bounce until the
 * fuse ends, missiles end at what they touch or after their farthest distance, and flames move
 * themselves step by step. They free themselves as the last act, after the damage and effects that
 * still read their fields.
 */
#include "combat/shots/Projectiles.h"

#include "assets/map/MapFormat.h"
#include "assets/map/MapRecords.h"
#include "assets/ModelCache.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityPhysics.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

namespace {

void SetUpShot(Entity& entity, int32_t kind, std::string_view name, Vector3 mins, Vector3 maxs) {
    entity.kindId = kind;
    entity.contentMask = ContentMask::Shot;
    entity.collisionKind = CollisionKind::Box;
    entity.boundsMin = mins;
    entity.boundsMax = maxs;
    entity.drawn.flags |= DrawFlag::NoLightSampling;
    entity.drawn.kind = DrawKind::Model;
    // The name "grenade" loads models/weapons/shots/grenade.tri.
    entity.model.entry = Models().Load(fmt::format("models/weapons/shots/{}.tri", name));
    TakeModelBounds(entity);
}

void Explode(Blast kind, const Entity& entity, Vector3 position, Vector3 direction, int32_t strength) {
    // Anywhere but in the dry, the blast shown is the small one, whatever kind was asked for.
    ShowEffect(Effect::Explosion{.kind = entity.liquid.level == LiquidLevel::Dry ? kind : Blast::Small,
                                 .position = position,
                                 .direction = direction,
                                 .strength = static_cast<float>(strength)});
}

void LetOwnerBeHeard(const Entity& projectile) {
    // The noise is made in the owner's name. Nothing is heard this way if the projectile has no
    // owner or belongs to a character.
    if (projectile.ownerEntity && projectile.ownerEntity->isPlayer) MakeNoise(*projectile.ownerEntity, NoiseOf::Impact);
}

bool HasFlag(const MapTextureInfo* surface, int32_t flag) {
    return surface && (surface->flags & flag);
}

} // namespace

Grenade::Grenade(int32_t kind) {
    if (kind == Thrown) SetUpShot(*this, kind, "grenade", {-5.5f, -2.8f, -3.2f}, {5.5f, 2.8f, 3.2f});
    else SetUpShot(*this, kind, "charge", {-6, -2.6f, -3.26f}, {6, 2.66f, 3.22f});
    moveKind = MoveKind::Bounce;
    drawn.trail = Trail::Rocket;
    answersTouch = true;
    SetThink<&Grenade::Think>();
}

void Grenade::Launch(Entity& owner, Vector3 start, Vector3 direction, const Bomb& bomb) {
    RandomNumbers& random = Random();
    Vector3 angles = GameMath::VectorToAngles(direction);
    Axes axes = GameMath::AnglesToAxes(angles);
    position = start;
    velocity = direction * static_cast<float>(bomb.speed);
    velocity += axes.up * (200 + 10 * random.RandomSigned());
    velocity += axes.right * (10 * random.RandomSigned());
    // A charge gets no spin and keeps the angles it was created with.
    if (kindId == Thrown) {
        angularVelocity.x = 150 * (2 * random.RandomScaled(2) - 1);
        angularVelocity.y = 150 * random.RandomSigned();
        angularVelocity.z = 800;
        eulerAngles = angles;
    }
    ownerEntity = &owner;
    // Launched at 10 with a fuse of 4, it explodes at 14, however often it bounces.
    thinkDueTime = Level().levelTime + bomb.fuse;
    damage = bomb.damage;
    blastRadius = bomb.radius;
    Collision().LinkEntity(*this);
}

void Grenade::Touch(Entity* other, const Contact& contact) {
    // Touching its owner or something that can be hurt sets nothing off: such contacts leave spin
    // and sound alone, and the fuse runs on.
    if (other == ownerEntity || (other && other->damageMode != DamageMode::None)) return;
    if (HasFlag(contact.surface, SurfaceFlag::Sky)) {
        // Gone into the sky, it vanishes without exploding.
        World().Free(*this);
        return;
    }
    RandomNumbers& random = Random();
    if (HasFlag(contact.surface, SurfaceFlag::Cutout) && random.RandomSigned() >= 0.85f) { // caught in the mesh
        // Gravity goes as well as speed, or it would drop out of the mesh. The fuse still runs.
        gravityScale = 0;
        velocity = angularVelocity = {};
        return;
    }
    for (int i = 0; i < 3; ++i)
        angularVelocity[i] = 1000 * random.RandomSigned();
    Sound().Play(WeaponSound::GrenadeBounce, this, {.distance = 190});
    // The warning carries twice as far as the blast: 512 for a radius of 256.
    WarnOfShot(*this, 2 * blastRadius);
}

void Grenade::Think() {
    LetOwnerBeHeard(*this);
    Damage().RadiusDamage(*this, ownerEntity, static_cast<float>(damage), nullptr, blastRadius,
                          DamageCause::GrenadeBlast);
    // The explosion is shown a little way back along the flight, 10 units at speed 500, to bring
    // it out of the surface. If something solid lies there, it stays at the grenade.
    Vector3 point = position - velocity * 0.02f;
    if (Collision().Trace(position, point, this, ContentMask::Solid).fraction < 1) point = position;
    Explode(Blast::Grenade, *this, point, {0, 0, 1}, damage);
    World().Free(*this);
}

void Grenade::ListSaved(SavedFields& saved) {
    // The gravity scale belongs here because Touch sets it to zero for a grenade caught in mesh.
    saved.Record(kindId, velocity, angularVelocity, gravityScale, blastRadius, damage, ownerEntity, thinkDueTime);
}

Missile::Missile(int32_t kind, std::string_view name, float size) {
    SetUpShot(*this, kind, name, {-size, -size, -size}, {size, size, size});
    moveKind = MoveKind::FlyMissile;
    answersTouch = true;
    // Think here merely removes a missile that has met nothing by its due time.
    SetThink<&Entity::FreeSelf>();
}

void Missile::Launch(Entity& owner, Vector3 start, Vector3 direction, int32_t speed, int32_t harm) {
    constexpr float farthest = 8000;
    position = start;
    eulerAngles = GameMath::VectorToAngles(direction);
    velocity = direction * static_cast<float>(speed);
    ownerEntity = &owner;
    // At speed 1000 that is 8 seconds. The speed must be above zero.
    thinkDueTime = Level().levelTime + farthest / static_cast<float>(speed);
    damage = harm;
    Collision().LinkEntity(*this);
    Shots().AnnounceMissile(owner, start, direction, speed);
}

void Missile::Touch(Entity* other, const Contact& contact) {
    // A missile passes over its owner, so it can start inside his box.
    if (!other || other == ownerEntity) return;
    if (HasFlag(contact.surface, SurfaceFlag::Sky)) World().Free(*this);
    else Strike(*other, contact);
}

void Missile::Strike(Entity& struck, const Contact& contact) {
    Hurt(struck, contact, DamageCause::Generic);
    World().Free(*this);
}

// Tells whether the struck entity could be hurt at all; a rocket turns its explosion by the
// answer.
bool Missile::Hurt(Entity& struck, const Contact& contact, DamageCause cause) {
    if (struck.damageMode == DamageMode::None) return false;
    Damage().ApplyDamage(struck, {.inflictor = this,
                                  .attacker = ownerEntity,
                                  .direction = velocity,
                                  .point = position,
                                  .normal = contact.plane ? contact.plane->normal : Vector3{},
                                  .damage = static_cast<float>(damage),
                                  .knockback = damage,
                                  .cause = cause});
    return true;
}

void Missile::ListSaved(SavedFields& saved) {
    saved.Record(SavedRecord::Missile, velocity, damage, ownerEntity, think, thinkDueTime);
}

RocketInFlight::RocketInFlight() : Missile(Kind, "rocket", 2) {
    drawn.trail = Trail::BurningShot;
    // A rocket can be shot down: it takes damage, and Die sets it off.
    health = 10;
    damageMode = DamageMode::Takes;
}

void RocketInFlight::Launch(Entity& owner, Vector3 start, Vector3 direction, const Rocket& rocket) {
    // Set before the base launch, which puts the rocket into the world and announces it.
    blastDamage = rocket.blastDamage;
    blastRadius = rocket.radius;
    Missile::Launch(owner, start, direction, rocket.speed, rocket.damage);
}

void RocketInFlight::Strike(Entity& other, const Contact& contact) {
    LetOwnerBeHeard(*this);
    damageMode = DamageMode::None; // what it sets off can't shoot it down in the middle of its own explosion
    Vector3 point = position - velocity * 0.02f;
    EntityRef struck(&other);
    // The direct hit uses the rocket's damage, the blast after it the separate blast damage.
    const bool isHurt = Hurt(other, contact, DamageCause::RocketHit);
    Damage().RadiusDamage(*this, ownerEntity, static_cast<float>(blastDamage), struck, blastRadius,
                          DamageCause::RocketBlast);
    // Against something that can't be hurt the explosion faces along the surface normal. Otherwise
    // it faces from the struck entity towards the rocket.
    Vector3 direction = !isHurt && contact.plane ? contact.plane->normal : Normalized(position - struck->position);
    Explode(Blast::Rocket, *this, point, direction, damage / 2);
    World().Free(*this);
}

void RocketInFlight::Die(const Hit&) {
    damageMode = DamageMode::None;
    // The rocket stands in as its own target, with an empty contact. Hurt refuses it because its
    // damage mode is now none, so the harm comes from the blast.
    Strike(*this, {});
}

void RocketInFlight::ListSaved(SavedFields& saved) {
    saved.Record(Kind, velocity, blastRadius, damage, blastDamage, ownerEntity, thinkDueTime);
}

namespace {

TraceResult TraceFlame(Vector3 from, Vector3 to) {
    return Collision().Trace(from, Flame::Mins, Flame::Maxs, to, nullptr, ContentMask::Solid);
}

} // namespace

Flame::Flame() {
    kindId = Kind;
    SetThink<&Flame::Think>();
    thinkDueTime = Level().levelTime + StepSeconds;
}

void Flame::Launch(Entity& shooter, Vector3 start, Vector3 newVelocity, int32_t harm) {
    position = previousPosition = start;
    velocity = newVelocity;
    ownerEntity = &shooter;
    damage = harm;
    // A flame isn't linked for collision, unlike the others. It burns by radius in Think and finds
    // surfaces with its own traces.
    endTime = Level().levelTime + Lifetime;
}

void Flame::Think() {
    constexpr float lastFrame = 14;
    renderSnapshot.frame = frame;
    // Runs from 0 at launch over 7 at half its life to 14 at the end.
    frame = ToInt32(lastFrame * (1 - (endTime - Level().levelTime) / Lifetime));
    // Burns before the end is checked, so the last step still hurts. Of a damage of 30, each step
    // deals 5 within 128 units.
    Damage().RadiusDamage(*this, ownerEntity, static_cast<float>(damage) / 6, nullptr, 128, DamageCause::Fire);
    if (endTime <= Level().levelTime) {
        World().Free(*this);
        return;
    }
    Vector3 old = position;
    position = old + velocity * StepSeconds;
    TraceResult trace = TraceFlame(old, position);
    if (trace.fraction < 1) {
        if (trace.contents & ContentFlag::Sheer) PassThroughSheer(trace);
        else MeetSurface(trace);
    }
    thinkDueTime = Level().levelTime + 0.1f;
}

void Flame::MeetSurface(const TraceResult& trace) {
    Vector3 normal = trace.plane.normal;
    velocity = EntityPhysics::ClipVelocity(velocity, normal, 1.5f);
    // Kept 4 units off the surface, so that the next trace doesn't begin in it.
    position = trace.endPosition + normal * 4;
    // The first collision alone costs this half: a clipped speed of 600 becomes 300, and later
    // ones leave it.
    if (!hasCollided) velocity *= 0.5f;
    hasCollided = true;

    bool smokes = trace.surface->name.find("wood") != std::string_view::npos;
    float now = Level().levelTime;
    // Smoke at 9.8 holds back more at 10.0 if it would rise less than 32 away; farther off, or
    // half a second later, it rises again.
    bool justSmoked = lastEffectTime > now - 0.5f && Distance(lastEffectPosition, trace.endPosition) < 32;
    if (!smokes || justSmoked) return;
    lastEffectTime = now;
    lastEffectPosition = trace.endPosition;
    ShowEffect(Effect::RisingSmoke{.position = trace.endPosition + normal * 16 - Vector3{0, 0, 12}, .size = 48});
}

// Grates and curtains don't stop a flame, but what is behind them may.
void Flame::PassThroughSheer(TraceResult trace) {
    constexpr float probeStep = 4;
    float left = Length(velocity) * StepSeconds;
    // What remains of this step behind the point struck: of 40 units, a fraction of 0.25 leaves
    // 30. A trace that began inside has the whole step left.
    if (!trace.startSolid) left *= 1 - trace.fraction;
    Vector3 direction = Normalized(velocity);
    Vector3 probe = trace.endPosition + direction * probeStep;
    float advanced = probeStep;
    bool isInside = true;
    // Feels its way out in steps of 4 while the trace still begins inside something sheer; with 30
    // left that is at most 7 traces.
    while (advanced < left && isInside && (trace.contents & ContentFlag::Sheer)) {
        trace = TraceFlame(probe, position);
        isInside = trace.startSolid;
        advanced += probeStep;
        probe += direction * probeStep;
    }
    // Out of the sheer thing with way to spare, the flame meets what the last trace struck. If the
    // step was used up or the way is clear, it stays where Think moved it.
    if (advanced < left && trace.fraction != 1) MeetSurface(trace);
}
