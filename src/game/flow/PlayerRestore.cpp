#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapNames.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveGameRoot.h"
#include "player/PlayerEntity.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/EntityWorld.h"

static const ItemDef* WeaponOf(int32_t item) {
    const ItemDef* weapon = ItemTable::Find(item);
    return weapon && weapon->IsWeapon() ? weapon : nullptr;
}

static void RestorePersistent(PlayerBelongings& carried, const PlayerStateSnapshot& saved) {
    carried.Reset();
    carried.health = saved.carriedHealth;
    carried.maxHealth = saved.carriedMaxHealth;
    carried.selectedItem = saved.selectedItem;
    carried.inventory = saved.inventory;
    carried.ammunitionLimits = saved.ammunitionLimits;
    carried.weapon = WeaponOf(saved.currentWeaponIndex);
    carried.lastWeapon = WeaponOf(saved.previousWeaponIndex);
    carried.holsteredWeapon = WeaponOf(saved.holsteredWeaponIndex);
    carried.newWeapon = WeaponOf(saved.pendingWeaponIndex);
    carried.money = saved.money;
    carried.magazine = saved.magazine;
    carried.storyFlags = saved.carriedStoryFlags;
    carried.followerCount = saved.followerCount;
}

static void RestoreClient(PlayerRecord& record, const PlayerStateSnapshot& saved) {
    record.viewState.Reset();
    record.ResetForLevel();
    RestorePersistent(record.carried, saved);
    for (int32_t item = ItemIndex::LeatherCap; item <= ItemIndex::SteelGreaves; ++item)
        record.SetArmour(item, static_cast<float>(saved.inventory[item]));
    record.viewState.viewAngles = saved.viewAngles;
    record.viewState.viewOffset = saved.viewOffset;
    record.viewState.kickAngles = saved.kickAngles;
    record.lookAngles = saved.lookAngles;
    record.nextWeaponThink = saved.nextWeaponThink;
    record.messageTime = saved.messageTime;
    record.talkTime = saved.talkTime;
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
    PlayerRecord& record = player->Record();
    RestoreClient(record, saved);
    RestoreBody(*player, saved);
    if (loadingSave->summary.kind >= SaveSummary::CurrentKind) {
        record.lastAnswer.answer = static_cast<TalkAnswer>(saved.answer);
        record.lastAnswer.time = saved.answerTime;
        record.viewState.strikeCount = saved.strikeCount;
    }
    Objectives().masks = saved.objectives;
    Objectives().RestorePopups();
    PlayerBelongings& carried = record.carried;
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
        player->Record().lastAnswer.askedBy = World().GetEntity(saved.askedBySlot);
}
