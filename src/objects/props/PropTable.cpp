/*
 * Holds the data that tells the kinds of scenery apart, in two tables searched by kind. Props
 * gives the body and the look, and Motions adds an animation; a kind found only in the first just
 * stands there. Prop's constructor asks for both, and the rest of Prop works from the motion row
 * it keeps a pointer to. The tables last as long as the program, so such a pointer stays good and
 * nobody has to free it. A new animated kind needs a row in each table, and a still one only in
 * Props.
 */
#include "objects/props/PropTable.h"

#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"

#include <algorithm>
#include <iterator>

namespace {

// These four are sets of bits that Prop ORs into drawn.flags, so a row can add flags but not take
// any away. Rows with model slots use Lit or Dim, and rows with a single main model use LitToo or
// DimToo. Pallet and Curtain are the exceptions: Pallet has a main model with Dim, and Curtain a
// slot with DimToo.
constexpr int32_t Lit = DrawFlag::LitByLamps;
constexpr int32_t LitToo = DrawFlag::OnlyLitByLamps;
// Dim is Lit with NoLightSampling added, and DimToo is the same for LitToo. A change to one of
// them reaches each row that names it.
constexpr int32_t Dim = DrawFlag::LitByLamps | DrawFlag::NoLightSampling;
// A row of Props starts with the kind and two opposite corners of its box, measured from the
// origin. The box need not be centred: WallBell reaches 67 units one way along x and none the
// other. After the two bools comes the number of model slots, where 0 means one main model and the
// 2 of Bench means part0.trx and part1.trx. Then follow the draw flags, the surface, and the kind
// of the attached part, with 0 for none, as only a few rows name one.
constexpr int32_t DimToo = DrawFlag::OnlyLitByLamps | DrawFlag::NoLightSampling;

// clang-format off
constexpr PropRow Props[] = {
    {Kinds::Motor,           { -41,  -33,  -32}, { 41,  33,  32}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    {Kinds::MotorLarge,      { -55,  -44,  -43}, { 55,  44,  43}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    {Kinds::MelonBox,        { -26,  -30,  -22}, { 26,  30,  22}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    {Kinds::MelonBin,        { -50,  -60,  -43}, { 50,  60,  43}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    {Kinds::FloorLantern,    { -11,  -13,  -26}, { 11,  13,  26}, false, false, 1, Lit,    SurfaceFlag::Wood, 0},
    {Kinds::Locker,          { -16,  -24,  -32}, { 16,  24,  32}, true,  true,  0, DimToo, SurfaceFlag::Grate, 0},
    {Kinds::FilingCabinet,   { -16,  -24,  -32}, { 16,  24,  32}, true,  true,  0, DimToo, SurfaceFlag::Metal, 0},
    {Kinds::Bin,             { -10,  -10,  -19}, { 10,  10,  19}, false, true,  0, LitToo, SurfaceFlag::Metal, 0},
    {Kinds::Pallet,          { -34,  -38,   -8}, { 34,  38,   8}, false, true,  0, Dim,    SurfaceFlag::Cloth,  0},
    {Kinds::Bench,           { -60,  -20,  -26}, { 60,  20,  26}, true,  false, 2, Lit,    SurfaceFlag::Metal, 0},
    {Kinds::MusicBox,        { -16,  -16,  -16}, { 16,  16,  16}, false, false, 4, Lit,    0,                  0},
    {Kinds::Clutter,         {   0,    0,    0}, {  0,   0,   0}, false, false, 5, Lit,    0,                  0},
    {Kinds::PalletSmall,     { -26,  -27,   -6}, { 26,  27,   6}, false, false, 1, Dim,    SurfaceFlag::Cloth,  0},
    {Kinds::Rug,             { -64,  -64,   -4}, { 64,  64,   4}, false, false, 0, DimToo, 0,                  0},
    {Kinds::PipePiece,       {  -8,   -2,   -2}, {  8,   2,   2}, true,  false, 0, DimToo, 0,                  0},
    {Kinds::Manhole,         { -18,  -18,   -2}, { 18,  18,   2}, false, false, 0, DimToo, 0,                  0},
    {Kinds::Rubble,          { -40,  -40,   -8}, { 40,  40,   8}, false, false, 0, DimToo, 0,                  0},
    {Kinds::Papers,          { -18,  -18,   -2}, { 18,  18,   2}, false, false, 0, DimToo, 0,                  0},
    {Kinds::Planks,          { -40,  -40,   -8}, { 40,  40,   8}, false, false, 0, DimToo, 0,                  0},
    {Kinds::FuseBox,         {  -8,  -16,  -22}, {  8,  16,  22}, true,  true,  0, DimToo, SurfaceFlag::Metal, 0},
    {Kinds::PlankWall,       { -64,  -26,  -48}, { 64,  26,  48}, false, false, 1, Dim,    0,                  0},
    {Kinds::Pillow,          { -12,  -18,   -4}, { 12,  18,   4}, true,  false, 0, LitToo, SurfaceFlag::Glass, 0},
    {Kinds::FallingStall,    { -48,  -89,  -56}, { 48,  89,  56}, true,  false, 3, Dim,    0,                  0},
    {Kinds::TumblingCrates,  { -33,  -69,  -49}, { 33,  69,  49}, true,  false, 2, Dim,    0,                  0},
    {Kinds::FallingBookcase, { -81,  -33,  -49}, { 81,  33,  49}, true,  false, 2, Dim,    0,                  0},
    {Kinds::GlassCaseLong,   { -32,  -90,  -48}, { 32,  90,  48}, true,  false, 4, Dim,    0,                  0},
    {Kinds::ShopWindow,      { -77,  -17,  -49}, { 77,  17,  49}, true,  false, 4, Dim,    0,                  0},
    {Kinds::GlassCaseWide,   { -50,  -68,  -48}, { 50,  68,  48}, true,  false, 4, Dim,    0,                  0},
    {Kinds::GlassCase,       { -52,  -20,  -48}, { 52,  20,  48}, true,  false, 4, Dim,    0,                  0},
    {Kinds::GlassCaseTall,   { -64,  -24,  -48}, { 64,  24,  48}, true,  false, 4, Dim,    0,                  0},
    {Kinds::Press,           { -80, -160,  -38}, { 80, 160,  38}, false, true,  1, Dim,    SurfaceFlag::Metal, Kinds::PressGlow},
    {Kinds::Hydrant,         {  -5,   -9,  -12}, {  5,   9,  12}, false, true,  0, LitToo, SurfaceFlag::Grate, 0},
    {Kinds::Boiler,          { -41,  -41,  -75}, { 41,  41,  75}, false, true,  2, Dim,    SurfaceFlag::Metal, 0},
    {Kinds::Generator,       { -81,  -55,  -64}, { 81,  55,  64}, false, true,  2, Dim,    SurfaceFlag::Metal, 0},
    {Kinds::DishMast,        { -16,  -16,  -16}, { 16,  16,  16}, false, false, 7, Dim,    0,                  0},
    {Kinds::Car,             { -50, -102,  -35}, { 50, 102,  35}, true,  true,  0, LitToo, SurfaceFlag::Metal, 0},
    {Kinds::HangingSign,     { -85,   -4,  -25}, { 85,   4,  25}, true,  true,  0, LitToo, SurfaceFlag::Cloth,  0},
    {Kinds::SwayingBars,     { -47,   -6, -100}, { 47,   6, 100}, true,  true,  0, DimToo, SurfaceFlag::Grate, 0},
    {Kinds::Workbench,       { -47,  -22,  -50}, { 47,  22,  50}, false, true,  0, DimToo, SurfaceFlag::Metal, 0},
    {Kinds::RisingStatue,    { -16,  -16,  -16}, { 16,  16,  16}, false, false, 6, Dim,    0,                  0},
    {Kinds::Telephone,       { -10,   -7,   -5}, { 10,   7,   5}, false, true,  0, LitToo, SurfaceFlag::Metal, 0},
    {Kinds::VendingMachine,  { -42,  -18,  -38}, { 42,  18,  38}, true,  true,  2, Lit,    SurfaceFlag::Wood, Kinds::VendingMachineGlass},
    {Kinds::WallFan,         {  -4,  -44,  -44}, {  4,  44,  44}, true,  true,  2, Dim,    SurfaceFlag::Grate, 0},
    {Kinds::WallPiece,       { -18,  -42,  -38}, { 18,  42,  38}, false, false, 7, Dim,    0,                  Kinds::WallPieceFrame},
    {Kinds::NeonSign,        {  -2,  -40,  -12}, {  2,  40,  12}, true,  true,  0, DimToo, SurfaceFlag::Wood, 0},
    {Kinds::FallingCage,     { -44,  -60,  -49}, { 44,  60,  49}, false, false, 2, Dim,    0,                  0},
    {Kinds::LogPile,         { -24,  -48,  -24}, { 24,  48,  24}, false, false, 2, Dim,    0,                  0},
    {Kinds::Typewriter,      { -12,  -11,   -5}, { 12,  11,   5}, false, true,  1, Lit,    SurfaceFlag::Cloth,  0},
    {Kinds::Lever,           { -14,  -12,   -8}, { 18,  12,   7}, false, false, 3, Dim,    0,                  0},
    {Kinds::Gulls,           { -16,  -16,  -16}, { 16,  16,  16}, false, false, 7, Dim,    0,                  0},
    {Kinds::Aeroplane,       {-512,  -64, -512}, {512,  64, 512}, false, false, 6, Dim,    0,                  0},
    {Kinds::Balloon,         { -16,  -16,  -16}, { 16,  16,  16}, false, false, 4, Dim,    0,                  0},
    {Kinds::Airship,         { -16,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {Kinds::SkyRocket,       { -16,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {Kinds::WallBell,        { -67,  -16,  -58}, {  0,  17,   8}, false, false, 4, Dim,    0,                  0},
    {Kinds::SkyLantern,      { -16,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {Kinds::PassingTrain,    { -96,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {Kinds::SailingBoat,     { -96,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {Kinds::LeavingSteamer,  {-600, -200, -260}, {600, 200, 260}, false, false, 5, Lit,    0,                  0},
    {Kinds::Supper,          { -20,  -20,  -24}, {116,  20,  48}, true,  false, 4, Lit,    0,                  0},
    {Kinds::CardPlayers,     { -20,  -20,  -24}, {116,  20,  48}, true,  false, 4, Lit,    0,                  0},
    {Kinds::ReadingMonk,     { -20,  -20,  -24}, { 20,  20,  48}, true,  false, 1, Lit,    0,                  0},
    {Kinds::WallTorch,       {  -3,   -5,   -6}, {  3,   5,   6}, false, false, 1, Dim,    SurfaceFlag::Metal, Kinds::TorchFlame},
    {Kinds::Curtain,         { -32,   -8,  -58}, { 32,   8,  58}, false, true,  1, DimToo, SurfaceFlag::Glass, 0},
    {Kinds::GasFlame,        {  -2,   -2,   -2}, {  2,   2,   2}, false, false, 1, Dim,    SurfaceFlag::Metal, Kinds::GasFlameGlow},
};

// After the kind and the way it ends, a row gives the last frame, the frame at which slots 1 and 3
// are emptied (0 for never), whether it waits for use, and the steps before its first think.
// ShopWindow waits for use, loses those slots at frame 13 and holds at 37. MusicBox starts by
// itself after 6 steps and shows frames 0 to 55, so at a tenth of a second each one round takes
// 5.6 seconds. A row with a drop frame needs at least four slots in Props.
constexpr PropMotion Motions[] = {
    {Kinds::FloorLantern,    PropEnd::DropOnce,      0,  0, false, 2},
    {Kinds::MusicBox,        PropEnd::Loop,         55,  0, false, 6},
    {Kinds::PlankWall,       PropEnd::FadeOut,      45,  0, true,  0},
    {Kinds::FallingStall,    PropEnd::Hold,         37,  0, true,  0},
    {Kinds::TumblingCrates,  PropEnd::Hold,         28,  0, true,  0},
    {Kinds::FallingBookcase, PropEnd::Hold,         38,  0, true,  0},
    {Kinds::GlassCaseLong,   PropEnd::Hold,         37, 16, true,  0},
    {Kinds::ShopWindow,      PropEnd::Hold,         37, 13, true,  0},
    {Kinds::GlassCaseWide,   PropEnd::Hold,         47, 23, true,  0},
    {Kinds::GlassCase,       PropEnd::Hold,         37, 17, true,  0},
    {Kinds::GlassCaseTall,   PropEnd::Hold,         37, 17, true,  0},
    {Kinds::Press,           PropEnd::Loop,         49,  0, false, 2},
    {Kinds::Boiler,          PropEnd::Loop,         49,  0, false, 2},
    {Kinds::DishMast,        PropEnd::Hold,         85,  0, true,  0},
    {Kinds::HangingSign,     PropEnd::Loop,         19,  0, false, 2},
    {Kinds::SwayingBars,     PropEnd::Loop,         39,  0, false, 2},
    {Kinds::RisingStatue,    PropEnd::Hold,        223,  0, true,  0},
    {Kinds::VendingMachine,  PropEnd::Rewind,       44,  0, true,  0},
    {Kinds::WallFan,         PropEnd::Loop,         40,  0, false, 2},
    {Kinds::WallPiece,       PropEnd::Keepsake,     59,  0, true,  0},
    {Kinds::FallingCage,     PropEnd::Hold,         85,  0, true,  0},
    {Kinds::LogPile,         PropEnd::Hold,         90,  0, true,  0},
    {Kinds::Lever,           PropEnd::Freeze,       39,  0, true,  0},
    {Kinds::Gulls,           PropEnd::Free,        210,  0, true,  0},
    {Kinds::Aeroplane,       PropEnd::Free,        137,  0, true,  0},
    {Kinds::Balloon,         PropEnd::Free,        245,  0, true,  0},
    {Kinds::Airship,         PropEnd::Free,        365,  0, true,  0},
    {Kinds::SkyRocket,       PropEnd::Free,         41,  0, true,  0},
    {Kinds::WallBell,        PropEnd::Loop,         20,  0, true,  0},
    {Kinds::SkyLantern,      PropEnd::Free,        250,  0, true,  0},
    {Kinds::PassingTrain,    PropEnd::Free,        514,  0, true,  0},
    {Kinds::SailingBoat,     PropEnd::Free,        249,  0, true,  0},
    {Kinds::LeavingSteamer,  PropEnd::Free,        111,  0, true,  0},
    {Kinds::Supper,          PropEnd::Loop,         49,  0, true,  0},
    {Kinds::CardPlayers,     PropEnd::Loop,         49,  0, true,  0},
    {Kinds::ReadingMonk,     PropEnd::Loop,         49,  0, true,  0},
};
// clang-format on

template <class Row, size_t Count> const Row* Find(const Row (&rows)[Count], int32_t kind) {
    // The projection compares each row's kind member with the one sought. The search goes from the
    // top and stops at the first match, so the rows may stand in any order, but a second row for
    // the same kind would never be found. Taking the array by reference keeps its length, which
    // lets one template serve both tables.
    const Row* row = std::ranges::find(rows, kind, &Row::kind);
    // A failed search gives the place one past the last row, which must not be read, so callers
    // get null instead.
    return row != std::end(rows) ? row : nullptr;
}

} // namespace

// Null means that the kind has no row. RowOf in Prop.cpp turns that into an exception, so its
// callers can use the row without a test.
const PropRow* FindProp(int32_t kind) {
    return Find(Props, kind);
}

// Null is an ordinary answer here: Bench, for one, has no motion and never thinks. Whoever keeps
// the pointer has to test it before use. Each row either waits for use or has a first delay above
// 0; one with neither would never start, since SetUpMotion would neither make it usable nor
// schedule a think.
const PropMotion* FindPropMotion(int32_t kind) {
    return Find(Motions, kind);
}
