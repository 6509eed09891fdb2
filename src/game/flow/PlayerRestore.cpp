/*
 * Gives the player back what a save holds, in two steps that both read loadingSave.
 * RestorePlayerFromSave sets what needs no other entity, such as skill, belongings, objectives and
 * weapon. RestorePlayerLinks turns saved slot numbers into entities and collects his followers'
 * orders, so it needs the level's entities back in their slots.
 */
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/MapNames.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SaveGameRoot.h"
#include "player/PlayerEntity.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

void GameFlowController::RestorePlayerFromSave(const PlayerStateSnapshot& saved) {
    Game().SetSkill(loadingSave->skill);
    PlayerRecord& record = player->Record();
    saved.GiveTo(*player);
    // Saves of earlier kinds carry no answers, so the record keeps what it has.
    if (loadingSave->summary.kind >= SaveSummary::FirstWithAnswers) {
        record.lastAnswer.answer = static_cast<TalkAnswer>(saved.answer);
        record.lastAnswer.time = saved.answerTime;
        record.viewState.strikeCount = saved.strikeCount;
    }
    Objectives().masks = saved.objectives;
    Objectives().RestorePopups();
    Keepsakes().foundMask = saved.keepsakes;
    PlayerBelongings& carried = record.carried;
    if (carried.holsteredWeapon) {
        const bool isAtInn = loadingSave->mapName.starts_with(InnMapPrefix); // where he gets it back at the door
        if (!isAtInn) carried.weapon = nullptr;                              // he was just putting it away
    } else if (carried.weapon) {
        // GiveTo has only set the field; the weapon is requested once more so that
        // HoldRequestedWeapon takes it up.
        carried.requestedWeapon = carried.weapon;
        HoldRequestedWeapon(*player);
    }
}

void GameFlowController::RestorePlayerLinks(const PlayerStateSnapshot& saved) {
    Relations().ForEachParticipant([&](const Character& follower) { // an order that waits until he points somewhere
        if (!Follows(follower, *player)) return;
        // One follower with an order is enough, and the player's own flags are not cleared.
        player->orders.isForStory |= follower.orders.isForStory;
        player->orders.isToAttack |= follower.orders.isToAttack;
    });
    player->territory.border = World().GetEntity(saved.territorySlot);
    if (loadingSave->summary.kind >= SaveSummary::FirstWithAnswers)
        player->Record().lastAnswer.askedBy = World().GetEntity(saved.askedBySlot);
}
