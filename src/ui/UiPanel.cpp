/*
 * Each method passes its own name to Unbuilt; GetRowMask also names int32_t, since it must return
 * a value.
 */
#include "ui/UiPanel.h"

#include "foundation/Unbuilt.h"

void UiPanel::Activate() {
    Unbuilt("UiPanel::Activate");
}
void UiPanel::Close() {
    Unbuilt("UiPanel::Close");
}
int32_t CommandPanel::GetRowMask(Entity&) {
    return Unbuilt<int32_t>("CommandPanel::GetRowMask");
}
void CommandPanel::ShowRowsByMask(int32_t) {
    Unbuilt("CommandPanel::ShowRowsByMask");
}
