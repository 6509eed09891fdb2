#pragma once

#include "persistence/SettingsRecord.h"

// Keeps the settings in force and those that the option pages are changing.
class SettingsManager {
public:
    SettingsRecord applied; // what the game goes by
    SettingsRecord pending; // becomes the applied record group by group

    // From the settings file, or the defaults when there is none.
    bool LoadAndApply();
    bool Save();

    void ApplyAll();
    void ApplyDisplay();
    void ApplyAudio();
    void ApplyControls();
    void ApplyGeneral();
    void RevertAll();
    void RevertDisplay();
    void RevertVolume();
    void RevertControls();
    void RevertGeneral();
    void ResetDisplayDefaults();
    void ResetAudioDefaults();
    void ResetControlsDefaults();
    void ResetGeneralDefaults();
    bool HasPendingChanges() const { return !(pending == applied); }
    void SelectLocale(bool usePending);

    // How many pieces break off things, as a factor that follows the debris level.
    float GetTableValue() const;
};
