/*
 * Links the services to each other at the start and takes them apart at the end. The constructor
 * gives collision to playerMove and the map groups to flow, then publishes parts of the settings
 * and the story through global pointers. The destructor first ends what still runs, then clears
 * those pointers, and only then do the members themselves go.
 */
#include "app/GameServices.h"

#include "assets/DataFolderFiles.h"
#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "characters/decisions/DecisionMemory.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/HitPartPool.h"
#include "combat/shots/ShotSystem.h"
#include "engine/Routine.h"
#include "entities/GameState.h"
#include "entities/ProfileRecord.h"
#include "foundation/RandomNumbers.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/SettingsManager.h"
#include "hud/HudController.h"
#include "input/InputManager.h"
#include "menus/UiRoot.h"
#include "player/PlayerCommands.h"
#include "player/PlayerMove.h"
#include "render/effects/EffectsManager.h"
#include "render/post/BlurEffect.h"
#include "render/WorldRenderer.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryProgress.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityPhysics.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

GameServices::GameServices(MapGroupTable groups) : playerMove(*collision), flow(std::move(groups)) {
    // These pointers lead into the applied settings themselves, not to copies, so a change made
    // there in place is seen through them at once.
    service<const DisplaySettings> = &settings->applied.display;
    service<const ControlSettings> = &settings->applied.controls;
    service<const GeneralSettings> = &settings->applied.general;
    service<const FightSettings> = &settings->applied.general.fights;
    service<Storyteller> = &*story;
}
GameServices::~GameServices() {
    // Routines and entities leave through the services.
    engine::Routines().StopAll();
    // Has to happen in this body: afterwards the members are destroyed in reverse order, flow
    // first and state last, and whatever leaves the game later could miss a service that is
    // already gone.
    flow->DropGame();
    service<Storyteller> = nullptr;
    service<const FightSettings> = nullptr;
    service<const GeneralSettings> = nullptr;
    service<const ControlSettings> = nullptr;
    service<const DisplaySettings> = nullptr;
}
