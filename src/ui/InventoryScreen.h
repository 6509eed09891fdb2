#pragma once

namespace engine {
class Painter;
}

enum class InventoryPage { Journal, Items };

// Journal and carried items, opened over the running game.
class InventoryScreen {
public:
    void Initialise();
    bool IsOpen() const { return isOpen; }
    void SetOpen(bool open);

    bool IsPageShown(InventoryPage page) const;
    void ClickTab(InventoryPage page);
    void Draw(engine::Painter&) const {}

private:
    bool isOpen = false;
};
