/*
 * Compiles small maps in memory and reads them back with MapReader. One test registers them as
 * files and loads several side by side over many frames, including one with the wrong checksum and
 * one that doesn't exist. The other reads a map at once and checks how its faces' light images are
 * packed into the shared atlas.
 */
#include "assets/map/MapReader.h"
#include "engine/Resources.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "foundation/Log.h"
#include "foundation/Md4Digest.h"
#include "mapcompiler/MapCompiler.h"
#include "support/BoxLevel.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// Puts a map where the game looks for its files.
int32_t AddMapFile(const std::string& name, const MapSource& source) {
    auto asset = std::make_shared<engine::RawFile>();
    asset->bytes = CompileMap(source);
    auto checksum = static_cast<int32_t>(Md4Digest::BlockChecksum(asset->bytes));
    engine::Resources::Add<engine::RawFile>("maps/" + name, asset);
    return checksum;
}

// Steps the runner by a sixtieth of a second at a time until none of the loads is running, and
// returns how many steps that took. A load that never ended would keep it here forever.
int RunToEnd(engine::RoutineRunner& runner, std::initializer_list<engine::RoutineHandle> loads) {
    int frames = 0;
    auto isRunning = [](const engine::RoutineHandle& load) { return load.IsRunning(); };
    while (std::any_of(loads.begin(), loads.end(), isRunning)) {
        engine::Time::Advance(1 / 60.0);
        runner.Step(false);
        ++frames;
    }
    return frames;
}

} // namespace

TEST(MapReader, LoadsSeveralMapsOverFrames) {
    TestGame game;
    MapSource small = BoxLevel::Room();
    MapSource large = BoxLevel::Room();
    large.AddBox({0, 0, 0}, {64, 64, 64}, "crate");
    int32_t checksum = AddMapFile("small", small);
    AddMapFile("large", large);

    engine::RoutineRunner runner;
    MapData first, second, unverified, missing;
    LogCapture log;
    // With -1 the checksum isn't compared, so "large" loads. Given the checksum of "small", the
    // same file is refused.
    int frames = RunToEnd(runner, {runner.Start(MapReader::StartLoading("small", checksum, first)),
                                   runner.Start(MapReader::StartLoading("large", -1, second)),
                                   runner.Start(MapReader::StartLoading("large", checksum, unverified)),
                                   runner.Start(MapReader::StartLoading("nowhere", -1, missing))});
    EXPECT_GT(frames, 5) << "no frame does all the work";
    EXPECT_TRUE(first.isLoaded);
    EXPECT_TRUE(second.isLoaded);
    EXPECT_EQ(second.brushCount, first.brushCount + 1);
    EXPECT_FALSE(unverified.isLoaded);
    EXPECT_TRUE(log.Contains("maps/large: the file isn't the one that belongs to the game"));
    EXPECT_FALSE(missing.isLoaded);
    EXPECT_TRUE(log.Contains("maps/nowhere"));
}

TEST(MapReader, LaysOutLight) {
    MapSource source = BoxLevel::Room();
    source.AddBox({3, 5, 0}, {70, 90, 20}, "crate");
    MapData map;
    MapReader::Read(CompileMap(source), map);

    std::vector<int> uses(static_cast<size_t>(map.atlasSize.x) * map.atlasSize.y); // of each texel of the light image
    for (const MapFace& face : map.faces) {
        EXPECT_TRUE(face.isLit);
        // Runs from -1 up to and including the size to count a border of one texel around the
        // image: one of 4 by 3 texels claims 6 by 5. A texel claimed twice would give 2 in the
        // end.
        for (int32_t y = -1; y <= face.lightImageSize.y; ++y)
            for (int32_t x = -1; x <= face.lightImageSize.x; ++x)
                ++uses.at(static_cast<size_t>(face.lightCorner.y + y) * map.atlasSize.x + face.lightCorner.x + x);
        const MapTextureInfo& texture = map.textureInfos[face.textureInfo];
        for (int32_t i = 0; i < face.edgeCount; ++i) {
            // Light texels lie 16 texture units apart, so an image 5 texels wide reaches from 0 to
            // 64. A corner beyond that would have no light of its own.
            float s =
                Dot(map.CornerOf(face, i), texture.sAxis) + texture.sOffset - static_cast<float>(face.textureMins.x);
            EXPECT_GE(s, 0);
            EXPECT_LE(s, static_cast<float>((face.lightImageSize.x - 1) * 16));
        }
    }
    EXPECT_EQ(std::ranges::max(uses), 1) << "neighbours don't touch, not even with their borders";
}
