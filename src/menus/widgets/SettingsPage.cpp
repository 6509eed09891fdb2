/*
 * Adds applying, discarding and resetting to a menu page, all judged by whether the settings have
 * pending changes. Applying and reverting both leave the page afterwards, while a reset stays and
 * reloads the rows. The questions go through the dialog shared by the interface, and its callbacks
 * hold this page, which must still exist when they run.
 */
#include "menus/widgets/SettingsPage.h"

#include "game/saves/SettingsManager.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/UiAction.h"
#include "menus/UiRoot.h"

SettingsPage::SettingsPage(std::string_view titleKey) : MenuPage(titleKey) {
    applyButton.onClick = [this] { ApplyAndGoBack(); };
    defaultsButton.onClick = [this] { ConfirmReset(); };
    backButton.onClick = [this] { RevertAndGoBack(); }; // it says so itself, so there is nothing to ask
}

// There is something to apply or to discard only after a change.
void SettingsPage::RefreshFooter() {
    const auto label = [](const char* key, UiAction action) {
        return ControlSigns(Input().Button(action)) + "  " + UiText(key);
    };
    // Asked at every layout, so the apply button comes and goes with the changes. MenuPage reads
    // backKey right after this.
    const bool isChanged = Settings().HasPendingChanges();
    backKey = isChanged ? "DISCARD" : "BACK";
    applyButton.text = label("APPLY", UiAction::Confirm);
    defaultsButton.text = label("DEFAULTS", UiAction::Secondary);
    footer = {&backButton, &defaultsButton};
    if (isChanged) footer.insert(footer.begin(), &applyButton);
}

void SettingsPage::Update(const engine::UiInput& input, engine::Rect canvas) {
    // Without changes the press goes on to the page itself. After applying, the page is already
    // being left, so the rest is skipped.
    if (Input().Button(UiAction::Confirm).PressedThisFrame() && Settings().HasPendingChanges()) return ApplyAndGoBack();
    if (Input().Button(UiAction::Secondary).PressedThisFrame()) return ConfirmReset();
    MenuPage::Update(input, canvas);
}

void SettingsPage::GoBack() {
    if (!Settings().HasPendingChanges()) return MenuPage::GoBack();
    // Declining has no callback: the dialog closes and the changes stay pending.
    Ui().dialog.Show("ASK_DISCARD", "DISCARD", "BACK", [this] { RevertAndGoBack(); });
}

// Names the base's GoBack, since the page's own could ask about discarding.
void SettingsPage::ApplyAndGoBack() {
    Settings().ApplyAll();
    MenuPage::GoBack();
}

void SettingsPage::RevertAndGoBack() {
    Settings().RevertAll();
    MenuPage::GoBack();
}

void SettingsPage::ConfirmReset() {
    Ui().dialog.Show("ASK_DEFAULTS", "YES", "NO", [this] {
        ResetToDefaults();
        // The controls keep showing the old values until they are loaded again.
        LoadRows();
    });
}
