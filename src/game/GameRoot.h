#pragma once

#include <cstdint>
#include <memory>

class CollectibleMask;
class DamageSystem;
class Entity;
class EntityMovement;
class EntityPairTable;
class EntityPhysics;
class EntityWorld;
class GameMath;
class HitPartPool;
class HudStatus;
class ItemTable;
class MonsterAi;
class MonsterReactions;
class NavigationGraph;
class ObjectiveTracker;
class PlayerCommands;
class PlayerEntity;
class StoryScripts;
class VoiceLineBank;
class WeaponSystem;
struct MapHolder;

// What belongs to the game in progress but to no map.
struct GameRootState {
    int32_t scriptChoice = -1;
    int32_t carriedValue = 0;      // progress bits; saved
    bool levelExitPending = false; // an exit was used: the next step does nothing but end the level
};

// The root of the game: its services, the current level and the skill. One for the whole run.
class GameRoot {
public:
    static constexpr float StepSeconds = 0.016666668f;
    static constexpr int32_t HardSkill = 3;    // from here on hits stagger nobody, and no part of the body is weaker
    static constexpr int32_t HighestSkill = 5; // at which the HUD helps with nothing

    GameRoot();
    ~GameRoot();

    GameRootState state;
    Entity* currentEntity = nullptr; // whom the step runs at the moment; a mover that starts itself starts at once

    const std::unique_ptr<WeaponSystem> weapons;
    const std::unique_ptr<MonsterAi> monsterAi;
    const std::unique_ptr<MonsterReactions> monsterReactions;
    const std::unique_ptr<EntityPairTable> pairTable;
    const std::unique_ptr<GameMath> gameMath;
    const std::unique_ptr<DamageSystem> damage;
    const std::unique_ptr<PlayerCommands> commands;
    const std::unique_ptr<NavigationGraph> navigation;
    const std::unique_ptr<EntityMovement> movement;
    const std::unique_ptr<StoryScripts> story;
    const std::unique_ptr<VoiceLineBank> voiceLines;
    const std::unique_ptr<EntityWorld> entityWorld;
    const std::unique_ptr<EntityPhysics> physics;
    const std::unique_ptr<HitPartPool> hitParts;
    const std::unique_ptr<ItemTable> items;
    const std::unique_ptr<HudStatus> hudStatus;
    const std::unique_ptr<ObjectiveTracker> objectives;
    const std::unique_ptr<CollectibleMask> collectibles;

    // None in the front end and while maps change.
    MapHolder* GetLevel() const { return level; }
    void SetLevel(MapHolder* newLevel);

    int32_t GetSkill() const { return skill; }
    void SetSkill(int32_t newSkill);
    // The classic rules, as the player has them set.
    bool GetGameplayOptionFlag() const;

    // One fixed step of the current level.
    void Tick();

private:
    void StepEntity(Entity& entity);
    void BeginSnapshot(Entity& entity);
    void Burn(Entity& entity);
    void DripBlood(Entity& entity);
    void RegainHealth(Entity& entity);
    void CheckStandingOn(Entity& entity);
    void KeepPlayerGrounded(Entity& player);
    void SampleLights(Entity& entity);
    void FinishSnapshot(Entity& entity);
    void BeginPlayerFrame(PlayerEntity& player);
    void ReloadAfterDeath(PlayerEntity& player);
    void EndFrameUpdate();
    void FinishLevelExit();

    MapHolder* level = nullptr;
    int32_t skill = 2;
};
