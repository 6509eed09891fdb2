/*
 * Builds the settings pages by tying their rows to values in Settings().pending. Rows with a plain
 * value hand over a reference, the others a pair of functions that translate between the value and
 * the number of the choice. SettingsPage does the rest; these classes add what a choice must bring
 * about at once and how their group goes back to its defaults.
 */
#include "menus/pages/OptionPages.h"

#include "engine/Localization.h"
#include "engine/Screen.h"
#include "entities/MenuRequest.h"
#include "game/saves/SettingsManager.h"
#include "menus/UiRoot.h"

#include <algorithm>
#include <fmt/format.h>

static constexpr SliderRange Picture{.min = -1, .max = 1, .step = 0.1f, .decimals = 1};

GeneralOptionsPage::GeneralOptionsPage() : SettingsPage("GAMEPLAY") {
    const std::vector<std::string> textSizes{"TEXT_SMALL", "TEXT_MEDIUM", "TEXT_LARGE"};
    std::vector<std::string> injuries, languages;
    // One caption for each debris factor, from DAMAGE_EFFECTS_0 on, so a new factor also needs a
    // text.
    for (size_t level = 0; level < FightSettings::DebrisFactors.size(); ++level)
        injuries.push_back(fmt::format("DAMAGE_EFFECTS_{}", level));
    // The number of the choice is passed to SelectLanguage, so the order of the locales must be
    // kept.
    for (const engine::Locale& locale : engine::Localization::AvailableLocales())
        languages.push_back(locale.name);
    // The row functions run long after this constructor; they may capture the reference because it
    // names the settings object, which must stay in its place while the page exists.
    GeneralSettings& general = Settings().pending.general;

    AddChoice(
        "RULES", {"GAMEPLAY_CLASSIC", "GAMEPLAY_EXTENDED"}, [&general] { return general.fights.classicRules ? 0 : 1; },
        [&general](int32_t choice) { general.fights.classicRules = choice == 0; });
    AddNote("RULES_MEAN");
    AddSpacer();
    AddToggle("SUBTITLES", general.subtitles);
    AddChoice("SUBTITLE_SIZE", textSizes, general.subtitleSize);
    AddSlider("SUBTITLE_BACKDROP", general.subtitleBackdrop, {});
    AddSpacer();
    AddToggle("OBJECTIVES", general.objectivePopups);
    AddChoice("OBJECTIVE_SIZE", textSizes, general.popupTextSize);
    AddSlider("OBJECTIVE_BACKDROP", general.popupBackdrop, {});
    AddSpacer();
    AddToggle("ALWAYS_RUN", general.alwaysRun);
    AddToggle("RUN_TOGGLES", general.runToggles);
    AddSpacer();
    AddSlider("UI_SCALE", general.uiScale, {.min = 0.5f, .max = 1.5f, .step = 0.1f, .decimals = 1});
    AddChoice("DAMAGE_EFFECTS", injuries, general.fights.debrisLevel);
    AddSlider("VIEW_BOB", general.viewBob, {.min = 0.5f, .max = 2, .decimals = 1});
    // Shows at once; leaving the page without applying brings the old one back.
    AddChoice(
        "LANGUAGE", languages, [&general] { return general.language; },
        [this, &general](int32_t choice) {
            general.language = choice;
            // The language changes before the rows are loaded again, so that they are loaded under
            // the new one.
            SettingsManager::SelectLanguage(choice);
            LoadRows();
        });
    AddToggle("SHOW_FRAME_RATE", general.showsFrameRate);
}

void GeneralOptionsPage::ResetToDefaults() {
    Settings().ResetGeneralDefaults();
}

VideoOptionsPage::VideoOptionsPage() : SettingsPage("VIDEO") {
    constexpr int32_t windowed = 3; // the third choice
    DisplaySettings& display = Settings().pending.display;
    AddChoice("RENDER_STYLE", {"STYLE_PLAIN", "STYLE_RICH"}, display.visualStyle);
    AddResolutions();
    AddChoice(
        "SCREEN_MODE", {"SCREEN_FULL", "SCREEN_BORDERLESS", "SCREEN_WINDOW"},
        [&display] { return std::min(display.fullScreenMode, 2); },
        [this, &display](int32_t choice) {
            display.fullScreenMode = choice == 2 ? windowed : choice;
            if (choice == 2) KeepWindowOnScreen();
        });
    AddSlider("GAMMA", display.gamma, {.min = 0.2f, .max = 2, .step = 0.1f, .decimals = 1});
    AddSlider("BRIGHTNESS", display.brightness, Picture);
    AddSlider("CONTRAST", display.contrast, Picture);
    AddSlider("FIELD_OF_VIEW", display.fieldOfView, {.min = 60, .max = 120, .decimals = 0, .wholeNumbers = true});
    AddChoice("TEXTURE_FILTER",
              {"OFF", "FILTER_BILINEAR", "FILTER_TRILINEAR", "FILTER_2", "FILTER_4", "FILTER_8", "FILTER_16"},
              display.textureFilter);
    AddChoice("LIGHT_QUALITY", {"LOW", "MEDIUM", "HIGH"}, display.shadowDetail);
    AddToggle("SHADOWS", display.shadows);
    AddToggle("VSYNC", display.vSync);
    displayOptionsItem = &AddSmallButton("MORE_DISPLAY", [] { Ui().OpenPage(UiPage::DisplayOptions); });
}

// A screen lists a resolution once for each of its rates.
void VideoOptionsPage::AddResolutions() {
    std::vector<std::string> names;
    for (const engine::Resolution& resolution : engine::Screen::Resolutions()) {
        const std::array pair{resolution.width, resolution.height};
        // A linear search keeps the order of the screen's list: 1920 x 1080 at 60 and at 144 Hz
        // gives one entry, at the place of the first.
        if (std::ranges::find(resolutions, pair) != resolutions.end()) continue;
        resolutions.push_back(pair);
        names.push_back(fmt::format("{} x {}", pair[0], pair[1]));
    }
    AddChoice(
        "RESOLUTION", names,
        [this] {
            const auto found = std::ranges::find(resolutions, Settings().pending.display.resolution);
            // A resolution that the screen does not list is shown as the first choice, while the
            // pending value stays as it is until the player picks one.
            return found == resolutions.end() ? 0 : static_cast<int32_t>(found - resolutions.begin());
        },
        [this](int32_t choice) { Settings().pending.display.resolution = resolutions[choice]; });
}

// With its frame it must be smaller than the screen.
void VideoOptionsPage::KeepWindowOnScreen() {
    const engine::Resolution screen = engine::Screen::CurrentResolution();
    // Equal is too big already: on a 1920 x 1080 screen that very size fails, and of 1280 x 720
    // and 1600 x 900 the latter wins by its area.
    const auto fits = [&](std::array<int32_t, 2> size) { return size[0] < screen.width && size[1] < screen.height; };
    std::array<int32_t, 2>& chosen = Settings().pending.display.resolution;
    if (fits(chosen)) return;
    std::array<int32_t, 2> largest{};
    for (const std::array<int32_t, 2>& size : resolutions)
        if (fits(size) && size[0] * size[1] > largest[0] * largest[1]) largest = size;
    // If no size fits, largest is still 0 x 0 and the chosen one is kept.
    if (largest[0] > 0) chosen = largest;
    LoadRows();
}

void VideoOptionsPage::Update(const engine::UiInput& input, engine::Rect canvas) {
    // Set on each update, since the style can change on this very page.
    displayOptionsItem->isInteractable = Settings().pending.display.visualStyle == VisualStyle::Rich;
    SettingsPage::Update(input, canvas);
}

// Both display pages use this, as their rows write to the same DisplaySettings; the defaults take
// effect at once, without the player applying them.
static void ResetDisplay() {
    Settings().ResetDisplayDefaults();
    Settings().ApplyDisplay();
}

void VideoOptionsPage::ResetToDefaults() {
    ResetDisplay();
}

DisplayOptionsPage::DisplayOptionsPage() : SettingsPage("DISPLAY") {
    DisplaySettings& display = Settings().pending.display;
    AddChoice("CORNER_SHADING", {"OFF", "LOW", "HIGH"}, display.cornerShading);
    AddChoice("COLOUR_FILTER", {"OFF", "FILTER_SEPIA", "FILTER_GREY", "FILTER_GREEN"}, display.colourFilter);
    AddToggle("FILM_TONE", display.filmTone);
    AddToggle("GLOW", display.glow);
}

void DisplayOptionsPage::ResetToDefaults() {
    ResetDisplay();
}

AudioOptionsPage::AudioOptionsPage() : SettingsPage("AUDIO") {
    VolumeSettings& volume = Settings().pending.volume;
    AddSlider("VOLUME_ALL", volume.everything, {});
    AddSlider("VOLUME_EFFECTS", volume.effects, {});
    AddSlider("VOLUME_VOICES", volume.voices, {});
    AddSlider("VOLUME_MUSIC", volume.music, {});
}

void AudioOptionsPage::ResetToDefaults() {
    Settings().ResetAudioDefaults();
    Settings().ApplyAudio();
}
