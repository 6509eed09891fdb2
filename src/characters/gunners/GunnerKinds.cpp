/*
 * Holds the constant data that makes three kinds of gunner out of the same code: which move plays
 * for each role, weapon, pain and fall, and a few habits. VariantGunner reads it, for instance
 * firesInFours when the heavy gun fires. A move number has meaning only within its own kind: 25 is
 * the first fall of the guard but the third of the trooper. None of the three sets reload, so it
 * is 0, and that is the move LoadIfEmpty starts.
 */
#include "characters/armed/MoveTables.h"
#include "characters/gunners/GunnerKind.h"
#include "entities/Kinds.h"
#include "entities/Sides.h"

// The attacks stand in the order of GunnerArm.

namespace {

// Shared by guard and soldier, so a change here reaches both; their moves 9 to 15 have to stay
// gestures. The last, 15, is also what both use for stretching.
constexpr int32_t Gestures[] = {9, 10, 11, 12, 13, 14, 15};

// Begins with 84, the move the guard also uses to stand with a shotgun. The array must outlive the
// kind, which keeps only a span of it; at namespace scope it lasts as long as the program.
constexpr int32_t GuardShotgunGestures[] = {84, 85, 86, 87, 88, 89, 90};
// The third entry is repeated as the guard's usualFall, so its move and both impacts have to be
// changed in the two places together.
constexpr DeathFall GuardFalls[] = {{.move = 25, .firstImpact = 6, .secondImpact = 9},
                                    {.move = 26, .firstImpact = 5, .secondImpact = 9},
                                    {.move = 27, .firstImpact = 9, .secondImpact = 20},
                                    {.move = 28, .firstImpact = 6, .secondImpact = 8}};
// A list of one, so a crouched guard has a single fall to choose from.
constexpr DeathFall GuardCrouchedFalls[] = {{.move = 39, .firstImpact = 6, .secondImpact = 9}};

// The impacts belong to the single move and can't be carried over from another kind: move 27 has 8
// and 0 here, but 9 and 20 for the guard. The third entry is also the soldier's usualFall.
constexpr DeathFall SoldierFalls[] = {{.move = 25, .firstImpact = 6, .secondImpact = 15},
                                      {.move = 26, .firstImpact = 6, .secondImpact = 10},
                                      {.move = 27, .firstImpact = 8, .secondImpact = 0},
                                      {.move = 28, .firstImpact = 7, .secondImpact = 16}};
// Their numbers, 43 and 44, lie right after the soldier's crouched stand, 42.
constexpr DeathFall SoldierCrouchedFalls[] = {{.move = 43, .firstImpact = 10, .secondImpact = 14},
                                              {.move = 44, .firstImpact = 5, .secondImpact = 7}};

// 13 stands here twice on purpose of weight: in an even draw from the six entries it comes up two
// times in six, each other gesture once.
constexpr int32_t TrooperGestures[] = {9, 10, 11, 12, 13, 13};
// Ten entries for seven moves. In an even draw 85, 87 and 88 come up twice as often as 81 to 84.
// Move 86 isn't among them, so the list can't be replaced by a range.
constexpr int32_t TrooperShotgunGestures[] = {81, 82, 83, 84, 85, 85, 87, 87, 88, 88};
// As with the other kinds, the third entry, move 25 with impacts 4 and 9, is written out again as
// usualFall.
constexpr DeathFall TrooperFalls[] = {{.move = 23, .firstImpact = 5, .secondImpact = 12},
                                      {.move = 24, .firstImpact = 6, .secondImpact = 10},
                                      {.move = 25, .firstImpact = 4, .secondImpact = 9},
                                      {.move = 26, .firstImpact = 7, .secondImpact = 13}};
// Both have 0 as second impact, unlike the crouched falls of guard and soldier.
constexpr DeathFall TrooperCrouchedFalls[] = {{.move = 38, .firstImpact = 7, .secondImpact = 0},
                                              {.move = 39, .firstImpact = 14, .secondImpact = 0}};

} // namespace

// Designated initializers have to follow the order of the struct's fields, and a field left out
// gets its default. The dodge moves repeat numbers from the roles, such as 42 and 43 for the side
// steps and 78 for the goal walk, so renumbering a move means changing both. Leaving and resting
// name only the first of three moves in a row: 93 stands for 93, 94 and 95, and 96 for 96, 97 and
// 98. The heavy gun has 46 in three slots because its walking attack also fills the places for
// stepping aside.
const GunnerKind GuardKind{
    .character = {.kind = Kinds::Guard,
                  .bodyKind = BodyKind::FirstVoice,
                  .moves = GuardMoves,
                  .roleMoves = MovesOfRoles({{MoveRole::Stand, 1},
                                             {MoveRole::CrouchStand, 38},
                                             {MoveRole::Run, 64},
                                             {MoveRole::Walk, 51},
                                             {MoveRole::CrouchRun, 29},
                                             {MoveRole::Airborne, 24},
                                             {MoveRole::CrouchDown, 36},
                                             {MoveRole::StandUp, 37},
                                             {MoveRole::GoalWalk, 78},
                                             {MoveRole::GoalRun, 81},
                                             {MoveRole::GoalWalkBack, 82},
                                             {MoveRole::GoalRunBack, 83},
                                             {MoveRole::GoalCrouchWalk, 79},
                                             {MoveRole::SideStepRight, 42},
                                             {MoveRole::SideStepLeft, 43},
                                             {MoveRole::PathJump, 40},
                                             {MoveRole::JumpLand, 41}}),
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
                  .usualFall = {.move = 27, .firstImpact = 9, .secondImpact = 20},
                  .falls = GuardFalls,
                  .crouchedFalls = GuardCrouchedFalls,
                  .headVariants = {1, 3},
                  .wearsThings = true},
    .attacks = {{
        // Rapid gun
        {.standing = 2, .stepRight = 66, .stepLeft = 67, .walking = 45, .advancing = 53},
        // Shotgun
        {.standing = 7, .stepRight = 76, .stepLeft = 77, .walking = 50, .advancing = 63},
        // Heavy gun
        {.standing = 3, .stepRight = 46, .stepLeft = 46, .walking = 46, .advancing = 55},
        // Rocket launcher
        {.standing = 4, .stepRight = 70, .stepLeft = 71, .walking = 47, .advancing = 57},
        // Flamethrower
        {.standing = 6, .stepRight = 74, .stepLeft = 75, .walking = 49, .advancing = 61},
        // Grenade launcher
        {.standing = 5, .stepRight = 72, .stepLeft = 73, .walking = 48, .advancing = 59},
    }},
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

// Fires upright with the same moves as the guard, 2 to 7, but most later numbers differ, so
// entries can't be copied between the two. Its dodge also names moves for running, 86 and 88,
// which the other kinds leave at their defaults. With shotgunStand at 0 and no shotgun gestures,
// it stands with a shotgun as with its other weapons. Since firesInFours is false, FireWeapon
// skips PauseInBurst and each heavy round is heard. Leaving covers 91 to 93 and resting 94 to 96,
// so the two runs adjoin and neither can grow in place.
const GunnerKind SoldierKind{
    .character =
        {.kind = Kinds::Soldier,
         .bodyKind = BodyKind::FirstVoice,
         .moves = SoldierMoves,
         .roleMoves = MovesOfRoles({{MoveRole::Stand, 1},
                                    {MoveRole::CrouchStand, 42},
                                    {MoveRole::Run, 69},
                                    {MoveRole::Walk, 56},
                                    {MoveRole::CrouchRun, 33},
                                    {MoveRole::Airborne, 24},
                                    {MoveRole::CrouchDown, 40},
                                    {MoveRole::StandUp, 41},
                                    {MoveRole::GoalWalk, 83},
                                    {MoveRole::GoalRun, 86},
                                    {MoveRole::GoalWalkBack, 87},
                                    {MoveRole::GoalRunBack, 88},
                                    {MoveRole::GoalCrouchWalk, 84},
                                    {MoveRole::SideStepRight, 47},
                                    {MoveRole::SideStepLeft, 48},
                                    {MoveRole::PathJump, 45},
                                    {MoveRole::JumpLand, 46}}),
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
         .usualFall = {.move = 27, .firstImpact = 8, .secondImpact = 0},
         .falls = SoldierFalls,
         .crouchedFalls = SoldierCrouchedFalls},
    .attacks = {{
        // Rapid gun
        {.standing = 2, .stepRight = 71, .stepLeft = 72, .walking = 50, .advancing = 58},
        // Shotgun
        {.standing = 7, .stepRight = 82, .stepLeft = 81, .walking = 55, .advancing = 68},
        // Heavy gun
        {.standing = 3, .stepRight = 51, .stepLeft = 51, .walking = 51, .advancing = 60},
        // Rocket launcher
        {.standing = 4, .stepRight = 75, .stepLeft = 76, .walking = 52, .advancing = 62},
        // Flamethrower
        {.standing = 6, .stepRight = 79, .stepLeft = 80, .walking = 54, .advancing = 66},
        // Grenade launcher
        {.standing = 5, .stepRight = 77, .stepLeft = 78, .walking = 53, .advancing = 64},
    }},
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

// The one kind with firesInFours set: with the heavy gun, FireWeapon goes through PauseInBurst,
// and Shoot plays one sound for four rounds. It is also alone in using the second voice and in
// stretching with the flamethrower instead of the rapid gun; that move, 13, is one of its gestures
// too. Its shotgunStand, 81, opens its list of shotgun gestures. The attacks are found by
// position, not by move number: the shotgun comes second although its standing move is 7, and
// swapping two rows would give both weapons the wrong moves without an error from the compiler.
const GunnerKind TrooperKind{
    .character = {.kind = Kinds::Trooper,
                  .bodyKind = BodyKind::SecondVoice,
                  .moves = TrooperMoves,
                  .roleMoves = MovesOfRoles({{MoveRole::Stand, 1},
                                             {MoveRole::CrouchStand, 37},
                                             {MoveRole::Run, 63},
                                             {MoveRole::Walk, 50},
                                             {MoveRole::CrouchRun, 28},
                                             {MoveRole::Airborne, 22},
                                             {MoveRole::CrouchDown, 35},
                                             {MoveRole::StandUp, 36},
                                             {MoveRole::GoalWalk, 75},
                                             {MoveRole::GoalRun, 78},
                                             {MoveRole::GoalWalkBack, 79},
                                             {MoveRole::GoalCrouchWalk, 76},
                                             {MoveRole::SideStepRight, 42},
                                             {MoveRole::SideStepLeft, 75},
                                             {MoveRole::PathJump, 40},
                                             {MoveRole::JumpLand, 41}}),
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
                  .usualFall = {.move = 25, .firstImpact = 4, .secondImpact = 9},
                  .falls = TrooperFalls,
                  .crouchedFalls = TrooperCrouchedFalls,
                  .headVariants = {1, 2}},
    .attacks = {{
        // Rapid gun
        {.standing = 2, .stepRight = 65, .stepLeft = 66, .walking = 44, .advancing = 52},
        // Shotgun
        {.standing = 7, .stepRight = 73, .stepLeft = 74, .walking = 49, .advancing = 62},
        // Heavy gun
        {.standing = 3, .stepRight = 45, .stepLeft = 45, .walking = 45, .advancing = 54},
        // Rocket launcher
        {.standing = 4, .stepRight = 67, .stepLeft = 68, .walking = 46, .advancing = 56},
        // Flamethrower
        {.standing = 6, .stepRight = 71, .stepLeft = 72, .walking = 48, .advancing = 60},
        // Grenade launcher
        {.standing = 5, .stepRight = 69, .stepLeft = 70, .walking = 47, .advancing = 58},
    }},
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
