#include "builder/BuildMaps.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"
#include "assets/map/MapReader.h"
#include "assets/ModelCache.h"
#include "builder/ToolCode.h"
#include "characters/base/Actor.h"
#include "combat/items/ItemTable.h"
#include "engine/Packing.h"
#include "entities/BodySize.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "files/ContentPart.h"
#include "files/Digest.h"
#include "files/Inputs.h"
#include "files/SaveFile.h"
#include "foundation/Md4Digest.h"
#include "foundation/Numbers.h"
#include "game/flow/MapGroupTable.h"
#include "mapcompiler/LevelReader.h"
#include "mapcompiler/LevelText.h"
#include "mapcompiler/LightBaker.h"
#include "mapcompiler/MapCompiler.h"
#include "mapcompiler/NavGraphBuilder.h"
#include "mapcompiler/StagedGame.h"
#include "sourcetext/SourceError.h"
#include "story/StoryThings.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/navigation/GraphFile.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <span>
#include <stdexcept>
#include <system_error>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

void WriteText(const fs::path& path, const std::string& text) {
    SaveFile(std::as_bytes(std::span(text)), path);
}

// The code that finds ways through a map, whatever stands in it.
std::string DigestOfWayFinder(const fs::path& code) {
    std::set<fs::path> files{code / "src/entities/BodySize.h", code / "src/entities/LiquidLevel.h",
                             code / "src/world/physics/EntityPhysics.h", code / "src/world/physics/Pose.h"};
    for (const char* folder : {"src/world/collision", "src/world/navigation"})
        for (const auto& entry : fs::directory_iterator(code / folder))
            files.insert(entry.path());
    return DigestOfTool(code / "content/mapcompiler/NavGraphBuilder.cpp", std::move(files));
}

// The code that finds light.
std::string DigestOfBaker(const fs::path& code) {
    const fs::path traces = code / "src/world/collision";
    return DigestOfTool(code / "content/mapcompiler/LightBaker.cpp",
                        {traces / "TreeTrace.cpp", traces / "ShortTrace.cpp", traces / "TraceSweep.h"});
}

// All else that light depends on: surfaces and their colours, the world's keys, lamps, and where doors and the like
// stand. It takes nearly all the time, so a map keeps it as long as this text stays the same.
std::string InputsOfLight(const MapSource& source, const std::vector<std::byte>& unlit) {
    std::map<std::string, SideLook> looks;
    std::string inputs;
    const MapFile file(unlit);
    for (int lump = MapFormat::EntityText + 1; lump < MapFormat::LumpCount; ++lump) {
        const auto bytes = file.Bytes(static_cast<MapFormat::LumpIndex>(lump));
        inputs += DigestOf({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    }
    for (const SourceEntity& entity : source.entities) {
        const bool gives = &entity == &source.entities.front() || entity.Find("light");
        if (gives || !entity.brushes.empty())
            inputs += fmt::format("\n{} {} {}", entity.origin.x, entity.origin.y, entity.origin.z);
        for (const auto& [name, value] : entity.keys)
            if (gives) inputs += fmt::format(" {} {}", name, value);
        for (const SourceBrush& brush : entity.brushes) {
            for (const SourceSide& side : brush.sides)
                looks[side.look.texture] = side.look;
        }
    }
    for (const auto& [texture, look] : looks)
        inputs += fmt::format("\n{} {} {} {}{}", texture, look.colour.x, look.colour.y, look.colour.z,
                              look.isRound ? " round" : "");
    return inputs;
}

// One line for each, so that a level is mended in one go.
void AddMistake(std::string& mistakes, const std::exception& mistake) {
    if (!mistakes.empty()) mistakes += '\n';
    mistakes += mistake.what();
}

// Somebody stands there, or is sent there.
bool IsForPeople(const KindRow& row) {
    constexpr int32_t places[] = {Kinds::ErrandSpot, Kinds::MeetingHome, Kinds::Shelter, Kinds::LoneShelter};
    return row.makers.classes & KindClass::Actor || std::ranges::count(places, row.kind) > 0;
}

bool HidesAtStart(const SourceEntity& entity) {
    const std::string* options = entity.Find("options");
    return options && (ParseInt32(*options).value_or(0) & CharacterOption::WaitsForTrigger);
}

bool AreInOneAnother(Vector3 one, Vector3 other) {
    const Vector3 size = BodyMaxs - BodyMins;
    const Vector3 apart = one - other;
    return std::fabs(apart.x) < size.x && std::fabs(apart.y) < size.y && std::fabs(apart.z) < size.z;
}

// The line that has put a wall there: the last one, which has filled what others left open.
std::string WallAt(const MapSource& source, Vector3 place) {
    const auto isAround = [&](const SourceBrush& brush) {
        return brush.contents & ContentFlag::Solid && std::ranges::all_of(brush.sides, [&](const SourceSide& side) {
                   return side.plane.DistanceTo(place) <= 0;
               });
    };
    const std::vector<SourceBrush>& walls = source.entities.front().brushes;
    const auto wall = std::find_if(walls.rbegin(), walls.rend(), isAround);
    return wall == walls.rend() ? "a wall" : fmt::format("the wall of {}:{}", wall->place.file, wall->place.line);
}

// Where ways begin: players arrive first, then come the people. Throws, with all of them named, when entities are stuck
// in a wall.
std::vector<Vector3> CheckPlaces(const MapSource& source, MapData& map) {
    CollisionWorld world;
    world.AttachMap(&map);
    std::vector<Vector3> starts, people, hidden;
    std::string mistakes;
    for (const SourceEntity& entity : source.entities) {
        if (&entity == &source.entities.front() || !entity.brushes.empty()) continue;
        auto note = [&](const std::string& what) {
            AddMistake(mistakes, SourceError(entity.place.file, entity.place.line, what));
        };
        const KindRow& row = *FindKindByName(*entity.Find("classname"));
        if (row.kind == Kinds::Glow) continue; // in the middle of its lamp
        if (world.ContentsFromNode(entity.origin, 0) & ContentFlag::Solid) {
            note("this entity lies inside " + WallAt(source, entity.origin));
            continue;
        }
        const bool isStart = row.kind == Kinds::PlayerStart;
        if (!isStart && !IsForPeople(row)) continue;
        (isStart ? starts : people).push_back(entity.origin);
        TraceResult fit =
            world.TraceThroughTree(entity.origin, entity.origin, BodyMins, BodyMaxs, 0, ContentMask::DeadPlayer);
        if (fit.startSolid) note("there is no room for a body here");
        if (isStart || !HidesAtStart(entity)) continue;
        if (std::ranges::any_of(hidden, [&](Vector3 other) { return AreInOneAnother(other, entity.origin); }))
            note("somebody else hides here too: whoever comes out later would crush him");
        hidden.push_back(entity.origin);
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    starts.insert(starts.end(), people.begin(), people.end());
    starts.insert(starts.end(), source.wayStarts.begin(), source.wayStarts.end());
    return starts;
}

// The game takes away what it can't put down: throws, with all such places named.
void CheckFinds(const MapSource& source) {
    constexpr Vector3 half{15, 15, 15}; // of the box that all things to take have
    std::string mistakes;
    for (const SourceEntity& entity : source.entities) {
        if (!ItemTable::Find(*entity.Find("classname"))) continue;
        const Vector3 place = entity.origin;
        if (Collision().Trace(place, -half, half, place, nullptr, ContentMask::Solid).startSolid)
            AddMistake(mistakes, SourceError(entity.place.file, entity.place.line,
                                             "this thing would vanish at the start: it touches a wall, furniture or a "
                                             "shut door. Leave 16 free on each side of it"));
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
}

// All that ways depend on: the map, what has been put up in it, and where they begin.
std::string InputsOfWays(const std::vector<std::byte>& map, const std::vector<Vector3>& starts) {
    Inputs all;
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
        all.Add(entity->sectorList != nullptr);
        all.Add(entity->model && entity->model->headNode ? *entity->model->headNode : -1);
        all.Add(entity->label);
        all.Add(entity->targetLabel);
        all.Add(entity->waitTime);
    }
    return std::move(all.bytes);
}

struct Tools {
    const ContentCache& cache;
    std::string all, compiler, ways, light; // digests
};

std::vector<std::byte> FindWays(const MapSource& source, const std::vector<std::byte>& map, const Tools& tools) {
    MapData unlit;
    MapReader::Read(map, unlit);
    const std::vector<Vector3> starts = CheckPlaces(source, unlit);
    StagedGame game;
    game.PutOnto(unlit);
    World().SpawnMapEntities(unlit.entityText);
    CheckFinds(source);
    return tools.cache.Get("ways " + tools.ways + InputsOfWays(map, starts),
                           [&] { return WriteNavGraph(BuildNavGraph(starts)); });
}

// Light takes all processors, so levels get theirs one after another, whatever process builds them.
class LightTurn {
public:
    explicit LightTurn(const fs::path& folder) : file(open(folder.c_str(), O_RDONLY | O_DIRECTORY)) {
        flock(file, LOCK_EX);
    }
    ~LightTurn() { close(file); }
    LightTurn(const LightTurn&) = delete;
    LightTurn& operator=(const LightTurn&) = delete;

private:
    int file;
};

std::vector<std::byte> FindLight(const MapSource& source, std::vector<std::byte> map, const fs::path& output) {
    const LightTurn turn(output);
    for (const std::string& warning : BakeLight(source, map))
        fmt::print(stderr, "warning: {}\n", warning);
    return engine::Pack(map);
}

// The checksum lies beside the map, since to find it takes long.
void BuildMap(const fs::path& level, const fs::path& output, const std::string& inputs, const Tools& tools) {
    const std::string name = level.stem();
    ContentPart part(output, name, tools.all, tools.cache);
    part.Bring(name + "\n" + inputs, [&](const fs::path& folder) {
        const MapSource source = ReadLevel(level);
        std::vector<std::byte> map = tools.cache.Get("map " + tools.compiler + source.AllInputs(),
                                                     [&] { return CompileMap(source, MapShape::Closed); });
        SavePacked(FindWays(source, map, tools), folder / "graph" / (name + ".bytes"));
        const auto lit = tools.cache.Get("light " + tools.light + InputsOfLight(source, map),
                                         [&] { return FindLight(source, map, output); });
        TakeLight(engine::Unpack(lit), map);
        SavePacked(map, folder / (name + ".bytes"));
        WriteText(folder / (name + ".checksum"),
                  fmt::format("{} {}\n", name, static_cast<int32_t>(Md4Digest::BlockChecksum(map))));
    });
    part.Finish();
}

// Levels depend on how the game puts them up, but not on what happens there, nor on what the player has chosen.
std::string DigestOfTools(const fs::path& code) {
    std::set<fs::path> files{code / "content/builder/BuildMaps.cpp"};
    for (const char* folder : {"content/mapcompiler", "content/sourcetext", "src/foundation", "src/assets",
                               "src/entities", "src/world", "src/objects", "src/kinds", "src/combat/items"})
        for (const auto& entry : fs::recursive_directory_iterator(code / folder))
            if (entry.is_regular_file() && entry.path().parent_path().filename() != "settings")
                files.insert(entry.path());
    return DigestOfCode(files);
}

std::string StoryThingsOf(const std::string& map) {
    std::string things;
    for (const StoryThingRow& thing : StoryThings())
        if (thing.map == map) things += fmt::format(" {}", thing.word);
    return things;
}

// A level is tried in the running game, of which a process has only one: so each is built in a process of its own.
// Answers how many can't be built; they have said why.
int BuildSideBySide(const std::vector<std::function<void()>>& builds) {
    int running = 0, failed = 0;
    auto waitForOne = [&] {
        int status = 0;
        wait(&status);
        if (!WIFEXITED(status)) fmt::print(stderr, "a level stopped its builder by signal {}\n", WTERMSIG(status));
        failed += status != 0;
        --running;
    };
    for (const std::function<void()>& build : builds) {
        if (running >= static_cast<int>(std::max(1u, std::thread::hardware_concurrency()))) waitForOne();
        const pid_t process = fork();
        if (process < 0) throw std::system_error(errno, std::generic_category(), "no more processes");
        ++running;
        if (process > 0) continue;
        try {
            build();
            _exit(0);
        } catch (const std::exception& mistake) {
            fmt::print(stderr, "{}\n", mistake.what());
            _exit(1);
        }
    }
    while (running > 0)
        waitForOne();
    return failed;
}

} // namespace

void BuildMaps(const fs::path& sources, const fs::path& output, const ContentCache& cache,
               const std::set<std::string>& only) {
    fs::create_directories(output / "graph");
    std::map<std::string, fs::path> levels; // in the same order everywhere
    for (const auto& entry : fs::directory_iterator(sources)) {
        if (entry.path().extension() == ".level") levels[entry.path().stem().string()] = entry.path();
    }
    const fs::path code = sources.parent_path().parent_path().parent_path();
    const Tools tools{.cache = cache,
                      .all = DigestOfTools(code),
                      .compiler = DigestOfTool(code / "content/mapcompiler/MapCompiler.cpp"),
                      .ways = DigestOfWayFinder(code),
                      .light = DigestOfBaker(code)};
    std::vector<std::function<void()>> builds;
    for (const auto& [name, level] : levels)
        if (only.empty() || only.contains(name))
            builds.push_back([&] { BuildMap(level, output, ReadWithIncluded(level) + StoryThingsOf(name), tools); });
    const int failed = BuildSideBySide(builds);

    std::string checksums;
    for (const auto& [name, level] : levels)
        checksums += ReadWholeFile(output / (name + ".checksum")).value_or("");
    WriteText(output / "checksums.txt", checksums);
    const std::vector<std::string> reachable = MapGroupTable::Shipped().MapNames();
    for (const auto& [name, level] : levels)
        if (std::ranges::count(reachable, name) == 0)
            fmt::print(stderr, "warning: nobody gets to {}: it has no row in game/flow/MapGroupTable.cpp\n", name);
    if (failed > 0) throw std::runtime_error(fmt::format("{} of {} levels can't be built", failed, builds.size()));
}
