#pragma once

#include "menus/widgets/SettingsPage.h"

#include <memory>
#include <string>
#include <vector>

enum class PlayerAction;

namespace engine {
class InputControl;
class InputDevice;
class InputRebinding;
} // namespace engine

// A page with a row for each action, showing the control that does it. Choosing a row waits for another control, which
// counts at once.
class BindingsPage : public SettingsPage {
public:
    using SettingsPage::SettingsPage;
    ~BindingsPage() override;

    void OnClose() override;
    void Draw(engine::Painter& painter) override;

protected:
    void AddBinding(PlayerAction action);
    void ResetToDefaults() override;

    // Which of the action's bindings the page changes; -1 for none.
    virtual int BindingOf(PlayerAction action) const = 0;
    virtual const engine::InputDevice* Device() const = 0;
    virtual bool Accepts(const engine::InputControl& control) const = 0;
    // A control does one thing. What it did before gets the one that is free now.
    virtual void OnRebound(PlayerAction rebound, const std::string& controlBefore);
    virtual bool CanShare(PlayerAction, PlayerAction) const { return false; }
    std::string ControlOf(PlayerAction action) const;
    void SetControl(PlayerAction action, const std::string& path);

private:
    struct Row {
        PlayerAction action;
        engine::Button* box;
    };
    void StartRebinding(PlayerAction action);
    void OnPotentialMatch(PlayerAction action, engine::InputControl& control);
    void EndRebinding();

    std::vector<Row> bindings;
    std::unique_ptr<engine::InputRebinding> rebinding;
};

class KeyboardControlsPage : public BindingsPage {
public:
    KeyboardControlsPage();

private:
    int BindingOf(PlayerAction action) const override;
    const engine::InputDevice* Device() const override;
    bool Accepts(const engine::InputControl& control) const override;
};

class GamepadControlsPage : public BindingsPage {
public:
    GamepadControlsPage();

private:
    void OnLayoutChosen(int32_t layout);
    int BindingOf(PlayerAction action) const override;
    const engine::InputDevice* Device() const override;
    bool Accepts(const engine::InputControl& control) const override;
    bool CanShare(PlayerAction a, PlayerAction b) const override;
    void OnRebound(PlayerAction action, const std::string& controlBefore) override;

    using Controls = std::vector<std::pair<PlayerAction, std::string>>;

    ChoiceSelector* layoutItem;
    Controls ownControls; // while another layout is looked at
};
