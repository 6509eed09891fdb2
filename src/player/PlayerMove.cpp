#include "player/PlayerMove.h"

#include "foundation/Unbuilt.h"

void PlayerMove::Run(PlayerCommandState&, Entity&) {
    Unbuilt("PlayerMove::Run");
}
