/*
 * Holds the numbers that make thugs, bruisers and scouts differ, while the code that reads them is
 * shared. Move numbers count within a kind's own move table, so the same number means different
 * things: 14 is a thug's advance, a bruiser's lowering of the gun and a scout's steady fire.
 * Renumbering a move table means going through the lists and the kind below together, as many
 * numbers occur in several places.
 */
#include "characters/armed/MoveTables.h"
#include "characters/sidearm/SidearmKind.h"
#include "entities/Kinds.h"
#include "entities/Sides.h"

namespace {

constexpr int32_t ThugGestures[] = {2, 4, 5, 6, 7, 8, 9, 10, 11, 11};
// Both do the usual damage, since thugs have no heavy strike.
constexpr int32_t ThugStrikes[] = {55, 56};
constexpr DeathFall ThugFalls[] = {{41, 7, 11}, {42, 6, 8}, {43, 6, 9}, {44, 7, 15}, {45, 7, 18}};
constexpr DeathFall ThugCrouchedFalls[] = {{64, 6, 9}, {64, 6, 9}, {65, 7, 11}, {67, 6, 20}};

constexpr int32_t BruiserGestures[] = {2, 3, 4, 5, 6, 7, 8, 9, 9};
// The last, 20, is also the heavyStrike below, so it does 16 where the others do 8.
constexpr int32_t BruiserStrikes[] = {16, 17, 18, 19, 20};
// BlowDamage goes by the move's number alone. Since 23 is also strikeDown, it does 24 even when
// struck from a crouch, against 8 for the other four.
constexpr int32_t BruiserCrouchedStrikes[] = {23, 24, 25, 26, 27};
constexpr DeathFall BruiserFalls[] = {{47, 7, 14}, {48, 6, 8}, {49, 8, 12}, {50, 7, 10}, {51, 7, 11}};
constexpr DeathFall BruiserCrouchedFalls[] = {{75, 6, 9}};

constexpr int32_t ScoutGestures[] = {2, 3, 5, 6, 6};
// The 19 stands here three times to be drawn more often: it fills three places of seven, and as
// the heavy strike it does 16 instead of 8.
constexpr int32_t ScoutStrikes[] = {15, 16, 17, 18, 19, 19, 19};
// The same move as strikeDown, so a scout's crouched blow counts as one from above and does 24
// before temperament is added.
constexpr int32_t ScoutCrouchedStrikes[] = {55};
constexpr DeathFall ScoutFalls[] = {{72, 5, 8}, {73, 7, 10}, {74, 7, 11}, {75, 5, 7}, {76, 6, 11}};
constexpr DeathFall ScoutCrouchedFalls[] = {{44, 6, 9}};

} // namespace

// A 0 makes the code pass over steady fire and the calm moves. The empty crouchedStrikes fits
// Thug::DecideStrike, which doesn't draw from it; SidearmFighter::DecideStrike would, so a kind
// using that one needs at least one entry. Of the three kinds, only this one has a running move,
// which Thug::DecideShot uses for distant enemies. The entries of roleMoves go by position, in the
// order of MoveRole, so none may be left out, not even a 0.
const SidearmKind ThugKind{
    .character = {.kind = Kinds::Thug,
                  .bodyKind = BodyKind::SecondVoice,
                  .moves = ThugMoves,
                  .roleMoves = {1, 70, 16, 13, 73, 58, 68, 69, 46, 49, 47, 50, 0, 59, 60, 62, 63, 20, 23},
                  .dodge = {.crouched = 48, .stepRight = 59, .stepLeft = 60, .walk = 46, .walkBack = 47},
                  .burningMove = 19,
                  .gestures = ThugGestures,
                  .painMoves = {.crouched = {33, 33, 33},
                                .torso = {35, 29, 30, 28},
                                .front = {33, 38},
                                .behind = {39, 34},
                                .left = {37, 32},
                                .right = {36, 31},
                                .anywhere = 40},
                  .usualFall = {45, 7, 18},
                  .falls = ThugFalls,
                  .crouchedFalls = ThugCrouchedFalls,
                  .headVariants = {2}},
    .bulletDamage = 3,
    .magazine = 12,
    .damages = {.usual = 10, .heavy = 10, .down = 20},
    .draw = 24,
    .fire = 25,
    .reload = 26,
    .fireCrouched = 71,
    .steadyFire = 0,
    .lowerGun = 0,
    .stepRight = 17,
    .stepLeft = 18,
    .afterStep = 14,
    .steadyWithin = 200,
    .advancing = 14,
    .running = 12,
    .backingFromFire = 15,
    .backing = 0,
    .strikes = ThugStrikes,
    .crouchedStrikes = {},
    .heavyStrike = 0,
    .strikeDown = 54,
    .lunge = 57,
    .turn = 0,
    .ready = 22,
    .readyWhenCalm = 0,
    .restWhenCalm = 0,
};

// Has all the optional moves but running, which SidearmFighter's own decisions don't ask for. It
// alone has readyWhenCalm and restWhenCalm: the first is used without an enemy or when timid, the
// second replaces the resting role of a timid one. The moves under dodge occur in roleMoves as
// well, and usualFall repeats the last of BruiserFalls, so a change to one usually concerns the
// other.
const SidearmKind BruiserKind{
    .character = {.kind = Kinds::Bruiser,
                  .bodyKind = BodyKind::FirstVoice,
                  .moves = BruiserMoves,
                  .roleMoves = {1, 53, 67, 65, 55, 29, 88, 87, 81, 85, 82, 86, 83, 63, 64, 77, 79, 60, 89},
                  .dodge = {.crouched = 83, .stepRight = 63, .stepLeft = 64, .walk = 81, .walkBack = 82},
                  .burningMove = 70,
                  .gestures = BruiserGestures,
                  .painMoves = {.crouched = {58, 57, 56},
                                .crouchedAnywhere = 59,
                                .torso = {32, 31, 32, 31},
                                .front = {37, 37},
                                .behind = {38, 38},
                                .left = {36, 36},
                                .right = {35, 35},
                                .anywhere = 34},
                  .usualFall = {51, 7, 11},
                  .falls = BruiserFalls,
                  .crouchedFalls = BruiserCrouchedFalls,
                  .thrownFall = {74, 6, 13},
                  .wearsThings = true},
    .bulletDamage = 6,
    .magazine = 20,
    .damages = {.usual = 8, .heavy = 16, .down = 24},
    .draw = 10,
    .fire = 11,
    .reload = 12,
    .fireCrouched = 54,
    .steadyFire = 15,
    .lowerGun = 14,
    .stepRight = 72,
    .stepLeft = 73,
    .afterStep = 11,
    .steadyWithin = 0,
    .advancing = 68,
    .running = 0,
    .backingFromFire = 69,
    .backing = 84,
    .strikes = BruiserStrikes,
    .crouchedStrikes = BruiserCrouchedStrikes,
    .heavyStrike = 20,
    .strikeDown = 23,
    .lunge = 71,
    .turn = 80,
    .ready = 22,
    .readyWhenCalm = 61,
    .restWhenCalm = 62,
};

// Shoots like a thug, with 3 damage and a magazine of 12, but strikes like a bruiser, with 8, 16
// and 24. It has steady fire and a turning move, yet no calm moves, so a timid scout keeps its
// ordinary rest and ready moves.
const SidearmKind ScoutKind{
    .character = {.kind = Kinds::Scout,
                  .bodyKind = BodyKind::FirstVoice,
                  .moves = ScoutMoves,
                  .roleMoves = {1, 47, 31, 24, 51, 21, 45, 46, 25, 27, 26, 28, 49, 35, 36, 41, 42, 37, 39},
                  .dodge = {.crouched = 49, .stepRight = 35, .stepLeft = 36, .walk = 25, .walkBack = 26},
                  .burningMove = 32,
                  .gestures = ScoutGestures,
                  .painMoves = {.crouched = {52, 53, 54},
                                .torso = {57, 56, 57, 56},
                                .front = {62, 62},
                                .behind = {63, 63},
                                .left = {61, 61},
                                .right = {60, 60},
                                .anywhere = 59},
                  .usualFall = {76, 6, 11},
                  .falls = ScoutFalls,
                  .crouchedFalls = ScoutCrouchedFalls,
                  .thrownFall = {44, 0, 0},
                  .headVariants = {1, 3},
                  .wearsThings = true},
    .bulletDamage = 3,
    .magazine = 12,
    .damages = {.usual = 8, .heavy = 16, .down = 24},
    .draw = 9,
    .fire = 10,
    .reload = 11,
    .fireCrouched = 48,
    .steadyFire = 14,
    .lowerGun = 13,
    .stepRight = 33,
    .stepLeft = 34,
    .afterStep = 10,
    .steadyWithin = 0,
    .advancing = 29,
    .running = 0,
    .backingFromFire = 30,
    .backing = 23,
    .strikes = ScoutStrikes,
    .crouchedStrikes = ScoutCrouchedStrikes,
    .heavyStrike = 19,
    .strikeDown = 55,
    .lunge = 20,
    .turn = 40,
    .ready = 38,
    .readyWhenCalm = 0,
    .restWhenCalm = 0,
};
