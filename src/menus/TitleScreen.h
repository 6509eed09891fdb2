#pragma once

#include "engine/ui/Rect.h"

#include <array>
#include <memory>

namespace engine {
class Painter;
class Texture2D;
} // namespace engine

// The game's name over views of its places, before the main menu.
class TitleScreen {
public:
    void Show();
    bool IsActive() const { return isActive; }
    void Close();

    void Update();
    void Draw(engine::Painter& painter);
    // The views stay behind the pages as long as there is no game.
    void DrawViews(engine::Painter& painter);
    static void DrawName(engine::Painter& painter, engine::Rect column, float top);

private:
    static constexpr size_t ViewCount = 3;
    // To the main menu.
    void GoOn();
    void DrawView(engine::Painter& painter, size_t number, float age, float alpha) const;

    bool isActive = false;
    float beginning = 0;                                             // when the first view was shown
    std::array<std::shared_ptr<engine::Texture2D>, ViewCount> views; // from the first drawing until a game begins
};
