#pragma once

#include "assets/settings/SettingsRecord.h"
#include "foundation/Service.h"

#include <optional>

class DataFolderFiles;

// Keeps the settings in force and those that the option pages are changing.
class SettingsManager {
public:
    SettingsRecord applied; // what the game goes by
    SettingsRecord pending; // becomes the applied record group by group

    // The record of the settings file, with what can't be replaced by defaults. None, and a line in the log if there is
    // a file, when it can't be read.
    static std::optional<SettingsRecord> ReadSettings(const DataFolderFiles& files);
    // From the settings file, or the defaults.
    void LoadAndApply();
    // Writes the settings in force, and the bindings.
    bool Save();

    void ApplyAll();
    void ApplyDisplay();
    void ChooseHud() const;
    void ApplyAudio();
    void ApplyControls() { applied.controls = pending.controls; }
    void ApplyGeneral();
    void RevertAll();
    void ResetDisplayDefaults();
    void ResetAudioDefaults() { pending.volume = {}; }
    void ResetControlsDefaults();
    void ResetGeneralDefaults();
    bool HasPendingChanges() const { return !(pending == applied); }
    // By its place in the list of languages; a wrong one changes nothing.
    static void SelectLanguage(int32_t language);

private:
    void ShowDisplay();
};

inline SettingsManager& Settings() {
    return The<SettingsManager>();
}
