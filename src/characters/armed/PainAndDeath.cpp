/*
 * Turns a hit into pain or death for an armed character. Pain settles who is to blame, then lets
 * skill and the kind decide on a cry and a stagger. Die runs once BeginDeath agrees: the character
 * leaves the relations, drops what it has, falls and speaks. The moves come from the tables of its
 * kind, chosen by posture, by the part that was hit and, for pain, by the side the hit came from.
 */
#include "assets/map/MapFormat.h"
#include "characters/armed/ArmedCharacter.h"
#include "characters/quarrels/Fighting.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/damage/DamageTypes.h"
#include "combat/items/ItemDef.h"
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemTable.h"
#include "combat/shots/Projectiles.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundMarkers.h"

// How armed characters take a hit, and how they fall.

void ArmedCharacter::Pain(const Hit& hit) {
    // Comes before the early return, so the firing look ends even when no new pain begins.
    drawn.flags &= ~DrawFlag::Firing;
    Character* attacker = ToCharacter(hit.attacker);
    if (attacker) RetaliateAgainst(*this, *attacker);
    if (hit.attacker->isPlayer) ReactToAttacker(*attacker);
    if (!BeginPain()) return;
    // From hard skill on, hits neither stagger it nor make it cry, with one person as the
    // exception for the cry. Blame and BeginPain still take effect.
    const bool bearsIt = Game().skill >= GameState::HardSkill;
    if (!bearsIt || person == Person::Kade) SayPainLine(attacker); // he cries for his machines
    if (!bearsIt && !IgnoresPain(*hit.attacker) && CanFlinch()) SetMove(ChoosePainMove(*hit.attacker, hit.part));
}

int32_t ArmedCharacter::ChoosePainMove(const Entity& attacker, int32_t part) const {
    const PainMoves& moves = kind.painMoves;
    // Left and right make sense only for a player or an actor; anything else counts as a hit from
    // no side.
    bool isSomebody = attacker.isPlayer || attacker.IsActor();
    LeftOrRight hitFrom = isSomebody ? LeftOrRightOf(*this, attacker) : LeftOrRight::Neither;
    if (IsCrouched(*this)) {
        if (part == BodySlot::Head && moves.crouchedAnywhere != 0) return moves.crouchedAnywhere;
        if (hitFrom == LeftOrRight::Left) return moves.crouchedLeft;
        return hitFrom == LeftOrRight::Right ? moves.crouchedRight : moves.crouched;
    }
    const ItemDef* weapon = WeaponOfPlayer(attacker);
    // A player's weapon that takes no ammunition strikes a blow, which gets a torso move even when
    // the head or legs were hit.
    bool isBlow = weapon && weapon->ammunition == 0;
    if (part == BodySlot::Torso || isBlow) return OneOf(moves.torso);
    if (part != BodySlot::Legs) return part == BodySlot::Head ? moves.anywhere : 0;
    if (hitFrom == LeftOrRight::Left) return OneOf(moves.left);
    if (hitFrom == LeftOrRight::Right) return OneOf(moves.right);
    return OneOf(IsInFront(*this, attacker) ? moves.front : moves.behind);
}

void ArmedCharacter::Die(const Hit& hit) {
    drawn.flags &= ~DrawFlag::Firing;
    HideWeapons(*this);
    // Past this point things happen once per death: a body that lies there already, or is gone
    // altogether, drops nothing more.
    if (!BeginDeath(hit)) return;
    Relations().RemoveParticipant(*this);
    DropMoney();
    if (!attack.isClose) DropCarriedWeapon(*this, *ItemTable::Find(WeaponItem()));
    bool isThrown = kind.thrownFall.move != 0 && hit.inflictor && hit.inflictor->kindId == RocketInFlight::Kind;
    if (isThrown) FlyWith(*hit.inflictor);
    FallDown(isThrown ? kind.thrownFall : ChooseFall(hit.part));
    if (burning.time == 0) SayDeathLine(ToCharacter(hit.attacker));
}

DeathFall ArmedCharacter::ChooseFall(int32_t part) const {
    // Posture goes before the part: one who died crouched gets a crouched fall even from a hit on
    // the head.
    if (diedCrouched) return OneOf(kind.crouchedFalls);
    return part == BodySlot::Head ? kind.usualFall : OneOf(kind.falls);
}

void ArmedCharacter::FlyWith(const Entity& missile) {
    constexpr float speed = 501;
    constexpr float lift = 220;
    Vector3 direction = missile.velocity;
    GameMath::NormalizeInPlace(direction);
    // Faces against the missile's flight, so it is thrown backwards.
    gait.desiredYaw = GameMath::VectorToYaw(-direction);
    // Only the horizontal part of the direction counts, and the lift is fixed: a direction of
    // (0.6, 0, -0.8) gives a velocity of (300.6, 0, 220).
    velocity = {direction.x * speed, direction.y * speed, lift};
    gravityScale = 0.7f;
    standingOn = nullptr;
}

void ArmedCharacter::FallDown(const DeathFall& fall) {
    SetMove(fall.move);
    // Looks up to 64 units down for the surface, whose flags go to the impact sounds. For a thrown
    // body that is the floor where it died, not where it lands.
    TraceResult floor =
        Collision().Trace(position, boundsMin, boundsMax, position - Vector3{0, 0, 64}, this, ContentMask::Shot);
    int32_t impact = 0;
    for (float tenthsOfSecond : {fall.firstImpact, fall.secondImpact}) {
        // A time of 0 makes no sound and uses up no number: {8, 0} gives impact 1 alone, {8, 12}
        // gives impacts 1 and 2.
        if (tenthsOfSecond == 0) continue;
        if (auto* sound = World().Create<BodyFallSound>())
            sound->Start(position, floor.surface->flags, ++impact, tenthsOfSecond);
    }
}
