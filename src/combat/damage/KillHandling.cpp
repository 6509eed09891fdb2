#include "characters/base/ActorRelationTable.h"
#include "characters/base/AnimatedMonster.h"
#include "characters/decisions/MonsterReactions.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "story/StoryScripts.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <utility>

namespace {

// A companion who dies no longer counts among the player's followers.
void LeavePlayer(Entity& victim) {
    Entity* player = Player();
    const ActorRelation* relation = player ? Pairs().FindRelation(victim, *player) : nullptr;
    if (relation && (relation->flags & RelationFlag::FollowsPlayer)) --player->Client().persistent.followerCount;
    victim.followTarget = nullptr;
}

// Whoever was on good terms with the victim and near it takes over its quarrels, when the shot could be heard.
void AngerFriends(Entity& victim) {
    float recently = Level().levelTime - 3;
    Pairs().ForEachRelation(victim, RelationState::Allied, [&](const ActorRelation& relation) {
        Entity* friendly = World().GetEntity(relation.otherSlot);
        if (friendly && relation.stateTime > recently) Pairs().UpdateRelatedPairs(victim, *friendly);
    });
}

// The point that a character was on its way to learns that nobody will come.
void ReleaseCombatPoint(Entity& victim) {
    if (!victim.chaseLabel.empty()) {
        Reactions().FireLinkedPoints(victim);
        return;
    }
    EntityRef point = victim.navGoal;
    if (!point) return;
    point->delay = std::max(point->delay, 2.0f);
    std::string label = std::exchange(point->targetLabel, point->pathLabel);
    World().UseTargets(*point, &victim);
    point->targetLabel = std::move(label);
}

void LayDown(Entity& victim, const Entity& attacker) {
    victim.actorState.diedCrouched = IsCrouched(victim);
    victim.boundsMax.z = 0;
    Collision().LinkEntity(victim);
    LeavePlayer(victim);
    if (attacker.isPlayer && attacker.Client().lastShotNoisy) AngerFriends(victim);
    ReleaseCombatPoint(victim);
}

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

    bool isFreshCorpse = victim.IsActor() && victim.deathState != 2;
    if (isFreshCorpse) LayDown(victim, *hit.attacker);
    Pairs().ForgetEntity(victim);
    SendHome(*hit.attacker, victim);
    if (isFreshCorpse && victim.isActive) {
        victim.touchHandler = TouchId::None;
        if (auto* character = dynamic_cast<AnimatedMonster*>(&victim)) character->DropItemAndFireDeathTargets();
        if (victim.isActive) Story().RunKilledHook(victim);
    }
    if (victim.isActive)
        victim.DispatchDeath(hit.inflictor, hit.attacker, static_cast<int32_t>(hit.damage), hit.point, hit.part,
                             hit.subPart);
    dying.pop_back();
}
