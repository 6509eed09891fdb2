#include "menus/pages/MusicPlayerPage.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "engine/Routine.h"
#include "engine/ui/Painter.h"
#include "entities/GameState.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

MusicPlayerPage::MusicPlayerPage() : MenuPage("MUSIC") {
    for (int32_t i = 0; i < std::ssize(trackItems); ++i)
        trackItems[i] = &AddButton(fmt::format("TRACK_{}", i + 1), [this, i] {
            playsAll = false;
            PlayTrack(i);
        });
    AddSpacer();
    playAllItem = &AddButton("PLAY_ALL", [this] { StartPlaylist(); });
    pauseItem = &AddButton("", [] { SetIsPaused(!isPaused); });
}

MusicPlayerPage::~MusicPlayerPage() {
    engine::Routines().StopAll(this);
    isPaused = playlistStarted = Game().playsOwnMusic = false;
}

void MusicPlayerPage::SetIsPaused(bool paused) {
    isPaused = paused;
    Game().playsOwnMusic = playlistStarted || isPaused;
    Sound().PauseMusic(paused);
}

void MusicPlayerPage::PlayTrack(int32_t index) {
    constexpr int32_t firstTrack = 891;
    current = index;
    Sound().PlayMusic(SoundEventCatalogue::Entry(firstTrack + index));
    SetIsPaused(false);
}

void MusicPlayerPage::StartPlaylist() {
    playsAll = true;
    engine::Routines().StopAll(this);
    engine::Routines().Start(Playlist(), this);
}

// From the first track on, and after the last one again. A track chosen by hand takes its place in the row.
engine::Routine MusicPlayerPage::Playlist() {
    playlistStarted = Game().playsOwnMusic = true;
    for (PlayTrack(0);; PlayTrack((current + 1) % static_cast<int32_t>(trackItems.size()))) {
        co_await engine::NextFrame{};
        while (isPaused || Sound().IsMusicPlaying())
            co_await engine::NextFrame{};
    }
}

void MusicPlayerPage::Draw(engine::Painter& painter) {
    pauseItem->text = UiText(isPaused ? "RESUME" : "PAUSE");
    const bool isPlaying = isPaused || Sound().IsMusicPlaying();
    const auto mark = [](engine::Button& item, bool isOn) {
        item.colours.normal = isOn ? Colour::Yellow : UiStyle::ControlColours.normal;
    };
    for (int32_t i = 0; i < std::ssize(trackItems); ++i)
        mark(*trackItems[i], isPlaying && i == current);
    mark(*playAllItem, isPlaying && playsAll);
    MenuPage::Draw(painter);
}
