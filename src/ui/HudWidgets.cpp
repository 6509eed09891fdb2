/*
 * Each method of the HUD's parts passes its own class and method name to Unbuilt and reads none of
 * its arguments, which are therefore unnamed. The names are plain string literals, so renaming a
 * class or method means changing its text by hand too.
 */
#include "ui/HudWidgets.h"

#include "foundation/Unbuilt.h"

void HudNumberDisplay::ForceSet(int32_t) {
    Unbuilt("HudNumberDisplay::ForceSet");
}
void HudIconNotice::Advance() {
    Unbuilt("HudIconNotice::Advance");
}
void HudIconNotice::Hide() {
    Unbuilt("HudIconNotice::Hide");
}
void HudNoticeQueue::Push(int32_t) {
    Unbuilt("HudNoticeQueue::Push");
}
void HudMessageIndicator::Show(bool, int32_t, std::string_view) {
    Unbuilt("HudMessageIndicator::Show");
}
void HudSubtitleLines::ShowLine(std::string_view, std::string_view, std::string_view, std::optional<Color>) {
    Unbuilt("HudSubtitleLines::ShowLine");
}
void HudSubtitleLines::Clear() {
    Unbuilt("HudSubtitleLines::Clear");
}
void HudObjectivePopups::ShowStarted(uint64_t, std::string_view) {
    Unbuilt("HudObjectivePopups::ShowStarted");
}
void HudObjectivePopups::ShowCompleted(uint64_t, bool) {
    Unbuilt("HudObjectivePopups::ShowCompleted");
}
void HudObjectivePopups::Hide() {
    Unbuilt("HudObjectivePopups::Hide");
}
void DamageIndicatorPool::Show(Entity*) {
    Unbuilt("DamageIndicatorPool::Show");
}
void DamageIndicatorPool::HideAll() {
    Unbuilt("DamageIndicatorPool::HideAll");
}
