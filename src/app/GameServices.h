/*
 * Holds the long-lived services as members of one struct, so that the language itself orders their
 * lifetimes: they are made from state down to flow and destroyed from flow back up to state.
 * Moving a member therefore changes both orders. The service types are only declared here, which
 * spares those who include this header their definitions; the constructor and destructor are
 * written where the types are complete.
 */
#pragma once

#include "foundation/Service.h"

class Achievements;
class BlurEffect;
class CharacterRelations;
class CollisionWorld;
class DamageSystem;
class DataFolderFiles;
struct DecisionMemory;
class EffectsManager;
class EntityPhysics;
class EntityWorld;
class GameFlowController;
struct GameState;
class HitPartPool;
class HudController;
class InputManager;
class KeepsakeTracker;
class Lighting;
// Not a service: the constructor takes it by value and moves it into flow, so whoever calls that
// needs the full definition.
class MapGroupTable;
class ModelCache;
class NavigationGraph;
class ObjectiveTracker;
struct PictureRandomNumbers;
class PlayerCommands;
class PlayerMove;
struct ProfileRecord;
class RandomNumbers;
class SettingsManager;
class ShotSystem;
class SoundSystem;
class StoryProgress;
class TextureManager;
class UiRoot;
class VoiceLineBank;
class WorldRenderer;

// Owns whatever lives for the whole run. It stands in the order of its making: each may use those above it.
struct GameServices {
    explicit GameServices(MapGroupTable groups);
    ~GameServices();

    // The const fixes the handle, not what it holds: MainController takes a plain GameState
    // reference from this one.
    const Service<GameState> state;
    const Service<DataFolderFiles> dataFolder;
    const Service<SettingsManager> settings;
    const Service<InputManager> input;
    const Service<ProfileRecord> profile;
    const Service<Achievements> achievements;
    const Service<SoundSystem> sound;
    const Service<HudController> hud;
    const Service<UiRoot> ui;
    const Service<ShotSystem> shots;
    const Service<DecisionMemory> decisionMemory;
    const Service<CharacterRelations> relations;
    const Service<RandomNumbers> random;
    const Service<DamageSystem> damage;
    const Service<PlayerCommands> commands;
    const Service<NavigationGraph> navigation;
    const Service<StoryProgress> story;
    const Service<VoiceLineBank> voiceLines;
    const Service<EntityWorld> world;
    const Service<EntityPhysics> physics;
    const Service<HitPartPool> hitParts;
    const Service<ObjectiveTracker> objectives;
    const Service<KeepsakeTracker> keepsakes;
    const Service<PictureRandomNumbers> pictureRandom;
    const Service<TextureManager> textures;
    const Service<ModelCache> models;
    const Service<Lighting> lights;
    const Service<WorldRenderer> renderer;
    const Service<BlurEffect> blur;
    const Service<EffectsManager> effects;
    // Must stay above playerMove, whose initializer dereferences it; the other way round it would
    // be used before it exists.
    const Service<CollisionWorld> collision;
    const Service<PlayerMove> playerMove;
    // Made last and destroyed first, so the other services are still there while it goes.
    const Service<GameFlowController> flow;
};
