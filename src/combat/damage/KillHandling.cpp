#include "combat/damage/DamageSystem.h"
#include "entities/Entity.h"
#include "entities/PlayerClient.h"
#include "entities/Storyteller.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <utility>

namespace {

// A character whose enemy just died walks back home.
void SendHome(Entity& attacker, const Entity& victim) {
    bool hasNoOther = !attacker.enemy || attacker.enemy == &victim;
    if (attacker.IsActor() && !attacker.walkTarget && attacker.homeMarker && hasNoOther)
        attacker.walkTarget = attacker.homeMarker;
}

} // namespace

void DamageSystem::HandleKill(Entity& victim, const Hit& hit) {
    // Death targets may blow up beside the body. What else hits it until its death is settled only lowers its health.
    if (std::find(dying.begin(), dying.end(), &victim) != dying.end()) return;
    dying.push_back(&victim);
    EntityRef keepsRecord(&victim);

    victim.health = std::clamp(victim.health, -999.0f, 0.0f);
    victim.enemy = hit.attacker;
    victim.deathCause = static_cast<int32_t>(hit.cause);
    if (victim.isPlayer || victim.IsActor()) victim.renderFlags &= ~RenderFlag::Firing;

    bool isFreshCorpse = victim.IsActor() && victim.deathState != DeathState::Dead;
    if (isFreshCorpse) victim.LayDown(*hit.attacker);
    Pairs().ForgetEntity(victim);
    SendHome(*hit.attacker, victim);
    if (isFreshCorpse && victim.isActive) {
        victim.answersTouch = false;
        victim.DropItemAndFireDeathTargets();
        if (victim.isActive) Story().Now().RememberDead(victim);
    }
    if (victim.isActive) victim.Die(hit);
    dying.pop_back();
}

void DamageSystem::FireHealthTrigger(Entity& damaged, std::string_view label) {
    Entity* named = World().FindNextByLabel(2, label);
    if (!named) return;
    if (named->answersUse) {
        named->BeUsed(&damaged, &damaged);
        return;
    }
    if (damaged.health < 1) return;
    damaged.walkTarget = named;
    damaged.actorState.flags |= ActorFlag::HasGoal;
    damaged.actorState.flags &= ~ActorFlag::GoingToGoal;
    damaged.SetMove(damaged.actorState.roleMoves[MoveRole::Run]);
    named->actorState.flags |= ActorFlag::TakenAsGoal;
}
