/*
 * Keeps two settings records and carries changes from one to the other. Option pages edit the
 * pending record; each apply method copies its group into the applied record, and all but the one
 * for controls then hand the values on to the engine, the HUD or the sound. Loading repairs what
 * the file holds, makes both records equal and applies everything. Saving writes the applied
 * record alone, so changes that were never applied don't reach the file. Reverting copies the
 * applied record back over the pending one.
 */
#include "game/saves/SettingsManager.h"

#include "assets/DataFolderFiles.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/Localization.h"
#include "engine/Screen.h"
#include "entities/GameState.h"
#include "entities/SaveRecords.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "game/saves/SaveFormat.h"
#include "hud/HudController.h"
#include "input/InputManager.h"
#include "render/WorldRenderer.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <utility>

static constexpr std::string_view FileName = "settings.json";

static void UseNativeResolution(DisplaySettings& display) {
    const engine::Resolution native = engine::Screen::CurrentResolution();
    display.resolution = {native.width, native.height};
}

// A value out of range gives way to the standard, not to the nearest limit: a gamma of 7 becomes
// the default, not 5. The test is written as a negation so that NaN, which fails both comparisons,
// is replaced too.
static void KeepWithin(float& value, float least, float most, float standard) {
    if (!(value >= least && value <= most)) value = standard;
}

// Values that would leave no usable picture, or reach past a table. The option pages are stricter.
static void Repair(SettingsRecord& record) {
    constexpr int32_t largestWindow = 16384;
    const SettingsRecord defaults;
    DisplaySettings& display = record.display;
    GeneralSettings& general = record.general;
    if (display.visualStyle != VisualStyle::Plain) display.visualStyle = VisualStyle::Rich; // an early version wrote 2
    KeepWithin(display.gamma, 0.1f, 5, defaults.display.gamma);
    KeepWithin(display.fieldOfView, 10, 170, defaults.display.fieldOfView);
    KeepWithin(display.farClip, 100, 1e6f, defaults.display.farClip);
    // One bad side replaces both, so 1920 by 0 becomes the native resolution and not a mixture.
    const auto [width, height] = display.resolution;
    if (width <= 0 || width > largestWindow || height <= 0 || height > largestWindow) UseNativeResolution(display);
    display.shadowDetail = std::clamp(display.shadowDetail, 0, 2);
    ControlSettings& controls = record.controls;
    // Zero lies within the 0 to 100 allowed below and would pass there, so it is caught first. A
    // zero in X sets both axes to 4, whatever Y was.
    if (controls.stickSpeedX == 0) controls.stickSpeedX = controls.stickSpeedY = 4;
    KeepWithin(controls.mouseSensitivity, 0, 100, defaults.controls.mouseSensitivity);
    KeepWithin(controls.stickSpeedX, 0, 100, defaults.controls.stickSpeedX);
    KeepWithin(controls.stickSpeedY, 0, 100, defaults.controls.stickSpeedY);
    KeepWithin(general.uiScale, 0.2f, 4, defaults.general.uiScale);
    if (general.fights.debrisLevel < 0 || general.fights.debrisLevel >= std::ssize(FightSettings::DebrisFactors))
        general.fights.debrisLevel = defaults.general.fights.debrisLevel;
}

// Touches neither of the manager's records. A missing file gives none without a word in the log.
// Only a SaveError is caught here; any other exception goes on to the caller.
std::optional<SettingsRecord> SettingsManager::ReadSettings(const DataFolderFiles& files) {
    const auto file = files.ReadFile(FileName);
    if (!file) return {};
    try {
        auto record = ReadRecord<SettingsRecord>(TextIn(*file));
        Repair(record);
        return record;
    } catch (const SaveError& error) {
        LogError("{} can't be read, the settings start anew: {}", FileName, error.what());
        return {};
    }
}

void SettingsManager::LoadAndApply() {
    DataFolderFiles& files = DataFolder();
    if (auto record = ReadSettings(files)) {
        pending = *record;
    } else {
        files.PutAside(FileName); // there may be none
        // Only the display needs more than the defaults of its fields, since its resolution comes
        // from the screen. The other groups keep what the pending record holds already.
        ResetDisplayDefaults();
    }
    Input().LoadBindingOverrides();
    applied = pending;
    // Both records are equal by now, so ApplyDisplay will find no change of resolution or mode and
    // won't set the screen. That is why it is set here.
    ShowDisplay();
    ApplyAll();
}

bool SettingsManager::Save() {
    const std::string text = WriteRecord(applied, JsonLayout::Indented);
    // Saved before the file and kept in a variable, so that a failure of one doesn't keep the
    // other from being written. The answer is true only if both succeed.
    const bool hasBindings = Input().SaveBindingOverrides();
    return DataFolder().WriteFile(FileName, std::as_bytes(std::span(text))) && hasBindings;
}

// ApplyGeneral chooses the HUD by the visual style still in force. ApplyDisplay comes later and
// chooses again with the new one, so the last choice rests on both new groups.
void SettingsManager::ApplyAll() {
    ApplyAudio();
    ApplyGeneral();
    ApplyDisplay();
    ApplyControls();
}

void SettingsManager::ApplyDisplay() {
    // The exchange puts the new group in force and keeps the old one for comparison. The screen is
    // set anew only for another resolution or mode; a change of the field of view alone leaves it
    // be.
    const DisplaySettings before = std::exchange(applied.display, pending.display);
    const DisplaySettings& display = applied.display;
    if (display.resolution != before.resolution || display.fullScreenMode != before.fullScreenMode) ShowDisplay();
    ChooseHud();
    engine::Screen::SetVerticalSync(display.vSync);
    Renderer().mainView.SetFieldOfView(display.fieldOfView);
    Renderer().mainView.SetFarDistance(display.farClip);
    Textures().ApplyFilterSetting(display.textureFilter);
}

void SettingsManager::ShowDisplay() {
    const auto [width, height] = applied.display.resolution;
    engine::Screen::SetResolution(width, height, static_cast<engine::FullScreenMode>(applied.display.fullScreenMode));
    // The frozen picture behind the menu has the old size.
    if (Game().pausePicture == PausePicture::Taken) Game().pausePicture = PausePicture::Asked;
}

void SettingsManager::ApplyAudio() {
    applied.volume = pending.volume;
    Sound().SetVolumes(applied.volume);
}

void SettingsManager::ApplyGeneral() {
    applied.general = pending.general;
    ChooseHud();
    if (!applied.general.subtitles) Hud().subtitleLines.Clear();
    SelectLanguage(applied.general.language);
}

// The classic rules bring their own HUD along, whatever the visual style.
void SettingsManager::ChooseHud() const {
    Hud().SetStyle(!applied.general.fights.classicRules && applied.display.visualStyle == VisualStyle::Rich);
}

// SelectLanguage changes the engine's locale without touching either record. A language that was
// only tried out must therefore be selected back here, besides restoring the record.
void SettingsManager::RevertAll() {
    pending = applied;
    SelectLanguage(applied.general.language);
}

// Where the processor draws the picture, it begins with what costs little. Shadows on the floor do.
static void BeginPlainly(DisplaySettings& display) {
    constexpr int32_t bilinear = 1;
    display.shadowDetail = display.cornerShading = 0;
    display.textureFilter = bilinear;
    display.glow = display.paneRefraction = display.waterRefraction = false;
}

// Changes the pending record only; the screen follows with ApplyDisplay. Without a graphics device
// the full defaults stay.
void SettingsManager::ResetDisplayDefaults() {
    pending.display = {};
    UseNativeResolution(pending.display);
    const engine::GraphicsDevice* device = engine::Graphics::Device();
    if (device && device->IsSoftware()) BeginPlainly(pending.display);
}

// The binding overrides go at once, while the other control settings wait for ApplyControls.
void SettingsManager::ResetControlsDefaults() {
    engine::RemoveAllBindingOverrides(Input().GetActions().Maps());
    pending.controls = {};
}

// Keeps the pending language, so that a reset doesn't switch the texts the player is reading.
// Unlike the other resets it applies its group at once.
void SettingsManager::ResetGeneralDefaults() {
    pending.general = {.language = pending.general.language};
    ApplyGeneral();
}

void SettingsManager::SelectLanguage(int32_t language) {
    const auto& locales = engine::Localization::AvailableLocales();
    if (language < 0 || language >= std::ssize(locales)) return;
    engine::Localization::SelectLocale(locales[language].code);
}
