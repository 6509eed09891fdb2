/*
 * Skips the player's current scripted sequence once the hold progress in the HUD reaches 1;
 * without a sequence nothing happens.
 */
#include "game/MainController.h"
#include "objects/story/ScriptedSequence.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "ui/HudController.h"

void MainController::SkipSequence(PlayerEntity& player) {
    auto* sequence = static_cast<ScriptedSequence*>(player.Client().sequenceEntity.Get());
    if (sequence && HudWidgets().GetHoldProgress() >= 1) sequence->Skip();
}
