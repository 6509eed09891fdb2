/*
 * Makes the long-lived systems in one go and destroys them in reverse, the flow first and the
 * achievements last. The order of the members in the header decides this, not the order of the
 * list here, so a new dependency must be settled there.
 */
#include "game/SystemsRoot.h"

#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "audio/SoundSystem.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "player/PlayerMove.h"
#include "render/effects/EffectsManager.h"
#include "render/lights/Lighting.h"
#include "render/post/BlurEffect.h"
#include "render/WorldRenderer.h"
#include "services/Achievements.h"
#include "ui/HudController.h"
#include "ui/UiRoot.h"
#include "world/collision/CollisionWorld.h"

// The player movement is built on *collision, so the collision world must already exist by then.
// The unit table is moved into the flow and is empty-handed to no other system.
SystemsRoot::SystemsRoot(MapUnitTable units)
    : achievements(std::make_unique<Achievements>()), sound(std::make_unique<SoundSystem>()),
      hud(std::make_unique<HudController>()), ui(std::make_unique<UiRoot>()), game(std::make_unique<GameRoot>()),
      textures(std::make_unique<TextureManager>()), models(std::make_unique<ModelCache>()),
      lighting(std::make_unique<Lighting>()), renderer(std::make_unique<WorldRenderer>()),
      blur(std::make_unique<BlurEffect>()), effects(std::make_unique<EffectsManager>()),
      collision(std::make_unique<CollisionWorld>()), playerMove(std::make_unique<PlayerMove>(*collision)),
      flow(std::make_unique<GameFlowController>(std::move(units))) {}
SystemsRoot::~SystemsRoot() = default;
