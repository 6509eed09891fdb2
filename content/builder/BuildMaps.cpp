/*
 * Turns each level source into a packed map with light, a navigation graph and a checksum.
 * BuildMaps lists the levels and hands each to a forked process, where BuildMap compiles the map,
 * finds the ways on it while it is unlit and then adds the light. The slow steps ask the cache
 * first, under a key made of the tool and its inputs. Processes pass on results only as files and
 * an exit status, so the parent gathers the checksums after all children have ended.
 */
#include "builder/BuildMaps.h"

#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "builder/LevelInputs.h"
#include "builder/PlaceChecks.h"
#include "engine/Packing.h"
#include "foundation/Md4Digest.h"
#include "game/flow/MapGroupTable.h"
#include "levelreader/LevelReader.h"
#include "lightbaker/LightBaker.h"
#include "mapcompiler/MapCompiler.h"
#include "stagedgame/StagedGame.h"
#include "toolkit/ContentPart.h"
#include "toolkit/Files.h"
#include "wayfinder/NavGraphBuilder.h"
#include "world/EntityWorld.h"
#include "world/navigation/GraphFile.h"

#include <algorithm>
#include <functional>
#include <map>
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

// The staged game is set up even when the graph is in the cache, because the starts belong to the
// key and the checks shall run each time. BuildNavGraph is given only the starts, so the level
// must already stand in the game with its entities spawned.
std::vector<std::byte> FindWays(const MapSource& source, const std::vector<std::byte>& map, const LevelTools& tools,
                                const ContentCache& cache) {
    MapData unlit;
    MapReader::Read(map, unlit);
    const std::vector<Vector3> starts = CheckPlaces(source, unlit);
    StagedGame game;
    game.PutOnto(unlit);
    World().SpawnMapEntities(unlit.entityText);
    CheckFinds(source);
    return cache.Get("ways " + tools.ways + InputsOfWays(map, starts),
                     [&] { return WriteNavGraph(BuildNavGraph(starts)); });
}

// Light takes all processors, so levels get theirs one after another, whatever process builds them.
class LightTurn {
public:
    // The lock belongs to the open file, so each process opens the folder for itself and then
    // waits here until the holder closes its own. A descriptor inherited through fork would share
    // the lock and keep nobody out.
    explicit LightTurn(const fs::path& folder) : file(open(folder.c_str(), O_RDONLY | O_DIRECTORY)) {
        flock(file, LOCK_EX);
    }
    // Closing gives the lock back, also when the bake throws.
    ~LightTurn() { close(file); }
    // A copy would close the same descriptor a second time.
    LightTurn(const LightTurn&) = delete;
    LightTurn& operator=(const LightTurn&) = delete;

private:
    int file;
};

// The map comes by value, since the bake works on it while the caller still needs its own. The
// answer is the whole map, packed, from which BuildMap takes the light.
std::vector<std::byte> FindLight(const MapSource& source, std::vector<std::byte> map, const fs::path& output) {
    const LightTurn turn(output);
    for (const std::string& warning : BakeLight(source, map))
        fmt::print(stderr, "warning: {}\n", warning);
    return engine::Pack(map);
}

// The checksum lies beside the map, since to find it takes long.
void BuildMap(const fs::path& level, const fs::path& output, const LevelTools& tools, const ContentCache& cache) {
    const std::string name = level.stem();
    ContentPart part(output, name, tools.all, cache);
    part.Bring(name + "\n" + InputsOfLevel(level), [&](const fs::path& folder) {
        const MapSource source = ReadLevel(level);
        std::vector<std::byte> map =
            cache.Get("map " + tools.compiler + source.Inputs(), [&] { return CompileMap(source, MapShape::Closed); });
        // The ways come before the light, so a check that throws ends the build before the long
        // bake.
        SavePacked(FindWays(source, map, tools, cache), folder / "graph" / (name + ".bytes"));
        const auto lit = cache.Get("light " + tools.light + InputsOfLight(source, map),
                                   [&] { return FindLight(source, map, output); });
        TakeLight(engine::Unpack(lit), map);
        SavePacked(map, folder / (name + ".bytes"));
        // This has to follow TakeLight, so that the sum covers the map as saved, but before
        // packing. It is written as a signed number: 0xFFFFFFFF becomes -1.
        SaveText(fmt::format("{} {}\n", name, static_cast<int32_t>(Md4Digest::BlockChecksum(map))),
                 folder / (name + ".checksum"));
    });
    part.Finish();
}

// A level is tried in the running game, of which a process has only one: so each is built in a process of its own.
// Answers how many can't be built; they have said why.
int BuildSideBySide(const std::vector<std::function<void()>>& builds) {
    int running = 0, failed = 0;
    auto waitForOne = [&] {
        int status = 0;
        wait(&status);
        if (!WIFEXITED(status)) fmt::print(stderr, "a level stopped its builder by signal {}\n", WTERMSIG(status));
        // The status is nonzero for a failed exit as well as for a signal. On Linux _exit(1) gives
        // 256 and a kill by signal 9 gives 9, and each adds one.
        failed += status != 0;
        --running;
    };
    for (const std::function<void()>& build : builds) {
        // The number of processors may be reported as 0, which counts as 1 here, so that a build
        // can always start. With 8 processors the ninth level waits until one of the first eight
        // has ended.
        if (running >= static_cast<int>(std::max(1u, std::thread::hardware_concurrency()))) waitForOne();
        const pid_t process = fork();
        if (process < 0) throw std::system_error(errno, std::generic_category(), "no more processes");
        ++running;
        if (process > 0) continue;
        try {
            build();
            // The child has to leave by _exit. If it went on, it would fork the remaining levels
            // itself, and a plain exit would flush output buffers copied from the parent.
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
    // Three steps up from root/a/b/c give root. A slash at the end of the path would use up one of
    // the steps.
    const LevelTools tools(sources.parent_path().parent_path().parent_path());
    // The builds refer to names and paths inside `levels`, which therefore must not change until
    // BuildSideBySide returns.
    std::vector<std::function<void()>> builds;
    for (const auto& [name, level] : levels)
        if (only.empty() || only.contains(name))
            builds.push_back([&] {
                try {
                    BuildMap(level, output, tools, cache);
                } catch (const std::exception& mistake) { // not each tells its place
                    throw std::runtime_error(fmt::format("{}\n{} can't be built", mistake.what(), name));
                }
            });
    const int failed = BuildSideBySide(builds);

    // All levels are listed, even if `only` names a few: the others give the checksum file they
    // already have, and a level without a readable one adds nothing.
    std::string checksums;
    for (const auto& [name, level] : levels)
        checksums += ReadWholeFile(output / (name + ".checksum")).value_or("");
    SaveText(checksums, output / "checksums.txt");
    const std::vector<std::string> reachable = MapGroupTable::Shipped().MapNames();
    for (const auto& [name, level] : levels)
        if (std::ranges::count(reachable, name) == 0)
            fmt::print(stderr, "warning: nobody gets to {}: it has no row in game/flow/MapGroupTable.cpp\n", name);
    // Thrown last, so that one bad level keeps back neither the list of checksums nor the
    // warnings.
    if (failed > 0) throw std::runtime_error(fmt::format("{} of {} levels can't be built", failed, builds.size()));
}
