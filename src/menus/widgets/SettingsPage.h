#pragma once

#include "menus/widgets/MenuPage.h"

// A page that changes the pending settings. They hold only when the player applies them.
class SettingsPage : public MenuPage {
public:
    explicit SettingsPage(std::string_view titleKey);

    void Update(const engine::UiInput& input, engine::Rect canvas) override;
    void GoBack() override;

protected:
    // The page's own part of the settings, applied at once.
    virtual void ResetToDefaults() = 0;

    void RefreshFooter() override;

private:
    void ApplyAndGoBack();
    void RevertAndGoBack();
    void ConfirmReset();

    engine::Button applyButton, defaultsButton;
};
