#include "foundation/Unbuilt.h"
#include "game/MainController.h"
#include "game/Services.h"
#include "ui/HudController.h"

void MainController::SkipSequence(PlayerEntity&) {
    if (HudWidgets().GetHoldProgress() >= 1) Unbuilt("MainController::SkipSequence");
}
