#include "game/GlobalState.h"

#include "game/SystemsRoot.h"
#include "input/InputManager.h"
#include "persistence/ProfileRecord.h"
#include "persistence/SaveFileManager.h"
#include "persistence/SettingsManager.h"

GlobalState::GlobalState() {
    current = this;
}
GlobalState::~GlobalState() {
    systemsRoot.reset(); // its members still reach for the rest
    current = nullptr;
}
