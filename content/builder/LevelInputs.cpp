/*
 * Tells what levels, their light and their ways are made from, in a form that can be compared with
 * an earlier one. LevelTools holds digests of the code, and the InputsOf functions give the data
 * as text or bytes. Something that changes a result but isn't taken in here would leave old
 * results in use. InputsOfWays reads the active entities of the game, so the level has to be put
 * up before it is called.
 */
#include "builder/LevelInputs.h"

#include "assets/map/MapFile.h"
#include "assets/ModelCache.h"
#include "builder/ToolCode.h"
#include "entities/Entity.h"
#include "levelreader/LevelText.h"
#include "mapcompiler/MapSource.h"
#include "story/StoryThings.h"
#include "toolkit/Digest.h"
#include "toolkit/InputBytes.h"
#include "world/EntitySearch.h"

#include <map>
#include <set>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

// Levels depend on how the game puts them up, but not on what happens there, nor on what the player has chosen.
std::string DigestOfTools(const fs::path& code) {
    // A file that is renamed has to be renamed here as well: DigestOfCode throws for one that it
    // can't open.
    std::set<fs::path> files{code / "content/builder/BuildMaps.cpp", code / "content/builder/LevelInputs.cpp",
                             code / "content/builder/PlaceChecks.cpp"};
    // Folders are searched to any depth, but files that lie directly in one called `settings` are
    // left out.
    for (const char* folder : {"content/levelreader", "content/lightbaker", "content/mapcompiler", "content/sourcetext",
                               "content/stagedgame", "content/wayfinder", "src/foundation", "src/assets",
                               "src/entities", "src/world", "src/objects", "src/kinds", "src/combat/items"})
        for (const auto& entry : fs::recursive_directory_iterator(code / folder))
            if (entry.is_regular_file() && entry.path().parent_path().filename() != "settings")
                files.insert(entry.path());
    return DigestOfCode(files);
}

// The code that finds ways through a map, whatever stands in it.
std::string DigestOfWayFinder(const fs::path& code) {
    std::set<fs::path> files{code / "src/entities/BodySize.h", code / "src/entities/LiquidLevel.h",
                             code / "src/world/physics/EntityPhysics.h", code / "src/world/physics/Pose.h"};
    for (const char* folder : {"src/world/collision", "src/world/navigation"})
        for (const auto& entry : fs::directory_iterator(code / folder))
            files.insert(entry.path());
    return DigestOfTool(code / "content/wayfinder/NavGraphBuilder.cpp", std::move(files));
}

// The code that finds light.
std::string DigestOfBaker(const fs::path& code) {
    const fs::path traces = code / "src/world/collision";
    return DigestOfTool(code / "content/lightbaker/LightBaker.cpp",
                        {traces / "TreeTrace.cpp", traces / "ShortTrace.cpp", traces / "TraceSweep.h"});
}

} // namespace

LevelTools::LevelTools(const fs::path& project)
    : all(DigestOfTools(project)), compiler(DigestOfTool(project / "content/mapcompiler/MapCompiler.cpp")),
      ways(DigestOfWayFinder(project)), light(DigestOfBaker(project)) {}

std::string InputsOfLevel(const fs::path& level) {
    std::string inputs = ReadWithIncluded(level);
    // A thing of the story counts for the level whose file has its map's name, without folder and
    // ending. When it moves to another map, the inputs of both levels change.
    for (const StoryThingRow& thing : StoryThings())
        if (thing.map == level.stem().string()) inputs += fmt::format(" {}", thing.word);
    return inputs;
}

std::string InputsOfLight(const MapSource& source, const std::vector<std::byte>& unlit) {
    std::map<std::string, Vector3> colours; // by texture
    std::string inputs;
    const MapFile file(unlit);
    // The text of the entities is passed over, so that a new target or message on some entity
    // doesn't cost new light. The keys that matter are added from the source below.
    for (int lump = MapFormat::EntityText + 1; lump < MapFormat::LumpCount; ++lump) {
        const auto bytes = file.Bytes(static_cast<MapFormat::LumpIndex>(lump));
        inputs += DigestOf({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    }
    for (const SourceEntity& entity : source.entities) {
        // The world is known by its address, so the loop has to go over references and not copies.
        // Lamps are told by having a `light` key, whatever its value.
        const bool gives = &entity == &source.World() || entity.Find("light");
        if (gives || !entity.brushes.empty())
            inputs += fmt::format("\n{} {} {}", entity.origin.x, entity.origin.y, entity.origin.z);
        for (const auto& [name, value] : entity.keys)
            if (gives) inputs += fmt::format(" {} {}", name, value);
        for (const SourceBrush& brush : entity.brushes) {
            for (const SourceSide& side : brush.sides) {
                // Each texture has one colour in this list: if sides differ, the last one counts.
                colours[side.look.texture] = side.look.colour;
                inputs += side.look.isRound ? ')' : '|'; // the map doesn't tell
            }
        }
    }
    for (const auto& [texture, colour] : colours)
        inputs += fmt::format("\n{} {} {} {}", texture, colour.x, colour.y, colour.z);
    return inputs;
}

std::string InputsOfWays(const std::vector<std::byte>& map, const std::vector<Vector3>& starts) {
    InputBytes all;
    all.Add(map);
    all.Add(starts);
    for (const Entity* entity : ActiveEntities()) {
        all.Add(entity->kindId);
        all.Add(entity->IsActor());
        all.Add(entity->collisionKind);
        all.Add(entity->worldFlags);
        all.Add(entity->deathState);
        all.Add(entity->position);
        all.Add(entity->eulerAngles);
        all.Add(entity->boundsMin);
        all.Add(entity->boundsMax);
        // Only whether there is a list: its address could differ from run to run although nothing
        // has changed.
        all.Add(entity->sector.list != nullptr);
        // -1 stands for no model, or for a model without a head node.
        all.Add(entity->model.entry && entity->model.entry->headNode ? *entity->model.entry->headNode : -1);
        all.Add(entity->label);
        all.Add(entity->labels.target);
        all.Add(entity->waitTime);
    }
    // A plain return doesn't move a member out, so without std::move the bytes would be copied.
    return std::move(all.bytes);
}
