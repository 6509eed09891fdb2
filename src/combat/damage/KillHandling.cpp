/*
 * Settles a death step by step: the killer is recorded, the body laid down, its relations dropped,
 * its death targets fired, the story told, and Die comes last. The `dying` list holds the victims
 * whose death is under way, so a nested kill of one of them returns at once. Steps on the way may
 * take the body out of the world, which is why isActive is read again between them.
 */
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/Storyteller.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

#include <algorithm>

namespace {

// A character whose enemy just died walks back home.
void SendHome(Character& attacker, const Entity& victim) {
    bool hasNoOther = !attacker.enemy || attacker.enemy == &victim;
    if (!attacker.walk.target && attacker.home && hasNoOther) attacker.walk.target = attacker.home;
}

} // namespace

void DamageSystem::HandleKill(Entity& victim, const Hit& hit) {
    // Death targets may blow up beside the body. What else hits it until its death is settled only lowers its health.
    if (std::find(dying.begin(), dying.end(), &victim) != dying.end()) return;
    dying.push_back(&victim);
    EntityRef keepsRecord(&victim);

    victim.health = std::clamp(victim.health, -999.0f, 0.0f);
    // Read before the steps below can change it: a body already dead keeps its first killer and
    // isn't laid down or reported again, though Die still runs if it is active.
    const bool isFresh = victim.deathState != DeathState::Dead;
    if (Character* character = victim.AsCharacter()) {
        if (isFresh) {
            character->death.killer = hit.attacker;
            character->death.cause = static_cast<int32_t>(hit.cause);
        }
        character->drawn.flags &= ~DrawFlag::Firing;
    }
    Character* corpse = isFresh ? victim.AsActor() : nullptr;
    if (corpse) corpse->LayDown(*hit.attacker);
    if (Character* character = victim.AsCharacter()) Relations().ForgetEntity(*character);
    if (Character* attacker = hit.attacker->AsActor()) SendHome(*attacker, victim);
    if (corpse && corpse->isActive) {
        corpse->answersTouch = false;
        corpse->DropItemAndFireDeathTargets();
    }
    if (corpse && corpse->isActive) {
        Story().OnDeed(Deed::PersonLost, *corpse, hit.attacker);
        Story().Now().RememberDead(*corpse);
    }
    if (victim.isActive) victim.Die(hit);
    // Nested kills push and pop in pairs, so the last entry is this victim again.
    dying.pop_back();
}

void DamageSystem::FireHealthTrigger(Entity& damaged, std::string_view label) {
    Entity* named = World().FindByLabel(label);
    if (!named) return;
    if (named->answersUse) {
        named->BeUsed(&damaged, &damaged);
        return;
    }
    Character* runner = damaged.AsCharacter();
    if (!runner || !runner->IsAlive()) return;
    runner->walk.target = named;
    runner->walk.isErrand = true;
    runner->hunt.takesCover = false;
    runner->SetMove(runner->roleMoves[MoveRole::Run]);
    named->stateFlags |= StateFlag::DrawsRunners;
}
