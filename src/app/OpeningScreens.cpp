/*
 * Runs the screens before the game as one routine, started by the constructor and stopped by the
 * destructor. Run applies the stored settings, preloads the sounds, goes through the films one
 * after the other and ends with the notice. Draw stands apart from that sequence: it shows
 * whatever notice and noticeAlpha hold at the moment, which is plain black until ShowNotice fills
 * them.
 */
#include "app/OpeningScreens.h"

#include "assets/DataFolderFiles.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/input/InputSystem.h"
#include "engine/Localization.h"
#include "engine/Resources.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "game/saves/SettingsManager.h"

#include <algorithm>
#include <fmt/format.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

using engine::NextFrame, engine::Routine, engine::Time;

namespace {

// A press counts only in the frame in which it happens, so a key held down since an earlier screen
// skips nothing. The gamepad may be null and is checked before its buttons.
bool SkipIsPressed() {
    const auto& keys = engine::InputSystem::Keyboard().Controls();
    if (std::ranges::any_of(keys, [](const auto& key) { return key->WasPressedThisFrame(); })) return true;
    if (engine::InputSystem::Mouse().Find("left")->WasPressedThisFrame()) return true;
    const engine::InputDevice* gamepad = engine::InputSystem::CurrentGamepad();
    constexpr const char* buttons[] = {"start", "south", "east", "west", "north"};
    return gamepad && std::ranges::any_of(buttons, [gamepad](const char* button) {
               return gamepad->Find(button)->WasPressedThisFrame();
           });
}

void ApplyStoredSettings() {
    const auto settings = SettingsManager::ReadSettings(DataFolderFiles());
    if (!settings) return;
    SettingsManager::SelectLanguage(settings->general.language);
    const auto [width, height] = settings->display.resolution;
    const auto mode = static_cast<engine::FullScreenMode>(settings->display.fullScreenMode);
    // A stored size with 0 in either direction, such as 1920 by 0, leaves both resolution and mode
    // alone; the language has been selected by then all the same.
    if (width > 0 && height > 0) engine::Screen::SetResolution(width, height, mode);
}

std::string NoticeText(std::string_view key) {
    const auto table = engine::Localization::GetTable("NoticeTexts");
    const std::string* entry = table->GetEntry(key);
    return entry ? *entry : std::string();
}

std::string ComposeNotice() {
    constexpr int lineCount = 10;
    std::string notice = NoticeText("BODY");
    // Comes before the lines are added, so {name} is replaced in the body only.
    ReplaceAll(notice, "{name}", NoticeText("NAME"));
    // Together with the break before each line this leaves an empty row under the body. Missing
    // lines leave no gap: with only LINE_1 and LINE_3 filled, one follows directly on the other.
    notice += "\n";
    for (int number = 1; number <= lineCount; ++number)
        if (const std::string line = NoticeText(fmt::format("LINE_{}", number)); !line.empty()) notice += "\n" + line;
    return notice;
}

// Nothing, with the reason in the log, when it can't be shown.
float SecondsOf(const IntroVideo& video) {
    // A missing file, broken JSON and a "seconds" that is absent or no number all end in the catch
    // below; PlayVideo takes the resulting 0 as the sign to leave at once.
    try {
        const auto file = engine::Resources::ReadFile(video.clip + ".json");
        if (!file) throw std::runtime_error("there is no such film");
        return nlohmann::json::parse(*file).at("seconds");
    } catch (const std::exception& error) {
        LogWarning("the opening film {} is passed over: {}", video.clip, error.what());
        return 0;
    }
}

// The reference leads into the videos member and is held across waits, so that list must not
// change while the routine runs.
Routine PlayVideo(const IntroVideo& video) {
    const float end = Time::Now() + SecondsOf(video);
    if (end == Time::Now()) co_return;
    const auto sound = video.sound.IsSet() ? engine::AudioRuntime::Create(video.sound) : nullptr;
    if (sound) {
        sound->Start();
        sound->Release(); // it may last longer than the picture
    }
    while (end > Time::Now() && !SkipIsPressed())
        co_await NextFrame{};
    // Time left over means that a press ended the loop, so the sound is cut off; after a film that
    // ran its full length it may fade out by itself.
    if (sound && end > Time::Now()) sound->Stop();
    co_await NextFrame{}; // a press ends only what is shown
}

} // namespace

OpeningScreens::OpeningScreens(std::vector<IntroVideo> videos) : videos(std::move(videos)) {
    run = engine::Routines().Start(Run());
}

// Run uses this object's members after each wait and must not be resumed once they are gone.
OpeningScreens::~OpeningScreens() {
    run.Stop();
}

Routine OpeningScreens::Run() {
    // Comes first so that the notice is looked up after the language has been selected.
    ApplyStoredSettings();
    for (const IntroVideo& video : videos)
        if (video.sound.IsSet()) engine::AudioRuntime::Preload(video.sound);
    co_await NextFrame{};

    for (const IntroVideo& video : videos)
        co_await PlayVideo(video);
    co_await ShowNotice();
}

Routine OpeningScreens::ShowNotice() {
    constexpr float inSpeed = 2, outSpeed = 1.8f, hold = 10;
    // Draw treats an empty notice as invisible, so the text has to be there before the fade
    // begins.
    notice = ComposeNotice();
    // At 2 per second the notice takes about 0.5 seconds to appear, and at 1.8 about 0.56 to go.
    // Presses are looked at only in the up to 10 seconds between.
    for (; noticeAlpha < 1; noticeAlpha += Time::DeltaTime() * inSpeed)
        co_await NextFrame{};
    const float deadline = Time::Now() + hold;
    while (deadline > Time::Now() && !SkipIsPressed())
        co_await NextFrame{};
    for (; noticeAlpha > 0; noticeAlpha -= Time::DeltaTime() * outSpeed)
        co_await NextFrame{};
}

void OpeningScreens::Draw() {
    constexpr float canvasWidth = 1920, canvasHeight = 1080, lineWidth = 1180;
    constexpr Colour amber{1, 0.66f, 0.27f, 1}, light{0.86f, 0.84f, 0.8f, 1}, grey{0.55f, 0.53f, 0.5f, 1};
    const Vector2 pixels{static_cast<float>(engine::Screen::Width()), static_cast<float>(engine::Screen::Height())};
    // The smaller ratio makes the whole 1920 by 1080 layout fit: a screen of 1280 by 1024 gives
    // 0.667 and 0.948, so 0.667 is used.
    painter.Begin(pixels, std::min(pixels.x / canvasWidth, pixels.y / canvasHeight));
    const engine::Rect canvas = painter.Canvas();
    painter.Fill(canvas, Colour::Black);
    // Opened after the black fill, so that only the texts and the bar fade while the background
    // stays opaque.
    const engine::Painter::Layer fading(painter, notice.empty() ? 0 : noticeAlpha);
    const engine::TextStyle heading{
        .size = 60, .colour = amber, .align = engine::TextAlign::Centre, .weight = engine::FontWeight::Bold};
    const engine::TextStyle body{
        .size = 34, .colour = light, .align = engine::TextAlign::Centre, .wrapWidth = lineWidth};
    const engine::TextStyle closing{.size = 28, .colour = grey, .align = engine::TextAlign::Centre};
    painter.Draw(NoticeText("HEADING"), canvas.Part(0, 0.22f, 1, 0.3f), heading);
    painter.Fill(engine::Rect::Around({canvas.Centre().x, canvas.height * 0.32f}, 120, 4), amber);
    painter.Draw(notice, canvas.Part(0, 0.36f, 1, 0.72f), body);
    painter.Draw(NoticeText("CLOSING"), canvas.Part(0, 0.82f, 1, 0.88f), closing);
    painter.End();
}
