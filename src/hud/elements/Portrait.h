#pragma once

#include <memory>
#include <vector>

namespace engine {
class Painter;
struct Rect;
class Texture2D;
} // namespace engine

// The player in the inventory: what he wears and what is left of it, his health and his money.
class Portrait {
public:
    // Its pictures are large. What he still wears is kept from one time to the next, or he would wait each time.
    void Load();
    void Draw(engine::Painter& painter, engine::Rect place) const;

private:
    std::vector<std::shared_ptr<engine::Texture2D>> layers; // each with all his poses
};
