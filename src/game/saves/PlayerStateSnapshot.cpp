#include "game/saves/PlayerStateSnapshot.h"

#include "combat/items/ItemDef.h"
#include "entities/EntityTable.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"

static int32_t IndexOf(const ItemDef* item) {
    return item ? item->index : 0;
}

PlayerStateSnapshot::PlayerStateSnapshot(const PlayerEntity& player) {
    const PlayerRecord& record = player.Record();
    const PlayerBelongings& carried = record.carried;
    carriedHealth = carried.health;
    carriedMaxHealth = carried.maxHealth;
    selectedItem = carried.selectedItem;
    inventory = carried.inventory;
    ammunitionLimits = carried.ammunitionLimits;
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
    lookAngles = record.lookAngles;
    velocity = player.velocity;
    angularVelocity = player.angularVelocity;
    viewOffset = record.viewState.viewOffset;
    kickAngles = record.viewState.kickAngles;
    viewAngles = record.viewState.viewAngles;
    nextWeaponThink = record.nextWeaponThink;
    messageTime = record.messageTime;
    talkTime = record.talkTime;
    liquidLevel = player.liquidLevel;
    zoneSlot = Entities().SlotForSave(player.territory);
    zoneTeam = player.territorySide;
    zoneTime = player.borderCrossedAt;
    objectives = Objectives().masks;
    answer = static_cast<int32_t>(record.lastAnswer.answer);
    askedBySlot = Entities().SlotForSave(record.lastAnswer.askedBy);
    answerTime = record.lastAnswer.time;
    strikeCount = record.viewState.strikeCount;
}
