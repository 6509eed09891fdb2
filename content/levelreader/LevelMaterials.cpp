/*
 * Reads material lines into a table by name, from which brushes take their look and contents.
 * Surface words add flags to the look, while words for contents are gathered apart and take the
 * place of solid at the end.
 */
#include "levelreader/LevelMaterials.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace {

// A row sets one of the two; the other stays 0 and so changes nothing when it is added.
struct FlagWord {
    std::string_view word;
    int32_t surface = 0;
    int32_t contents = 0; // instead of solid
};

constexpr FlagWord FlagWords[] = {
    {"sky", SurfaceFlag::Sky},
    {"slick", SurfaceFlag::Slick},
    {"waves", SurfaceFlag::Waves},
    {"flowing", SurfaceFlag::Flowing},
    {"translucent", SurfaceFlag::Translucent},
    {"cutout", SurfaceFlag::Cutout},
    {"unseen", SurfaceFlag::NoDraw},
    {"wet", SurfaceFlag::Wet},
    {"stone", SurfaceFlag::Stone},
    {"wood", SurfaceFlag::Wood},
    {"soil", SurfaceFlag::Soil},
    {"metal", SurfaceFlag::Metal},
    {"grate", SurfaceFlag::Grate},
    {"sheet", SurfaceFlag::SheetMetal},
    {"cloth", SurfaceFlag::Cloth},
    {"glass", SurfaceFlag::Glass},
    {"water", 0, ContentFlag::Water},
    {"slime", 0, ContentFlag::Slime},
    {"lava", 0, ContentFlag::Lava},
    {"window", 0, ContentFlag::Window},
    {"sheer", 0, ContentFlag::Sheer},
    {"ladder", 0, ContentFlag::Ladder | ContentFlag::PlayerClip},
    {"player_clip", 0, ContentFlag::PlayerClip},
    {"walker_clip", 0, ContentFlag::WalkerClip},
    {"flows_east", 0, ContentFlag::Current0},
    {"flows_north", 0, ContentFlag::Current90},
    {"flows_west", 0, ContentFlag::Current180},
    {"flows_south", 0, ContentFlag::Current270},
};

// Asked last, after the words that Add knows itself, so a word that is neither ends in this error.
const FlagWord& FlagNamed(std::string_view word) {
    const auto row = std::ranges::find(FlagWords, word, &FlagWord::word);
    if (row == std::end(FlagWords)) throw std::invalid_argument(fmt::format("no surface is {}", word));
    return *row;
}

} // namespace

void LevelMaterials::Add(LevelArguments& arguments) {
    // Creates the material or goes on with the one of that name: a second line replaces the
    // texture, but its flags join the earlier ones.
    Material& material = materials[arguments.Word()];
    SideLook& look = material.look;
    look.texture = arguments.Word();
    if (look.texture == "none") look.texture.clear();
    // Kept apart from the material because that starts out solid: `water` has to give water alone,
    // not solid water. Several such words add up.
    int32_t contents = 0;
    while (!arguments.IsEmpty()) {
        if (arguments.Take("scale")) {
            look.scale = arguments.Number();
        } else if (arguments.Take("fits")) {
            look.fits = true;
        } else if (arguments.Take("round")) {
            look.isRound = true;
        } else if (arguments.Take("colour")) {
            look.colour = arguments.Point();
        } else if (arguments.Take("glow")) {
            // The flag and the strength belong together; a fraction of the strength is dropped, so
            // 200.7 becomes 200.
            look.flags |= SurfaceFlag::Light;
            look.value = static_cast<int32_t>(arguments.Number());
        } else {
            const FlagWord& flag = FlagNamed(arguments.Word());
            look.flags |= flag.surface;
            contents |= flag.contents;
        }
    }
    // Without any word for contents the material keeps what it had, which is solid for a new one.
    if (contents) material.contents = contents;
}

// Gives a reference into the map, which adding other materials doesn't move. A material has to be
// named in the source before the first brush that uses it.
const Material& LevelMaterials::Named(const std::string& name) const {
    const auto material = materials.find(name);
    if (material == materials.end()) throw std::invalid_argument("no material is named " + name);
    return material->second;
}
