#pragma once

#include <cstdint>

// What moves call on each frame, on single ones and when they end.

namespace Decision {
enum Id : int32_t {
    None,
    Stand,
    Idle,
    FaceEnemy,
    Approach,
    Strafe,
    Burn,
    StepFacing,
    Go,
    StepFacingEnemy,
    GoToTarget,
    Stroll,
};
} // namespace Decision

namespace EndAction {
enum Id : int32_t {
    None, // the move plays again
    Resume,
    Reconsider,
    SettleCorpse,
    Idle,
    RunOrCrouch,
    StandOnGround,
    Follow,
    CrouchRun,
    Run,
    StoryFrame,
    LeaveGoal,
    // Of those with a pistol
    AimSteadily,
    LowerGun,
    StandReady,
    StorySpawn,
};
} // namespace EndAction

namespace FrameAction {
enum Id : int32_t {
    None,
    SayLine,
    Land,
    StoryFrame,
    Follow,
    ShowWeapon,
    // Of gunners
    FireWeapon,
    FireVolley,
    LeaveOrRest,
    Rest,
    FinishShot,
    ReloadSound,
    RepeatFire,
    FireAside,
    LeaveEnemy,
    // Of those with a pistol or a club
    FireLeft,
    FireRight,
    Strike,
    CloseIn,
    TurnWhenNotFacing,
    FaceTarget,
    FireSteppingRight,
    FireSteppingLeft,
};
} // namespace FrameAction
