#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Selection.h"
#include "hud/elements/Portrait.h"

#include <cstdint>
#include <vector>

struct ItemDef;

namespace engine {
struct UiInput;
} // namespace engine

enum class InventoryPage { Journal, Items };

// A weapon in the inventory: its name, its rounds, and a click draws it.
class WeaponSlot : public engine::Control {
public:
    const ItemDef* item = nullptr;

    void Submit() override;

protected:
    void Draw(engine::Painter& painter, Colour tint) const override;
};

// Journal and carried items, opened over the running game.
class InventoryScreen {
public:
    static constexpr float PlateHeight = 800;

    InventoryScreen();
    bool IsOpen() const { return isOpen; }
    void SetOpen(bool open);

    bool IsPageShown(InventoryPage wanted) const { return isOpen && page == wanted; }
    void ClickTab(InventoryPage wanted);

    // To the next entry of the journal that the player knows, in the direction from the last one.
    void SelectEntry(int32_t index);

    void Update(engine::UiInput input, engine::Rect canvas);
    void Draw(engine::Painter& painter);

private:
    bool FindEntry(int32_t index);
    void LayOut(engine::Rect canvas);
    std::vector<engine::Control*> Controls();
    void DrawItems(engine::Painter& painter) const;

    bool isOpen = false;
    InventoryPage page = InventoryPage::Journal;
    int32_t selectedEntry = -1;

    std::vector<WeaponSlot> weaponSlots;
    engine::Button journalTab, itemsTab, previousEntry, nextEntry;
    engine::Selection selection;
    engine::Rect plate, portraitPlace, pagePlace;
    Portrait portrait;
};
