#include "game/SystemsRoot.h"

#include "audio/SoundSystem.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "player/PlayerMove.h"
#include "services/Achievements.h"
#include "ui/HudController.h"
#include "ui/UiRoot.h"
#include "world/collision/CollisionWorld.h"

SystemsRoot::SystemsRoot(MapUnitTable units)
    : achievements(std::make_unique<Achievements>()), sound(std::make_unique<SoundSystem>()),
      hud(std::make_unique<HudController>()), ui(std::make_unique<UiRoot>()), game(std::make_unique<GameRoot>()),
      collision(std::make_unique<CollisionWorld>()), playerMove(std::make_unique<PlayerMove>(*collision)),
      flow(std::make_unique<GameFlowController>(std::move(units))) {}
SystemsRoot::~SystemsRoot() = default;
