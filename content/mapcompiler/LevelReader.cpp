/*
 * Reads a level's text and turns it into the brushes and entities of a map. Run walks through the
 * statements, and RunForm hands each to the method that its first word stands for, or to
 * AddEntity; prefabs, groups, repeats and included files lead back to Run. Along the way the
 * reader keeps the current placement, the named values and the entity that takes new brushes,
 * which the methods with a body set for it and put back afterwards. When all is read, Read checks
 * the story words, lets entities down to the ground and places the hints.
 */
#include "mapcompiler/LevelReader.h"

#include "combat/items/ItemTable.h"
#include "entities/CharacterNames.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "files/Digest.h"
#include "kinds/OptionWords.h"
#include "mapcompiler/BrushShapes.h"
#include "mapcompiler/GroundFinder.h"
#include "mapcompiler/LevelArguments.h"
#include "mapcompiler/LevelHints.h"
#include "objects/triggers/HurtVolumes.h"
#include "sourcetext/SourceError.h"
#include "story/StoryThings.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <span>
#include <sstream>
#include <stdexcept>

#include <fmt/format.h>

namespace {

constexpr float RoomWallThickness = 16;

// What a word of a `material` line adds to it. Contents words add up among themselves and together
// replace solid: `water flows_east` gives Water and Current0, without Solid.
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

// Maps can hold it, and not only the game make it.
bool IsPlaced(std::string_view kindName) {
    // The row's own name has to be exactly this word, and its makers have to allow it in a map's
    // text.
    const KindRow* kind = FindKindByName(kindName);
    return kind && kind->name == kindName && kind->makers.fromBlock;
}

struct Material {
    SideLook look;
    int32_t contents = ContentFlag::Solid;
};

// Where a form stands in the map: turned about z, then moved.
struct Placement {
    Vector3 offset;
    float turn = 0;                     // degrees
    std::optional<float> aboveGround{}; // what is in it stands so high above the floor, wherever that is

    // Counterclockwise seen from above: a turn of 90 takes (1, 0) to (0, 1).
    Vector3 Turned(Vector3 v) const {
        float radians = turn * std::numbers::pi_v<float> / 180;
        float c = std::cos(radians), s = std::sin(radians);
        return {v.x * c - v.y * s, v.x * s + v.y * c, v.z};
    }
    Vector3 Apply(Vector3 point) const { return offset + Turned(point); }
    // The distance grows by the part of the offset that lies along the turned normal. A plane that
    // looks along x at 10, moved by (100, 0, 0), comes to lie at 110; a move along y leaves it at
    // 10.
    SourcePlane Apply(const SourcePlane& plane) const {
        Vector3 normal = Turned(plane.normal);
        return {normal, plane.distance + Dot(normal, offset)};
    }
    // The placement of something inside this one: its point is turned and moved along, and the
    // turns add up.
    Placement Inner(const LevelPoint& point, float angle = 0) const {
        const Vector3 way = point.position;
        if (!point.isOnGround && !aboveGround) return {Apply(way), turn + angle, {}};
        // Once a height above the floor is in play, z no longer goes into the offset but is
        // counted from the floor. Within a placement 8 above it, a point with z 4 stands 12 above;
        // if the point itself is on the ground, it starts anew and stands 4 above.
        return {Apply(Vector3{way.x, way.y, 0}), turn + angle, way.z + (point.isOnGround ? 0 : *aboveGround)};
    }
};

class LevelReader {
public:
    // Good for one call, since it moves the map out and leaves the other members as they are.
    MapSource Read(const std::filesystem::path& file) {
        const std::string mapName = file.stem();
        // TakeKeys strikes a word off as soon as an entity says it, so whatever is still here
        // after reading was never said.
        for (const StoryThingRow& thing : StoryThings())
            if (thing.map == mapName) storyWords.insert(thing.word);
        RunFile(file);
        if (!storyWords.empty())
            throw SourceError(file.string(), 0,
                              fmt::format("one thing has to say `story {}`: src/story/StoryThings.inc asks for it here",
                                          *storyWords.begin()));
        // The floor can't be looked for until all brushes stand, so this has to wait for the end
        // of the file.
        if (std::ranges::any_of(map.entities,
                                [](const SourceEntity& entity) { return entity.aboveGround.has_value(); }))
            LetDownToGround(map);
        PlaceHints(map);
        // The move is needed: a member isn't moved out by a plain return.
        return std::move(map);
    }

private:
    using Arguments = LevelArguments;
    using Form = void (LevelReader::*)(const LevelStatement&, Arguments&);
    struct FormRow {
        std::string_view word;
        Form form;
    };
    static const FormRow forms[];

    void RunFile(const std::filesystem::path& file);
    void Run(const std::vector<LevelStatement>& statements);
    void RunForm(const LevelStatement& statement);
    void RunInner(const std::vector<LevelStatement>& statements, const Placement& inner);

    void Include(const LevelStatement&, Arguments&);
    void SetValue(const LevelStatement&, Arguments&);
    void AddMaterial(const LevelStatement&, Arguments&);
    void AddPrefab(const LevelStatement&, Arguments&);
    void PlacePrefab(const LevelStatement&, Arguments&);
    void Repeat(const LevelStatement&, Arguments&);
    void Group(const LevelStatement&, Arguments&);
    void AddShape(const LevelStatement&, Arguments&);
    void AddRoom(const LevelStatement&, Arguments&);
    void AddStairs(const LevelStatement&, Arguments&);
    void Cut(const LevelStatement&, Arguments&);
    void AddPortal(const LevelStatement&, Arguments&);
    void SetWorldKeys(const LevelStatement&, Arguments&);
    void AddWayStart(const LevelStatement&, Arguments&);
    void AddSkyWall(const LevelStatement&, Arguments&);
    void AddEntity(const LevelStatement&, Arguments&);

    std::vector<SourcePlane> TakeShape(const LevelStatement& statement, const std::string& shape, Arguments& arguments);
    std::string ValueOf(const std::string& text) const;
    const SourcePlace& SiteOf(const LevelStatement& statement) const;
    const Material& MaterialNamed(const std::string& name) const;
    SourceBrush& AddBrush(const LevelStatement& statement, const std::vector<SourcePlane>& planes,
                          const Material& material);
    void TakeKeys(SourceEntity& entity, Arguments& arguments);
    // The target is kept as an index, which stays right when entities are added while a body is
    // being read; a reference might not.
    SourceEntity& Target() { return map.entities[target]; }

    std::set<std::string_view> storyWords; // that the story asks for in this level, and nothing has said yet
    MapSource map;
    // 0 is the world, and it doubles as the sign that no entity's body is being read.
    size_t target = 0; // the entity whose brushes are being read
    Placement placement;
    // Kept as text, because a value may be a number, the name of a material or a row of options.
    LevelValues values;
    std::map<std::string, Material> materials;
    std::map<std::string, LevelStatement> prefabs;
    const LevelStatement* prefabSite = nullptr; // where the outermost prefab being read was placed
    // The number of the next portal, which its brush and its switch have to share.
    int portalCount = 0;
};

// All shape words lead to AddShape, which looks at the statement's first word again to tell them
// apart. Words that aren't here are tried as entities, so a form hides an entity of the same name.
const LevelReader::FormRow LevelReader::forms[] = {
    {"include", &LevelReader::Include},       {"set", &LevelReader::SetValue},
    {"material", &LevelReader::AddMaterial},  {"prefab", &LevelReader::AddPrefab},
    {"place", &LevelReader::PlacePrefab},     {"repeat", &LevelReader::Repeat},
    {"group", &LevelReader::Group},           {"wall", &LevelReader::AddShape},
    {"box", &LevelReader::AddShape},          {"wedge", &LevelReader::AddShape},
    {"column", &LevelReader::AddShape},       {"hull", &LevelReader::AddShape},
    {"brush", &LevelReader::AddShape},        {"room", &LevelReader::AddRoom},
    {"stairs", &LevelReader::AddStairs},      {"cut", &LevelReader::Cut},
    {"portal", &LevelReader::AddPortal},      {"world", &LevelReader::SetWorldKeys},
    {"ways_from", &LevelReader::AddWayStart}, {"sky_wall", &LevelReader::AddSkyWall},
};

// An included file runs in the same reader: it sees the values, materials and prefabs so far, and
// what it adds stays for the file that included it.
void LevelReader::RunFile(const std::filesystem::path& file) {
    const std::optional<std::string> text = ReadWholeFile(file);
    if (!text) throw SourceError(file.string(), 0, "the file can't be read");
    Run(ReadLevelText(file.string(), *text));
}

void LevelReader::Run(const std::vector<LevelStatement>& statements) {
    for (const LevelStatement& statement : statements) {
        try {
            RunForm(statement);
        } catch (const std::invalid_argument& error) {
            // The methods below report mistakes without a place, as std::invalid_argument; here
            // they get that of the statement.
            throw SourceError(statement.place.file, statement.place.line, error.what());
        }
    }
}

void LevelReader::RunForm(const LevelStatement& statement) {
    Arguments arguments(statement, values);
    const std::string word = arguments.Form();
    auto row = std::find_if(std::begin(forms), std::end(forms), [&](const FormRow& form) { return form.word == word; });
    if (row != std::end(forms)) (this->*row->form)(statement, arguments);
    else if (IsPlaced(word)) AddEntity(statement, arguments);
    else throw std::invalid_argument("neither a form nor an entity is named " + word);
}

// Only the placement is put back. A `set` inside a group or a repeat still holds after it, whereas
// PlacePrefab restores the values itself.
void LevelReader::RunInner(const std::vector<LevelStatement>& statements, const Placement& inner) {
    Placement outer = std::exchange(placement, inner);
    Run(statements);
    placement = outer;
}

void LevelReader::Include(const LevelStatement& statement, Arguments& arguments) {
    // The path starts from the file that holds the statement: `include parts` in maps/town.level
    // reads maps/parts.level.
    RunFile(std::filesystem::path(statement.place.file).parent_path() / (arguments.Word() + ".level"));
}

void LevelReader::SetValue(const LevelStatement&, Arguments& arguments) {
    std::string name = arguments.Word();
    // The sum is worked out now, so that a later change of a name in it doesn't alter this value.
    values[name] = fmt::format("{}", arguments.Number());
}

void LevelReader::AddMaterial(const LevelStatement&, Arguments& arguments) {
    // A name used again goes on with the material that is there: the texture is replaced, flags
    // are added, and the scale, colour and contents stay unless this line names others.
    Material& material = materials[arguments.Word()];
    material.look.texture = arguments.Word();
    if (material.look.texture == "none") material.look.texture.clear();
    // Gathered apart from the material, so that solid gives way only if a contents word comes.
    int32_t contents = 0;
    while (!arguments.IsEmpty()) {
        if (arguments.Take("scale")) {
            material.look.scale = arguments.Number();
        } else if (arguments.Take("fits")) {
            material.look.fits = true;
        } else if (arguments.Take("round")) {
            material.look.isRound = true;
        } else if (arguments.Take("colour")) {
            material.look.colour = arguments.Point();
        } else if (arguments.Take("glow")) {
            material.look.flags |= SurfaceFlag::Light;
            material.look.value = static_cast<int32_t>(arguments.Number());
        } else {
            std::string word = arguments.Word();
            auto row = std::find_if(std::begin(FlagWords), std::end(FlagWords),
                                    [&](const FlagWord& flag) { return flag.word == word; });
            if (row == std::end(FlagWords)) throw std::invalid_argument("no surface is " + word);
            material.look.flags |= row->surface;
            contents |= row->contents;
        }
    }
    if (contents) material.contents = contents;
}

void LevelReader::AddPrefab(const LevelStatement& statement, Arguments& arguments) {
    // A copy of the whole statement, since those of an included file are gone when RunFile
    // returns. Its words from the third on are the defaults that PlacePrefab reads.
    prefabs[arguments.Word()] = statement;
}

// Takes `name=value` words; a value may be a sum or the name of a material. All other words are options, which the
// prefab passes on as `<options>`.
void LevelReader::PlacePrefab(const LevelStatement& statement, Arguments& arguments) {
    std::string name = arguments.Text();
    auto prefab = prefabs.find(name);
    if (prefab == prefabs.end()) throw std::invalid_argument("no prefab is named " + name);
    const LevelPoint position = arguments.PointOrGround();
    float turn = arguments.Take("turn") ? arguments.Number() : 0;

    // First what the prefab says itself, then what this place wants else.
    LevelValues inner = values;
    inner.erase("options"); // those of a prefab around it
    std::string options;
    // A default is kept as it is written. What the place gives is worked out at once by ValueOf,
    // which still uses the outer values because they are swapped further down.
    auto take = [&](const std::string& word, bool isDefault) {
        const size_t equals = word.find('=');
        std::string value = word.substr(equals + 1);
        if (equals == std::string::npos) options += word + ' ';
        else inner[word.substr(0, equals)] = isDefault ? value : ValueOf(value);
    };
    const LevelStatement& body = prefab->second;
    // The first two words are `prefab` and its name.
    for (size_t i = 2; i < body.words.size(); ++i)
        take(body.words[i], true);
    // Emptied here, so that the loop below gathers the place's options alone.
    if (!options.empty()) inner["options"] = std::exchange(options, {});
    // Options at the prefab's own definition show that it takes some; without them, a stray word
    // at the place is an error.
    const bool hasOptions = inner.contains("options");
    while (!arguments.IsEmpty())
        take(arguments.Text(), false);
    if (!options.empty() && !hasOptions) throw std::invalid_argument(name + " has no options, such as " + options);
    // They replace the defaults and don't join them: a prefab defined with `red` and placed with
    // `blue` passes on just `blue`.
    if (!options.empty()) inner["options"] = options;
    // The second swap below brings the outer values back, so whatever the body sets is forgotten
    // with it.
    std::swap(values, inner);
    // A prefab within a prefab keeps the outermost site.
    const LevelStatement* outerSite = std::exchange(prefabSite, prefabSite ? prefabSite : &statement);
    RunInner(body.body, placement.Inner(position, turn));
    prefabSite = outerSite;
    std::swap(values, inner);
}

// What goes wrong with a prefab's parts later is the fault of the level that placed it there.
const SourcePlace& LevelReader::SiteOf(const LevelStatement& statement) const {
    return prefabSite ? prefabSite->place : statement.place;
}

// Of a name, a sum, or a plain text.
std::string LevelReader::ValueOf(const std::string& text) const {
    // A known name comes first, then a sum; what is neither stays as it is, such as the name of a
    // material. With w at 32, `w` gives 32, `w+8` gives 40 and `brick` stays `brick`.
    if (auto known = values.find(text); known != values.end()) return known->second;
    try {
        return fmt::format("{}", Evaluate(text, values));
    } catch (const std::invalid_argument&) {
        return text;
    }
}

void LevelReader::Repeat(const LevelStatement& statement, Arguments& arguments) {
    // A fraction is cut off, and with 0 or less the body is never read.
    int count = static_cast<int>(arguments.Number());
    Vector3 step = arguments.Take("step") ? arguments.Point() : Vector3{};
    float turn = arguments.Take("turn") ? arguments.Number() : 0;
    // A repeat inside another one uses `i` too, so the outer count has to be put back when the
    // inner one is done.
    std::string outer = values["i"];
    for (int i = 0; i < count; ++i) {
        values["i"] = fmt::format("{}", i);
        auto times = static_cast<float>(i);
        // Each copy is placed from the start and not from the one before, so turns don't bend the
        // row. With a step of 64 0 0 and a turn of 90, the copy with i = 2 stands at 128 0 0,
        // turned by 180.
        RunInner(statement.body, placement.Inner({step * times}, turn * times));
    }
    values["i"] = outer;
}

void LevelReader::Group(const LevelStatement& statement, Arguments& arguments) {
    const LevelPoint position = arguments.PointOrGround();
    float turn = arguments.Take("turn") ? arguments.Number() : 0;
    RunInner(statement.body, placement.Inner(position, turn));
}

// The reference goes into a map, whose elements stay put when others are added, so AddRoom can
// hold three of them at once.
const Material& LevelReader::MaterialNamed(const std::string& name) const {
    auto value = values.find(name); // a prefab's own name for it
    auto material = materials.find(value == values.end() ? name : value->second);
    if (material == materials.end()) throw std::invalid_argument("no material is named " + name);
    return material->second;
}

// The planes come back in the form's own coordinates; the callers put them through the placement.
// Hull and brush read the statement's body, the others a box from the arguments.
std::vector<SourcePlane> LevelReader::TakeShape(const LevelStatement& statement, const std::string& shape,
                                                Arguments& arguments) {
    if (shape == "hull") {
        std::vector<Vector3> points;
        for (const LevelStatement& line : statement.body) {
            // Starts at word 0, since these lines have no form's name in front.
            Arguments words(line, values, 0);
            while (!words.IsEmpty())
                points.push_back(words.Point());
        }
        return HullShape(points);
    }
    if (shape == "brush") {
        std::vector<SourcePlane> planes;
        for (const LevelStatement& line : statement.body) {
            Arguments words(line, values, 0);
            Vector3 normal = words.Point();
            // The normal may have any length but zero, because the distance is divided along with
            // it: `0 3 4 10` becomes the normal (0, 0.6, 0.8) at distance 2.
            float length = Length(normal);
            planes.push_back({normal / length, words.Number() / length});
        }
        return planes;
    }
    Bounds box = arguments.Box();
    if (shape == "wedge") return WedgeShape(box, arguments.Direction());
    if (shape == "arch") return ArchShape(box, arguments.Direction());
    if (shape == "column") return ColumnShape(box, arguments.Take("sides") ? static_cast<int>(arguments.Number()) : 8);
    return BoxShape(box);
}

SourceBrush& LevelReader::AddBrush(const LevelStatement& statement, const std::vector<SourcePlane>& planes,
                                   const Material& material) {
    // The world's brushes are themselves the ground, so they can't wait to be let down to it.
    if (placement.aboveGround && target == 0)
        throw std::invalid_argument("only entities can be let down to the ground");
    SourceBrush brush{.contents = material.contents, .place = SiteOf(statement)};
    for (const SourcePlane& plane : planes)
        brush.sides.push_back({placement.Apply(plane), material.look});
    // The sides stand in the order of the planes, which AddShape relies on. The reference lasts
    // until the same entity gets its next brush.
    return Target().brushes.emplace_back(std::move(brush));
}

// After the material may follow others for the sides that look into a direction, or `around`.
void LevelReader::AddShape(const LevelStatement& statement, Arguments& arguments) {
    const std::string& shape = statement.words.front();
    std::vector<SourcePlane> planes = TakeShape(statement, shape, arguments);
    SourceBrush& brush = AddBrush(statement, planes, MaterialNamed(arguments.Text()));
    brush.dividesSight = shape == "wall";
    // Later words win where two of them mean the same side.
    while (!arguments.IsEmpty()) {
        bool isAround = arguments.Take("around");
        Vector3 direction = isAround ? Vector3{} : arguments.Direction();
        const Material& material = MaterialNamed(arguments.Text());
        for (size_t i = 0; i < planes.size(); ++i) {
            // This is the normal before turning, so directions belong to the shape and turn along
            // with it.
            Vector3 normal = planes[i].normal;
            // A side that is 45 degrees off the direction still counts, at 0.71, and one at 60
            // degrees doesn't, at 0.5. `around` takes sides that lean less than about 17 degrees
            // from upright.
            bool isMeant = isAround ? std::fabs(normal.z) < 0.3f : Dot(normal, direction) > 0.6f;
            if (isMeant) brush.sides[i].look = material.look;
        }
    }
}

// Walls, floor and ceiling around an open box. Rooms may share a wall, so the outer sides give way to all others; a sky
// has none.
void LevelReader::AddRoom(const LevelStatement& statement, Arguments& arguments) {
    Bounds inside = arguments.Box();
    const Material& walls = MaterialNamed(arguments.Text());
    const Material& floor = arguments.Take("floor") ? MaterialNamed(arguments.Text()) : walls;
    const Material& ceiling = arguments.Take("ceiling") ? MaterialNamed(arguments.Text()) : walls;
    // In the map's coordinates, because AddBrush has already placed the sides it is compared with.
    Vector3 centre = placement.Apply(inside.Centre());
    std::array<Bounds, 6> slabs = WallsAround(inside, RoomWallThickness);
    for (size_t i = 0; i < slabs.size(); ++i) {
        SourceBrush& wall = AddBrush(statement, BoxShape(slabs[i]), i == 0 ? floor : i == 1 ? ceiling : walls);
        wall.dividesSight = true;
        // The inner side comes first: it lends its look to whatever is cut into the wall.
        std::partition(wall.sides.begin(), wall.sides.end(),
                       [&](const SourceSide& side) { return side.plane.DistanceTo(centre) > 0; });
        // After the partition the first side is the one that faces the room; all behind it are
        // marked as back sides, which lose a shared surface to a front.
        for (SourceSide& side : std::span(wall.sides).subspan(1)) {
            side.isBack = true;
            if (side.look.flags & SurfaceFlag::Sky) side.look = {};
        }
    }
}

void LevelReader::AddStairs(const LevelStatement& statement, Arguments& arguments) {
    Bounds box = arguments.Box();
    Vector3 rise = arguments.Direction();
    // Stairs that don't climb along x climb along y.
    int axis = rise.x != 0 ? 0 : 1;
    int count = static_cast<int>(arguments.Number());
    const Material& material = MaterialNamed(arguments.Text());
    // The size of one step in all three directions; the loop uses z and the climbing axis.
    Vector3 tread = (box.maxs - box.mins) / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        // Every step stands on the bottom of the box and reaches to its far end, so the steps lie
        // inside one another. For a box 64 long and 32 high with 4 steps along x, the second one
        // goes from 16 to 64 and is 16 high.
        Bounds step = box;
        step.maxs.z = box.mins.z + tread.z * static_cast<float>(i + 1);
        if (rise[axis] > 0) step.mins[axis] += tread[axis] * static_cast<float>(i);
        else step.maxs[axis] -= tread[axis] * static_cast<float>(i);
        AddBrush(statement, BoxShape(step), material);
    }
}

// Takes a shape away from all that stands so far; a material at the end covers the cut.
void LevelReader::Cut(const LevelStatement& statement, Arguments& arguments) {
    // Without a shape's name the cut is a box.
    std::string shape = arguments.Take("arch") ? "arch" : arguments.Take("column") ? "column" : "box";
    SourceBrush hole;
    // The hole is placed first, because the brushes it meets are already in the map's coordinates.
    for (const SourcePlane& plane : TakeShape(statement, shape, arguments))
        hole.sides.push_back({placement.Apply(plane), {}});
    if (!arguments.IsEmpty()) {
        const Material& material = MaterialNamed(arguments.Text());
        for (SourceSide& side : hole.sides)
            side.look = material.look;
    }
    std::vector<SourceBrush> left;
    // In an entity's body this cuts the entity's own brushes and leaves the world alone.
    for (SourceBrush& brush : Target().brushes) {
        if (!brush.Extent().Touches(hole.Extent())) { // true of most
            left.push_back(std::move(brush));
            continue;
        }
        // The parts take the place of their brush in the list, so the order of the others doesn't
        // change.
        auto parts = CutAway(brush, hole);
        std::move(parts.begin(), parts.end(), std::back_inserter(left));
    }
    Target().brushes = std::move(left);
}

// A doorway that divides two areas, and the switch that a door fires to open it.
void LevelReader::AddPortal(const LevelStatement& statement, Arguments& arguments) {
    std::string name = arguments.Text();
    Bounds box = arguments.Box();
    // Contents of 0 stop nobody: the brush is there for its portal number and for dividing sight.
    SourceBrush brush{.contents = 0, .dividesSight = true, .portal = portalCount, .place = SiteOf(statement)};
    for (const SourcePlane& plane : BoxShape(box))
        brush.sides.push_back({placement.Apply(plane), {}});
    // It goes to the world even while an entity's body is being read.
    map.World().brushes.push_back(std::move(brush));
    SourceEntity& entity = map.AddEntity("portal_switch", placement.Apply(box.Centre()));
    entity.place = SiteOf(statement);
    entity.keys.push_back({"label", name});
    // Counted up only here, after the brush has taken the same number.
    entity.keys.push_back({"portal", fmt::format("{}", portalCount++)});
}

// A key may name something that the game has to know.
void CheckName(const KindRow& kind, std::string_view key, const std::string& name) {
    // An empty name is allowed and means that nothing is looked up.
    if (name.empty()) return;
    if (key == "item" && !ItemTable::Find(name)) throw std::invalid_argument("no item is named " + name);
    if (key == "cause" && !CauseNamed(name)) throw std::invalid_argument("nobody is hurt by " + name);
    const bool isPerson =
        key == "name" && kind.makers.classes & KindClass::Actor && name != "none"; // one of the locals
    // Stranger is what the search gives for a name it doesn't know. Kinds that aren't actors may
    // be named freely.
    if (isPerson && CharacterNames::Find(name) == Person::Stranger)
        throw std::invalid_argument("src/entities/People.inc knows no " + name);
}

// Tries `at` and `story` first, then the entity's options, then its keys, so an option wins over a
// key of the same name. The classname has to be that of a known kind, since the row is used
// unchecked.
void LevelReader::TakeKeys(SourceEntity& entity, Arguments& arguments) {
    const KindRow& kind = *FindKindByName(*entity.Find("classname"));
    while (!arguments.IsEmpty()) {
        if (arguments.Take("at")) {
            // Counted from the placement around the entity, and it replaces the place that
            // AddEntity gave it.
            const Placement place = placement.Inner(arguments.PointOrGround());
            entity.origin = place.offset;
            entity.aboveGround = place.aboveGround;
            continue;
        }
        if (arguments.Take("story")) {
            const std::string word = arguments.Text();
            if (word == "none") continue; // most of what prefabs make means nothing to the story
            // Struck off the list, so that a second entity with the same word is refused, as is
            // the second copy of a prefab that says it.
            if (storyWords.erase(word) == 0)
                throw std::invalid_argument(fmt::format(
                    "src/story/StoryThings.inc doesn't ask for `story {}` here, or something has said it already",
                    word));
            entity.keys.push_back({"story", word});
            continue;
        }
        std::string key = arguments.Word();
        // Each word in here has to be an option of this kind; a key isn't accepted.
        if (key.starts_with('<')) { // a prefab's options
            std::istringstream words("none " + arguments.Resolved(key));
            for (std::string word; words >> word;)
                if (!AddOption(entity.keys, kind.kind, word))
                    throw std::invalid_argument("there is no option named " + word);
        } else if (AddOption(entity.keys, kind.kind, key)) {
            continue;
        } else if (!key.starts_with('_') && !IsMapKey(key)) { // those are for the compiler alone
            throw std::invalid_argument(
                fmt::format("a {} has neither an option nor a key named {}", *entity.Find("classname"), key));
        } else if (key == "angle") {
            float angle = arguments.Number();
            // These two aren't compass angles, so a turn must not be added to them. Others turn
            // along: 90 inside a group turned by 90 is written as 180.
            bool isVertical = angle == -1 || angle == -2; // up and down
            entity.keys.push_back({key, fmt::format("{:g}", isVertical ? angle : angle + placement.turn)});
        } else {
            const std::string text = arguments.Text();
            CheckName(kind, key, text);
            entity.keys.push_back({key, text});
        }
    }
}

void LevelReader::SetWorldKeys(const LevelStatement& statement, Arguments& arguments) {
    // A second `world` adds its keys to the first one's, and the place becomes that of the latest.
    map.World().place = SiteOf(statement);
    TakeKeys(map.World(), arguments);
}

void LevelReader::AddWayStart(const LevelStatement&, Arguments& arguments) {
    map.wayStarts.push_back(placement.Apply(arguments.Point()));
}

void LevelReader::AddSkyWall(const LevelStatement&, Arguments& arguments) {
    // All sky walls share this one key: each adds six numbers, three for either corner, with a
    // space after every number.
    std::string& walls = map.World().ValueOf("sky_walls");
    for (int corner = 0; corner < 2; ++corner) {
        const Vector3 place = placement.Apply(arguments.Point());
        walls += fmt::format("{:g} {:g} {:g} ", place.x, place.y, place.z);
    }
}

// Leaves one of the words of `grey|red|blue`: who stands elsewhere gets another.
void ChooseWords(std::string& text, Vector3 place) {
    // Taken from the place instead of from chance, so the same map always gets the same words. At
    // (32, 16, 0) it is (224 + 208) / 16 = 27, and 27 % 3 = 0 picks `grey`; at (48, 16, 0) it is
    // 34, which picks `red`.
    auto dice = static_cast<ptrdiff_t>(std::abs(place.x * 7 + place.y * 13 + place.z * 3) / 16);
    // Each round leaves one word without bars, so the loop ends. The dice goes up by one, so that
    // several such words in a text needn't all choose the same position.
    for (size_t bar; (bar = text.find('|')) != text.npos; ++dice) {
        // Without a space in front, rfind gives npos, and adding 1 makes it 0, the start of the
        // text.
        const size_t start = text.rfind(' ', bar) + 1, end = std::min(text.find(' ', bar), text.size());
        std::string word = text.substr(start, end - start);
        // Drops as many alternatives from the front as the dice says; the line after the loop then
        // cuts off those behind the chosen one.
        for (auto left = dice % (std::ranges::count(word, '|') + 1); left > 0; --left)
            word.erase(0, word.find('|') + 1);
        text.replace(start, end - start, word.substr(0, word.find('|')));
    }
}

void LevelReader::AddEntity(const LevelStatement& statement, Arguments& arguments) {
    // There is a single target, and it goes back to the world after a body, so bodies of entities
    // can't be nested.
    if (target != 0) throw std::invalid_argument("an entity can't stand inside another one");
    const std::string kind = arguments.Form();
    SourceEntity& entity = map.AddEntity(kind, placement.offset);
    entity.place = SiteOf(statement);
    entity.aboveGround = placement.aboveGround;
    // For these two the text comes right after the name, so it has to be taken before TakeKeys
    // reads the rest as keys.
    if (kind == "hint" || kind == "news") entity.keys.push_back({"message", arguments.Text()});
    TakeKeys(entity, arguments);
    // After TakeKeys, so that an `at` counts for the choice.
    for (auto& [key, text] : entity.keys)
        ChooseWords(text, entity.origin);
    if (!statement.hasBody) return;
    target = map.entities.size() - 1;
    // The body is read with the placement around the entity: `at` moves the origin but not the
    // brushes.
    Run(statement.body);
    target = 0;
    if (map.entities.back().brushes.empty()) throw std::invalid_argument("the entity has no brushes");
}

} // namespace

// A new reader for each level, so that no values, materials or prefabs carry over from one to the
// next.
MapSource ReadLevel(const std::filesystem::path& file) {
    return LevelReader().Read(file);
}
