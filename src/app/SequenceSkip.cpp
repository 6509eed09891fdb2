/*
 * Skips the scripted sequence that the player is in once the HUD's hold progress reaches 1;
 * without a sequence nothing happens.
 */
#include "app/MainController.h"
#include "entities/PlayerClient.h"
#include "hud/HudController.h"
#include "player/PlayerEntity.h"
#include "story/sequences/ScriptedSequence.h"

void MainController::SkipSequence(PlayerEntity& player) {
    auto* sequence = static_cast<ScriptedSequence*>(player.Client().sequenceEntity.Get());
    if (sequence && HudWidgets().GetHoldProgress() >= 1) sequence->Skip();
}
