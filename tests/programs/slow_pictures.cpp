#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/Routine.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "render/WorldRenderer.h"
#include "support/ProcessorTime.h"
#include "support/RunFolder.h"
#include "support/WrittenPlay.h"

#include <cstdio>
#include <epoxy/gl.h>
#include <fmt/format.h>

// Draws each frame of written plays, and lists those that keep the processor for more than a sixtieth of a second, and
// what the driver calls wrong: slow_pictures PLAY..., from the project's folder. It needs a graphics card: without one
// the processor does the card's work, too.

namespace {

engine::Routine DrawEachFrame(engine::Display& display, int& drawn) {
    constexpr double limit = 1.0 / 60;
    while (true) {
        co_await engine::NextFrame{};
        if (!IsPlaying()) continue;
        const double taken = SecondsOf([&] {
            display.BeginFrame();
            Renderer().Render(*Player(), 1);
            display.DrawOverlay();
            display.Present();
        });
        ++drawn;
        if (taken > limit) fmt::print("{} {:.1f} s: {:.0f} ms\n", Level().mapName, Level().levelTime, 1000 * taken);
        if (const GLenum error = glGetError())
            fmt::print("{} {:.1f} s: OpenGL error {:#x}\n", Level().mapName, Level().levelTime, error);
    }
}

} // namespace

int main(int count, char** arguments) {
    if (count < 2) return std::fputs("slow_pictures PLAY...\n", stderr), 2;
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // or nobody can look on
    const RunFolder folder;
    const auto display = engine::OpenDisplay(nullptr); // first: the game begins with settings that suit it
    if (!display) return std::fputs("there is no OpenGL 4.5 to draw with\n", stderr), 1;
    display->Resize(1920, 1080);
    display->BeginFrame(); // levels are drawn once before they begin
    for (int i = 1; i < count; ++i) {
        int drawn = 0;
        const auto begin = [&] { engine::Routines().Start(DrawEachFrame(*display, drawn)); };
        const std::string mistake = RunWrittenPlay(arguments[i], {.begins = begin});
        fmt::print("{}: {} pictures{}\n", arguments[i], drawn, mistake.empty() ? "" : ", " + mistake);
    }
}
