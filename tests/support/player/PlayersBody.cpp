/*
 * Answers questions about the local player from his entity, his record and the state of the game,
 * and keeps nothing itself.
 */
#include "support/player/PlayersBody.h"

#include "combat/items/ItemTable.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"

// The pointer isn't checked, so there must be a player before this is called.
PlayerEntity& PlayersBody() {
    return *LocalPlayer();
}

bool IsInPlay() {
    return IsPlaying() && !IsFilmRunning();
}

bool IsHardGame() {
    return Game().skill >= GameState::HardSkill;
}

int32_t RoundsFor(const ItemDef& gun) {
    const PlayerBelongings& carried = PlayersBody().Record().carried;
    // With 5 in the magazine and 20 of its ammunition carried, 25.
    return carried.magazine[gun.magazineSlot] + carried.inventory[gun.ammunition];
}

float PlayersArmour() {
    const PlayerRecord& record = PlayersBody().Record();
    return static_cast<float>(record.HeadArmourTotal() + record.TorsoArmourTotal() + record.LegArmourTotal());
}

bool HoldsLauncher() {
    const ItemDef* weapon = PlayersBody().Record().carried.weapon;
    return weapon && (weapon->index == ItemIndex::GrenadeLauncher || weapon->index == ItemIndex::RocketLauncher);
}
