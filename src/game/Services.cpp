#include "game/Services.h"

#include "foundation/Log.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "game/GlobalState.h"
#include "game/MapHolder.h"
#include "game/SystemsRoot.h"
#include "player/PlayerEntity.h"

#include <cstdlib>

// Stands for services that aren't made yet.
template <class Service> static Service& NotMadeYet(const char* name) {
    LogError("there is no {} yet", name);
    std::abort();
}

GlobalState& Global() {
    return *GlobalState::current;
}
static SystemsRoot& Systems() {
    return *Global().systemsRoot;
}
GameRoot& Game() {
    return *Systems().game;
}
MapDescriptor& Level() {
    return Game().GetLevel()->descriptor;
}
bool HasLevel() {
    return Game().GetLevel() != nullptr;
}
Entity* Player() {
    return Flow().GetPlayer();
}

WeaponSystem& Weapons() {
    return *Game().weapons;
}
MonsterAi& Decisions() {
    return NotMadeYet<MonsterAi>("MonsterAi");
}
MonsterReactions& Reactions() {
    return NotMadeYet<MonsterReactions>("MonsterReactions");
}
EntityPairTable& Pairs() {
    return NotMadeYet<EntityPairTable>("EntityPairTable");
}
GameMath& Random() {
    return *Game().gameMath;
}
DamageSystem& Damage() {
    return *Game().damage;
}
PlayerCommands& Commands() {
    return *Game().commands;
}
NavigationGraph& Navigation() {
    return NotMadeYet<NavigationGraph>("NavigationGraph");
}
EntityMovement& Movement() {
    return *Game().movement;
}
StoryScripts& Story() {
    return NotMadeYet<StoryScripts>("StoryScripts");
}
VoiceLineBank& VoiceLines() {
    return NotMadeYet<VoiceLineBank>("VoiceLineBank");
}
EntityWorld& World() {
    return NotMadeYet<EntityWorld>("EntityWorld");
}
EntityPhysics& Physics() {
    return *Game().physics;
}
HitPartPool& HitParts() {
    return *Game().hitParts;
}
ItemTable& Items() {
    return *Game().items;
}
HudStatus& Hud() {
    return *Game().hudStatus;
}
ObjectiveTracker& Objectives() {
    return *Game().objectives;
}
CollectibleMask& Collectibles() {
    return *Game().collectibles;
}

GameFlowController& Flow() {
    return *Systems().flow;
}
TextureManager& Textures() {
    return NotMadeYet<TextureManager>("TextureManager");
}
ModelCache& Models() {
    return NotMadeYet<ModelCache>("ModelCache");
}
Lighting& Lights() {
    return NotMadeYet<Lighting>("Lighting");
}
WorldRenderer& Renderer() {
    return NotMadeYet<WorldRenderer>("WorldRenderer");
}
BlurEffect& Blur() {
    return NotMadeYet<BlurEffect>("BlurEffect");
}
EffectsManager& Effects() {
    return NotMadeYet<EffectsManager>("EffectsManager");
}
CollisionWorld& Collision() {
    return *Systems().collision;
}
PlayerMove& PlayerMovement() {
    return *Systems().playerMove;
}
SoundSystem& Sound() {
    return *Systems().sound;
}
HudController& HudWidgets() {
    return *Systems().hud;
}
UiRoot& Ui() {
    return *Systems().ui;
}
Achievements& Awards() {
    return *Systems().achievements;
}
SettingsManager& Settings() {
    return *Global().settings;
}
ProfileRecord& Profile() {
    return *Global().profile;
}
InputManager& Input() {
    return *Global().input;
}
