/*
 * Gives the methods of the settings manager their bodies, which pass their own names to Unbuilt.
 * LoadAndApply and Save return the bool that it gives. No body here touches the applied or the
 * pending record, so what HasPendingChanges compares is not altered by this code.
 */
#include "persistence/SettingsManager.h"

#include "foundation/Unbuilt.h"

bool SettingsManager::LoadAndApply() {
    return Unbuilt<bool>("SettingsManager::LoadAndApply");
}
bool SettingsManager::Save() {
    return Unbuilt<bool>("SettingsManager::Save");
}
void SettingsManager::ApplyAll() {
    Unbuilt("SettingsManager::ApplyAll");
}
void SettingsManager::ApplyDisplay() {
    Unbuilt("SettingsManager::ApplyDisplay");
}
void SettingsManager::ApplyAudio() {
    Unbuilt("SettingsManager::ApplyAudio");
}
void SettingsManager::ApplyControls() {
    Unbuilt("SettingsManager::ApplyControls");
}
void SettingsManager::ApplyGeneral() {
    Unbuilt("SettingsManager::ApplyGeneral");
}
void SettingsManager::RevertAll() {
    Unbuilt("SettingsManager::RevertAll");
}
void SettingsManager::RevertDisplay() {
    Unbuilt("SettingsManager::RevertDisplay");
}
void SettingsManager::RevertVolume() {
    Unbuilt("SettingsManager::RevertVolume");
}
void SettingsManager::RevertControls() {
    Unbuilt("SettingsManager::RevertControls");
}
void SettingsManager::RevertGeneral() {
    Unbuilt("SettingsManager::RevertGeneral");
}
void SettingsManager::ResetDisplayDefaults() {
    Unbuilt("SettingsManager::ResetDisplayDefaults");
}
void SettingsManager::ResetAudioDefaults() {
    Unbuilt("SettingsManager::ResetAudioDefaults");
}
void SettingsManager::ResetControlsDefaults() {
    Unbuilt("SettingsManager::ResetControlsDefaults");
}
void SettingsManager::ResetGeneralDefaults() {
    Unbuilt("SettingsManager::ResetGeneralDefaults");
}
// The argument has no name because nothing here reads it.
void SettingsManager::SelectLocale(bool) {
    Unbuilt("SettingsManager::SelectLocale");
}
// Gives a fixed 1, which as a factor leaves a number of pieces as it is; the call before it passes
// on the name and has no part in the result.
float SettingsManager::GetTableValue() const {
    NoteUnbuilt("SettingsManager::GetTableValue");
    return 1;
}
