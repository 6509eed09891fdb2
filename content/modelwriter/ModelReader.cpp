/*
 * Turns the text files of models into a list of ModelSource: shapes, movement, tags and the name
 * of their picture. The first word of a line is a command; `model` and `dress` append to the list,
 * and the others work on its last entry, so the order of lines matters. Shapes can be borrowed
 * from models read earlier, hence the one list for all files. Movement is a function from part and
 * frame to a matrix, and later commands wrap the one that is there. Such functions may refer to
 * the figures passed in, so these must outlive the models.
 */
#include "modelwriter/ModelReader.h"

#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponDef.h"
#include "modelwriter/HandShape.h"
#include "modelwriter/Materials.h"
#include "modelwriter/WeaponMotion.h"
#include "objects/trader/TraderCatalogue.h"
#include "sourcetext/SourceLine.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <numbers>

namespace {

class ModelReader {
public:
    ModelReader(std::span<const Materials> materials, const Figures& figures, std::vector<ModelSource>& models)
        : materials(materials), figures(figures), models(models) {}

    void Read(const SourceLine& line) {
        const std::string& command = line.Word(0);
        if (command == "model") return Begin(line);
        if (command == "dress") return Dress(line);
        if (models.empty()) line.Fail("there is no model yet");
        ModelSource& model = models.back();
        ModelShape& shape = model.shape;
        // Mesh and part stay set for the lines after them, until the next model; RingsOf and
        // AddTag, for instance, read the part.
        if (command == "mesh") shape.mesh = static_cast<int>(line.Number(1));
        else if (command == "part") shape.part = static_cast<int>(line.Number(1));
        else if (command == "box") shape.AddBox(Material(line), line.Point(2), line.Point(5), line.Value("top", 1));
        else if (command == "rod") AddRod(line, shape);
        else if (command == "ball") AddBall(line, shape);
        else if (command == "tube") AddTube(line, shape);
        else if (command == "bar") AddBar(line, shape);
        else if (command == "skin") AddSkin(line, shape);
        else if (command == "hand") HandShape::Add(shape, Material(line), line.Word(2) == "left");
        else if (command == "push") shape.Push(line.Point(1), line.Point(4), line.Point(7));
        else if (command == "mask") AddMask(line, shape);
        else if (command == "use") Use(line, shape);
        else if (command == "wears") model.skin = "models/characters/" + line.Word(1);
        else if (command == "tag") AddTag(line, model);
        else if (command == "turn") AddTurn(line, model);
        else if (command == "slide") AddSlide(line, model);
        else if (command == "show") AddShow(line, model);
        else if (command == "offers") AddOffers(line, model);
        else line.Fail("nothing is called " + command);
    }

private:
    ModelSource& Add(const std::string& name) {
        ModelSource& model = models.emplace_back();
        model.name = "models/" + name;
        model.isPlain = name.starts_with("items/");
        return model;
    }

    void Begin(const SourceLine& line) {
        ModelSource& model = Add(line.Word(1));
        const std::string weaponName = line.Text("weapon");
        weapon = ItemTable::Find(weaponName);
        if (!weaponName.empty() && (!weapon || !weapon->IsWeapon())) line.Fail("there is no weapon " + weaponName);
        if (weapon) {
            // Frames count from 0, so with the last one at 50 there are 51.
            model.frameCount = weapon->inHand->deactivateLast + 1;
            // Takes a copy of the pointer, not the reader, which is gone by the time the finished
            // models are posed.
            model.pose = [weapon = weapon](int part, int frame) { return WeaponPose(*weapon, part, frame); };
        }
        // Comes after the weapon, so a figure on the same line replaces its pose and frame count.
        if (const std::string figure = line.Text("figure"); !figure.empty()) MoveLike(line, model, figure);
    }

    void MoveLike(const SourceLine& line, ModelSource& model, const std::string& figure) const {
        const auto found = figures.find(figure);
        if (found == figures.end()) line.Fail("nobody knows how this figure moves");
        model.frameCount = found->second.FrameCount();
        // The ground lies at -24 in full size and scales along by default, which makes the shift
        // 0. With size=1.5 and ground=-24 it would come to -36, so the figure is lifted by 12. The
        // figure's own pose acts first, then size, yaw and shift.
        const float size = line.Value("size", 1), fullGround = -24, ground = line.Value("ground", fullGround * size);
        const Matrix4x4 place = Matrix4x4::Translate({line.Value("ahead", 0), 0, ground - fullGround * size}) *
                                TurnMatrix(line.Value("yaw", 0), 0, 0) * Matrix4x4::Scale({size, size, size});
        model.pose = [&motion = found->second, place](int part, int frame) { return place * motion.Pose(part, frame); };
    }

    // The kinds, a name, and the bodies that it is made of.
    void Dress(const SourceLine& line) {
        // Words count as kinds while they name a figure. The first that does not is the name, so
        // no dress can be called like a figure. With two kinds this ends at 3, and two models with
        // the same bodies come out.
        size_t kinds = 1;
        while (figures.contains(line.Word(kinds)))
            ++kinds;
        // Otherwise AddTag would tie the tags of these models to the shots of an earlier weapon.
        weapon = nullptr;
        for (size_t i = 1; i < kinds; ++i) {
            ModelSource& model = Add("characters/" + line.Word(i) + "/" + line.Word(kinds));
            MoveLike(line, model, line.Word(i));
            for (size_t body = kinds + 1; body < line.WordCount(); ++body)
                model.shape.Add(Earlier(line, line.Word(body)).shape, {});
        }
    }

    ModelShape::Material Material(const SourceLine& line) const {
        // The first picture that has the name wins. Finding it also settles the model's own
        // picture, and this relies on Fail not returning when there is none.
        for (const Materials& picture : materials) {
            const auto found = picture.Places().find(line.Word(1));
            if (found == picture.Places().end()) continue;
            SetSkin(line, picture.Skin());
            return found->second;
        }
        line.Fail("there is no material " + line.Word(1));
    }

    void SetSkin(const SourceLine& line, const std::string& skin) const {
        ModelSource& model = models.back();
        // A model has one picture, settled by its first faces. `wears` sets it without this check:
        // before the shapes it would be overwritten, and after them a further material fails here,
        // so it belongs behind the last shape.
        if (!model.shape.faces.empty() && model.skin != skin) line.Fail("the rest of the model has another picture");
        model.skin = skin;
    }

    void AddRod(const SourceLine& line, ModelShape& shape) const {
        const float radius = line.Value("radius", 1);
        const auto sides = static_cast<int>(line.Value("sides", 8));
        // Without `end` the rod is equally thick at both ends.
        shape.AddRod(Material(line), line.Point(2), line.Point(5), radius, line.Value("end", radius), sides);
    }

    void AddBall(const SourceLine& line, ModelShape& shape) const {
        const float radius = line.Value("radius", 1);
        const Vector3 radii{line.Value("long", radius), line.Value("wide", radius), line.Value("high", radius)};
        shape.AddBall(Material(line), line.Point(2), radii, static_cast<int>(line.Value("sides", 10)));
    }

    void AddTube(const SourceLine& line, ModelShape& shape) const {
        constexpr size_t firstJoint = 2, wordsOfJoint = 4;
        std::vector<ModelShape::Joint> joints;
        // Four words a joint, its place and a number: two joints fill words 2 to 9.
        for (size_t i = firstJoint; i < line.WordCount(); i += wordsOfJoint)
            joints.push_back({line.Point(i), line.Number(i + 3)});
        if (joints.size() < 2) line.Fail("this needs two joints");
        shape.AddTube(Material(line), joints, static_cast<int>(line.Value("sides", 8)));
    }

    // A middle and two numbers for each cross-section.
    static std::vector<ModelShape::Ring> RingsOf(const SourceLine& line, int part) {
        constexpr size_t firstRing = 2, wordsOfRing = 5;
        std::vector<ModelShape::Ring> rings;
        // Five words a ring: two rings fill words 2 to 11. Both parts are the same here; AddSkin
        // changes that where a skin passes from one part to the next.
        for (size_t i = firstRing; i < line.WordCount(); i += wordsOfRing)
            rings.push_back({line.Point(i), line.Number(i + 3), line.Number(i + 4), part, part});
        if (rings.size() < 2) line.Fail("this needs two cross-sections");
        return rings;
    }

    void AddBar(const SourceLine& line, ModelShape& shape) const {
        std::vector<ModelShape::Ring> sections = RingsOf(line, shape.part);
        for (ModelShape::Ring& section : sections)
            std::swap(section.length, section.width);
        shape.AddBar(Material(line), sections, line.Value("edge", 0.15f));
    }

    void AddSkin(const SourceLine& line, ModelShape& shape) const {
        std::vector<ModelShape::Ring> rings = RingsOf(line, shape.part);
        const auto part = static_cast<float>(shape.part);
        const auto below = static_cast<int>(line.Value("below", part));
        rings.front().otherPart = static_cast<int>(line.Value("above", part));
        rings.back().otherPart = below;
        const float joint = line.Value("joint", rings.back().centre.z);
        // Rings lower than the joint go over to the part below entirely. With rings at 10, 5 and
        // 0, joint=6 and below=4, those at 5 and 0 take part 4 and the one at 10 keeps its own.
        // Without `joint` the limit is the last ring's height, so none goes over if they run
        // downwards. It has to follow the lines above, whose otherPart it may replace.
        for (ModelShape::Ring& ring : rings)
            if (ring.centre.z < joint) ring.part = ring.otherPart = below;
        shape.AddSkin(Material(line), rings, static_cast<int>(line.Value("sides", 10)),
                      line.Value("top", rings.front().centre.z), line.Value("bottom", rings.back().centre.z),
                      line.Value("front", 0));
    }

    void AddMask(const SourceLine& line, ModelShape& shape) const {
        shape.AddMask(Material(line), line.Point(2), line.Point(5), FigureMotion::MaskDepth,
                      {line.Value("right", 0), line.Value("down", 0)}, line.Value("frown", 0));
    }

    // Another model than the last one, which takes its picture.
    const ModelSource& Earlier(const SourceLine& line, const std::string& name) const {
        // The first model of that name counts. The last one is barred because it is being built
        // and cannot take in itself. The reference holds until Add grows the list.
        const auto found = std::ranges::find(models, "models/" + name, &ModelSource::name);
        if (found == models.end() || &*found == &models.back()) line.Fail("there is no earlier model " + name);
        SetSkin(line, found->skin);
        return *found;
    }

    void Use(const SourceLine& line, ModelShape& shape) const {
        const float scale = line.Value("scale", 1);
        const Matrix4x4 turn = TurnMatrix(line.Value("yaw", 0), line.Value("pitch", 0), line.Value("roll", 0));
        // A copy, so that the changes below leave the earlier model as it is. Its movement and
        // tags are not taken over.
        ModelShape other = Earlier(line, line.Word(1)).shape;
        const auto part = static_cast<int>(line.Value("part", -1));
        // Part 0 is a real one, so -1 stands for keeping the parts as they are; the mesh below
        // works alike.
        if (part >= 0)
            for (ModelShape::Vertex& vertex : other.vertices)
                vertex.part = vertex.otherPart = part;
        const auto mesh = static_cast<int>(line.Value("mesh", -1));
        if (mesh >= 0)
            for (ModelShape::Face& face : other.faces)
                face.mesh = mesh;
        // Scaled first, then turned, then moved.
        shape.Add(other, Matrix4x4::Translate(line.Point(2)) * turn * Matrix4x4::Scale({scale, scale, scale}));
    }

    using Motion = std::function<Matrix4x4(float time)>; // from 0 to 1

    // Adds to how a part moves already, or all of them.
    static void AddMotion(const SourceLine& line, ModelSource& model, const Motion& motion) {
        const auto frames = static_cast<int>(line.Value("frames", 1));
        const bool isAll = line.Word(1) == "all";
        const int moved = isAll ? 0 : static_cast<int>(line.Number(1));
        const auto from = static_cast<int>(line.Value("from", 0));
        const float ease = line.Value("ease", 1);
        // With from=10 and frames=20 there are 30 frames: frame 20 is halfway and frame 29 at
        // 0.95. The end itself would be frame 30, so a full swing can repeat without showing its
        // first place twice. In a longer model the part stays at the end.
        model.frameCount = std::max(model.frameCount, from + frames);
        // Holds copies of the earlier pose and of the motion, since the one is being replaced and
        // the other belongs to the caller.
        model.pose = [=, other = model.pose](int part, int frame) {
            const Matrix4x4 before = other ? other(part, frame) : Matrix4x4();
            const float share = static_cast<float>(frame - from) / static_cast<float>(frames);
            const float time = std::pow(std::clamp(share, 0.0f, 1.0f), ease);
            // The new motion acts first, on the part as it was built, and the earlier ones carry
            // the result along. So places in a line are those of the unmoved model, and swapping
            // two lines can change the movement.
            return isAll || part == moved ? before * motion(time) : before;
        };
    }

    static void AddTurn(const SourceLine& line, ModelSource& model) {
        const Vector3 place = line.Point(2),
                      angles{line.Value("yaw", 0), line.Value("pitch", 0), line.Value("roll", 0)};
        const float swings = line.Value("swings", 0);
        AddMotion(line, model, [=](float time) {
            // With swings=1 the part is at the full angle after a quarter of the time, back at
            // half and at the opposite angle after three quarters. Without swings it turns to the
            // angle once.
            const Vector3 now = angles * (swings ? std::sin(time * swings * 2 * std::numbers::pi_v<float>) : time);
            // Brings the pivot to the origin, turns there and brings it back.
            return Matrix4x4::Translate(place) * TurnMatrix(now.x, now.y, now.z) * Matrix4x4::Translate(-place);
        });
    }

    static void AddSlide(const SourceLine& line, ModelSource& model) {
        const Vector3 way = line.Point(2);
        AddMotion(line, model, [way](float time) { return Matrix4x4::Translate(way * time); });
    }

    static void AddShow(const SourceLine& line, ModelSource& model) {
        Show(model, static_cast<int>(line.Number(1)), static_cast<int>(line.Number(2)),
             static_cast<int>(line.Number(3)));
    }

    // In other frames it is a point. The farther that is from what is seen, the coarser are the steps that keep places.
    static void Show(ModelSource& model, int moved, int first, int last, Vector3 hidden = {}) {
        model.frameCount = std::max(model.frameCount, last + 1);
        model.pose = [=, other = model.pose](int part, int frame) {
            const Matrix4x4 before = other ? other(part, frame) : Matrix4x4();
            // Both ends of the range are seen. Calls wrap one another, so a part with two ranges
            // shows just in the frames that they share.
            const bool isSeen = part != moved || (frame >= first && frame <= last);
            return isSeen ? before : before * Matrix4x4::Translate(hidden) * Matrix4x4::Scale({0, 0, 0});
        };
    }

    // Against the board behind the trader, with their middle at this height.
    static void LayOnShelf(ModelShape& shelf, const ModelShape& goods, Vector2 place, float scale, float roll) {
        constexpr float board = 16.2f;
        const Matrix4x4 turn = TurnMatrix(90, 0, roll) * Matrix4x4::Scale({scale, scale, scale});
        // Start values for the search: vertices have to lie nearer than this, or the bounds would
        // be wrong.
        constexpr float far = 1000;
        float back = far, bottom = far, top = -far;
        for (const ModelShape::Vertex& vertex : goods.vertices) {
            const Vector3 corner = turn.TransformPoint(vertex.position);
            back = std::min(back, corner.x);
            bottom = std::min(bottom, corner.z);
            top = std::max(top, corner.z);
        }
        // The bounds are taken after turning and scaling. The smallest x lands on the board; with
        // a bottom of -2, a top of 6 and a height of 40 the shift is 38, and the goods reach from
        // 36 to 44. Sideways it is their origin that goes to the place, not their middle.
        shelf.Add(goods, Matrix4x4::Translate({board - back, place.x, place.y - (bottom + top) / 2}) * turn);
    }

    // A part for each category, which shows around its frame.
    void AddOffers(const SourceLine& line, ModelSource& model) const {
        const auto place = static_cast<int32_t>(line.Number(1));
        const float height = line.Number(2);
        constexpr float middle = 62, apart = 19;
        // Categories serve as part numbers from 1, so Show leaves part 0 alone; the offers
        // themselves count from 0.
        for (int32_t category = 1; category <= TraderCategory::Count; ++category) {
            const ItemDef* item = GetTraderOffer(category - 1, place - 1).Item();
            if (!item) continue;
            const std::string name(item->name);
            // Their models must have been read by now and have the same picture as the shelf. The
            // copy can change its parts freely.
            ModelShape goods = Earlier(line, item->IsWeapon() ? "weapons/" + name + "/pickup" : "items/" + name).shape;
            for (ModelShape::Vertex& vertex : goods.vertices)
                vertex.part = vertex.otherPart = category;
            // A weapon lies there once, other goods three times: at 62, 43 and 81.
            if (item->IsWeapon()) LayOnShelf(model.shape, goods, {middle, height}, 1.2f, -90);
            else
                for (const float aside : {middle, middle - apart, middle + apart})
                    LayOnShelf(model.shape, goods, {aside, height}, 0.85f, 55);
            const int frame = category * TraderFrames;
            // Category 2 is seen from 2 * TraderFrames - 1 to 2 * TraderFrames + 1.
            Show(model, category, frame - 1, frame + 1, {0, middle, height});
        }
        model.frameCount = (TraderCategory::Count + 1) * TraderFrames; // an empty place at last
    }

    void AddTag(const SourceLine& line, ModelSource& model) const {
        // Part and last frame are those that hold at this line, so whatever lengthens the movement
        // has to come before it.
        ModelTagSource tag{.kind = static_cast<int>(line.Number(1)),
                           .place = line.Point(2),
                           .part = model.shape.part,
                           .lastFrame = model.frameCount - 1,
                           .width = line.Value("width", 16),
                           .jitter = line.Value("jitter", 1),
                           .rise = static_cast<int>(line.Value("rise", 0)),
                           .rarity = static_cast<int>(line.Value("rarity", 0)),
                           .opacity = line.Value("opacity", 0),
                           .lifetime = line.Value("lifetime", 0)};
        if (!weapon) return model.tags.push_back(tag);
        // One tag for each shot, for a single frame: a shot in frame 4 gives a tag in frame 5.
        for (const int shot : WeaponShotFrames(*weapon)) {
            tag.firstFrame = tag.lastFrame = shot + 1;
            model.tags.push_back(tag);
        }
    }

    std::span<const Materials> materials;
    const Figures& figures;
    std::vector<ModelSource>& models;
    const ItemDef* weapon = nullptr; // that the model is in the player's hand
};

} // namespace

std::vector<Materials> ReadAllMaterials(const std::filesystem::path& sources) {
    constexpr int fieldsOfThings = 8, fieldsOfPeople = 4;
    // The order decides where a name that is in both is found. At 128 pixels a field the pictures
    // are 1024 and 512 wide.
    return {Materials("models/materials", sources / "materials.txt", fieldsOfThings),
            Materials("models/people", sources / "people.txt", fieldsOfPeople)};
}

Figures ReadAllFigures(const std::filesystem::path& sources) {
    Figures figures = ReadFigures(sources / "figures.txt");
    // Merging keeps what is there, so for a name in both files figures.txt wins.
    figures.merge(ReadFigures(sources / "beasts.txt"));
    return figures;
}

std::vector<ModelSource> ReadAllModels(const std::filesystem::path& sources, std::span<const Materials> materials,
                                       const Figures& figures) {
    std::vector<ModelSource> models;
    // One reader for all files: the last model of a file stays open, and lines at the start of the
    // next would still add to it until a `model` or `dress` comes.
    ModelReader reader(materials, figures, models);
    for (const char* file : {"weapons", "items", "props", "scenery", "characters", "beasts", "story",
                             "scenes"}) // who carries weapons uses them
        for (const SourceLine& line : SourceLine::ReadAll(sources / (std::string(file) + ".models")))
            reader.Read(line);
    return models;
}
