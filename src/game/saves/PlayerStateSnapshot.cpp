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
    persistentFloatA = carried.health;
    persistentFloatB = carried.maxHealth;
    persistentIntA = carried.carriedValue;
    persistentIntB = carried.selectedItem;
    statTable = carried.inventory;
    persistentValue1 = carried.ammoLimit1;
    persistentValue2 = carried.ammoLimit2;
    persistentValue3 = carried.ammoLimit3;
    persistentValue4 = carried.ammoLimit4;
    persistentValue5 = carried.ammoLimit5;
    persistentValue6 = carried.ammoLimit6;
    currentWeaponIndex = IndexOf(carried.weapon);
    previousWeaponIndex = IndexOf(carried.lastWeapon);
    holsteredWeaponIndex = IndexOf(carried.holsteredWeapon);
    pendingWeaponIndex = IndexOf(carried.newWeapon);
    persistentIntC = carried.money;
    persistentIntD = carried.panelKey;
    persistentIntE = carried.panelChanged;
    storyFlags = player.storyFlags;
    smallTable = carried.magazine;
    persistentIntF = carried.storyFlags;
    worldFlags = player.worldFlags;
    stateFlags = player.stateFlags;
    contentMask = player.contentMask;
    liquidType = player.liquidKind;
    visualFlags = player.renderFlags;
    persistentIntG = carried.followerCount;
    damageMode = player.damageMode;
    moveKind = static_cast<int32_t>(player.moveKind);
    collisionKind = static_cast<int32_t>(player.collisionKind);
    health = player.health;
    maxHealth = player.maxHealth;
    shotNoiseUntil = player.shotNoiseTime;
    deathState = player.deathState;
    position = player.position;
    clientVectorC = client.lookAngles;
    velocity = player.velocity;
    angularVelocity = player.angularVelocity;
    viewOffset = client.viewState.viewOffset;
    clientVectorB = client.viewState.kickAngles;
    clientVectorA = client.viewState.viewAngles;
    clientFloatA = client.nextWeaponThink;
    clientFloatB = client.messageTime;
    clientFloatC = client.speechTime;
    clientFloatD = client.talkTime;
    clientIntB = client.helpBlink;
    liquidLevel = player.liquidLevel;
    clientFlag = client.inSequence;
    zoneSlot = Entities().SlotForSave(player.zoneTrigger);
    zoneTeam = player.zoneNumber;
    zoneTime = player.zoneEnteredAt;
    objectives = Objectives().masks;
    hookValue = player.storyExchangeKind;
    hookTargetSlot = Entities().SlotForSave(player.storyPartner);
    hookTime = player.storyPartnerTime;
    clientIntA = client.viewState.strikeCount;
}
