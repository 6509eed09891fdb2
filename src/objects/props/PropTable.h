#pragma once

#include "foundation/Vector.h"

#include <cstdint>

// Scenery that only the tables name, by the numbers of Kinds.h. What is new comes last.
namespace Kinds {
enum : int32_t {
    MotorLarge = 71,
    MelonBox = 72,
    MelonBin = 73,
    Locker = 75,
    FilingCabinet = 76,
    Bin = 83,
    Pallet = 84,
    Clutter = 93,
    PalletSmall = 94,
    Rug = 95,
    PipePiece = 96,
    Manhole = 97,
    Rubble = 100,
    Papers = 101,
    Planks = 102,
    FuseBox = 103,
    Pillow = 105,
    Hydrant = 115,
    Generator = 117,
    Car = 119,
    Workbench = 125,
    Telephone = 128,
    NeonSign = 132,
    Typewriter = 144,
    WallTorch = 156,
    Curtain = 157,
    GasFlame = 158,
    Supper = 263,
    LeavingSteamer = 276,
    CardPlayers = 2004,
    ReadingMonk = 2005,
};
} // namespace Kinds

// How a kind of prop stands in the world.
struct PropRow {
    int32_t kind = 0;
    Vector3 mins{}, maxs{};
    bool turns = false; // its box turns with it
    bool isSolid = false;
    int32_t slotCount = 0; // models drawn together; 0: a main model
    int32_t drawFlags = 0; // DrawFlag
    int32_t surface = 0;   // SurfaceFlag: what shots strike
    int32_t partKind = 0;  // the attached part that comes with it
};

// What happens after the last frame.
enum class PropEnd : uint8_t {
    Loop,
    Hold,     // stays as it is
    Free,     // the prop is gone
    Freeze,   // stays, until the next use plays it again
    Rewind,   // back to the first frame, for the next use
    Keepsake, // stays, and counts as found
    FadeOut,
    DropOnce, // no animation at all: falls to the floor when the level begins
};

// The animation of a prop. One that plays when it is used is hidden before, unless its end is Freeze or Rewind.
struct PropMotion {
    int32_t kind = 0;
    PropEnd end = PropEnd::Loop;
    int32_t lastFrame = 0;
    int32_t dropFrame = 0;  // at which the models in the slots 1 and 3 vanish
    bool isUsed = false;    // plays when somebody uses it
    int32_t firstSteps = 0; // until it begins by itself; 0: never
};

// None for a kind that is no prop, or has no animation.
const PropRow* FindProp(int32_t kind);
const PropMotion* FindPropMotion(int32_t kind);
