#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/GameState.h"
#include "entities/PlayerClient.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveGameRoot.h"
#include "game/saves/SaveSummary.h"
#include "player/PlayerEntity.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/EntityWorld.h"

static void RestorePersistent(PlayerPersistent& carried, const PlayerStateSnapshot& saved) {
    carried.Reset();
    carried.health = saved.persistentFloatA;
    carried.maxHealth = saved.persistentFloatB;
    carried.carriedValue = saved.persistentIntA;
    carried.selectedItem = saved.persistentIntB;
    carried.inventory = saved.statTable;
    carried.ammoLimit1 = saved.persistentValue1;
    carried.ammoLimit2 = saved.persistentValue2;
    carried.ammoLimit3 = saved.persistentValue3;
    carried.ammoLimit4 = saved.persistentValue4;
    carried.ammoLimit5 = saved.persistentValue5;
    carried.ammoLimit6 = saved.persistentValue6;
    carried.weapon = ItemTable::GetByIndex(saved.currentWeaponIndex);
    carried.lastWeapon = ItemTable::GetByIndex(saved.previousWeaponIndex);
    carried.holsteredWeapon = ItemTable::GetByIndex(saved.holsteredWeaponIndex);
    carried.newWeapon = ItemTable::GetByIndex(saved.pendingWeaponIndex);
    carried.money = saved.persistentIntC;
    carried.panelKey = saved.persistentIntD;
    carried.panelChanged = saved.persistentIntE;
    carried.magazine = saved.smallTable;
    carried.storyFlags = saved.persistentIntF;
    carried.followerCount = saved.persistentIntG;
}

static void RestoreClient(PlayerClient& client, const PlayerStateSnapshot& saved) {
    client.viewState.Reset();
    client.ResetForLevel();
    RestorePersistent(client.persistent, saved);
    for (int32_t item = 8; item <= 13; ++item)
        client.SetArmour(item, static_cast<float>(saved.statTable[item]));
    client.viewState.viewAngles = saved.clientVectorA;
    client.viewState.viewOffset = saved.viewOffset;
    client.viewState.kickAngles = saved.clientVectorB;
    client.lookAngles = saved.clientVectorC;
    client.nextWeaponThink = saved.clientFloatA;
    client.messageTime = saved.clientFloatB;
    client.speechTime = saved.clientFloatC;
    client.talkTime = saved.clientFloatD;
    client.helpBlink = saved.clientIntB;
    client.inSequence = saved.clientFlag != 0;
}

static void RestoreBody(PlayerEntity& player, const PlayerStateSnapshot& saved) {
    player.renderFlags = saved.visualFlags;
    player.health = saved.health;
    player.maxHealth = saved.maxHealth;
    player.deathState = saved.deathState;
    player.position = saved.position;
    player.velocity = saved.velocity;
    player.angularVelocity = saved.angularVelocity;
    player.worldFlags = saved.worldFlags;
    player.damageMode = saved.damageMode;
    player.moveKind = static_cast<MoveKind>(saved.moveKind);
    player.shotNoiseTime = saved.shotNoiseUntil;
    player.collisionKind = static_cast<CollisionKind>(saved.collisionKind);
    player.contentMask = saved.contentMask;
    player.stateFlags = saved.stateFlags;
    player.liquidLevel = saved.liquidLevel;
    player.liquidKind = saved.liquidType;
    player.storyFlags = saved.storyFlags;
    player.zoneEnteredAt = saved.zoneTime;
    player.zoneNumber = saved.zoneTeam;
}

void GameFlowController::RestorePlayerFromSave(const PlayerStateSnapshot& saved) {
    Game().SetSkill(loadingSave->skill);
    PlayerClient& client = player->Client();
    RestoreClient(client, saved);
    RestoreBody(*player, saved);
    if (loadingSaveKind >= SaveSummary::CurrentKind) {
        player->storyExchangeKind = saved.hookValue;
        player->storyPartnerTime = saved.hookTime;
        client.viewState.strikeCount = saved.clientIntA;
    }
    Objectives().masks = saved.objectives;
    Objectives().RestorePopups();
    PlayerPersistent& carried = client.persistent;
    if (carried.holsteredWeapon) {
        carried.weapon = nullptr; // he was just putting it away
    } else if (carried.weapon) {
        carried.newWeapon = carried.weapon;
        Weapons().ChangeWeapon(*player);
    }
}

void GameFlowController::RestorePlayerLinks(const PlayerStateSnapshot& saved) {
    player->zoneTrigger = World().GetEntity(saved.zoneSlot);
    if (loadingSaveKind >= SaveSummary::CurrentKind) player->storyPartner = World().GetEntity(saved.hookTargetSlot);
}
