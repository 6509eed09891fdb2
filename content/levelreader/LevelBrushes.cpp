/*
 * Turns statements into brushes, each a list of planes with a look for every side. A shape is
 * first worked out in the statement's own coordinates, then AddBrush moves it by the scene's
 * placement and appends it to the scene's target, the world or the entity whose body is being
 * read. Arguments are used up from left to right, so the order in which the Take functions are
 * called is the syntax of a statement. A cut works on what the target holds at that moment, so the
 * order of statements in a level matters too.
 */
#include "levelreader/LevelBrushes.h"

#include "mapcompiler/BrushShapes.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <stdexcept>

#include <fmt/format.h>

static constexpr float RoomWallThickness = 16;

// The words that share AddShape are told apart there by reading the first word again. `arch` is
// missing since only a cut can have that shape.
const LevelForm<LevelBrushes> LevelBrushes::forms[] = {
    {"material", &LevelBrushes::AddMaterial}, {"wall", &LevelBrushes::AddShape},
    {"box", &LevelBrushes::AddShape},         {"wedge", &LevelBrushes::AddShape},
    {"column", &LevelBrushes::AddShape},      {"hull", &LevelBrushes::AddShape},
    {"brush", &LevelBrushes::AddShape},       {"room", &LevelBrushes::AddRoom},
    {"stairs", &LevelBrushes::AddStairs},     {"cut", &LevelBrushes::Cut},
    {"portal", &LevelBrushes::AddPortal},
};

bool LevelBrushes::Read(const LevelStatement& statement, LevelArguments& arguments) {
    return ReadForm<LevelBrushes>(*this, forms, statement, arguments);
}

void LevelBrushes::AddMaterial(const LevelStatement&, LevelArguments& arguments) {
    materials.Add(arguments);
}

// A scene value of this name is followed one step and no further: where `trim` has the value
// `oak`, the word `trim` gives the material `oak`. The reference points into a std::map, so it
// stays valid when more materials are added.
const Material& LevelBrushes::TakeMaterial(LevelArguments& arguments) const {
    const std::string name = arguments.Text();
    const auto value = scene.values.find(name); // a prefab's own name for it
    return materials.Named(value == scene.values.end() ? name : value->second);
}

// Gives the planes before any placement. `hull` and `brush` read the lines of the body and leave
// the arguments alone; the others begin with a box in the statement itself. A word without a case
// of its own, such as `wall`, ends as a plain box.
std::vector<SourcePlane> LevelBrushes::TakeShape(const LevelStatement& statement, const std::string& shape,
                                                 LevelArguments& arguments) const {
    if (shape == "hull") {
        std::vector<Vector3> points;
        for (const LevelStatement& line : statement.body) {
            // Lines of a body have no form in front, so reading starts at word 0.
            LevelArguments words(line, scene.values, 0);
            while (!words.IsEmpty())
                points.push_back(words.Point());
        }
        return HullShape(points);
    }
    if (shape == "brush") {
        std::vector<SourcePlane> planes;
        for (const LevelStatement& line : statement.body) {
            LevelArguments words(line, scene.values, 0);
            Vector3 normal = words.Point();
            float length = Length(normal);
            // The distance has to shrink along with the normal, or the plane would move: a normal
            // of 0 0 2 with the distance 64 becomes 0 0 1 with 32.
            planes.push_back({normal / length, words.Number() / length});
        }
        return planes;
    }
    Bounds box = arguments.Box();
    if (shape == "wedge") return WedgeShape(box, arguments.Direction());
    if (shape == "arch") return ArchShape(box, arguments.Direction());
    // `sides` and its number have to be used up here when present, because the caller takes the
    // next word for the material.
    if (shape == "column") return ColumnShape(box, arguments.Take("sides") ? static_cast<int>(arguments.Number()) : 8);
    return BoxShape(box);
}

// The reference is good only until the next brush is appended to the same target, which may move
// the list.
SourceBrush& LevelBrushes::AddBrush(const LevelStatement& statement, const std::vector<SourcePlane>& planes,
                                    const Material& material) {
    // Target 0 is the world. Heights above the ground are settled per entity after the last
    // statement, so a brush of the world can't wait for that.
    if (scene.placement.aboveGround && scene.target == 0)
        throw std::invalid_argument("only entities can be let down to the ground");
    SourceBrush brush{.contents = material.contents, .place = scene.SiteOf(statement)};
    // The sides keep the order of the planes; AddShape pairs them by index.
    for (const SourcePlane& plane : planes)
        brush.sides.push_back({scene.placement.Apply(plane), material.look});
    return scene.Target().brushes.emplace_back(std::move(brush));
}

// After the material may follow others for the sides that look into a direction, or `around`.
void LevelBrushes::AddShape(const LevelStatement& statement, LevelArguments& arguments) {
    const std::string shape = arguments.Form();
    std::vector<SourcePlane> planes = TakeShape(statement, shape, arguments);
    SourceBrush& brush = AddBrush(statement, planes, TakeMaterial(arguments));
    brush.dividesSight = shape == "wall";
    while (!arguments.IsEmpty()) {
        bool isAround = arguments.Take("around");
        Vector3 direction = isAround ? Vector3{} : arguments.Direction();
        const Material& material = TakeMaterial(arguments);
        // The normals are those from before the placement, so a direction is meant as the
        // statement sees it, and the look turns along with a turned prefab.
        for (size_t i = 0; i < planes.size(); ++i) {
            Vector3 normal = planes[i].normal;
            // `around` takes sides within about 17 degrees of upright. A direction of length one
            // takes normals within about 53 degrees of it, so a slope with the normal 0.7 0 0.7
            // counts both as up and as east, but not as around.
            bool isMeant = isAround ? std::fabs(normal.z) < 0.3f : Dot(normal, direction) > 0.6f;
            // Only the look changes; the contents stay those of the first material. Where two
            // choices meet on a side, the later one wins.
            if (isMeant) brush.sides[i].look = material.look;
        }
    }
}

// Walls, floor and ceiling around an open box. Rooms may share a wall, so the outer sides give way to all others; a sky
// has none.
void LevelBrushes::AddRoom(const LevelStatement& statement, LevelArguments& arguments) {
    Bounds inside = arguments.Box();
    const Material& walls = TakeMaterial(arguments);
    // `floor` has to come before `ceiling`, and either may be left out: the walls' material then
    // serves for it.
    const Material& floor = arguments.Take("floor") ? TakeMaterial(arguments) : walls;
    const Material& ceiling = arguments.Take("ceiling") ? TakeMaterial(arguments) : walls;
    // The sides compared with it below have been placed already, so the centre must be placed as
    // well.
    Vector3 centre = scene.placement.Apply(inside.Centre());
    std::array<Bounds, 6> slabs = WallsAround(inside, RoomWallThickness);
    for (size_t i = 0; i < slabs.size(); ++i) {
        // Counts on WallsAround giving the floor first and the ceiling second.
        SourceBrush& wall = AddBrush(statement, BoxShape(slabs[i]), i == 0 ? floor : i == 1 ? ceiling : walls);
        wall.dividesSight = true;
        // The inner side comes first: it lends its look to whatever is cut into the wall.
        std::partition(wall.sides.begin(), wall.sides.end(),
                       [&](const SourceSide& side) { return side.plane.DistanceTo(centre) > 0; });
        // Skips the inner side, which is the one that has the room's centre in front of it. This
        // holds as long as exactly one side of each slab does.
        for (SourceSide& side : std::span(wall.sides).subspan(1)) {
            side.isBack = true;
            if (side.look.flags & SurfaceFlag::Sky) side.look = {};
        }
    }
}

// Each step reaches from its front edge to the far end of the box and from the bottom up, so the
// steps overlap and leave no hollow below. In a box 64 long and 64 high with 4 steps, the third
// starts at 32 and is 48 high.
void LevelBrushes::AddStairs(const LevelStatement& statement, LevelArguments& arguments) {
    Bounds box = arguments.Box();
    Vector3 rise = arguments.Direction();
    int axis = rise.x != 0 ? 0 : 1;
    int count = static_cast<int>(arguments.Number());
    const Material& material = TakeMaterial(arguments);
    Vector3 tread = (box.maxs - box.mins) / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        Bounds step = box;
        step.maxs.z = box.mins.z + tread.z * static_cast<float>(i + 1);
        // The end that moves is the one where the climb begins; the far end stays at the box.
        if (rise[axis] > 0) step.mins[axis] += tread[axis] * static_cast<float>(i);
        else step.maxs[axis] -= tread[axis] * static_cast<float>(i);
        AddBrush(statement, BoxShape(step), material);
    }
}

// Takes a shape away from all that stands so far; a material at the end covers the cut.
void LevelBrushes::Cut(const LevelStatement& statement, LevelArguments& arguments) {
    // The word for the shape may be left out, which means a box.
    std::string shape = arguments.Take("arch") ? "arch" : arguments.Take("column") ? "column" : "box";
    SourceBrush hole;
    // The brushes in the target are placed already, so the hole must be too. It only serves for
    // cutting and never joins the map itself.
    for (const SourcePlane& plane : TakeShape(statement, shape, arguments))
        hole.sides.push_back({scene.placement.Apply(plane), {}});
    if (!arguments.IsEmpty()) {
        const Material& material = TakeMaterial(arguments);
        for (SourceSide& side : hole.sides)
            side.look = material.look;
    }
    // A brush may fall into several parts, so the list is built anew, in the old order, and put in
    // place of the old one at the end.
    std::vector<SourceBrush> left;
    for (SourceBrush& brush : scene.Target().brushes) {
        if (!brush.Extent().Touches(hole.Extent())) { // true of most
            left.push_back(std::move(brush));
            continue;
        }
        auto parts = CutAway(brush, hole);
        std::move(parts.begin(), parts.end(), std::back_inserter(left));
    }
    scene.Target().brushes = std::move(left);
}

// A doorway that divides two areas, and the switch that a door fires to open it.
void LevelBrushes::AddPortal(const LevelStatement& statement, LevelArguments& arguments) {
    std::string name = arguments.Text();
    Bounds box = arguments.Box();
    // Goes to the world even when the statement stands in the body of an entity. Its number must
    // be the one that the switch gets below.
    SourceBrush brush{.contents = 0, .dividesSight = true, .portal = portalCount, .place = scene.SiteOf(statement)};
    for (const SourcePlane& plane : BoxShape(box))
        brush.sides.push_back({scene.placement.Apply(plane), {}});
    scene.map.World().brushes.push_back(std::move(brush));
    SourceEntity& entity = scene.map.AddEntity("portal_switch", scene.placement.Apply(box.Centre()));
    entity.place = scene.SiteOf(statement);
    entity.keys.push_back({"label", name});
    // The count goes up only here, after brush and switch have both used the same number.
    entity.keys.push_back({"portal", fmt::format("{}", portalCount++)});
}
