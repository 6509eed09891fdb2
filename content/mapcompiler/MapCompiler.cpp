/*
 * Compiles a parsed map into the bytes of a map file. The world goes first and becomes model 0;
 * each other entity with brushes becomes a further model, which its text names as "*1", "*2" and
 * so on. For each model the brushes are made into solids, a tree is built from them, and faces,
 * nodes and leaves are added to the lists. All models share one plane table and one LumpBuilder,
 * so tree-local indices are shifted by what the lists already hold. Planes are written last,
 * because every model may add some.
 */
#include "mapcompiler/MapCompiler.h"

#include "mapcompiler/ClusterVisibility.h"
#include "mapcompiler/LumpBuilder.h"
#include "mapcompiler/MapRegions.h"
#include "mapcompiler/TextureAxes.h"
#include "sourcetext/SourceError.h"

#include <algorithm>

#include <fmt/format.h>

namespace {

constexpr float WorldMargin = 64; // empty space around the walls
constexpr float ModelMargin = 8;
constexpr float MapLimit = 8000; // no brush lies farther out
// One byte of the field stays free for the closing zero.
constexpr size_t LongestTextureName = sizeof(MapFormat::TextureInfo::name) - 1;
constexpr size_t LongestValue = 1000; // of an entity's key

// Bounds are stored as whole numbers, so mins go down and maxs go up to keep the exact box inside:
// -3.2 becomes -4 as a minimum and -3 as a maximum.
MapFormat::ShortPoint RoundDown(Vector3 v) {
    return {static_cast<int16_t>(std::floor(v.x)), static_cast<int16_t>(std::floor(v.y)),
            static_cast<int16_t>(std::floor(v.z))};
}

MapFormat::ShortPoint RoundUp(Vector3 v) {
    return {static_cast<int16_t>(std::ceil(v.x)), static_cast<int16_t>(std::ceil(v.y)),
            static_cast<int16_t>(std::ceil(v.z))};
}

// Of the lamps with a `_daylight` key, which stand for sun and sky where people and things are lit: those know lamps
// only.
Vector3 DaylightColour(const SourceEntity& world) {
    // The sun counts for six tenths: a sky of (10, 20, 30) and a sun of (100, 100, 50) give (70,
    // 80, 60).
    return world.VectorOf("_sky") + world.VectorOf("_sun") * 0.6f;
}

// A face is outside when no leaf it touches belongs to a cluster; one cluster among them is enough
// to keep it. Inline models are exempt, since all their regions have cluster -1.
bool IsOutside(const BuiltFace& face, const MapTree& tree, const MapRegions& regions) {
    return !regions.isInline && std::all_of(face.leaves.begin(), face.leaves.end(),
                                            [&](int leaf) { return regions.clusters[tree.leaves[leaf].region] < 0; });
}

// Good for one Compile call, since the lists only grow. The source is held by reference and has to
// outlive the object.
class MapCompiler {
public:
    MapCompiler(const MapSource& source, MapShape shape) : source(source), shape(shape) {}

    std::vector<std::byte> Compile() {
        AddWorld();
        for (const SourceEntity& entity : source.entities) {
            std::string modelName;
            // The world is told apart by its address, not by its keys. Its model is already in the
            // list, so the first brush entity gets "*1"; the name has to be taken before
            // AddBrushEntity lengthens that list.
            if (&entity != &source.World() && !entity.brushes.empty()) {
                modelName = fmt::format("*{}", builder.lumps.models.size());
                AddBrushEntity(entity);
            }
            AddEntityText(entity, modelName);
        }
        builder.AddPlanes(planes);
        builder.CheckLimits();
        return builder.lumps.ToFile();
    }

private:
    // Both lists run parallel to the entity's brushes, so one index serves for the source brush,
    // its solid and its texture numbers.
    struct ModelBrushes {
        std::vector<TreeBrush> shapes;
        std::vector<std::vector<int>> textureInfos; // of the sides of each source brush
    };

    ModelBrushes BuildBrushes(const SourceEntity& entity);
    void AddWorld();
    void AddBrushEntity(const SourceEntity& entity);
    void AddVisibility(const MapTree& tree, const MapRegions& regions);
    void AddAreas(const MapRegions& regions);
    void AddModel(const ModelBrushes& brushes, const MapTree& tree, const MapRegions& regions);
    std::vector<std::vector<int>> AddFaces(const ModelBrushes& brushes, const MapTree& tree, const MapRegions& regions);
    void AddLeaf(const MapTree::Leaf& leaf, const std::vector<int>& faces, const std::vector<int>& brushNumbers,
                 const MapRegions& regions);
    void AddEntityText(const SourceEntity& entity, const std::string& modelName);

    const MapSource& source;
    MapShape shape;
    PlaneTable planes;
    LumpBuilder builder;
};

MapCompiler::ModelBrushes MapCompiler::BuildBrushes(const SourceEntity& entity) {
    ModelBrushes brushes;
    for (const SourceBrush& brush : entity.brushes) {
        auto fail = [&](const char* what) {
            // Brushes are counted from 1 in messages.
            throw SourceError(brush.place, fmt::format("brush {}: {}", &brush - entity.brushes.data() + 1, what));
        };
        std::vector<int> outward; // from here on the entity's origin is the middle of the world
        // Moves the plane by the origin: with normal (1, 0, 0), distance 100 and an origin at x =
        // 64, the new distance is 36. One plane is added per source side in the same order, which
        // lets side.origin index brush.sides below.
        for (const SourceSide& side : brush.sides)
            outward.push_back(planes.Find({side.plane.normal, -side.plane.DistanceTo(entity.origin)}));
        ConvexSolid solid(planes, outward);
        if (solid.IsEmpty()) fail("its sides enclose nothing");
        const Bounds& box = solid.Extent();
        for (int axis = 0; axis < 3; ++axis) {
            // A brush with an open side reaches far past the limit, so this one test finds both
            // mistakes.
            if (box.mins[axis] < -MapLimit || box.maxs[axis] > MapLimit) fail("it isn't closed or lies too far out");
        }

        // Sides without a texture, and those that don't appear in the finished solid, keep -1.
        std::vector<int> textureInfos(brush.sides.size(), -1), backSides;
        for (const ConvexSolid::Side& side : solid.Sides()) {
            const SourceSide& look = brush.sides[side.origin];
            if (look.look.texture.size() > LongestTextureName) fail("the name of its texture is too long");
            // The side's shape is already relative to the entity, so the origin goes along to lay
            // the texture.
            if (!look.look.texture.empty())
                textureInfos[side.origin] = builder.AddTextureInfo(LayTexture(look, side.shape, entity.origin));
            if (look.isBack) backSides.push_back(side.origin);
        }
        // The solid is moved away last, because the box and the sides used above belong to it.
        brushes.shapes.push_back(
            {std::move(solid), brush.contents, brush.dividesSight, brush.portal, std::move(backSides)});
        brushes.textureInfos.push_back(std::move(textureInfos));
    }
    return brushes;
}

// The order matters: regions are found in the tree, and both the visibility and the leaves need
// the cluster and area numbers that FindRegions gives out.
void MapCompiler::AddWorld() {
    const SourceEntity& world = source.World();
    if (world.brushes.empty()) throw SourceError(world.place, "the world has no brushes");
    ModelBrushes brushes = BuildBrushes(world);
    MapTree tree = BuildTree(planes, brushes.shapes, WorldMargin);
    MapRegions regions = FindRegions(planes, tree, source, shape);
    AddVisibility(tree, regions);
    AddAreas(regions);
    AddModel(brushes, tree, regions);
}

void MapCompiler::AddBrushEntity(const SourceEntity& entity) {
    ModelBrushes brushes = BuildBrushes(entity);
    MapTree tree = BuildTree(planes, brushes.shapes, ModelMargin);
    // A model that isn't the world has no clusters or areas of its own. The lists are still
    // filled, one entry per region, because AddLeaf looks up each leaf's region in them.
    MapRegions noRegions{.isInline = true};
    noRegions.clusters.resize(tree.regions.size(), -1);
    noRegions.areas.resize(tree.regions.size());
    AddModel(brushes, tree, noRegions);
}

void MapCompiler::AddVisibility(const MapTree& tree, const MapRegions& regions) {
    std::vector<ClusterOpening> openings;
    for (const MapTree::Opening& opening : tree.openings) {
        // Without openings the visibility is still built for all clusters, just from an empty
        // list.
        if (shape == MapShape::Unseen) break;
        int front = regions.clusters[opening.regions[0]], back = regions.clusters[opening.regions[1]];
        // An opening counts when both its sides have a cluster; one that leads to a region without
        // a cluster is dropped.
        if (front >= 0 && back >= 0) openings.push_back({{front, back}, planes[opening.plane], opening.shape});
    }
    builder.lumps.visibility = BuildVisibility(regions.clusterCount, openings);
}

// An area's portals must lie together in the list, so the doors are gone through once per area.
// Each door between two areas is stored twice: portal 3 between areas 1 and 2 gives {3, 2} to area
// 1 and {3, 1} to area 2.
void MapCompiler::AddAreas(const MapRegions& regions) {
    for (int area = 0; area < regions.areaCount; ++area) {
        auto first = static_cast<int32_t>(builder.lumps.areaPortals.size());
        for (const MapRegions::Door& door : regions.doors) {
            for (int side = 0; side < 2; ++side) {
                if (door.areas[side] == area) builder.lumps.areaPortals.push_back({door.portal, door.areas[1 - side]});
            }
        }
        builder.lumps.areas.push_back({static_cast<int32_t>(builder.lumps.areaPortals.size()) - first, first});
    }
}

void MapCompiler::AddModel(const ModelBrushes& brushes, const MapTree& tree, const MapRegions& regions) {
    MapLumps& lumps = builder.lumps;
    // The start of the model's faces has to be noted before AddFaces; the count at the end is the
    // growth since then.
    auto firstFace = static_cast<int32_t>(lumps.faces.size());
    std::vector<std::vector<int>> leafFaces = AddFaces(brushes, tree, regions);
    Bounds bounds;
    std::vector<int> brushNumbers;
    for (size_t i = 0; i < brushes.shapes.size(); ++i) {
        bounds.Add(brushes.shapes[i].shape.Extent());
        // A brush without contents isn't stored but still widens the model's bounds. Its -1 keeps
        // the numbers in step with the shapes.
        bool isStored = brushes.shapes[i].contents != 0;
        brushNumbers.push_back(isStored ? builder.AddBrush(planes, brushes.shapes[i], brushes.textureInfos[i]) : -1);
    }

    auto headNode = static_cast<int32_t>(lumps.nodes.size());
    auto firstLeaf = static_cast<int32_t>(lumps.leaves.size());
    for (const MapTree::Node& node : tree.nodes) {
        // Children count from the start of this tree and the file counts over all models. Nodes
        // are positive and move up, leaves are negative and move down: with headNode 20 and
        // firstLeaf 10, child 3 becomes 23 and child -1 becomes -11.
        auto child = [&](int index) { return index >= 0 ? headNode + index : index - firstLeaf; };
        lumps.nodes.push_back({node.plane, child(node.children[0]), child(node.children[1]),
                               RoundDown(node.bounds.mins), RoundUp(node.bounds.maxs), 0, 0});
    }
    for (size_t i = 0; i < tree.leaves.size(); ++i)
        AddLeaf(tree.leaves[i], leafFaces[i], brushNumbers, regions);
    lumps.models.push_back({.mins = {bounds.mins.x, bounds.mins.y, bounds.mins.z},
                            .maxs = {bounds.maxs.x, bounds.maxs.y, bounds.maxs.z},
                            .origin = {},
                            .headNode = headNode,
                            .firstFace = firstFace,
                            .faceCount = static_cast<int32_t>(lumps.faces.size()) - firstFace});
}

// Answers the numbers of the faces that each leaf sees.
std::vector<std::vector<int>> MapCompiler::AddFaces(const ModelBrushes& brushes, const MapTree& tree,
                                                    const MapRegions& regions) {
    std::vector<std::vector<int>> leafFaces(tree.leaves.size());
    // There is still one empty list per leaf, as AddModel reads one for each.
    if (shape == MapShape::Unseen) return leafFaces;
    for (const BuiltFace& face :
         BuildFaces(planes, brushes.shapes, tree, brushes.textureInfos, builder.lumps.textureInfos)) {
        if (IsOutside(face, tree, regions)) continue;
        int index = builder.AddFace(face);
        // A face that touches several leaves is stored once and listed in each of them.
        for (int leaf : face.leaves)
            leafFaces[leaf].push_back(index);
    }
    return leafFaces;
}

void MapCompiler::AddLeaf(const MapTree::Leaf& leaf, const std::vector<int>& faces,
                          const std::vector<int>& brushNumbers, const MapRegions& regions) {
    MapLumps& lumps = builder.lumps;
    int cluster = regions.clusters[leaf.region];
    // Cluster and area are kept for open leaves of the world; solid leaves and those of inline
    // models get -1 and 0.
    bool isOpen = !(leaf.contents & ContentFlag::Solid) && cluster >= 0;
    // World leaves without a cluster are made solid on top of their own contents. Inline models
    // have no clusters at all and would turn solid throughout, so they are left out.
    bool isFilled = !regions.isInline && cluster < 0; // nobody gets there
    // The starts are the lengths of the lists before this leaf's own faces and brushes are
    // appended below.
    lumps.leaves.push_back({.contents = static_cast<uint32_t>(leaf.contents | (isFilled ? ContentFlag::Solid : 0)),
                            .cluster = static_cast<int16_t>(isOpen ? cluster : -1),
                            .area = static_cast<int16_t>(isOpen ? regions.areas[leaf.region] : 0),
                            .mins = RoundDown(leaf.bounds.mins),
                            .maxs = RoundUp(leaf.bounds.maxs),
                            .firstLeafFace = static_cast<uint16_t>(lumps.leafFaces.size()),
                            .leafFaceCount = static_cast<uint16_t>(faces.size()),
                            .firstLeafBrush = static_cast<uint16_t>(lumps.leafBrushes.size()),
                            .leafBrushCount = static_cast<uint16_t>(leaf.brushes.size())});
    for (int face : faces)
        lumps.leafFaces.push_back(static_cast<uint16_t>(face));
    for (int brush : leaf.brushes)
        lumps.leafBrushes.push_back(static_cast<uint16_t>(brushNumbers[brush]));
}

void MapCompiler::AddEntityText(const SourceEntity& entity, const std::string& modelName) {
    std::string& text = builder.lumps.entityText;
    auto add = [&](const std::string& key, const std::string& value) {
        // Quotes, braces and line breaks shape the entity text itself, so a value that holds one
        // would end its line or block early.
        if (value.size() > LongestValue || value.find_first_of("{}\"\n") != std::string::npos) {
            throw SourceError(entity.place,
                              fmt::format("the value of {} is too long or has a quote or a brace in it", key));
        }
        text += fmt::format("\"{}\" \"{}\"\n", key, value);
    };
    text += "{\n";
    for (const auto& [key, value] : entity.keys)
        add(key, value);
    // The colour comes from the world's keys, not from this entity, so all such lamps get the same
    // one.
    if (entity.Find("_daylight")) {
        const Vector3 colour = DaylightColour(source.World());
        add("colour", fmt::format("{:g} {:g} {:g}", colour.x, colour.y, colour.z));
    }
    if (!modelName.empty()) add("model", modelName);
    Vector3 origin = entity.origin;
    // BuildBrushes took the origin out of the brushes, and this key tells where the model belongs.
    // An origin at zero is left out.
    if (!Identical(origin, {})) add("origin", fmt::format("{:g} {:g} {:g}", origin.x, origin.y, origin.z));
    text += "}\n";
}

} // namespace

// The faces come out with a light offset of -1; BakeLight adds the samples to these bytes
// afterwards. Mistakes in the source are thrown as SourceError, so there is no partial result.
std::vector<std::byte> CompileMap(const MapSource& source, MapShape shape) {
    return MapCompiler(source, shape).Compile();
}
