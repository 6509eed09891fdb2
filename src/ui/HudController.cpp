/*
 * Passes the name of the called method to Unbuilt in all but one case. The exception is
 * SetHiddenAfterFrames, a coroutine that waits some frames and then calls SetHidden with the value
 * it was given.
 */
#include "ui/HudController.h"

#include "foundation/Unbuilt.h"

void HudController::ResetElements(bool) {
    Unbuilt("HudController::ResetElements");
}
void HudController::SetHidden(bool) {
    Unbuilt("HudController::SetHidden");
}
void HudController::ClearTransientUi() {
    Unbuilt("HudController::ClearTransientUi");
}
void HudController::ClearInfoLine() {
    Unbuilt("HudController::ClearInfoLine");
}
void HudController::SetCaptionText(std::string_view) {
    Unbuilt("HudController::SetCaptionText");
}
void HudController::SetPromptText(std::string_view) {
    Unbuilt("HudController::SetPromptText");
}
void HudController::SetCharacterControlReadout(std::string_view) {
    Unbuilt("HudController::SetCharacterControlReadout");
}
void HudController::ShowTitleText(std::string_view, float, float, float) {
    Unbuilt("HudController::ShowTitleText");
}
void HudController::ShowCollectiblePopup() {
    Unbuilt("HudController::ShowCollectiblePopup");
}
void HudController::ShowPausedPrompt() {
    Unbuilt("HudController::ShowPausedPrompt");
}
void HudController::ShowActionPrompt(bool) {
    Unbuilt("HudController::ShowActionPrompt");
}
void HudController::RestartBusyIcon() {
    Unbuilt("HudController::RestartBusyIcon");
}
void HudController::RestartMapChangeVideo() {
    Unbuilt("HudController::RestartMapChangeVideo");
}
void HudController::StopMapChangeVideo() {
    Unbuilt("HudController::StopMapChangeVideo");
}

// Both arguments are taken by value, so they are kept while the routine is suspended. The
// controller is reached through its pointer and must outlive the routine.
engine::Routine HudController::SetHiddenAfterFrames(bool hidden, int32_t frames) {
    // The bound is included: 0 frames waits once and 2 waits three times. A negative number
    // doesn't wait at all.
    for (int32_t frame = 0; frame <= frames; ++frame)
        co_await engine::NextFrame{};
    SetHidden(hidden);
}
