/*
 * Draws the same view of a built level under different display settings and tells its cost in
 * three ways. DrawHall sets a plain baseline, lets the variant change it, and times whole frames.
 * TellCopies then relates the processor time of a frame to that of a plain copy, and TellShares
 * puts a ShaderClock in front of the graphics device to split the time by shader. The variants are
 * registered by a global initialiser at the end.
 */
#include "assets/settings/DisplaySettings.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Shader.h"
#include "game/saves/SettingsManager.h"
#include "render/effects/EffectsManager.h"
#include "render/post/BlurEffect.h"
#include "render/shaders/WorldShaders.h"
#include "support/BuiltLevel.h"
#include "support/DrawnLevel.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <epoxy/gl.h>
#include <map>
#include <string>

// One frame of 640 x 360 in the hall of the first level, with more and more of what costs time, and how much of it each
// shader takes.

namespace {

// Hands all draws on, waits for them whenever another shader comes, and notes how long that took.
class ShaderClock : public engine::GraphicsDevice {
public:
    // Keeps the device that was there and steps into its place. The destructor puts it back, so a
    // clock measures just as long as it lives.
    ShaderClock() : device(*engine::Graphics::Device()) { engine::Graphics::SetDevice(this); }
    ~ShaderClock() override { engine::Graphics::SetDevice(&device); }

    void SetRenderTarget(const engine::RenderTarget& target) override { device.SetRenderTarget(target); }
    void DrawMesh(const engine::Material& material, int pass, const engine::Mesh& mesh,
                  std::span<const engine::IndexRange> parts) override {
        // Before the draw is passed on, or its work would be charged to the shader before it.
        Begin(material, pass);
        device.DrawMesh(material, pass, mesh, parts);
    }
    void DrawIndexed(const engine::Material& material, int pass, const engine::GraphicsBuffer& indices,
                     int count) override {
        Begin(material, pass);
        device.DrawIndexed(material, pass, indices, count);
    }
    bool IsSoftware() const override { return device.IsSoftware(); }
    std::vector<float> ReadPixels(const engine::RenderTexture& texture) override { return device.ReadPixels(texture); }

    // glFinish returns when everything drawn so far is done, so the time since the last call
    // belongs to the current shader.
    void Finish() {
        glFinish();
        const auto now = std::chrono::steady_clock::now();
        seconds[current] += std::chrono::duration<double>(now - last).count();
        last = now;
    }
    std::map<std::string, double> seconds; // by shader; none: what happened before the first

private:
    void Begin(const engine::Material& material, int pass) {
        const std::string_view shader = material.GetShader().name;
        // Draws of the caster pass are summed up as "shadows", whatever shader their material has.
        const std::string name(pass == WorldShaders::CasterPass ? "shadows" : shader);
        // Draws in a row with the same shader are measured together: for A, A, B the clock waits
        // once, when B comes, and charges that time to A.
        if (name != current) Finish();
        current = name;
    }

    engine::GraphicsDevice& device;
    std::string current;
    std::chrono::steady_clock::time_point last = std::chrono::steady_clock::now();
};

// Waiting at each change of shader makes these frames slower than ordinary ones. They are
// therefore drawn apart from the timed loop, and only shares are told.
void TellShares(benchmark::State& state, const auto& draw) {
    constexpr int frames = 10;
    ShaderClock clock;
    for (int i = 0; i < frames; ++i) {
        draw();
        clock.Finish();
        clock.seconds.erase("");
    }
    double sum = 0;
    for (const auto& [name, seconds] : clock.seconds)
        sum += seconds;
    // Shares of the sum, so that they add up to 100: 3 ms out of 12 is 25.
    for (const auto& [name, seconds] : clock.seconds)
        state.counters[name + " %"] = seconds / sum * 100;
}

// std::clock counts the processor time of the whole process, threads included, and not the time
// spent waiting for other programs.
double ProcessorSeconds(int count, const auto& draw) {
    const std::clock_t start = std::clock();
    for (int i = 0; i < count; ++i)
        draw();
    // Inside the measured span, because draws may still be queued when the calls return.
    glFinish();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / count;
}

// What a frame costs, told in plain copies of a picture of its size: that says the same on busy and idle machines.
void TellCopies(benchmark::State& state, const auto& draw) {
    const auto newTarget = [] {
        return std::make_shared<engine::RenderTexture>(engine::RenderTextureDescriptor{.width = 640, .height = 360});
    };
    const auto from = newTarget(), to = newTarget();
    const auto copy = [&] {
        engine::Graphics::SetRenderTarget(to.get());
        Blur().Copy(from);
    };
    // Once beforehand, so that the first use of the copy isn't measured.
    copy();
    constexpr int frames = 10, copies = 200;
    // Both are seconds for one picture: a frame of 0.02 s beside a copy of 0.0005 s counts as 40
    // copies.
    state.counters["copies"] = ProcessorSeconds(frames, draw) / ProcessorSeconds(copies, copy);
}

void DrawHall(benchmark::State& state, void (*choose)(DisplaySettings&)) {
    DrawnLevel level(640, 360, "amber_0", BuiltLevel::Folder);
    if (!level.CanDraw()) return state.SkipWithError("no OpenGL 4.5 here");
    level.LoadBuilt();
    // A reference to the applied settings, so what is changed here and by choose holds for the
    // draws below.
    DisplaySettings& display = Settings().applied.display;
    display.cornerShading = 0;
    display.glow = display.shadows = false;
    // After the baseline, or the lines above would undo what the variant switches on.
    choose(display);
    const auto draw = [&] { level.Draw({-2300, 1500, 80}, {10, 40, 0}); };
    // The first frame is drawn outside the timed loop, so what is prepared only once isn't
    // counted.
    draw();
    for (auto _ : state)
        draw();
    TellCopies(state, draw);
    TellShares(state, draw);
}

void Measure(const char* name, void (*choose)(DisplaySettings&)) {
    // Counts the processor time of all threads of the process, not just of the one that calls.
    benchmark::RegisterBenchmark(name, DrawHall, choose)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
}

// Runs while globals are initialised, so the benchmarks are known before main runs them. The
// lambdas capture nothing, which lets them pass as plain function pointers.
const bool areRegistered = [] {
    Measure("DrawHall/as_it_begins", [](DisplaySettings& display) {
        Settings().ResetDisplayDefaults();
        // Replaces all display settings, the baseline included, with the defaults. The texture
        // filter has to be handed to the textures besides.
        display = Settings().pending.display;
        Textures().ApplyFilterSetting(display.textureFilter);
    });
    Measure("DrawHall/first_style", [](DisplaySettings& display) { display.visualStyle = VisualStyle::Plain; });
    // Changes nothing, so this is the baseline to hold the other variants against.
    Measure("DrawHall/second_style", [](DisplaySettings&) {});
    Measure("DrawHall/with_glow", [](DisplaySettings& display) { display.glow = true; });
    Measure("DrawHall/with_occlusion", [](DisplaySettings& display) { display.cornerShading = 2; });
    Measure("DrawHall/with_lamp", [](DisplaySettings&) {
        Effects().lights.AddFadingLight({-2200, 1550, 80}, {1, 1, 1}, 400, 1);
    });
    // The same lamp as in the variant above, so the difference between the two is the shadows.
    Measure("DrawHall/with_lamp_and_shadows", [](DisplaySettings& display) {
        display.shadows = true;
        Effects().lights.AddFadingLight({-2200, 1550, 80}, {1, 1, 1}, 400, 1);
    });
    return true;
}();

} // namespace
