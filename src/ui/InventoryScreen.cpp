/*
 * Each method passes its name to Unbuilt; IsPageShown also gives bool as template argument,
 * because it must return a value.
 */
#include "ui/InventoryScreen.h"

#include "foundation/Unbuilt.h"

void InventoryScreen::Initialise() {
    Unbuilt("InventoryScreen::Initialise");
}
void InventoryScreen::SetOpen(bool) {
    Unbuilt("InventoryScreen::SetOpen");
}
bool InventoryScreen::IsPageShown(InventoryPage) const {
    return Unbuilt<bool>("InventoryScreen::IsPageShown");
}
void InventoryScreen::ClickTab(InventoryPage) {
    Unbuilt("InventoryScreen::ClickTab");
}
