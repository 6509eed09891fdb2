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
    // Not by reset(): while the levels go, their entities still reach the other services through this pointer.
    delete systemsRoot.get();
    systemsRoot.release();
    current = nullptr;
}
