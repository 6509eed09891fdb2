#pragma once

#include "engine/ui/Fade.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Painter;
class Texture2D;
} // namespace engine

// The picture over a change of maps, and the sign of the save that follows it.
class MapCover {
public:
    void Show(std::string_view nextMap) {
        map = nextMap;
        fade.To(1, 0);
    }
    void Hide() { fade.To(0, 0.4f, true); }
    bool IsShown() const { return fade.Alpha() > 0; }
    void ShowBusySign();
    void Draw(engine::Painter& painter) const;

private:
    std::string map; // to which one comes
    engine::Fade fade;
    mutable std::shared_ptr<engine::Texture2D> picture; // of the part of the game one comes to, while it is shown
    float busyStart = -100;                             // real time
};

// Over the game, in the place of the level's name on the cover, so that one becomes the other.
void DrawTitle(engine::Painter& painter, const std::string& text, float alpha);
