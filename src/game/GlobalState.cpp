/*
 * Publishes the run's state through the static pointer, and on destruction drops the game first,
 * then the systems, and clears the pointer last, because Global() dereferences it.
 */
#include "game/GlobalState.h"

#include "game/flow/GameFlowController.h"
#include "game/Services.h"
#include "game/SystemsRoot.h"
#include "input/InputManager.h"
#include "persistence/ProfileRecord.h"
#include "persistence/SaveFileManager.h"
#include "persistence/SettingsManager.h"

GlobalState::GlobalState() {
    current = this;
}
GlobalState::~GlobalState() {
    if (systemsRoot) Flow().DropGame(); // entities leave through the services
    systemsRoot.reset();
    current = nullptr;
}
