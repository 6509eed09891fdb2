/*
 * Reset hands its own name to Unbuilt and changes no field itself.
 */
#include "player/PlayerClient.h"

#include "foundation/Unbuilt.h"

void PlayerViewState::Reset() {
    Unbuilt("PlayerViewState::Reset");
}
