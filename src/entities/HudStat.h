#pragma once

#include <cstdint>

// Places in PlayerViewState::stats. Some are told only to whoever draws beside the HUD.
namespace HudStat {
enum Index : int32_t {
    AmountTaken = 0, // of money
    NoticeText = 8,  // FirstItemNotice and the index of the item that was taken
    LevelCounter = 11,
    SelectedItem = 12,
    OpenPanels = 13,
    Hurt = 15, // 1: wounded in this step, 2: protected from it
    NoticeAlpha = 17,
    SpeechSign = 21, // what somebody says to the player, as a picture
    TalkSign = 22,   // what he says
    SpeechAlpha = 23,
    TalkAlpha = 24,
    FixedView = 25,
    SequenceActive = 31,
};
inline constexpr int32_t FirstItemNotice = 1440;
} // namespace HudStat
