#include "foundation/Unbuilt.h"
#include "game/GameRoot.h"

void GameRoot::Tick(float) {
    Unbuilt("GameRoot::Tick");
}
