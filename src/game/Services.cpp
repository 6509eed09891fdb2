/*
 * Resolves each service anew on every call, by following pointers from the current GlobalState to
 * the systems root and from there to the game root. Nothing is cached here, so a replaced owner is
 * seen at once. The references are made without null checks, so the owners must exist before a
 * service is called.
 */
#include "game/Services.h"

#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "game/GlobalState.h"
#include "game/MapHolder.h"
#include "game/SystemsRoot.h"
#include "player/PlayerEntity.h"

GlobalState& Global() {
    return *GlobalState::current;
}
// Closed as soon as GlobalState resets the root: unique_ptr clears itself before it deletes, so
// destructors of the systems cannot come this way.
static SystemsRoot& Systems() {
    return *Global().systemsRoot;
}
GameRoot& Game() {
    return *Systems().game;
}
// Needs a loaded level; ask HasLevel() first where there may be none.
MapDescriptor& Level() {
    return Game().GetLevel()->descriptor;
}
bool HasLevel() {
    return Game().GetLevel() != nullptr;
}
// Hands on the pointer as the flow gives it, so callers must test it for null.
Entity* Player() {
    return Flow().GetPlayer();
}

WeaponSystem& Weapons() {
    return *Game().weapons;
}
MonsterAi& Decisions() {
    return *Game().monsterAi;
}
MonsterReactions& Reactions() {
    return *Game().monsterReactions;
}
EntityPairTable& Pairs() {
    return *Game().pairTable;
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
    return *Game().navigation;
}
EntityMovement& Movement() {
    return *Game().movement;
}
StoryScripts& Story() {
    return *Game().story;
}
VoiceLineBank& VoiceLines() {
    return *Game().voiceLines;
}
EntityWorld& World() {
    return *Game().entityWorld;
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
    return *Systems().textures;
}
ModelCache& Models() {
    return *Systems().models;
}
Lighting& Lights() {
    return *Systems().lighting;
}
WorldRenderer& Renderer() {
    return *Systems().renderer;
}
BlurEffect& Blur() {
    return *Systems().blur;
}
EffectsManager& Effects() {
    return *Systems().effects;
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
// Settings, profile and input hang on GlobalState itself, so these three work without a systems
// root.
SettingsManager& Settings() {
    return *Global().settings;
}
ProfileRecord& Profile() {
    return *Global().profile;
}
InputManager& Input() {
    return *Global().input;
}
