#pragma once

#include "engine/Routine.h"
#include "menus/widgets/MenuPage.h"

#include <array>

// Plays the game's music, one piece or all. It goes on after the page is closed.
class MusicPlayerPage : public MenuPage {
public:
    static constexpr int32_t FirstTrack = 891, TitleTrack = 894; // of the sound catalogue

    MusicPlayerPage();
    ~MusicPlayerPage() override;

    void Draw(engine::Painter& painter) override;

private:
    void PlayTrack(int32_t index);
    void StartPlaylist();
    engine::Routine Playlist();
    void SetIsPaused(bool paused);

    std::array<engine::Button*, 6> trackItems;
    engine::Button *playAllItem, *pauseItem;
    engine::RoutineHandle playlist;
    int32_t current = -1;  // the track that was started last
    bool playsAll = false; // and not one that the player chose since
    bool isPaused = false;
};
