#include "app/RunFigures.h"
#include "engine/drawing/gl/GlDevice.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/Screen.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "game/saves/SettingsManager.h"
#include "render/WorldRenderer.h"
#include "support/BuiltLevel.h"
#include "support/DrawnLevel.h"
#include "support/ProcessorTime.h"
#include "support/ShippedGame.h"
#include "world/EntitySearch.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <epoxy/gl.h>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>

// What it takes to draw a level in the running game, from the frame in which the player arrives, and after he has
// loaded his game there. What the drawing thread does is told in pictures that it draws later, which says the same on
// busy and idle machines.

namespace {

struct Figures {
    double megabytes = 0, firstPicture = 0, worstAfterLoad = 0;
};

double Megabytes() {
    size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

Figures Play(const std::string& map) {
    const auto device = engine::GlDevice::Open(nullptr); // first: the game begins with settings that suit it
    if (!device) return {};
    ShippedGame game(map);
    const engine::RenderTexture target({.width = 1280, .height = 720});
    device->SetFrame(&target);
    engine::Screen::SetResolution(target.Width(), target.Height(), engine::FullScreenMode::Windowed);
    const auto step = [&] { game.Frames(1); };
    const auto draw = [] {
        Renderer().Render(*Player(), 1);
        glFinish();
    };

    double arrival = 0;
    while (GetRunFigures().map != map)
        arrival = SecondsOf(step);
    Figures figures{.firstPicture = arrival + SecondsOf(draw)};
    double later = 1;
    for (int i = 0; i < 20; ++i) {
        step();
        later = std::min(later, SecondsOf(draw));
    }
    figures.megabytes = Megabytes();
    Flow().SaveToSlot(SaveNames::Quick);
    game.Frames(60);
    Flow().LoadFromSlot(SaveNames::Quick);
    for (int i = 0; i < 120; ++i) {
        const double stepped = SecondsOf(step);
        if (IsPlaying()) figures.worstAfterLoad = std::max(figures.worstAfterLoad, stepped + SecondsOf(draw));
    }
    figures.firstPicture /= later;
    figures.worstAfterLoad /= later;
    return figures;
}

// In a process of its own, or memory would tell of the level before, too.
Figures PlayAlone(const std::string& map) {
    int ends[2];
    Figures figures;
    if (pipe(ends) != 0) return figures;
    if (fork() == 0) {
        figures = Play(map);
        const bool isTold = write(ends[1], &figures, sizeof figures) == sizeof figures;
        _exit(isTold ? 0 : 1);
    }
    close(ends[1]);
    if (read(ends[0], &figures, sizeof figures) != sizeof figures) figures = {};
    close(ends[0]);
    wait(nullptr);
    return figures;
}

void DrawGame(benchmark::State& state, const char* map) {
    if (!ShippedGame::IsBuilt()) return state.SkipWithError("`ninja playable` builds the content");
    for (auto _ : state) {
        const Figures figures = PlayAlone(map);
        if (figures.megabytes == 0) return state.SkipWithError("no OpenGL 4.5 here");
        state.counters["MB"] = figures.megabytes;
        state.counters["first_picture"] = figures.firstPicture;
        state.counters["worst_after_load"] = figures.worstAfterLoad;
    }
}
BENCHMARK_CAPTURE(DrawGame, amber_2, "amber_2")->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(DrawGame, birch_1, "birch_1")->Unit(benchmark::kMillisecond)->Iterations(1);

// Nearly everybody in the house stands behind walls. What a picture of it costs is told in pictures of the empty house.
void DrawPeopleBehindWalls(benchmark::State& state, bool likeOnACard) {
    DrawnLevel level(640, 360, "birch_3", BuiltLevel::Folder);
    if (!level.CanDraw()) return state.SkipWithError("no OpenGL 4.5 here");
    level.LoadBuilt();
    Settings().applied.display.shadows = likeOnACard;
    Settings().applied.display.cornerShading = likeOnACard ? 2 : 0;
    const auto draw = [&] { level.Draw({2804, -40, 60}, {0, 180, 0}); };
    std::vector<Entity*> people;
    for (Entity* entity : ActiveEntities())
        if (entity->drawn.kind == DrawKind::Character) people.push_back(entity);
    const auto secondsWith = [&](int32_t kind) {
        for (Entity* person : people)
            person->drawn.kind = kind;
        return SecondsOf(draw);
    };
    draw();
    double inhabited = 0, empty = 0;
    for (auto _ : state) {
        inhabited += secondsWith(DrawKind::Character);
        empty += secondsWith(DrawKind::Nothing);
    }
    state.counters["inhabited"] = inhabited / empty;
}
BENCHMARK_CAPTURE(DrawPeopleBehindWalls, software, false)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK_CAPTURE(DrawPeopleBehindWalls, card, true)->Unit(benchmark::kMillisecond)->Iterations(50);

} // namespace
