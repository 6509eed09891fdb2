#include "combat/weapons/WeaponSystem.h"
#include "entities/GameState.h"
#include "entities/MapNames.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveGameRoot.h"
#include "player/PlayerEntity.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/EntityWorld.h"

void GameFlowController::RestorePlayerFromSave(const PlayerStateSnapshot& saved) {
    Game().SetSkill(loadingSave->skill);
    PlayerRecord& record = player->Record();
    saved.GiveTo(*player);
    if (loadingSave->summary.kind >= SaveSummary::FirstWithAnswers) {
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
    player->territory = World().GetEntity(saved.territorySlot);
    if (loadingSave->summary.kind >= SaveSummary::FirstWithAnswers)
        player->Record().lastAnswer.askedBy = World().GetEntity(saved.askedBySlot);
}
