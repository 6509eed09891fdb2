/*
 * Finds the function that draws a pattern by the name a recipe gives it; PaintTexture asks once
 * and then calls the function for its points.
 */
#include "texturewriter/SurfacePattern.h"

#include "texturewriter/MaterialPatterns.h"
#include "texturewriter/PeoplePatterns.h"
#include "texturewriter/PlantPatterns.h"
#include "texturewriter/RockPatterns.h"
#include "texturewriter/ThingPatterns.h"

namespace {

struct Row {
    std::string_view name;
    SurfacePattern pattern;
};

// A pattern can be used by a recipe once it has a row here. Names must match exactly, and of two
// equal names the first would win.
constexpr Row Patterns[] = {
    {"blocks", Blocks},   {"planks", Planks},   {"plain", Plain},   {"grate", Grate},   {"stripes", Stripes},
    {"liquid", Liquid},   {"crate", Crate},     {"door", Door},     {"lit", Lit},       {"books", Books},
    {"console", Console}, {"leaves", Leaves},   {"face", Face},     {"hair", Hair},     {"shingles", Shingles},
    {"tread", Tread},     {"plaster", Plaster}, {"metal", Metal},   {"walnut", Walnut}, {"hand", Hand},
    {"coat", Coat},       {"sleeve", Sleeve},   {"boot", Boot},     {"strap", Strap},   {"jerkin", Jerkin},
    {"crown", Crown},     {"spruce", Spruce},   {"boughs", Boughs}, {"frond", Frond},   {"stained", Stained},
    {"lava", Lava},       {"button", Button},   {"ray", Ray},       {"sand", Sand},     {"flank", Flank},
    {"falls", Falls},     {"climber", Climber}, {"rock", Rock},     {"ice", Ice},       {"concrete", Concrete},
    {"painted", Painted},
};

} // namespace

// A plain search is enough for one lookup per texture. The caller must test for null before
// calling the result.
SurfacePattern FindPattern(std::string_view name) {
    for (const Row& row : Patterns)
        if (row.name == name) return row.pattern;
    return nullptr;
}
