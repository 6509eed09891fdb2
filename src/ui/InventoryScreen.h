#pragma once

// Journal and carried items, opened over the running game.
class InventoryScreen {
public:
    void Initialise();
    bool IsOpen() const { return isOpen; }
    void SetOpen(bool open);

    // Its two pages, the journal first.
    bool IsPageShown(int page) const;
    void ClickTab(int page);

private:
    bool isOpen = false;
};
