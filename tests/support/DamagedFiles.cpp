/*
 * Makes a small map and two small models in memory, damages copies of them at random and gives
 * these to the game's readers. A reader may refuse one by throwing DamagedFile, which is answered
 * with false; any other exception passes through to the caller. What a reader takes is then put to
 * use, so that damage it let through can show. Chance comes from the caller's generator alone, so
 * within one build the same seed brings the same files back.
 */
#include "support/DamagedFiles.h"

#include "assets/map/EntityTextTokenizer.h"
#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"
#include "assets/ModelFile.h"
#include "foundation/ByteReader.h"
#include "mapcompiler/MapCompiler.h"
#include "modelwriter/ModelWriter.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

#include <algorithm>
#include <array>

FileBytes Damage(FileBytes file, size_t headerSize, std::mt19937& random) {
    constexpr int values[] = {0, 1, 0x7F, 0x80, 0xFE, 0xFF}; // the last ones before something else begins
    // The file needs at least one byte, since its size is the divisor. One in eight is cut, to
    // anything from nothing to one byte short of whole; if nothing is left, the loop below doesn't
    // run.
    if (random() % 8 == 0) file.resize(random() % file.size());
    for (size_t changes = random() % 4 + 1; changes > 0 && !file.empty(); --changes) {
        // A cut file can be shorter than its header: with 40 bytes left of a header of 92, the
        // reach is 40. A byte may be hit twice or get the value it had, so a file can also come
        // out whole.
        const size_t reach = random() % 2 ? std::min(file.size(), headerSize) : file.size();
        file[random() % reach] = static_cast<std::byte>(random() % 2 ? values[random() % std::size(values)] : random());
    }
    return file;
}

FileBytes SmallMap() {
    MapSource source;
    source.AddRoom({-256, -128, 0}, {256, 128, 128}, "wall");
    source.AddBox({64, -128, 0}, {256, 128, 32}, "water", ContentFlag::Water);
    SourceBrush opening = SourceBrush::Box({-8, -32, 0}, {8, 32, 128}, {"wall"}, 0);
    opening.portal = 3;
    opening.dividesSight = true;
    // The walls run from y = -128 to -32 and from 32 to 128. The opening fills the 64 units
    // between them, so the three together part the room at x = 0, and portal 3 is the way through.
    for (float y : {-128.0f, 32.0f}) {
        SourceBrush wall = SourceBrush::Box({-8, y, 0}, {8, y + 96, 128}, {"wall"});
        wall.dividesSight = true;
        source.World().brushes.push_back(wall);
    }
    source.World().brushes.push_back(opening);
    source.AddEntity("lift", {-100, 0, 0})
        .brushes.push_back(SourceBrush::Box({-120, -20, 0}, {-80, 20, 16}, {"metal"}));
    return CompileMap(source);
}

static void Use(MapData& map, std::mt19937& random) {
    CollisionWorld world;
    world.AttachMap(&map);
    MapVisibility& visibility = world.Visibility();
    // The number that SmallMap gives its opening.
    visibility.SetPortalOpen(3, true);
    std::uniform_real_distribution<float> place(-300, 300);
    for (int i = 0; i < 8; ++i) {
        const Vector3 start{place(random), place(random), place(random)};
        // For i = 0, 3 and 6 both ends are the same place, so that moves of no length are tried
        // too.
        const Vector3 end = i % 3 ? Vector3{place(random), place(random), place(random)} : start;
        for (const MapModel& model : map.models)
            world.TraceInModel(start, {-16, -16, -24}, {16, 16, 32}, end, model.headNode, -1, {}, {0, 30, 0});
        world.ContentsFromNode(start, map.models[0].headNode);
        visibility.IsInVisibleSet(start, end);
        visibility.IsInHearableSet(start, end);
    }
    EntityTextTokenizer tokenizer(map.entityText);
    KeyValuePairs pairs;
    // The pairs are of no interest, but the whole text has to be read to its end without harm.
    while (tokenizer.ReadBlock(pairs)) {
    }
}

bool TakesDamagedMap(std::mt19937& random) {
    // Compiled once. Damage takes its file by value, so this one stays whole for the next call.
    static const FileBytes whole = SmallMap();
    MapData map;
    try {
        MapReader::Read(Damage(whole, sizeof(MapFormat::Header), random), map);
    } catch (const DamagedFile&) {
        return false;
    }
    // Outside the try: a DamagedFile thrown from here would reach the caller and not pass for a
    // refusal by the reader.
    Use(map, random);
    return true;
}

static ModelSource SmallModel(bool isPlain) {
    ModelSource model;
    model.isPlain = isPlain;
    model.shape.AddRod({0.25f}, {0, 0, 0}, {0, 0, 9}, 2, 1);
    // The plain format gets the rod alone. The other also has a second mesh, a tag, and three
    // frames that rise by 10 units each, so frame 2 stands 20 higher than frame 0.
    if (isPlain) return model;
    model.frameCount = 3;
    model.shape.mesh = 1;
    model.shape.AddBox({}, {-8, -4, 0}, {8, 4, 6});
    model.pose = [](int, int frame) { return Matrix4x4::Translate({0, 0, 10.0f * static_cast<float>(frame)}); };
    model.tags.push_back({.kind = 100, .place = {0, 0, 16}, .firstFrame = 1, .lastFrame = 2});
    return model;
}

bool TakesDamagedModel(std::mt19937& random) {
    constexpr size_t headerSize = 92;
    static const std::array whole{WriteModel(SmallModel(false)), WriteModel(SmallModel(true))};
    try {
        const ModelFile model(Damage(whole[random() % whole.size()], headerSize, random),
                              random() % 3 ? ModelFile::Normals::FromFile : ModelFile::Normals::Smoothed);
        // In contrast to the map, the model is used inside the try, so a DamagedFile from the tag
        // or the frame counts as a refusal too.
        Vector3 place;
        model.GetTag(1, place);
        model.GetFrame(1, 0);
        return true;
    } catch (const DamagedFile&) {
        return false;
    }
}
