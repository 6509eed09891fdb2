#pragma once

namespace engine {
class Painter;
}

// The picture with the game's name, before the main menu.
class TitleScreen {
public:
    // Taking it away opens the main menu.
    void SetActive(bool active);
    bool IsActive() const { return isActive; }
    void Close() { isActive = false; }

    void Update();
    void Draw(engine::Painter& painter) const;

    // Also behind the pages as long as there is no game.
    static void DrawPicture(engine::Painter& painter);

private:
    bool isActive = false;
};
