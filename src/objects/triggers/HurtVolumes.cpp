/*
 * Applies damage, a throw or a push to entities that touch a trigger volume. In the hurting
 * volumes, Touch first asks TakeTurn, which keeps one clock for the whole volume, and then hands a
 * description of the hit to the damage system with the flags from GetDamageFlags. Use flips the
 * collision kind between trigger and none and links the entity again, so a volume that is off
 * stays in the world and can be switched back on. PushVolume shares none of this timing: it sets a
 * velocity on each touch and deals no damage.
 */
#include "objects/triggers/HurtVolumes.h"

#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/shots/Projectiles.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <utility>

HurtVolume::HurtVolume(int32_t kind, const MapKeys& keys) : Trigger(keys) {
    kindId = kind;
    InitTriggerBox();
    answersTouch = true;
    // A damage of 0 counts as not given and becomes 5, so a map can't get a harmless volume by
    // writing 0.
    if (damage == 0) damage = 5;
    // Has to come after InitTriggerBox, which sets the collision kind to Trigger, and before
    // LinkEntity, so that the volume is linked in its final state.
    if (spawnOptions & HurtOption::StartsOff) collisionKind = CollisionKind::None;
    Collision().LinkEntity(*this);
}

void HurtVolume::Use(Entity*, Entity*) {
    collisionKind = collisionKind == CollisionKind::None ? CollisionKind::Trigger : CollisionKind::None;
    Collision().LinkEntity(*this);
    // Without Switchable the first use is also the last: a volume that started off then stays on
    // for good.
    if (!(spawnOptions & HurtOption::Switchable)) answersUse = false;
}

bool HurtVolume::TakeTurn(Entity& toucher) {
    const float now = Level().levelTime;
    // The clock belongs to the volume, not to the toucher: of two entities that touch in the same
    // step, only the first is hit. After a hit at 10.0 the next is due at 10.1, or at 11.0 with
    // Slow.
    if (nextHitTime > now) return false;
    nextHitTime = now + ((spawnOptions & HurtOption::Slow) ? 1 : 0.1f);
    // The sound has its own clock of one second, so that hits every 0.1 seconds don't start it ten
    // times a second.
    if (!(spawnOptions & HurtOption::Silent) && nextSoundTime <= now) {
        nextSoundTime = now + 1;
        Sound().Play(ThingSound::Burn, &toucher);
    }
    return true;
}

int32_t HurtVolume::GetDamageFlags() const {
    return (spawnOptions & HurtOption::NoProtection) ? DamageFlag::NoProtection : 0;
}

// The word has to match exactly, in lower case. An empty or unknown word gives no value, and each
// caller then puts in its own default: Hazard for DamageVolume, Falling for KnockbackVolume.
std::optional<DamageCause> CauseNamed(std::string_view word) {
    constexpr std::pair<std::string_view, DamageCause> causes[] = {{"weight", DamageCause::Crush},
                                                                   {"lava", DamageCause::Lava},
                                                                   {"steam", DamageCause::Scalding},
                                                                   {"metal", DamageCause::HotMetal},
                                                                   {"lightning", DamageCause::Lightning}};
    for (const auto& [name, cause] : causes)
        if (name == word) return cause;
    return {};
}

DamageVolume::DamageVolume(const MapKeys& keys)
    : HurtVolume(Kind, keys), cause(CauseNamed(keys.Text("cause")).value_or(DamageCause::Hazard)) {
    if (spawnOptions & (HurtOption::StartsOff | HurtOption::Switchable)) answersUse = true;
}

void DamageVolume::Touch(Entity* other, const Contact&) {
    // The damage mode is tested first, so that something that can't be hurt neither uses up the
    // volume's turn nor sets off its sound.
    if (other->damageMode == DamageMode::None || !TakeTurn(*other)) return;
    Damage().ApplyDamage(*other, {.inflictor = this,
                                  .attacker = this,
                                  .point = other->position,
                                  .damage = static_cast<float>(damage),
                                  .knockback = damage,
                                  .flags = GetDamageFlags(),
                                  .cause = cause});
}

KnockbackVolume::KnockbackVolume(const MapKeys& keys)
    : HurtVolume(Kind, keys), speed(keys.Float("speed")), sparks(keys.Int("count", 5)),
      cause(CauseNamed(keys.Text("cause")).value_or(DamageCause::Falling)) {
    if (spawnOptions & HurtOption::Switchable) answersUse = true;
}

void KnockbackVolume::ShowSparks(const Entity& other) const {
    Vector3 point = other.position;
    for (int i = 0; i < 4; ++i) {
        // The point is carried from one pass to the next, so the sprays climb: with an eyeHeight
        // of 20 they stand about 20, 40, 60 and 80 above the position, apart from the random part.
        point.z += static_cast<float>(other.eyeHeight) + (PictureRandom().RandomUnit() * 16 - 8);
        ShowEffect(Effect::SparkSpray{point, direction, sparks});
    }
}

void KnockbackVolume::Touch(Entity* other, const Contact&) {
    if (!TakeTurn(*other)) return;
    // What isn't a player gets the sparks alone, without a throw or damage, but it has taken the
    // volume's turn all the same.
    if (!other->isPlayer) return ShowSparks(*other);
    // Replaces the velocity instead of adding to it, so the speed at which the player came in
    // doesn't count.
    other->velocity = direction * speed;
    Sound().Play(ThingSound::Spark, other);
    Damage().ApplyDamage(*other, {.inflictor = other,
                                  .attacker = other,
                                  .point = other->position,
                                  .damage = static_cast<float>(damage),
                                  .knockback = damage,
                                  .flags = GetDamageFlags() | DamageFlag::OnLegs,
                                  .cause = cause});
}

BurningVolume::BurningVolume(const MapKeys& keys) : HurtVolume(Kind, keys) {
    if (spawnOptions & HurtOption::Switchable) answersUse = true;
}

void BurningVolume::Touch(Entity* other, const Contact&) {
    if (!TakeTurn(*other)) return;
    // Only the damage is divided, and as a float: the default of 5 gives about 0.83 a hit, or some
    // 8.3 a second at ten hits. The knockback keeps the full value.
    Damage().ApplyDamage(*other, {.inflictor = other,
                                  .attacker = other,
                                  .point = other->position,
                                  .damage = static_cast<float>(damage) / 6,
                                  .knockback = damage,
                                  .flags = GetDamageFlags(),
                                  .cause = DamageCause::Fire});
}

PushVolume::PushVolume(const MapKeys& keys) : Trigger(keys), speed(keys.Float("speed", 1000)) {
    kindId = Kind;
    InitTriggerBox();
    answersTouch = true;
    Collision().LinkEntity(*this);
}

void PushVolume::Touch(Entity* other, const Contact&) {
    if (other->kindId == Grenade::Thrown || other->IsAlive()) {
        // The default speed of 1000 gives a factor of 10000. No clock limits this, so the velocity
        // is set anew with each touch.
        other->velocity = direction * (speed * 10);
        if (PlayerCharacter* player = other->AsPlayer())
            player->Record().oldVelocity = player->velocity; // or he would fall to his death at once
    }
    // Any touch ends a volume with Once, also by something that isn't pushed.
    if (spawnOptions & PushOption::Once) World().Free(*this);
}
