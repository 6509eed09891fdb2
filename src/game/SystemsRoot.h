#pragma once

#include <memory>

class Achievements;
class BlurEffect;
class CollisionWorld;
class EffectsManager;
class GameFlowController;
class GameRoot;
class HudController;
class Lighting;
class MapUnitTable;
class ModelCache;
class PlayerMove;
class SoundSystem;
class TextureManager;
class UiRoot;
class WorldRenderer;

// Owns the systems that live for the whole run. They stand in the order of their making: each may use those above it.
struct SystemsRoot {
    explicit SystemsRoot(MapUnitTable units);
    ~SystemsRoot();

    const std::unique_ptr<Achievements> achievements;
    const std::unique_ptr<SoundSystem> sound;
    const std::unique_ptr<HudController> hud;
    const std::unique_ptr<UiRoot> ui;
    const std::unique_ptr<GameRoot> game;
    const std::unique_ptr<TextureManager> textures;
    const std::unique_ptr<ModelCache> models;
    const std::unique_ptr<Lighting> lighting;
    const std::unique_ptr<WorldRenderer> renderer;
    const std::unique_ptr<BlurEffect> blur;
    const std::unique_ptr<EffectsManager> effects;
    const std::unique_ptr<CollisionWorld> collision;
    const std::unique_ptr<PlayerMove> playerMove;
    const std::unique_ptr<GameFlowController> flow;
};
