/*
 * Each method of the menus passes its own name to Unbuilt and leaves its arguments unread. Those
 * with a result name its type as template argument, bool for the two questions about state and
 * float for the blink value, so a change of return type belongs in the call as well.
 */
#include "ui/UiRoot.h"

#include "foundation/Unbuilt.h"

void UiRoot::BuildPages() {
    Unbuilt("UiRoot::BuildPages");
}
void UiRoot::Update() {
    Unbuilt("UiRoot::Update");
}
void UiRoot::OpenPage(UiPage, bool) {
    Unbuilt("UiRoot::OpenPage");
}
void UiRoot::OpenInGameMenu() {
    Unbuilt("UiRoot::OpenInGameMenu");
}
void UiRoot::GoBack() {
    Unbuilt("UiRoot::GoBack");
}
void UiRoot::CloseAll() {
    Unbuilt("UiRoot::CloseAll");
}
bool UiRoot::IsMenuOpen() const {
    return Unbuilt<bool>("UiRoot::IsMenuOpen");
}
bool UiRoot::IsActive() const {
    return Unbuilt<bool>("UiRoot::IsActive");
}
void UiRoot::PauseOnDeviceLost() {
    Unbuilt("UiRoot::PauseOnDeviceLost");
}
void UiRoot::PlayUiSound(SoundEventId) {
    Unbuilt("UiRoot::PlayUiSound");
}
float UiRoot::GetBlinkValue() {
    return Unbuilt<float>("UiRoot::GetBlinkValue");
}
void UiRoot::ApplyUiScale() {
    Unbuilt("UiRoot::ApplyUiScale");
}
void UiRoot::RefreshLabels() {
    Unbuilt("UiRoot::RefreshLabels");
}
void UiRoot::BuildNavigationHints() {
    Unbuilt("UiRoot::BuildNavigationHints");
}
