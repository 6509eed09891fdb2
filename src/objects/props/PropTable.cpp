#include "objects/props/PropTable.h"

#include "assets/map/MapFormat.h"
#include "entities/Entity.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int32_t Lit = RenderFlag::KeepLit;
constexpr int32_t LitToo = RenderFlag::KeepLitToo;
constexpr int32_t Dim = RenderFlag::KeepLit | RenderFlag::NoLightSampling;
constexpr int32_t DimToo = RenderFlag::KeepLitToo | RenderFlag::NoLightSampling;

// clang-format off
constexpr PropRow Props[] = {
    { 70, { -41,  -33,  -32}, { 41,  33,  32}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    { 71, { -55,  -44,  -43}, { 55,  44,  43}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    { 72, { -26,  -30,  -22}, { 26,  30,  22}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    { 73, { -50,  -60,  -43}, { 50,  60,  43}, false, true,  1, Lit,    SurfaceFlag::Grate, 0},
    { 74, { -11,  -13,  -26}, { 11,  13,  26}, false, false, 1, Lit,    SurfaceFlag::Wood, 0},
    { 75, { -16,  -24,  -32}, { 16,  24,  32}, true,  true,  0, DimToo, SurfaceFlag::Grate, 0},
    { 76, { -16,  -24,  -32}, { 16,  24,  32}, true,  true,  0, DimToo, SurfaceFlag::Metal, 0},
    { 83, { -10,  -10,  -19}, { 10,  10,  19}, false, true,  0, LitToo, SurfaceFlag::Metal, 0},
    { 84, { -34,  -38,   -8}, { 34,  38,   8}, false, true,  0, Dim,    SurfaceFlag::Cloth,  0},
    { 85, { -60,  -20,  -26}, { 60,  20,  26}, true,  false, 2, Lit,    SurfaceFlag::Metal, 0},
    { 86, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 4, Lit,    0,                  0},
    { 93, {   0,    0,    0}, {  0,   0,   0}, false, false, 5, Lit,    0,                  0},
    { 94, { -26,  -27,   -6}, { 26,  27,   6}, false, false, 1, Dim,    SurfaceFlag::Cloth,  0},
    { 95, { -64,  -64,   -4}, { 64,  64,   4}, false, false, 0, DimToo, 0,                  0},
    { 96, {  -8,   -2,   -2}, {  8,   2,   2}, true,  false, 0, DimToo, 0,                  0},
    { 97, { -18,  -18,   -2}, { 18,  18,   2}, false, false, 0, DimToo, 0,                  0},
    {100, { -40,  -40,   -8}, { 40,  40,   8}, false, false, 0, DimToo, 0,                  0},
    {101, { -18,  -18,   -2}, { 18,  18,   2}, false, false, 0, DimToo, 0,                  0},
    {102, { -40,  -40,   -8}, { 40,  40,   8}, false, false, 0, DimToo, 0,                  0},
    {103, {  -8,  -16,  -22}, {  8,  16,  22}, true,  true,  0, DimToo, SurfaceFlag::Metal, 0},
    {104, { -64,  -26,  -48}, { 64,  26,  48}, false, false, 1, Dim,    0,                  0},
    {105, { -12,  -18,   -4}, { 12,  18,   4}, true,  false, 0, LitToo, SurfaceFlag::Glass, 0},
    {106, { -48,  -89,  -56}, { 48,  89,  56}, true,  false, 3, Dim,    0,                  0},
    {107, { -33,  -69,  -49}, { 33,  69,  49}, true,  false, 2, Dim,    0,                  0},
    {108, { -81,  -33,  -49}, { 81,  33,  49}, true,  false, 2, Dim,    0,                  0},
    {109, { -32,  -90,  -48}, { 32,  90,  48}, true,  false, 4, Dim,    0,                  0},
    {110, { -77,  -17,  -49}, { 77,  17,  49}, true,  false, 4, Dim,    0,                  0},
    {111, { -50,  -68,  -48}, { 50,  68,  48}, true,  false, 4, Dim,    0,                  0},
    {112, { -52,  -20,  -48}, { 52,  20,  48}, true,  false, 4, Dim,    0,                  0},
    {113, { -64,  -24,  -48}, { 64,  24,  48}, true,  false, 4, Dim,    0,                  0},
    {114, { -80, -160,  -38}, { 80, 160,  38}, false, true,  1, Dim,    SurfaceFlag::Metal, 253},
    {115, {  -5,   -9,  -12}, {  5,   9,  12}, false, true,  0, LitToo, SurfaceFlag::Grate, 0},
    {116, { -41,  -41,  -75}, { 41,  41,  75}, false, true,  2, Dim,    SurfaceFlag::Metal, 0},
    {117, { -81,  -55,  -64}, { 81,  55,  64}, false, true,  2, Dim,    SurfaceFlag::Metal, 0},
    {118, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 7, Dim,    0,                  0},
    {119, { -50, -102,  -35}, { 50, 102,  35}, true,  true,  0, LitToo, SurfaceFlag::Metal, 0},
    {120, { -85,   -4,  -25}, { 85,   4,  25}, true,  true,  0, LitToo, SurfaceFlag::Cloth,  0},
    {124, { -47,   -6, -100}, { 47,   6, 100}, true,  true,  0, DimToo, SurfaceFlag::Grate, 0},
    {125, { -47,  -22,  -50}, { 47,  22,  50}, false, true,  0, DimToo, SurfaceFlag::Metal, 0},
    {126, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 6, Dim,    0,                  0},
    {128, { -10,   -7,   -5}, { 10,   7,   5}, false, true,  0, LitToo, SurfaceFlag::Metal, 0},
    {129, { -42,  -18,  -38}, { 42,  18,  38}, true,  true,  2, Lit,    SurfaceFlag::Wood, 255},
    {130, {  -4,  -44,  -44}, {  4,  44,  44}, true,  true,  2, Dim,    SurfaceFlag::Grate, 0},
    {131, { -18,  -42,  -38}, { 18,  42,  38}, false, false, 7, Dim,    0,                  256},
    {132, {  -2,  -40,  -12}, {  2,  40,  12}, true,  true,  0, DimToo, SurfaceFlag::Wood, 0},
    {142, { -44,  -60,  -49}, { 44,  60,  49}, false, false, 2, Dim,    0,                  0},
    {143, { -24,  -48,  -24}, { 24,  48,  24}, false, false, 2, Dim,    0,                  0},
    {144, { -12,  -11,   -5}, { 12,  11,   5}, false, true,  1, Lit,    SurfaceFlag::Cloth,  0},
    {145, { -14,  -12,   -8}, { 18,  12,   7}, false, false, 3, Dim,    0,                  0},
    {146, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 7, Dim,    0,                  0},
    {147, {-512,  -64, -512}, {512,  64, 512}, false, false, 6, Dim,    0,                  0},
    {148, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 4, Dim,    0,                  0},
    {149, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {150, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {151, { -67,  -16,  -58}, {  0,  17,   8}, false, false, 4, Dim,    0,                  0},
    {152, { -16,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {153, { -96,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {154, { -96,  -16,  -16}, { 16,  16,  16}, false, false, 3, Dim,    0,                  0},
    {156, {  -3,   -5,   -6}, {  3,   5,   6}, false, false, 1, Dim,    SurfaceFlag::Metal, 257},
    {157, { -32,   -8,  -58}, { 32,   8,  58}, false, true,  1, DimToo, SurfaceFlag::Glass, 0},
    {158, {  -2,   -2,   -2}, {  2,   2,   2}, false, false, 1, Dim,    SurfaceFlag::Metal, 258},
};

constexpr PropMotion Motions[] = {
    { 74, PropEnd::DropOnce,      0,  0, UseId::None,                 ThinkId::PropThink,            2, ""},
    { 86, PropEnd::Loop,         55,  0, UseId::None,                 ThinkId::PropThink,           6, "FND"},
    {104, PropEnd::FadeOut,      45,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FCTWRED"},
    {106, PropEnd::Hold,         37,  0, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {107, PropEnd::Hold,         28,  0, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {108, PropEnd::Hold,         38,  0, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {109, PropEnd::Hold,         37, 16, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {110, PropEnd::Hold,         37, 13, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {111, PropEnd::Hold,         47, 23, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {112, PropEnd::Hold,         37, 17, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {113, PropEnd::Hold,         37, 17, UseId::PropUse,   ThinkId::PropThink,   0, "FTWD"},
    {114, PropEnd::Loop,         49,  0, UseId::None,                 ThinkId::PropThink,           2, "FPD"},
    {116, PropEnd::Loop,         49,  0, UseId::None,                 ThinkId::PropThink,           2, "F"},
    {118, PropEnd::Hold,         85,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FTWD"},
    {120, PropEnd::Loop,         19,  0, UseId::None,                 ThinkId::PropThink,           2, "FTWD"},
    {124, PropEnd::Loop,         39,  0, UseId::None,                 ThinkId::PropThink,           2, "FD"},
    {126, PropEnd::Hold,        223,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {129, PropEnd::Rewind,       44,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FPTD"},
    {130, PropEnd::Loop,         40,  0, UseId::None,                 ThinkId::PropThink,           2, "FD"},
    {131, PropEnd::Collectible,  59,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FUTWPQD"},
    {142, PropEnd::Hold,         85,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTUD"},
    {143, PropEnd::Hold,         90,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {145, PropEnd::Freeze,       39,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FSBTD"},
    {146, PropEnd::Free,        210,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {147, PropEnd::Free,        137,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {148, PropEnd::Free,        245,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {149, PropEnd::Free,        365,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {150, PropEnd::Free,         41,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {151, PropEnd::Loop,         20,  0, UseId::PropUse,           ThinkId::PropThink,          0, "FTWD"},
    {152, PropEnd::Free,        250,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {153, PropEnd::Free,        514,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
    {154, PropEnd::Free,        249,  0, UseId::PropUse,           ThinkId::PropThink,           0, "FWTD"},
};
// clang-format on

template <class Row, size_t Count> const Row* Find(const Row (&rows)[Count], int32_t kind) {
    const Row* row = std::ranges::lower_bound(rows, kind, {}, &Row::kind);
    return row != std::end(rows) && row->kind == kind ? row : nullptr;
}

} // namespace

const PropRow* FindProp(int32_t kind) {
    return Find(Props, kind);
}

const PropMotion* FindPropMotion(int32_t kind) {
    return Find(Motions, kind);
}
