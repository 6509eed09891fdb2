/*
 * Runs the start of the program as a coroutine: stored settings are applied, the opening films
 * play one after another, a notice fades in and out, and the main scene is loaded. Drawing happens
 * apart from this, in an overlay listener that reads the notice and its alpha while the coroutine
 * changes them. The sound of a film is a separate object that follows the clock of the video
 * player.
 */
#include "game/boot/BootLoader.h"

#include "engine/audio/AudioRuntime.h"
#include "engine/Display.h"
#include "engine/GameObject.h"
#include "engine/input/InputSystem.h"
#include "engine/Localization.h"
#include "engine/Scene.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "engine/VideoPlayer.h"
#include "foundation/Log.h"
#include "game/SceneNames.h"
#include "persistence/SaveFileManager.h"
#include "persistence/SettingsManager.h"

#include <algorithm>
#include <fmt/format.h>

using engine::NextFrame, engine::Routine, engine::Time;

namespace {

// Counts only presses made in this frame, so a key held down since the last film does not skip the
// next one.
bool SkipIsPressed() {
    const auto& keys = engine::InputSystem::Keyboard().Controls();
    if (std::ranges::any_of(keys, [](const auto& key) { return key->WasPressedThisFrame(); })) return true;
    const engine::InputDevice* gamepad = engine::InputSystem::CurrentGamepad();
    return gamepad && gamepad->Find("start")->WasPressedThisFrame();
}

void ApplyStoredSettings() {
    const auto settings = SettingsManager::ReadSettings(SaveFileManager());
    if (!settings) return;
    const auto& locales = engine::Localization::AvailableLocales();
    const int32_t language = settings->general.language;
    // The stored language is an index into the list of locales. One outside the list, such as 5
    // among 4 locales, leaves the language as it is.
    if (language >= 0 && language < std::ssize(locales)) engine::Localization::SelectLocale(locales[language].code);
    const auto [width, height] = settings->display.resolution;
    const auto mode = static_cast<engine::FullScreenMode>(settings->display.fullScreenMode);
    if (width > 0 && height > 0) engine::Screen::SetResolution(width, height, mode);
}

std::string ComposeNotice() {
    constexpr int lines = 10;
    const auto table = engine::Localization::GetTable("NoticeTexts");
    const auto text = [&](std::string_view key) {
        const std::string* entry = table->GetEntry(key);
        // A missing entry becomes empty text, so the notice is still composed.
        return entry ? *entry : std::string();
    };
    std::string body = text("BODY");
    constexpr std::string_view placeholder = "{name}";
    const std::string name = text("NAME");
    // The search goes on behind the inserted name, so a name that holds the placeholder itself
    // cannot loop forever. In "Hi {name}!" with "Ann" the match is at 3, and the next search
    // starts at 6.
    for (size_t at = 0; (at = body.find(placeholder, at)) != std::string::npos; at += name.size())
        body.replace(at, placeholder.size(), name);
    std::string notice = fmt::format("<color=#FFC060>{}</color>\n\n{}\n\n", text("HEADING"), body);
    // Numbers without text are left out and leave no blank line.
    for (int number = 1; number <= lines; ++number)
        if (const std::string line = text(fmt::format("LINE_{}", number)); !line.empty()) notice += line + "\n";
    return notice + "\n" + text("CLOSING");
}

} // namespace

BootLoader::BootLoader(std::vector<IntroVideo> videos) : videos(std::move(videos)) {}

// The listener holds a bare pointer to this loader and must go before the loader does.
BootLoader::~BootLoader() {
    engine::Display::Overlay.Remove(overlayListener);
}

Routine BootLoader::Run() {
    ApplyStoredSettings();
    // The painter has to exist before the listener is added, because Draw uses it without a check.
    painter = std::make_unique<engine::Painter>();
    overlayListener = engine::Display::Overlay.Add([this] { Draw(); });
    player = &GetGameObject().AddComponent<engine::VideoPlayer>();
    // A seek or a stall of the picture takes the sound along.
    const auto follow = [this](double seconds) {
        // Reads the member when called, so it serves whichever film is playing; 2.5 seconds become
        // 2500 milliseconds.
        if (sound) sound->SetTimeline(static_cast<int32_t>(seconds * 1000));
    };
    player->seekCompleted.Add([follow](engine::VideoPlayer& video) { follow(video.Time()); });
    player->clockResync.Add([follow](engine::VideoPlayer&, double seconds) { follow(seconds); });
    for (const IntroVideo& video : videos)
        if (video.sound.IsSet()) engine::AudioRuntime::Preload(video.sound);
    co_await NextFrame{};

    for (const IntroVideo& video : videos)
        co_await PlayVideo(video);
    co_await ShowNotice();
    engine::Scene::Load(SceneNames::Main);
}

Routine BootLoader::PlayVideo(const IntroVideo& video) {
    constexpr float fadeSpeed = 20;
    player->clip = video.clip;
    // Skipping the film before this one leaves the alpha at 0 or below.
    player->targetCameraAlpha = 1;
    player->Prepare();
    co_await NextFrame{};
    // Preparation gets one frame; a film that is not ready by then is passed over with a warning,
    // and the next one follows.
    if (!player->IsPrepared()) {
        LogWarning("an opening film is passed over: {}", player->Error());
        co_return;
    }
    player->Play();
    // A film without sound must clear the pointer, or its seeks would move the sound of the film
    // before.
    sound = video.sound.IsSet() ? engine::AudioRuntime::Create(video.sound) : nullptr;
    if (sound) {
        sound->Start();
        sound->Release();
    }
    while (player->IsPlaying()) {
        if (SkipIsPressed()) {
            // At 20 per second the picture fades in about 0.05 seconds; film and sound are stopped
            // only after that.
            for (; player->targetCameraAlpha > 0; player->targetCameraAlpha -= Time::DeltaTime() * fadeSpeed)
                co_await NextFrame{};
            if (sound) sound->Stop();
            player->Stop();
        }
        co_await NextFrame{};
    }
}

Routine BootLoader::ShowNotice() {
    constexpr float inSpeed = 2, outSpeed = 1.8f, hold = 10;
    notice = ComposeNotice();
    // The fade in takes about half a second. The alpha may end a little above 1, which Draw
    // clamps.
    for (; noticeAlpha < 1; noticeAlpha += Time::DeltaTime() * inSpeed)
        co_await NextFrame{};
    // The ten seconds count from the end of the fade in, and only during them does a key press cut
    // the notice short.
    const float deadline = Time::Now() + hold;
    while (deadline > Time::Now() && !SkipIsPressed())
        co_await NextFrame{};
    for (; noticeAlpha > 0; noticeAlpha -= Time::DeltaTime() * outSpeed)
        co_await NextFrame{};
}

void BootLoader::Draw() const {
    constexpr float height = 1080, lineWidth = 1300;
    const Vector2 pixels{static_cast<float>(engine::Screen::Width()), static_cast<float>(engine::Screen::Height())};
    // Sizes are meant for a picture 1080 units high: at 2160 pixels the scale is 2, so text of
    // size 30 covers 60 pixels.
    painter->Begin(pixels, pixels.y / height);
    const engine::Rect canvas = painter->Canvas();
    painter->Fill(canvas, Color::Black);
    painter->Draw(notice, canvas,
                  {.size = 30,
                   .colour = {1, 1, 1, Mathf::Clamp01(noticeAlpha)},
                   .align = engine::TextAlign::Centre,
                   .wrapWidth = lineWidth});
    painter->End();
}
