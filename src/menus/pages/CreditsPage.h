#pragma once

#include "engine/drawing/Sprite.h"
#include "menus/widgets/MenuPage.h"

// A long text that runs up the screen and leaves by itself: the credits, also at the end of the game.
class CreditsPage : public MenuPage {
public:
    CreditsPage() : MenuPage("CREDITS") {}

    void OnOpen() override;
    void Update(const engine::UiInput& input, engine::Rect canvas) override;
    void Draw(engine::Painter& painter) override;

private:
    struct Line {
        std::string text{};
        float size = 0, height = 0;
        engine::Sprite picture{}; // instead of a text
        bool isBar = false;
    };
    static Line ReadLine(const std::string& text);
    float Height() const;

    std::vector<Line> lines;
    float top = 0;        // of the text, from the upper edge of the screen
    float sinceHurry = 0; // seconds
};
