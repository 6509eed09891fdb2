#pragma once

#include "menus/widgets/MenuPage.h"

// The pages from which games are begun, left and ended.

// While there is no game.
class MainMenuPage : public MenuPage {
public:
    MainMenuPage();
    void OnOpen() override;
    void Update(const engine::UiInput& input, engine::Rect canvas) override;
    void GoBack() override;

protected:
    void DrawHeader(engine::Painter& painter, engine::Rect column) const override;
    float HeaderBottom(engine::Rect canvas) const override;

private:
    void BeginQuit();

    engine::Button* continueItem;
    float quitTime = -1; // real time; below 0: nobody wants to quit
};

// Over a game in progress.
class InGameMenuPage : public MenuPage {
public:
    InGameMenuPage();
    void OnOpen() override;

private:
    void Save();

    engine::Button *saveItem, *loadItems[3];
};

// How hard the new game shall be.
class NewGamePage : public MenuPage {
public:
    NewGamePage();
    void OnOpen() override;

private:
    void ChooseSkill(int32_t skill);

    engine::Button* topSkillItem;
};

class OptionsMenuPage : public MenuPage {
public:
    OptionsMenuPage();
    void OnOpen() override;

private:
    engine::Button* gamepadControlsItem;
};
