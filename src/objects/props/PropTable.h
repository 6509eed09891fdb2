#pragma once

#include "foundation/Vector.h"

#include <cstdint>

// Scenery that only this folder and the tables name, by numbers that nothing else has. What is new comes last.
namespace Kinds {
enum : int32_t {
    RealLight = 44,
    Fixture = 46,
    Chandelier = 47,
    Lantern = 48,
    LightPanel = 49,
    FlameSmall = 52,
    OpenFlame = 54,
    MotorLarge = 71,
    MelonBox = 72,
    MelonBin = 73,
    FloorLantern = 74,
    Locker = 75,
    FilingCabinet = 76,
    CrateLarge = 79,
    Bin = 83,
    Pallet = 84,
    TrinketBox = 87,
    Radio = 88,
    Clutter = 93,
    PalletSmall = 94,
    Rug = 95,
    PipePiece = 96,
    Manhole = 97,
    Rubble = 100,
    Papers = 101,
    Planks = 102,
    FuseBox = 103,
    PlankWall = 104,
    Pillow = 105,
    FallingStall = 106,
    TumblingCrates = 107,
    FallingBookcase = 108,
    GlassCaseLong = 109,
    ShopWindow = 110,
    GlassCaseWide = 111,
    GlassCase = 112,
    GlassCaseTall = 113,
    Press = 114,
    Hydrant = 115,
    Boiler = 116,
    Generator = 117,
    DishMast = 118,
    Car = 119,
    LowTable = 121,
    MarketStall = 123,
    Workbench = 125,
    RisingStatue = 126,
    Telephone = 128,
    WallFan = 130,
    WallPiece = 131,
    NeonSign = 132,
    Table = 138,
    Wardrobe = 139,
    Chair = 140,
    FallingCage = 142,
    LogPile = 143,
    Typewriter = 144,
    Lever = 145,
    Gulls = 146,
    Aeroplane = 147,
    Balloon = 148,
    Airship = 149,
    SkyRocket = 150,
    WallBell = 151,
    SkyLantern = 152,
    PassingTrain = 153,
    SailingBoat = 154,
    BigBox = 155,
    WallTorch = 156,
    Curtain = 157,
    GasFlame = 158,
    PressGlow = 253,
    LightBeamPart = 254,
    VendingMachineGlass = 255,
    WallPieceFrame = 256,
    TorchFlame = 257,
    GasFlameGlow = 258,
    Supper = 263,
    OvenRemains = 269,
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
