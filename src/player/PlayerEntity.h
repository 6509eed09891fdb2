#pragma once

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerMoveState.h"
#include "foundation/GameMath.h"

#include <memory>

class SoundInstance;
struct BodyPose;
struct PlayerCommandState;

// The running animation of the player's body, and what it was chosen for.
struct PlayerAnimation {
    int32_t end = 0;      // its last frame
    int32_t priority = 0; // BodyAnimation
    int32_t stance = 0;   // BodyStance
    int32_t forward = 0;  // -2 to 2: back or forward, 2 when running
    int32_t sideways = 0;
    float stepHeight = 0; // where he last took a rung of a ladder
    bool isCrouched = false;
    bool isReversed = false; // plays backwards
};

// The player, always in slot 1.
class PlayerEntity : public PlayerCharacter {
public:
    PlayerEntity();

    void ResetForNewGame();
    // Each time the player has been placed into a level.
    void BeginLevel();
    // Shows the world from where he is now, as if he had always been there.
    void BeginView();

    void RunCommand(const UserCommand& command);
    // Once a step (PlayerTrigger.cpp).
    void StepWeapon();
    // At the end of every step: what the player sees, hears and feels of it.
    void UpdateView();

    void Die(const Hit& hit) override;
    // He falls too deep, or burns with too little health left. A save of that would be worth nothing.
    bool IsAboutToDie() const;

private:
    // For which the view is shaken.
    static constexpr float DamageKickDuration = 0.5f, LandingDuration = 0.3f;
    static constexpr int32_t FirstDrowningDamage = 2;

    // RunCommand
    bool IsHeldByLevel();
    PlayerMoveType ChooseMoveType() const;
    void TakeOver(const PlayerCommandState& moved);
    void PushPast(Character& actor, const UserCommand& command);
    void RunTouches(const PlayerCommandState& moved);
    void PushNearbyObject();
    void LatchButtons(int32_t buttons); // PlayerTrigger.cpp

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
    void TakeStepOn(int32_t surfaceKind);
    void UpdateBurning();
    void UpdateLoopSound();
    void UpdateAnimationFrame();

    void CryInPain(bool isBurning);
    void ReelFromHit(float strength);
    void CrossSurface(int32_t before);
    void SplashAtSurface(float& lastSplashTime);
    void Drown();
    void BurnInLiquid();
    bool IsFallingToDeath() const;
    bool IsOverDeadlyVolume() const;
    void ClimbAnimation();
    void StartAnimation(const BodyPose& pose);

    // How a hit tilts the view.
    struct HitKick {
        float roll = 0, pitch = 0;
        float until = 0;
    };
    // How deep the view dips after a fall.
    struct LandingDip {
        float depth = 0;
        float until = 0;
    };
    // The screen's colour after a hit.
    struct HurtFlash {
        Vector3 colour;
        float alpha = 0;
    };
    // How view and weapon go along with his steps.
    struct Bob {
        float speed = 0; // of his walk
        float pace = 0;  // of the swing
        float time = 0;
        int32_t swing = 0;  // counts them: every other one goes to the right
        float fraction = 0; // of this one, 0 to 1 and back
    };
    // What he has felt in this level.
    struct Feelings {
        HitKick hitKick;
        LandingDip landing;
        HurtFlash hurtFlash;
        float nextBurnCryTime = 0;
        float nextDrownTime = 0;
        int32_t drowningDamage = FirstDrowningDamage;    // of the last time
        float lastPlungeTime = 0, lastSurfacingTime = 0; // when the water last splashed over him
        float pushesSince = 0, pushedLast = 0;           // against somebody in his way
    };

    Feelings felt;
    Bob bob;
    std::shared_ptr<SoundInstance> cry; // the last one
    int32_t liquidLevelBefore = LiquidLevel::Dry;
    Vector3 pushedBy;         // lifts and the like in the last step
    float shownEyeHeight = 0; // follows the eyes of a player who crouches or gets up
    Axes view;                // of the look angles, since the start of the running UpdateView
    Vector3 weaponTrail;      // how far the weapon is behind the turning view
    Vector3 trailedAngles;    // the look angles that it has seen last
    PlayerAnimation animation;
    int32_t deathAnimationIndex = 0; // which of the four deaths comes next
    float deathYaw = 0;              // where he looks when he is dead: at his killer
};

// The one who plays here, none in the main menu.
inline PlayerEntity* LocalPlayer() {
    return static_cast<PlayerEntity*>(Player());
}
