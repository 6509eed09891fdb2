/*
 * Carries out typed commands on the player and on things around him: gifts, moves, new items,
 * death, hidden props and fire. The first argument is words[1], and each command that takes words
 * checks their number before it reads them. Both commands that put something at a new place go
 * through MoveTo, which keeps the collision links in step with the position.
 */
#include "assets/sounds/ItemSounds.h"
#include "combat/damage/DamageTypes.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <initializer_list>
#include <optional>

// Command lines for whoever tries something out: no key sends them.

namespace {

constexpr std::initializer_list<int32_t> Upgrades{ItemIndex::HairTrigger, ItemIndex::QuickLoader, ItemIndex::LongBarrel,
                                                  ItemIndex::RifleDrum};

// Each index must be in the item table, as the result of Find is used unchecked.
void Give(PlayerEntity& player, std::initializer_list<int32_t> items) {
    for (int32_t index : items)
        ItemTable::Find(index)->GiveTo(player);
}

// `isMeant` is the question put to each item of the table. The count goes to GiveTo as it is.
void GiveAll(PlayerEntity& player, bool (ItemDef::*isMeant)() const, int32_t count) {
    for (const ItemDef& item : ItemTable::items)
        if ((item.*isMeant)()) item.GiveTo(player, count);
}

// The entity is unlinked while it still has its old position and linked again at the new one. The
// previous position moves along, so the jump doesn't look like a way travelled.
void MoveTo(Entity& entity, Vector3 place) {
    Collision().UnlinkEntity(entity);
    entity.position = entity.previousPosition = place;
    Collision().LinkEntity(entity);
}

} // namespace

void PlayerCommands::Grant(PlayerEntity& player, const Words& words) {
    constexpr int32_t muchAmmunition = 500;
    if (words.size() < 2) return;
    const std::string& name = words[1];
    bool hasAmount = words.size() > 2;
    // A missing amount counts as a readable 0, an unreadable one leaves this empty, and a negative
    // one becomes 0 below.
    std::optional<int32_t> parsed = hasAmount ? ParseInt32(words[2]) : 0;
    int32_t amount = std::max(parsed.value_or(0), 0);
    PlayerBelongings& carried = player.Record().carried;

    if (name == "keys") {
        GiveAll(player, &ItemDef::StaysInChapter, 0);
    } else if (name == "gear" || name == "kit") {
        Give(player, {ItemIndex::SteelVest, ItemIndex::SteelGreaves, ItemIndex::SteelHelmet});
    } else if (name == "items") {
        Give(player, Upgrades);
    } else if (name == "weapons") {
        GiveAll(player, &ItemDef::IsWeapon, 0);
    } else if (name == "ammo") {
        GiveAll(player, &ItemDef::IsAmmunition, muchAmmunition);
    } else if (!parsed) {
        // The names above ignore the amount, so "ammo abc" still gives ammunition, while "money
        // abc" ends here. A new name that needs its amount belongs below this.
        return;
    } else if (name == "money") {
        // Added in 64 bits, because a full purse plus 100 would overflow 32. The sum is then
        // capped. No amount means 100, and "-5" adds nothing.
        int64_t money = int64_t{carried.money} + (hasAmount ? amount : 100);
        carried.money = static_cast<int32_t>(std::min<int64_t>(money, INT32_MAX));
        Sound().Play(ItemSound::Money, &player);
    } else if (name == "health" || name == "everything") {
        // "everything 50" sets the health to 50 as well and then goes on to the items.
        player.health = hasAmount ? static_cast<float>(amount) : player.maxHealth;
        if (name == "health") return;
        Give(player, Upgrades);
        GiveAll(player, &ItemDef::IsWeapon, 0);
        GiveAll(player, &ItemDef::IsAmmunition, muchAmmunition);
        GiveAll(player, &ItemDef::IsArmour, 0);
        Give(player, {ItemIndex::Lamp});
    } else if (const ItemDef* item = ItemTable::Find(name)) {
        if (item->IsAmmunition()) item->GiveTo(player, amount);
    }
}

void PlayerCommands::ToggleFreeMove(PlayerEntity& player) {
    // Leaving free movement always ends in walking, whatever kind he had before.
    player.moveKind = player.moveKind == MoveKind::NoClip ? MoveKind::Walk : MoveKind::NoClip;
}

void PlayerCommands::Teleport(PlayerEntity& player, const Words& words) {
    if (words.size() < 4) return;
    Vector3 place;
    // A coordinate that can't be read becomes 0: the arguments "100 x 50" lead to 100, 0, 50.
    for (int axis = 0; axis < 3; ++axis)
        place[axis] = ParseFloat(words[axis + 1]).value_or(0);
    MoveTo(player, place);
}

void PlayerCommands::SpawnItem(PlayerEntity& player, const Words& words) {
    const std::string name = words.size() > 1 ? words[1] : "pistol";
    Vector3 forward = GameMath::AnglesToAxes(player.Record().lookAngles).forward;
    if (Entity* item = World().CreateItemEntity(player, name)) {
        // The direction includes the pitch, so the item appears higher if he looks up.
        MoveTo(*item, player.position + forward * 64 + Vector3{0, 0, 16});
    }
}

void PlayerCommands::KillSelf(PlayerEntity& player) {
    constexpr float shortestLife = 5;
    if (player.collisionKind == CollisionKind::None) return;
    if (Level().levelTime - player.Record().respawnTime < shortestLife) return;
    // The flag and the health are changed first, so that Die finds him vulnerable and at 0.
    player.stateFlags &= ~StateFlag::Invulnerable;
    player.health = 0;
    player.Die({.inflictor = &player, .attacker = &player, .damage = 1});
}

void PlayerCommands::SetPropsHidden(bool hide) {
    for (Entity* prop : ActiveEntities()) {
        const bool isDetail = prop->mapKeys && prop->mapKeys->Int("detail") != 0;
        // Only props with both a surface of their own and a "detail" key other than 0 are touched.
        if (!(prop->worldFlags & WorldFlag::OwnSurface) || !isDetail) continue;
        prop->worldFlags = hide ? prop->worldFlags | WorldFlag::Hidden : prop->worldFlags & ~WorldFlag::Hidden;
        // Showing a prop again gives it the collision it spawned with, not what it had just before
        // it was hidden.
        prop->collisionKind = hide ? CollisionKind::None : prop->spawnCollisionKind;
    }
}

void PlayerCommands::IgniteNearbyCharacters(PlayerEntity& player) {
    constexpr float reach = 512;
    for (Entity* entity : EntitiesWithin(player.position, reach)) {
        Character* actor = entity->AsActor();
        if (!actor || !actor->IsAlive()) continue;
        actor->burning.time = 100;
        // He is entered as the cause of his own fire, not the player.
        actor->burning.by = actor;
        VoiceLines().Say(*actor, actor, Occasion::OnFire);
        actor->vitals.painUntil = Level().levelTime + 5;
        // Comes last, when the burning time and its cause are already set.
        actor->RunBurning();
    }
}
