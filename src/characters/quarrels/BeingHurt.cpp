#include "assets/settings/FightSettings.h"
#include "characters/base/Actor.h"
#include "characters/decisions/TakingCover.h"
#include "characters/markers/RoutePoint.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/RelationTable.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <utility>

// How characters take it that somebody hurts them, or kills one of them.

namespace {

// A hurt character that has nearly reached its point gives the point up and looks around first.
void ReleaseNearGoal(Character& victim) {
    bool isNear = !victim.hunt.place || Distance(victim.position, victim.hunt.place->position) < 48;
    if (!victim.hunt.takesCover || !isNear) return;
    victim.hunt.GiveUpPlace();
    victim.hunt.holdsOutUntil = Level().levelTime + 2;
}

void MoveToHostile(const Character& owner, const Character& other) {
    Relation* relation = Relations().FindRelation(owner, other);
    if (relation) Relations().SetRelationState(*relation, RelationState::Hostile);
}

void TurnAgainst(Character& character, Character& enemy) {
    MoveToHostile(character, enemy);
    MakeHostile(character, enemy);
    character.enemy = &enemy;
}

// The player's other companions take his side.
void TurnOnPlayer(Character& victim, Character& player) {
    JudgeDeed(victim);
    Relations().ForEachParticipant([&](Character& companion) {
        if (companion.side != Side::Player || !Follows(companion, player)) return;
        if (!Relations().FindRelation(companion, victim)) return;
        MoveToHostile(victim, companion);
        TurnAgainst(companion, victim);
    });
    victim.side = Side::None;
    LeavePlayer(victim);
    TurnAgainst(victim, player);
}

// Whoever was on good terms with the victim and near it takes over its quarrels, when the shot could be heard.
void AngerFriends(Character& victim) {
    float recently = Level().levelTime - 3;
    Relations().ForEachRelation(victim, RelationState::Allied, [&](const Relation& relation) {
        Character* friendly = World().GetCharacter(relation.otherSlot);
        if (friendly && relation.stateTime > recently) ShareQuarrels(victim, *friendly);
    });
}

// Nobody goes on waiting while his comrades fall beside him, or lets it pass that he sees one die. The murder of
// townspeople is the watch's matter.
void RouseWitnesses(const Character& victim, Character& killer, bool isMurder) {
    constexpr float besideHim = 300, inView = 800;
    if (!isMurder && victim.side <= Side::Player) return;
    const int32_t avengers = isMurder ? Side::Watch : victim.side;
    Relations().ForEachParticipant([&](Character& witness) {
        if (!witness.IsAlive() || witness.side != avengers) return;
        const float distance = Distance(witness.position, victim.position);
        const bool waits = witness.reaction.delay != 0 && distance <= besideHim;
        const bool watches = distance <= inView && IsInFront(witness, victim);
        if (!(waits || watches) || !CanSee(witness, victim)) return;
        witness.reaction.delay = 0;
        witness.hunt.holdsOutUntil = HoldsOutUntilAttack;
        JoinFight(witness, killer);
    });
}

// The point that a character was on its way to learns that nobody will come.
void ReleaseCombatPoint(Character& victim) {
    if (!victim.plan.combatLabel.empty()) {
        SendToCombatPoint(victim);
        return;
    }
    EntityRef point = victim.hunt.place;
    if (!point) return;
    point->delay = std::max(point->delay, 2.0f);
    UsePathTargets(*point, &victim);
}

} // namespace

// False when it has had enough.
bool Actor::ForgivesPlayer(Character& player, float hurt) {
    constexpr float heavyHurt = 40;
    if (hurt > heavyHurt) friendlyFireCount = 1;
    if (enemy || PlayerDefendsHimself(*this)) return true;
    return friendlyFireCount++ == 0 || !Relations().FindRelation(*this, player);
}

// The bullets of a burst, or the pellets of a shot, are one mistake.
void Actor::TakeFriendlyFire(Character& player, float hurt) {
    constexpr float sameMistake = 1;
    const float now = Level().levelTime, last = std::exchange(friendlyFireTime, now);
    if (now - last < sameMistake) return;
    complains = ForgivesPlayer(player, hurt);
    if (!complains) TurnOnPlayer(*this, player);
}

// Unless they are on good terms.
static void FightBack(Character& victim, Character& attacker) {
    const auto notice = [&] { EvaluatePair(victim, attacker, Distance(victim.position, attacker.position)); };
    if (victim.isImmune) return notice(); // at once, but he begins no fight that he could never lose
    if (!Relations().FindRelation(victim, attacker)) notice();
    Relation* relation = Relations().FindRelation(victim, attacker);
    if (!relation || relation->state == RelationState::Allied) return;
    relation->Notice(attacker.position, Level().levelTime);
    relation->flags &= ~RelationFlag::OnlyForWeapon;
    if (relation->state != RelationState::Hostile || !(relation->flags & RelationFlag::MadeHostile))
        MakeHostile(victim, attacker);
    if (attacker.isPlayer && attacker.side != victim.side && victim.enemy != &attacker) StartChase(victim, attacker);
}

void Actor::TakeHurt(Character* attacker, float damage) {
    if (!attacker || !IsAlive() || !attacker->IsAlive()) return;
    ReleaseNearGoal(*this);
    if (attacker == this) return;
    reaction.delay = 0;
    const bool isFriend = side == Side::Player && side == attacker->side && enemy != attacker;
    if (attacker->isPlayer && isFriend) TakeFriendlyFire(*attacker, damage);
    if (attacker->isPlayer && side == Side::None) JudgeDeed(*this); // a townsman, or a friend who has just had enough
    FightBack(*this, *attacker);
}

void Actor::ReactToAttacker(Character& attacker) {
    if (FightOptions().classicRules || attacker.side == side || IsAccident(*this)) return;
    Relations().ForEachParticipant([&](Character& witness) {
        const bool isItsMatter = side == Side::None || witness.side == side; // everybody stands up for the townspeople
        // His own people may leave him, but fight nobody for a stranger.
        if (&witness == this || !witness.IsAlive() || witness.enemy || !isItsMatter || witness.side == attacker.side)
            return;
        if (!Collision().Visibility().IsInVisibleSet(witness.position, position)) return;
        const Relation* relation = Relations().FindRelation(witness, *this);
        if (!relation || relation->state != RelationState::Hostile) MakeHostile(witness, attacker);
    });
}

// Once it can speak: the cry comes first, and the dead have nothing to complain of.
void Actor::ComplainToPlayer() {
    if (!complains || !IsAlive() || VoiceLineBank::IsSpeaking(*this)) return;
    complains = false;
    VoiceLines().Say(*this, Player(), Occasion::HitByFriend);
}

void Actor::LayDown(const Entity& attacker) {
    diedCrouched = IsCrouched(*this);
    boundsMax.z = 0;
    gait.desiredYaw = eulerAngles.y; // whoever was about to turn round doesn't do it while he falls
    Collision().LinkEntity(*this);
    if (leader && leader->isPlayer) ShowInHud(News::CompanionFell{VoiceLineBank::NameOf(*this)});
    LeavePlayer(*this);
    if (attacker.isPlayer) {
        const bool isMurder = JudgeDeed(*this);
        RouseWitnesses(*this, *Player(), isMurder);
        if (Player()->Record().lastShotNoisy) AngerFriends(*this);
    }
    ReleaseCombatPoint(*this);
}
