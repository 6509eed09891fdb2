/*
 * Ties the lifetime of the services to one object and makes the applied settings reachable through
 * The<const SettingsRecord>(). Construction publishes that pointer once the members exist, and
 * destruction drops the game first, while they all still stand.
 */
#include "game/GameServices.h"

#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "audio/SoundSystem.h"
#include "audio/VoiceLineBank.h"
#include "characters/decisions/EntityPairTable.h"
#include "characters/decisions/MonsterAi.h"
#include "characters/decisions/MonsterReactions.h"
#include "characters/navigation/NavigationGraph.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "input/InputManager.h"
#include "objects/story/StoryScripts.h"
#include "persistence/ProfileRecord.h"
#include "persistence/SaveFileManager.h"
#include "persistence/SettingsManager.h"
#include "player/PlayerCommands.h"
#include "player/PlayerMove.h"
#include "render/effects/EffectsManager.h"
#include "render/lights/Lighting.h"
#include "render/post/BlurEffect.h"
#include "render/WorldRenderer.h"
#include "services/Achievements.h"
#include "services/CollectibleMask.h"
#include "services/ObjectiveTracker.h"
#include "ui/HudController.h"
#include "ui/HudStatus.h"
#include "ui/UiRoot.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/HitPartPool.h"

// The collision world is dereferenced while the members are being built, so it has to be declared
// before playerMove.
GameServices::GameServices(MapUnitTable units) : playerMove(*collision), flow(std::move(units)) {
    // Points into the settings and owns nothing: changes made to the applied record are seen at
    // once.
    service<const SettingsRecord> = &settings->applied;
}
GameServices::~GameServices() {
    flow->DropGame(); // entities leave through the services
    // The members are destroyed only after this body, so the pointer is cleared before its record
    // goes.
    service<const SettingsRecord> = nullptr;
}
