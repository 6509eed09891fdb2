/*
 * Copies the player into plain values for a save and back again. The constructor reads his body,
 * his record and the story trackers; GiveTo writes record and body. Items and entities are held as
 * numbers, an item's index or an entity's slot, since pointers mean nothing after a load.
 * Objectives, keepsakes, the last answer and the two slots are not part of GiveTo:
 * GameFlowController restores them.
 */
#include "game/saves/PlayerStateSnapshot.h"

#include "combat/items/ItemTable.h"
#include "entities/EntityTable.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/StoryProgress.h"

#include <algorithm>

// Saves say how many of each he can carry.
static constexpr int32_t LimitedRounds[] = {ItemIndex::Bullets,  ItemIndex::Shells, ItemIndex::Rockets,
                                            ItemIndex::Grenades, ItemIndex::Fuel,   ItemIndex::Cartridges};

// 0 stands for no item; WeaponOf is the way back.
static int32_t IndexOf(const ItemDef* item) {
    return item ? item->index : 0;
}

PlayerStateSnapshot::PlayerStateSnapshot(const PlayerEntity& player) {
    const PlayerRecord& record = player.Record();
    const PlayerBelongings& carried = record.carried;
    selectedItem = carried.selectedItem;
    inventory = carried.inventory;
    // The order of LimitedRounds is the order in the save, so changing the list changes what saved
    // limits mean. Each kind must be in the item table, for the result of Find is used unchecked.
    std::ranges::transform(LimitedRounds, ammunitionLimits.begin(),
                           [&](int32_t rounds) { return ItemTable::Find(rounds)->LimitFor(carried); });
    currentWeaponIndex = IndexOf(carried.weapon);
    previousWeaponIndex = IndexOf(carried.lastWeapon);
    holsteredWeaponIndex = IndexOf(carried.holsteredWeapon);
    pendingWeaponIndex = IndexOf(carried.requestedWeapon);
    money = carried.money;
    storyFlags = player.storyFlags;
    magazine = carried.magazine;
    worldFlags = player.worldFlags;
    stateFlags = player.stateFlags;
    contentMask = player.contentMask;
    liquidKind = player.liquid.kind;
    drawFlags = player.drawn.flags;
    damageMode = player.damageMode;
    moveKind = static_cast<int32_t>(player.moveKind);
    collisionKind = static_cast<int32_t>(player.collisionKind);
    health = player.health;
    maxHealth = player.maxHealth;
    shotNoiseUntil = player.noise.until;
    deathState = player.deathState;
    position = player.position;
    lookAngles = record.lookAngles;
    velocity = player.velocity;
    angularVelocity = player.angularVelocity;
    viewOffset = record.viewState.viewOffset;
    kickAngles = record.viewState.kickAngles;
    viewAngles = record.viewState.viewAngles;
    nextWeaponThink = record.nextWeaponThink;
    messageTime = record.taken.shownUntil;
    talkTime = record.said.shownUntil;
    liquidLevel = player.liquid.level;
    // The border is an entity and is found again by its slot, once the entities are back; side and
    // crossing time are plain values that GiveBody restores.
    territorySlot = Entities().SlotForSave(player.territory.border);
    territorySide = player.territory.side;
    borderCrossedAt = player.territory.crossedAt;
    objectives = Objectives().masks;
    answer = static_cast<int32_t>(record.lastAnswer.answer);
    askedBySlot = Entities().SlotForSave(record.lastAnswer.askedBy);
    answerTime = record.lastAnswer.time;
    strikeCount = record.viewState.strikeCount;
    keepsakes = Keepsakes().foundMask;
    journalFlag = Progress().CurrentJournalFlag();
    // What is left, not the end time: with air until 130 at level time 118, it is 12.
    airLeft = player.vitals.airUntil - Level().levelTime;
}

// A number that names no item, or one that is no weapon, gives null, so the weapon fields hold
// weapons or nothing.
static const ItemDef* WeaponOf(int32_t item) {
    const ItemDef* weapon = ItemTable::Find(item);
    return weapon && weapon->IsWeapon() ? weapon : nullptr;
}

static void GiveBelongings(PlayerBelongings& carried, const PlayerStateSnapshot& saved) {
    carried.selectedItem = saved.selectedItem;
    carried.inventory = saved.inventory;
    // The belt itself isn't saved; it shows in the first limit, which must therefore be of rounds
    // whose limit it raises. With a base limit of 200, a saved 300 means he has it and a saved 200
    // that he hasn't.
    carried.hasAmmunitionBelt = saved.ammunitionLimits[0] > ItemTable::Find(LimitedRounds[0])->limit;
    carried.weapon = WeaponOf(saved.currentWeaponIndex);
    carried.lastWeapon = WeaponOf(saved.previousWeaponIndex);
    carried.holsteredWeapon = WeaponOf(saved.holsteredWeaponIndex);
    carried.requestedWeapon = WeaponOf(saved.pendingWeaponIndex);
    carried.money = saved.money;
    carried.magazine = saved.magazine;
}

static void GiveRecord(PlayerRecord& record, const PlayerStateSnapshot& saved) {
    GiveBelongings(record.carried, saved);
    // Armour has no field of its own in the save: its value is the number in the inventory. An
    // item whose index lay between these two would be taken for armour as well.
    for (int32_t item = ItemIndex::LeatherCap; item <= ItemIndex::SteelGreaves; ++item)
        record.SetArmour(item, static_cast<float>(saved.inventory[item]));
    record.viewState.viewAngles = saved.viewAngles;
    record.viewState.viewOffset = saved.viewOffset;
    record.viewState.kickAngles = saved.kickAngles;
    record.lookAngles = saved.lookAngles;
    record.nextWeaponThink = saved.nextWeaponThink;
    record.taken.shownUntil = saved.messageTime;
    record.said.shownUntil = saved.talkTime;
}

// Only fields are set here; he is not linked into collision at the new position.
static void GiveBody(PlayerEntity& player, const PlayerStateSnapshot& saved) {
    player.drawn.flags = saved.drawFlags;
    player.health = saved.health;
    player.maxHealth = saved.maxHealth;
    player.deathState = saved.deathState;
    player.position = saved.position;
    player.velocity = saved.velocity;
    player.angularVelocity = saved.angularVelocity;
    player.worldFlags = saved.worldFlags;
    player.damageMode = saved.damageMode;
    player.moveKind = static_cast<MoveKind>(saved.moveKind);
    player.noise.until = saved.shotNoiseUntil;
    player.collisionKind = static_cast<CollisionKind>(saved.collisionKind);
    player.contentMask = saved.contentMask;
    player.stateFlags = saved.stateFlags;
    player.liquid.level = saved.liquidLevel;
    player.liquid.kind = saved.liquidKind;
    player.storyFlags = saved.storyFlags;
    player.territory.crossedAt = saved.borderCrossedAt;
    player.territory.side = saved.territorySide;
}

void PlayerStateSnapshot::GiveTo(PlayerEntity& player) const {
    GiveRecord(player.Record(), *this);
    GiveBody(player, *this);
}
