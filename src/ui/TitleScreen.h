#pragma once

#include <memory>

namespace engine {
class Painter;
class Texture2D;
}

// The picture with the game's name, before the main menu.
class TitleScreen {
public:
    // Taking it away opens the main menu.
    void SetActive(bool active);
    bool IsActive() const { return isActive; }
    void Close();

    void Update();
    void Draw(engine::Painter& painter);
    // Also behind the pages as long as there is no game.
    void DrawPicture(engine::Painter& painter);

private:
    bool isActive = false;
    std::shared_ptr<engine::Texture2D> picture; // from its first drawing until a game begins
};
