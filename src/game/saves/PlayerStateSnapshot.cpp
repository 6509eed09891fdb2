#include "game/saves/PlayerStateSnapshot.h"

#include "combat/items/ItemDef.h"
#include "entities/EntityTable.h"
#include "entities/PlayerClient.h"
#include "player/PlayerEntity.h"

static int32_t IndexOf(const ItemDef* item) {
    return item ? item->index : 0;
}

PlayerStateSnapshot::PlayerStateSnapshot(const PlayerEntity& player) {
    const PlayerClient& client = player.Client();
    const PlayerPersistent& carried = client.persistent;
    carriedHealth = carried.health;
    carriedMaxHealth = carried.maxHealth;
    selectedItem = carried.selectedItem;
    inventory = carried.inventory;
    ammoLimits = carried.ammoLimits;
    currentWeaponIndex = IndexOf(carried.weapon);
    previousWeaponIndex = IndexOf(carried.lastWeapon);
    holsteredWeaponIndex = IndexOf(carried.holsteredWeapon);
    pendingWeaponIndex = IndexOf(carried.newWeapon);
    money = carried.money;
    storyFlags = player.storyFlags;
    magazine = carried.magazine;
    carriedStoryFlags = carried.storyFlags;
    worldFlags = player.worldFlags;
    stateFlags = player.stateFlags;
    contentMask = player.contentMask;
    liquidKind = player.liquidKind;
    renderFlags = player.renderFlags;
    followerCount = carried.followerCount;
    damageMode = player.damageMode;
    moveKind = static_cast<int32_t>(player.moveKind);
    collisionKind = static_cast<int32_t>(player.collisionKind);
    health = player.health;
    maxHealth = player.maxHealth;
    shotNoiseUntil = player.noiseUntil;
    deathState = player.deathState;
    position = player.position;
    lookAngles = client.lookAngles;
    velocity = player.velocity;
    angularVelocity = player.angularVelocity;
    viewOffset = client.viewState.viewOffset;
    kickAngles = client.viewState.kickAngles;
    viewAngles = client.viewState.viewAngles;
    nextWeaponThink = client.nextWeaponThink;
    messageTime = client.messageTime;
    talkTime = client.talkTime;
    liquidLevel = player.liquidLevel;
    zoneSlot = Entities().SlotForSave(player.territory);
    zoneTeam = player.territorySide;
    zoneTime = player.borderCrossedAt;
    objectives = Objectives().masks;
    answer = static_cast<int32_t>(client.lastAnswer.answer);
    askedBySlot = Entities().SlotForSave(client.lastAnswer.askedBy);
    answerTime = client.lastAnswer.time;
    strikeCount = client.viewState.strikeCount;
}
