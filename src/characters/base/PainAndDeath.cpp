/*
 * Decides how a character shows wounds, when pain interrupts him and what his death sets off.
 * BeginPain and IgnoresPain answer for a single hit; BeginDeath tells whether an ordinary death
 * begins, and the last two methods leave his belongings and fire what hangs on his death.
 */
#include "assets/settings/FightSettings.h"
#include "characters/base/Actor.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemDef.h"
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponDef.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "foundation/RandomNumbers.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <utility>

void Actor::UpdateDamageSkin(int32_t part, int32_t mesh) {
    if (FightOptions().debrisLevel == 0 || !model.slots) return;
    // Of 100 health, 75 still shows nothing, 74 gives 1 and 49 gives 2. A result of 0 leaves the
    // mesh as it was.
    int32_t wounds = health < maxHealth * 0.5f ? 2 : health < maxHealth * 0.75f ? 1 : 0;
    auto& layers = model.slots->at(part).layers;
    if (wounds == 0 || static_cast<size_t>(mesh) >= layers.size()) return;
    layers[mesh].currentState = wounds;
}

// A hit during the pause is refused and does not lengthen it.
bool Actor::BeginPain() {
    constexpr float classicPause = 3;
    float now = Level().levelTime;
    if (now < vitals.painUntil) return false;
    vitals.painUntil = now + (FightOptions().classicRules ? classicPause : 0) + Random().RandomUnit();
    return true;
}

bool Actor::IgnoresPain(const Entity& attacker) {
    if (FightOptions().classicRules) return Game().skill > 0 && Random().RandomInt(2) != 0;
    const ItemDef* weapon = WeaponOfPlayer(attacker);
    float luck = Random().RandomUnit();
    // Without a player's weapon behind the hit, pain is not ignored.
    return weapon && luck >= weapon->inHand->painChance;
}

// Fractions are cut off first, so a direct blow of 80.9 counts as 80 and is not heavy, while 50 is
// enough when something else than the attacker inflicts it.
static bool IsHeavyBlow(const Hit& hit) {
    const auto damage = static_cast<int32_t>(hit.damage);
    if (hit.inflictor && hit.inflictor->isPlayer) return false;
    return hit.inflictor == hit.attacker ? damage > 80 : damage >= 50;
}

// True just for the first death of a body that stays whole. One already dead can still be torn
// apart by a later heavy blow.
bool Actor::BeginDeath(const Hit& hit) {
    damageMode = DamageMode::Takes;
    const bool isTornApart =
        IsHeavyBlow(hit) && Damage().ShatterBody(*this, hit.inflictor, static_cast<int32_t>(hit.damage));
    if (isTornApart || deathState == DeathState::Dead) return false;
    deathState = DeathState::Dead;
    thinkDueTime = std::min(thinkDueTime, Level().levelTime + 0.1f); // whoever was held still falls, too
    return true;
}

void Actor::DropMoney() {
    if (money < 1) return;
    Entity* pickup = World().CreateItemEntity(*this, ItemTable::Find(ItemIndex::LooseChange)->name);
    // The purse is emptied in the same step, so the money cannot drop twice.
    if (pickup) static_cast<ItemPickup*>(pickup)->money = std::exchange(money, 0);
}

void Actor::DropItemAndFireDeathTargets() {
    stateFlags &= ~(StateFlag::Flying | StateFlag::Swimming);
    if (std::string item = std::exchange(dropItemName, {}); !item.empty()) World().CreateItemEntity(*this, item);
    if (plan.deathLabel.empty()) {
        Story().Now().GoToTheDead(*this, this);
        return;
    }
    // UseTargets gets the character himself, so the death label has to replace his usual target
    // first.
    labels.target = plan.deathLabel;
    World().UseTargets(*this, death.killer);
}
