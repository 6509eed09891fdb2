#pragma once

// The short way to every service of the running game. Include the header of the service you call beside this one.

struct GameRootState;
struct GlobalState;
struct MapDescriptor;
struct ProfileRecord;
class Achievements;
class BlurEffect;
class CollectibleMask;
class CollisionWorld;
class DamageSystem;
class EffectsManager;
class Entity;
class EntityMovement;
class EntityPairTable;
class EntityPhysics;
class EntityWorld;
class GameFlowController;
class GameMath;
class GameRoot;
class HitPartPool;
class HudController;
class HudStatus;
class InputManager;
class ItemTable;
class Lighting;
class ModelCache;
class MonsterAi;
class MonsterReactions;
class NavigationGraph;
class ObjectiveTracker;
class PlayerCommands;
class PlayerMove;
class SettingsManager;
class SoundSystem;
class StoryScripts;
class TextureManager;
class UiRoot;
class VoiceLineBank;
class WeaponSystem;
class WorldRenderer;

GlobalState& Global();
GameRoot& Game();
// The record of the current level. There is one whenever entities run.
MapDescriptor& Level();
bool HasLevel();
// The local player's entity, none in the front end.
Entity* Player();

// Owned by the game root.
WeaponSystem& Weapons();
MonsterAi& Decisions();
MonsterReactions& Reactions();
EntityPairTable& Pairs();
GameMath& Random();
DamageSystem& Damage();
PlayerCommands& Commands();
NavigationGraph& Navigation();
EntityMovement& Movement();
StoryScripts& Story();
VoiceLineBank& VoiceLines();
EntityWorld& World();
EntityPhysics& Physics();
HitPartPool& HitParts();
ItemTable& Items();
HudStatus& Hud();
ObjectiveTracker& Objectives();
CollectibleMask& Collectibles();

// Owned by the systems root beside it.
GameFlowController& Flow();
TextureManager& Textures();
ModelCache& Models();
Lighting& Lights();
WorldRenderer& Renderer();
BlurEffect& Blur();
EffectsManager& Effects();
CollisionWorld& Collision();
PlayerMove& PlayerMovement();
SoundSystem& Sound();
HudController& HudWidgets();
UiRoot& Ui();
Achievements& Awards();
SettingsManager& Settings();
ProfileRecord& Profile();
InputManager& Input();
