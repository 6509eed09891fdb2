#pragma once

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerMoveState.h"
#include "foundation/GameMath.h"

#include <memory>

class SoundInstance;
struct BodyPose;
struct PlayerCommandState;

// The player, always in slot 1.
class PlayerEntity : public PlayerCharacter {
public:
    // Model index of an unharmed player. No model belongs to it: the player never sees himself.
    static constexpr int32_t BodyModelIndex = 394875;

    PlayerEntity();

    void ResetForNewGame();
    // Each time the player has been placed into a level.
    void BeginLevel();
    // Shows the world from where he is now, as if he had always been there.
    void BeginView();

    void RunCommand(const UserCommand& command);
    // At the end of every step: what the player sees, hears and feels of it.
    void UpdateView();

    void Die(const Hit& hit) override;
    // He falls too deep, or burns with too little health left. A save of that would be worth nothing.
    bool IsAboutToDie() const;

private:
    // For which the view is shaken.
    static constexpr float DamageKickDuration = 0.5f, LandingDuration = 0.3f;

    void InitSpawnState();

    // RunCommand
    bool IsHeldByLevel();
    PlayerMoveType ChooseMoveType() const;
    void TakeOver(const PlayerCommandState& moved);
    void PushPast(Character& actor, const UserCommand& command);
    void RunTouches(const PlayerCommandState& moved);
    void PushNearbyObject();
    void LatchButtons(int32_t buttons);

    // Death
    void CountDeath() const;
    void LoseEverything();
    void SetKillerYaw(const Entity* inflictor, const Entity* attacker);
    void StartDeathAnimation();

    // The parts of UpdateView, in their order
    void FeelLiquid();
    void UpdateBob();
    void ApplyFallingDamage();
    void ApplyDamageFeedback();
    void UpdateViewOffset();
    void SwayWeapon();
    void UpdateScreenBlend();
    void UpdateFootstepEvent();
    void UpdateBurning();
    void UpdateLoopSound();
    void UpdateAnimationFrame();

    void CryInPain(bool isOnlyFire);
    void ReelFromHit(float strength);
    void CrossSurface(int32_t before);
    void SplashAtSurface(float& lastSplashTime);
    void Drown();
    void BurnInLiquid();
    bool IsFallingToDeath() const;
    bool IsOverDeadlyVolume() const;
    void ClimbAnimation();
    void StartAnimation(const BodyPose& pose);

    std::shared_ptr<SoundInstance> cry; // the last one
    int32_t deathAnimationIndex = 0;    // which of the four deaths comes next
    Axes view;                          // of the look angles, since the start of the running UpdateView
    float pushedSince = 0;              // since when he pushes against somebody
    float pushedLast = 0;
    Vector3 pushedBy;         // lifts and the like in the last step
    float shownEyeHeight = 0; // follows the eyes of a player who crouches or gets up
    Vector3 weaponTrail;      // how far the weapon is behind the turning view
    Vector3 trailedAngles;    // the look angles that it has seen last
    float xySpeed = 0;        // horizontal
    float bobMove = 0;
    int32_t bobCycle = 0;
    float bobFraction = 0;
    int32_t drowningDamage = 0;                      // of the last time
    float lastPlungeTime = 0, lastSurfacingTime = 0; // level times of the last splashes, going under and coming up
};

// The one who plays here, none in the main menu.
inline PlayerEntity* LocalPlayer() {
    return static_cast<PlayerEntity*>(Player());
}
