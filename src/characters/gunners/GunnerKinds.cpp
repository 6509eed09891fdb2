#include "characters/armed/MoveTables.h"
#include "characters/gunners/GunnerKind.h"
#include "entities/Kinds.h"
#include "entities/Sides.h"

// The attacks stand in the order of GunnerArm.

namespace {

constexpr int32_t Gestures[] = {9, 10, 11, 12, 13, 14, 15};

constexpr int32_t GuardShotgunGestures[] = {84, 85, 86, 87, 88, 89, 90};
constexpr DeathFall GuardFalls[] = {{25, 6, 9}, {26, 5, 9}, {27, 9, 20}, {28, 6, 8}};
constexpr DeathFall GuardCrouchedFalls[] = {{39, 6, 9}};

constexpr DeathFall SoldierFalls[] = {{25, 6, 15}, {26, 6, 10}, {27, 8, 0}, {28, 7, 16}};
constexpr DeathFall SoldierCrouchedFalls[] = {{43, 10, 14}, {44, 5, 7}};

constexpr int32_t TrooperGestures[] = {9, 10, 11, 12, 13, 13};
constexpr int32_t TrooperShotgunGestures[] = {81, 82, 83, 84, 85, 85, 87, 87, 88, 88};
constexpr DeathFall TrooperFalls[] = {{23, 5, 12}, {24, 6, 10}, {25, 4, 9}, {26, 7, 13}};
constexpr DeathFall TrooperCrouchedFalls[] = {{38, 7, 0}, {39, 14, 0}};

} // namespace

const GunnerKind GuardKind{
    .character = {.kind = Kinds::Guard,
                  .bodyKind = BodyKind::FirstVoice,
                  .moves = GuardMoves,
                  .roleMoves = {1, 38, 64, 51, 29, 24, 36, 37, 78, 81, 82, 83, 79, 42, 43, 40, 41},
                  .dodge = {.crouched = 79, .stepRight = 42, .stepLeft = 43, .walk = 78, .walkBack = 82},
                  .burningMove = 65,
                  .gestures = Gestures,
                  .painMoves = {.crouched = {31, 32, 33},
                                .torso = {17, 16, 17, 16},
                                .front = {22, 22},
                                .behind = {23, 23},
                                .left = {21, 21},
                                .right = {20, 20},
                                .anywhere = 19},
                  .usualFall = {27, 9, 20},
                  .falls = GuardFalls,
                  .crouchedFalls = GuardCrouchedFalls,
                  .headVariants = {1, 3},
                  .wearsThings = true},
    .attacks = {{{2, 66, 67, 45, 53},
                 {7, 76, 77, 50, 63},
                 {3, 46, 46, 46, 55},
                 {4, 70, 71, 47, 57},
                 {6, 74, 75, 49, 61},
                 {5, 72, 73, 48, 59}}},
    .crouchedAttack = 34,
    .backingAttack = 54,
    .leaving = 93,
    .resting = 96,
    .stretching = 15,
    .stretchesWith = GunnerArm::RapidGun,
    .firesInFours = false,
    .strollingWalk = 80,
    .shotgunStand = 84,
    .shotgunGestures = GuardShotgunGestures,
};

const GunnerKind SoldierKind{
    .character =
        {.kind = Kinds::Soldier,
         .bodyKind = BodyKind::FirstVoice,
         .moves = SoldierMoves,
         .roleMoves = {1, 42, 69, 56, 33, 24, 40, 41, 83, 86, 87, 88, 84, 47, 48, 45, 46},
         .dodge =
             {.crouched = 84, .stepRight = 47, .stepLeft = 48, .walk = 83, .walkBack = 87, .run = 86, .runBack = 88},
         .burningMove = 70,
         .gestures = Gestures,
         .painMoves = {.crouched = {35, 36, 37},
                       .torso = {17, 16, 17, 16},
                       .front = {22, 22},
                       .behind = {23, 23},
                       .left = {21, 21},
                       .right = {20, 20},
                       .anywhere = 19},
         .usualFall = {27, 8, 0},
         .falls = SoldierFalls,
         .crouchedFalls = SoldierCrouchedFalls},
    .attacks = {{{2, 71, 72, 50, 58},
                 {7, 82, 81, 55, 68},
                 {3, 51, 51, 51, 60},
                 {4, 75, 76, 52, 62},
                 {6, 79, 80, 54, 66},
                 {5, 77, 78, 53, 64}}},
    .crouchedAttack = 38,
    .backingAttack = 59,
    .leaving = 91,
    .resting = 94,
    .stretching = 15,
    .stretchesWith = GunnerArm::RapidGun,
    .firesInFours = false,
    .strollingWalk = 85,
    .shotgunStand = 0,
    .shotgunGestures = {},
};

const GunnerKind TrooperKind{
    .character = {.kind = Kinds::Trooper,
                  .bodyKind = BodyKind::SecondVoice,
                  .moves = TrooperMoves,
                  .roleMoves = {1, 37, 63, 50, 28, 22, 35, 36, 75, 78, 79, 0, 76, 42, 75, 40, 41},
                  .dodge = {.crouched = 76, .stepRight = 42, .stepLeft = 75, .walk = 75, .walkBack = 79},
                  .burningMove = 64,
                  .gestures = TrooperGestures,
                  .painMoves = {.crouched = {30, 31, 32},
                                .torso = {15, 14, 15, 14},
                                .front = {20, 20},
                                .behind = {21, 21},
                                .left = {19, 19},
                                .right = {18, 18},
                                .anywhere = 17},
                  .usualFall = {25, 4, 9},
                  .falls = TrooperFalls,
                  .crouchedFalls = TrooperCrouchedFalls,
                  .headVariants = {1, 2}},
    .attacks = {{{2, 65, 66, 44, 52},
                 {7, 73, 74, 49, 62},
                 {3, 45, 45, 45, 54},
                 {4, 67, 68, 46, 56},
                 {6, 71, 72, 48, 60},
                 {5, 69, 70, 47, 58}}},
    .crouchedAttack = 33,
    .backingAttack = 53,
    .leaving = 91,
    .resting = 94,
    .stretching = 13,
    .stretchesWith = GunnerArm::Flamethrower,
    .firesInFours = true,
    .strollingWalk = 77,
    .shotgunStand = 81,
    .shotgunGestures = TrooperShotgunGestures,
};
