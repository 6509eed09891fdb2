#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <cmath>

// The two roads of a hit. They share the push, the effect, thresholds, death, pain and what the player feels, and
// differ in how skill, armour and the struck part change the damage.

namespace {

bool IsLiving(const Entity& entity) {
    return entity.IsActor() || entity.isPlayer;
}

bool IsImmune(const Entity& target) {
    const Character* character = target.AsCharacter();
    return target.damageMode == DamageMode::None || (character && character->isImmune);
}

// The knockback that is left for the pain and the player's view.
int32_t Push(Entity& target, const Entity* attacker, const Hit& hit, bool pushable) {
    int32_t knockback = pushable ? hit.knockback : 0;
    if (hit.flags & DamageFlag::NoKnockback) return 0;
    bool moves = target.moveKind != MoveKind::None && target.moveKind != MoveKind::Push &&
                 target.moveKind != MoveKind::Stop && target.moveKind != MoveKind::Bounce;
    if (knockback == 0 || !moves) return knockback;

    float mass = static_cast<float>(std::max(target.mass, 50));
    float strength = target.isPlayer && attacker == &target ? 128.0f : 500.0f; // less for a jump on one's own blast
    Vector3 direction = hit.direction;
    GameMath::NormalizeInPlace(direction);
    target.velocity += direction * (strength * static_cast<float>(knockback) / mass);
    return knockback;
}

// A piece of the player's armour, and how much of a hit gets through it.
struct ArmourPiece {
    int32_t item;
    float passes;
};

struct ArmourPair {
    ArmourPiece light, heavy;
};

constexpr ArmourPair HeadArmour{{ItemIndex::LeatherCap, 0.3f}, {ItemIndex::SteelHelmet, 0.1f}};
constexpr ArmourPair TorsoArmour{{ItemIndex::PaddedVest, 0.3f}, {ItemIndex::SteelVest, 0.1f}};
constexpr ArmourPair LegArmour{{ItemIndex::PaddedGreaves, 0.3f}, {ItemIndex::SteelGreaves, 0.1f}};
constexpr ArmourPair LegArmourInFall{{ItemIndex::PaddedGreaves, 0.5f}, {ItemIndex::SteelGreaves, 0.25f}};

int32_t ArmourCount(const PlayerRecord& record, const ArmourPiece& piece) {
    return record.carried.inventory[piece.item];
}

// The piece that takes the hit: the light one while the player has it. None when he wears neither.
const ArmourPiece* WornPiece(const PlayerRecord& record, const ArmourPair& pair) {
    if (ArmourCount(record, pair.light) != 0) return &pair.light;
    return ArmourCount(record, pair.heavy) != 0 ? &pair.heavy : nullptr;
}

// Where a hit without a known part strikes the player.
const ArmourPair& StruckArmour(const PlayerCharacter& player, const Hit& hit) {
    if (hit.cause == DamageCause::Falling || (hit.flags & DamageFlag::OnLegs)) return LegArmourInFall;
    if (hit.cause == DamageCause::Bite && hit.inflictor) {
        float height = player.position.z, other = hit.inflictor->position.z;
        if (height > other) return LegArmour;
        return other > height + static_cast<float>(player.eyeHeight) ? HeadArmour : TorsoArmour;
    }
    if (hit.flags & DamageFlag::Bullet) {
        int chance = Random().RandomInt(100);
        return chance < 40 ? LegArmour : chance < 60 ? HeadArmour : TorsoArmour;
    }
    int chance = Random().RandomInt(3);
    return chance == 0 ? TorsoArmour : chance == 1 ? HeadArmour : LegArmour;
}

// What the armour lets through of a hit whose place only chance knows.
float WearArmour(PlayerCharacter& player, const Hit& hit) {
    PlayerRecord& record = player.Record();
    const ArmourPiece* piece = WornPiece(record, StruckArmour(player, hit));
    if (!piece) return hit.damage;

    float passed = hit.damage * piece->passes;
    float wear = hit.damage - passed;
    if (hit.cause == DamageCause::Fire) wear *= 3;
    auto count = static_cast<float>(ArmourCount(record, *piece));
    if (count >= wear) {
        record.SetArmour(piece->item, std::max(record.GetArmour(piece->item) - wear, 0.0f));
        return passed;
    }
    record.SetArmour(piece->item, 0);
    return hit.damage - count + std::trunc(piece->passes * count);
}

float ScaleForPlayer(const Hit& hit) {
    constexpr float bySkill[] = {0.2f, 0.35f, 0.6f, 0.8f};
    float damage = hit.damage;
    int32_t skill = Game().skill;
    if (skill < std::ssize(bySkill)) damage *= bySkill[skill];
    if (skill >= 2 && Random().RandomInt(2 + 2 * skill) > 4) damage *= 2;
    const bool burns =
        hit.cause == DamageCause::Fire || hit.cause == DamageCause::Lava || hit.cause == DamageCause::Slime;
    return damage < 1 && !burns ? 1 : damage;
}

// Once, when the health has fallen below the level that the map names.
void FireThreshold(Character& target) {
    if (target.plan.healthTriggerLabel.empty() || static_cast<float>(target.plan.healthTriggerLevel) <= target.health)
        return;
    const std::string used = std::exchange(target.plan.healthTriggerLabel, {}); // its use may hurt the target again
    Damage().FireHealthTrigger(target, used);
}

void Kill(Entity& target, Hit hit, float taken) {
    if (IsLiving(target)) target.stateFlags |= StateFlag::Killed;
    if (target.IsActor()) {
        target.worldFlags |= WorldFlag::Body;
        if (hit.cause == DamageCause::RocketHit) target.drawn.flags &= ~DrawFlag::LitByLamps;
    }
    hit.damage = std::trunc(taken);
    Damage().HandleKill(target, hit);
}

void FeelPain(Character& actor, const Hit& hit, float taken) {
    if (!actor.IsAlive()) return;
    actor.TakeHurt(ToCharacter(hit.attacker), taken);
    if (taken == 0 || !actor.isActive) return;
    actor.Pain(hit);
    if (actor.isActive && Game().skill >= GameState::HardSkill) actor.vitals.painUntil = Level().levelTime + 5;
}

// What the player's view shows of the hits of a step. Many small ones show as often as they cost a whole point.
void NoteForView(PlayerCharacter& player, const Hit& hit, float taken, int32_t stopped) {
    PlayerRecord& record = player.Record();
    record.hits.stopped += stopped;
    if (hit.cause == DamageCause::Fire) record.hits.fire += ToInt32(4 * taken);
    else record.hits.blood += ToInt32(player.health + taken) - ToInt32(player.health);
    record.hits.knockback += hit.knockback;
    record.hits.from = hit.point;
}

void Survive(Entity& target, const Hit& hit, float taken, int32_t stopped) {
    if (Character* actor = target.AsActor()) FeelPain(*actor, hit, taken);
    if (PlayerCharacter* player = target.AsPlayer()) NoteForView(*player, hit, taken, stopped);
}

bool IsProtected(const Entity& target, const Hit& hit) {
    return (target.stateFlags & StateFlag::Invulnerable) && !(hit.flags & DamageFlag::NoProtection);
}

// False when its threshold has made the target go.
bool LoseHealth(Entity& target, float taken) {
    target.health -= taken;
    if (Character* character = target.AsCharacter()) FireThreshold(*character);
    return target.isActive;
}

// What the story blows up is no attack on friends or townspeople, though the player's lever has set it off.
bool IsStaged(const Entity& target, const Hit& hit) {
    const Character* person = target.AsActor();
    const int32_t thing = hit.inflictor ? hit.inflictor->kindId : 0;
    return person && person->side <= Side::Player && (thing == Kinds::ExplosionPoint || thing == Kinds::EffectBurst);
}

// Nobody to blame, or somebody who is gone: the world did it.
void BlameSomebody(const Entity& target, Hit& hit) {
    if (!hit.attacker || !hit.attacker->isActive || IsStaged(target, hit)) hit.attacker = World().GetWorldEntity();
    if (!hit.inflictor) hit.inflictor = hit.attacker;
}

// What the player's armour lets through.
float ProtectPlayer(PlayerCharacter& player, const Hit& hit) {
    const bool wearsArmour = !(hit.flags & (DamageFlag::NoArmour | DamageFlag::NoProtection));
    const float taken = wearsArmour ? WearArmour(player, hit) : hit.damage;
    if (!FightOptions().classicRules) ShowInHud(News::Hurt{ToInt32(taken), hit.attacker});
    return taken;
}

// Bullets show nothing here, all else sparks or splinters of wood.
void ShowHitOnThing(const Entity& target, const Hit& hit) {
    const bool isBlow = hit.cause == DamageCause::MeleeStrike || hit.cause == DamageCause::KnifeStrike ||
                        hit.cause == DamageCause::Bite;
    const bool isBullet = (hit.flags & DamageFlag::Bullet) && !isBlow;
    const bool isWood = target.surfaceFlags & SurfaceFlag::Wood;
    if (isBullet || (!isWood && FightOptions().debrisLevel == 0)) return;
    ShowEffect(Effect::Sparks{.position = hit.point, .direction = hit.normal, .isWood = isWood});
}

void ShowWound(const Entity& target, const Hit& hit, float taken) {
    constexpr int32_t mostDrops = 127;
    if (target.IsActor()) ShowEffect(Effect::Jolt{target, hit.point, hit.direction, taken});
    if (FightOptions().debrisLevel == 0) return;
    ShowEffect(Effect::Blood{hit.point, hit.normal, static_cast<float>(std::min(ToInt32(taken), mostDrops))});
}

} // namespace

void DamageSystem::ApplyDamage(Entity& target, const Hit& struck) {
    if (IsImmune(target)) return;
    Hit hit = struck;
    BlameSomebody(target, hit);
    if (target.isPlayer) hit.damage = ScaleForPlayer(hit);
    hit.knockback = Push(target, hit.attacker, hit, !target.pushing.isPossible);

    PlayerCharacter* player = target.AsPlayer();
    const float taken = player && hit.damage != 0 ? ProtectPlayer(*player, hit) : hit.damage;
    if (IsProtected(target, hit)) {
        ShowHitOnThing(target, hit);
        return Survive(target, hit, 0, ToInt32(hit.damage));
    }
    if (taken == 0) return Survive(target, hit, 0, 0);

    if (hit.cause != DamageCause::Fire) {
        if (IsLiving(target)) ShowWound(target, hit, taken);
        else ShowHitOnThing(target, hit);
    }
    if (!LoseHealth(target, taken)) return;
    if (!target.IsAlive()) return Kill(target, hit, taken);
    Survive(target, hit, taken, 0);
}

namespace {

struct PartDamage {
    float taken;
    bool armoured = false;
};

// What a struck part makes of the damage: a factor on the easier skills, and the armour worn there.
PartDamage DamageToPart(Entity& target, int32_t part, float damage) {
    bool isEasy = Game().skill < GameState::HardSkill;
    float factor = 1;
    const ArmourPair* armour = nullptr;
    switch (part) {
    case BodySlot::Head:
        factor = isEasy ? 3 : 1;
        armour = &HeadArmour;
        break;
    case BodySlot::Legs:
        factor = isEasy && !target.isPlayer ? 1.25f : 1;
        armour = &LegArmour;
        break;
    case BodySlot::Torso:
        factor = isEasy ? 2 : 1;
        armour = &TorsoArmour;
        break;
    default: return {damage};
    }
    float taken = factor != 1 ? std::trunc(factor * damage) : damage;
    PlayerCharacter* player = target.AsPlayer();
    if (!player) return {taken};

    PlayerRecord& record = player->Record();
    const ArmourPiece* piece = WornPiece(record, *armour);
    if (!piece) return {taken};
    float wear = std::ceil(damage * (1 - piece->passes)); // by the damage before the factor
    auto count = static_cast<float>(ArmourCount(record, *piece));
    if (wear <= count) {
        record.SetArmour(piece->item, std::max(count - wear, 0.0f));
        return {std::trunc(taken * piece->passes), true};
    }
    record.SetArmour(piece->item, 0);
    return {taken - count + std::trunc(piece->passes * count), true};
}

float ScaleForPlayerPart(float damage) {
    int32_t skill = Game().skill;
    if (skill == 0) damage *= 0.1f;
    if (skill == 1) damage *= 0.6f;
    return damage == 0 ? 1 : damage;
}

// Armour that stops a shot throws off splinters instead of blood.
void ShowArmourHit(Entity& target, const Hit& hit) {
    constexpr float scales[] = {4, 4, 8, 8, 16, 16};
    for (float scale : scales)
        Damage().ThrowSplinter(target, scale, hit.point);
    Sound().Play(WeaponSound::ArmourHit, &target);
}

// Wounds add up on the mesh that was struck, and a part that has had too much comes apart. True when the body is gone.
bool WoundPart(Entity& target, const Hit& hit, float taken) {
    constexpr float shatterHealth = -200;
    const Character* character = target.AsCharacter();
    const bool canComeApart = character && character->voice.set != VoiceSet::None && hit.part <= BodySlot::Torso;
    if (canComeApart && target.health <= shatterHealth)
        return Damage().DismemberBodyPart(target, hit.part, hit.mesh, hit.direction);
    if (target.deathState != DeathState::Alive || !target.model.slots) return false;
    auto& layers = (*target.model.slots)[hit.part].layers;
    if (hit.mesh < 0 || static_cast<size_t>(hit.mesh) >= layers.size()) return false;

    int32_t& wound = layers[hit.mesh].damage;
    wound = ToInt32(std::min(static_cast<float>(wound) + taken, 255.0f));
    if (wound <= Random().RandomInt(150) + 25 || target.health >= 50) return false;
    target.health -= target.maxHealth;
    return Damage().DismemberBodyPart(target, hit.part, hit.mesh, hit.direction);
}

// Of somebody who bears it, or of what doesn't bleed.
void ShowHitOnPart(const Hit& hit) {
    if (FightOptions().debrisLevel == 0) return;
    if (hit.cause == DamageCause::MeleeStrike) ShowEffect(Effect::Impact{.position = hit.point, .normal = hit.normal});
    else if (!(hit.flags & DamageFlag::Bullet))
        ShowEffect(Effect::Sparks{.position = hit.point, .direction = hit.normal});
}

void KnockOffAttachment(Entity& target, const Hit& hit) {
    if (target.model.slots) (*target.model.slots)[hit.part].model = nullptr;
    Damage().KnockOff(target, hit.part, hit.direction);
}

} // namespace

void DamageSystem::ApplyHitPartDamage(Entity& target, const Hit& struck) {
    if (IsImmune(target)) return;
    Hit hit = struck;
    BlameSomebody(target, hit);
    GameMath::NormalizeInPlace(hit.direction);
    if (target.isPlayer) hit.damage = ScaleForPlayerPart(hit.damage);
    hit.knockback =
        Push(target, hit.attacker, hit, !target.pushing.isPossible && !(target.stateFlags & StateFlag::Killed));

    float taken = hit.damage;
    if (IsProtected(target, hit)) {
        ShowHitOnPart(hit);
        return Survive(target, hit, 0, ToInt32(taken));
    }
    if (taken == 0) return Survive(target, hit, 0, 0);

    bool isAttachment = hit.part == BodySlot::Hat || hit.part == BodySlot::FaceWear;
    PartDamage part{0};
    if (isAttachment) KnockOffAttachment(target, hit);
    else part = DamageToPart(target, hit.part, taken);
    taken = part.taken;
    if (part.armoured) ShowArmourHit(target, hit);
    else if (IsLiving(target)) ShowWound(target, hit, taken);
    else ShowHitOnPart(hit);

    if (!LoseHealth(target, taken)) return;
    bool isStrike = hit.cause == DamageCause::MeleeStrike || hit.cause == DamageCause::KnifeStrike;
    if (!isStrike && WoundPart(target, hit, taken)) return;
    Character* character = target.AsCharacter();
    if (character && !character->outfit.clothes.empty()) character->UpdateDamageSkin(hit.part, hit.mesh);
    if (!target.IsAlive()) return Kill(target, hit, taken);
    Survive(target, hit, taken, 0);
}
