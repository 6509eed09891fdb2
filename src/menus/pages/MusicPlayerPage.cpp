/*
 * Lets the player hear single tracks or a playlist that runs as a routine, with the current track
 * and the pause state shared between the buttons and the routine. PlayTrack is the common way to
 * start a track; Draw marks on every frame what is playing.
 */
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
    pauseItem = &AddButton("", [this] { SetIsPaused(!isPaused); });
}

MusicPlayerPage::~MusicPlayerPage() {
    // The routine uses this page's members and must not outlive it.
    playlist.Stop();
    Game().playsOwnMusic = false;
}

void MusicPlayerPage::SetIsPaused(bool paused) {
    isPaused = paused;
    Game().playsOwnMusic = playlist.IsRunning() || isPaused;
    Sound().PauseMusic(paused);
}

void MusicPlayerPage::PlayTrack(int32_t index) {
    current = index;
    Sound().PlayMusic(SoundEventCatalogue::Entry(FirstTrack + index));
    SetIsPaused(false);
}

void MusicPlayerPage::StartPlaylist() {
    playsAll = true;
    // Otherwise a second press would leave two routines starting tracks side by side.
    playlist.Stop();
    playlist = engine::Routines().Start(Playlist());
    Game().playsOwnMusic = true;
}

// From the first track on, and after the last one again. A track chosen by hand takes its place in the row.
engine::Routine MusicPlayerPage::Playlist() {
    for (PlayTrack(0);; PlayTrack((current + 1) % static_cast<int32_t>(trackItems.size()))) {
        // One frame passes for each track even if it makes no sound; without it such a list would
        // loop forever within one frame. After track index 5 comes (5 + 1) % 6 = 0.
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
