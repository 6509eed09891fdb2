#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapNames.h"
#include "entities/PlayerClient.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveGameRoot.h"
#include "player/PlayerEntity.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/EntityWorld.h"

static const ItemDef* WeaponOf(int32_t item) {
    const ItemDef* weapon = ItemTable::Find(item);
    return weapon && weapon->IsWeapon() ? weapon : nullptr;
}

static void RestorePersistent(PlayerPersistent& carried, const PlayerStateSnapshot& saved) {
    carried.Reset();
    carried.health = saved.carriedHealth;
    carried.maxHealth = saved.carriedMaxHealth;
    carried.selectedItem = saved.selectedItem;
    carried.inventory = saved.inventory;
    carried.ammoLimits = saved.ammoLimits;
    carried.weapon = WeaponOf(saved.currentWeaponIndex);
    carried.lastWeapon = WeaponOf(saved.previousWeaponIndex);
    carried.holsteredWeapon = WeaponOf(saved.holsteredWeaponIndex);
    carried.newWeapon = WeaponOf(saved.pendingWeaponIndex);
    carried.money = saved.money;
    carried.magazine = saved.magazine;
    carried.storyFlags = saved.carriedStoryFlags;
    carried.followerCount = saved.followerCount;
}

static void RestoreClient(PlayerClient& client, const PlayerStateSnapshot& saved) {
    client.viewState.Reset();
    client.ResetForLevel();
    RestorePersistent(client.persistent, saved);
    for (int32_t item = ItemIndex::LeatherCap; item <= ItemIndex::SteelGreaves; ++item)
        client.SetArmour(item, static_cast<float>(saved.inventory[item]));
    client.viewState.viewAngles = saved.viewAngles;
    client.viewState.viewOffset = saved.viewOffset;
    client.viewState.kickAngles = saved.kickAngles;
    client.lookAngles = saved.lookAngles;
    client.nextWeaponThink = saved.nextWeaponThink;
    client.messageTime = saved.messageTime;
    client.talkTime = saved.talkTime;
}

static void RestoreBody(PlayerEntity& player, const PlayerStateSnapshot& saved) {
    player.renderFlags = saved.renderFlags;
    player.health = saved.health;
    player.maxHealth = saved.maxHealth;
    player.deathState = saved.deathState;
    player.position = saved.position;
    player.velocity = saved.velocity;
    player.angularVelocity = saved.angularVelocity;
    player.worldFlags = saved.worldFlags;
    player.damageMode = saved.damageMode;
    player.moveKind = static_cast<MoveKind>(saved.moveKind);
    player.noiseUntil = saved.shotNoiseUntil;
    player.collisionKind = static_cast<CollisionKind>(saved.collisionKind);
    player.contentMask = saved.contentMask;
    player.stateFlags = saved.stateFlags;
    player.liquidLevel = saved.liquidLevel;
    player.liquidKind = saved.liquidKind;
    player.storyFlags = saved.storyFlags;
    player.borderCrossedAt = saved.zoneTime;
    player.territorySide = saved.zoneTeam;
}

void GameFlowController::RestorePlayerFromSave(const PlayerStateSnapshot& saved) {
    Game().SetSkill(loadingSave->skill);
    PlayerClient& client = player->Client();
    RestoreClient(client, saved);
    RestoreBody(*player, saved);
    if (loadingSave->summary.kind >= SaveSummary::CurrentKind) {
        client.lastAnswer.answer = static_cast<TalkAnswer>(saved.answer);
        client.lastAnswer.time = saved.answerTime;
        client.viewState.strikeCount = saved.strikeCount;
    }
    Objectives().masks = saved.objectives;
    Objectives().RestorePopups();
    PlayerPersistent& carried = client.persistent;
    if (carried.holsteredWeapon) {
        const bool isAtInn = loadingSave->mapName.starts_with(InnMapPrefix); // where he gets it back at the door
        if (!isAtInn) carried.weapon = nullptr;                              // he was just putting it away
    } else if (carried.weapon) {
        carried.newWeapon = carried.weapon;
        Weapons().ChangeWeapon(*player);
    }
}

void GameFlowController::RestorePlayerLinks(const PlayerStateSnapshot& saved) {
    player->territory = World().GetEntity(saved.zoneSlot);
    if (loadingSave->summary.kind >= SaveSummary::CurrentKind)
        player->Client().lastAnswer.askedBy = World().GetEntity(saved.askedBySlot);
}
