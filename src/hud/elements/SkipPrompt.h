#pragma once

namespace engine {
class Painter;
}

// Says how to skip a film, as long as that runs. Holding the button fills its bar in a second.
class SkipPrompt {
public:
    void SetShown(bool shown);
    bool IsFull() const { return progress >= 1; }
    void Update();
    void Draw(engine::Painter& painter) const;

private:
    bool isShown = false;
    bool waitsForRelease = false; // the button is held since before the film
    float progress = 0, alpha = 0;
};
