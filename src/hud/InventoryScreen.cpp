/*
 * Runs the inventory that opens over the game, with the portrait, the lasting weapons and a page
 * of either the journal or the carried items. The constructor makes the controls once, SetOpen
 * prepares or leaves the screen, Update answers input and Draw paints. Update and Draw both call
 * LayOut first, so that what is clicked and what is seen have the same places. The page and the
 * selected entry are shared state: tabs, arrows and gamepad change them, and layout and drawing
 * follow.
 */
#include "hud/InventoryScreen.h"

#include "combat/items/ItemTable.h"
#include "engine/drawing/Sprite.h"
#include "engine/Screen.h"
#include "engine/ui/Painter.h"
#include "engine/ui/UiInput.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "hud/elements/JournalPage.h"
#include "hud/HudController.h"
#include "hud/UiSound.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/StoryProgress.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;

static const PlayerBelongings& Carried() {
    // There must be a local player, since he is used without a test. Update checks for him before
    // it calls LayOut.
    return LocalPlayer()->Record().carried;
}

InventoryScreen::InventoryScreen() {
    for (const ItemDef& item : ItemTable::items) {
        // Weapons that wear out get no slot here; IsListed puts them among the items instead.
        if (!item.IsWeapon() || item.WearsOut()) continue;
        // Growing the vector may move the slots, so pointers to them may be taken only once this
        // loop is done. Later code takes such pointers for the selection and the controls, so no
        // slot may be added after that.
        WeaponSlot& slot = weaponSlots.emplace_back();
        slot.item = &item;
        slot.colours = UiStyle::ControlColours;
    }
    for (engine::Button* button : {&journalTab, &itemsTab, &previousEntry, &nextEntry}) {
        button->colours = UiStyle::ControlColours;
        button->textStyle = {.size = UiStyle::Text, .align = TextAlign::Centre};
    }
    // The callbacks keep a pointer to this screen, so it must stay where it was built; those of a
    // copy would still work on the first one.
    journalTab.onClick = [this] { ClickTab(InventoryPage::Journal); };
    itemsTab.onClick = [this] { ClickTab(InventoryPage::Items); };
    previousEntry.text = "<";
    nextEntry.text = ">";
    // The index may run past either end; FindEntry wraps it around.
    previousEntry.onClick = [this] { SelectEntry(selectedEntry - 1); };
    nextEntry.onClick = [this] { SelectEntry(selectedEntry + 1); };
}

void InventoryScreen::SetOpen(bool open) {
    // The highest skill refuses only to open; closing always goes through.
    if (open && Game().skill == GameState::HighestSkill) return;
    Game().inventoryIsOpen = isOpen = open;
    if (isOpen) portrait.Load();
    const bool usesGamepad = Input().UsesGamepad();
    // A gamepad needs something selected to start from, a mouse doesn't. Closing drops the
    // selection.
    selection.Select(isOpen && usesGamepad ? &weaponSlots.front() : nullptr);
    // The menu and the shop need a free cursor too, so closing the inventory there must not take
    // it away. HasLevel is asked first because closing can happen without a level.
    const bool isFree = isOpen || Input().isMenuOpen() || (HasLevel() && Level().isShop);
    // The second value follows isFree alone: with a gamepad in the open inventory the cursor is
    // neither shown nor held.
    engine::Screen::ShowCursor(isFree && !usesGamepad, !isFree);
    if (!isOpen) return;
    // From -1 any index from 0 up counts as a step forwards, so the search below runs down the
    // list from the current entry, or from the first if none is marked.
    selectedEntry = -1;
    const auto entries = Progress().Journal();
    const auto marked = std::ranges::find_if(entries, &JournalEntry::isCurrent);
    FindEntry(marked == entries.end() ? 0 : static_cast<int32_t>(marked - entries.begin()));
}

void InventoryScreen::ClickTab(InventoryPage wanted) {
    page = wanted;
    // Whoever turns to the journal no longer needs to be reminded of it.
    if (page == InventoryPage::Journal) Hud().journalReminder.Hide();
    PlayUiSound(page == InventoryPage::Journal ? UiSound::TurnPage : UiSound::ShowItems);
}

void InventoryScreen::SelectEntry(int32_t index) {
    if (FindEntry(index)) PlayUiSound(UiSound::TurnPage);
}

bool InventoryScreen::FindEntry(int32_t index) {
    const auto entries = Progress().Journal();
    const auto count = static_cast<int32_t>(entries.size());
    // An empty journal must leave here, because the wrapping below divides by the count.
    if (count == 0) return false;
    // The direction comes from where the wanted entry lies, so closed entries are passed over the
    // way the reader was going.
    const int32_t step = index < selectedEntry ? -1 : 1;
    // The remainder of a negative number is negative in C++, hence the second step: of five
    // entries, -1 becomes 4 and 5 becomes 0.
    const auto wrapped = [count](int32_t place) { return (place % count + count) % count; };
    for (int32_t i = 0; i < count; ++i) {
        // With five entries, 3 selected and 4 wanted but closed, the next candidate is 5, which
        // wraps to 0. After as many tries as there are entries, each has been looked at once.
        const int32_t candidate = wrapped(index + i * step);
        if (!entries[candidate].IsOpen()) continue;
        selectedEntry = candidate;
        return true;
    }
    selectedEntry = 0;
    return false;
}

// The player on the left, his weapons beside him, then a page of the journal or of carried items.
void InventoryScreen::LayOut(Rect canvas) {
    constexpr float tabWidth = 220, usualSlot = 72, slotsHeight = 9 * usualSlot;
    // Up to nine weapons get 72 each. More of them share the same 648, so twelve get 54.
    const float slotHeight = std::min(usualSlot, slotsHeight / static_cast<float>(weaponSlots.size()));
    // Across the 1720 the portrait takes 40 to 380, the weapons 430 to 900 and the page 960 to
    // 1680; a change to one width must leave room for the next.
    plate = Rect::Around(canvas.Centre(), 1720, PlateHeight);
    portraitPlace = {plate.x + 40, plate.y + 40, 340, plate.height - 80};
    pagePlace = {plate.x + 960, plate.y + 120, 720, plate.height - 160};
    float top = plate.y + 116;
    for (WeaponSlot& slot : weaponSlots) {
        slot.SetPlace({plate.x + 430, top, 470, slotHeight});
        // Weapons that aren't carried keep their row but can't be chosen, and Draw makes their
        // picture faint. Doing it at each layout keeps up with what is gained or lost.
        slot.isInteractable = Carried().Has(slot.item->index);
        top += slotHeight;
    }
    journalTab.SetPlace({pagePlace.x, plate.y + 40, tabWidth, 48});
    itemsTab.SetPlace({pagePlace.x + tabWidth, plate.y + 40, tabWidth, 48});
    journalTab.text = UiText("JOURNAL");
    itemsTab.text = UiText("ITEMS");
    // With one open entry or none there is nothing to turn to, so the arrows are switched off, as
    // they are on the page of items.
    const bool hasChoice = std::ranges::count_if(Progress().Journal(), &JournalEntry::IsOpen) > 1;
    previousEntry.isActive = nextEntry.isActive = page == InventoryPage::Journal && hasChoice;
    previousEntry.SetPlace({pagePlace.x, pagePlace.Bottom() - 48, 60, 48});
    nextEntry.SetPlace({pagePlace.Right() - 60, pagePlace.Bottom() - 48, 60, 48});
}

std::vector<engine::Control*> InventoryScreen::Controls() {
    std::vector<engine::Control*> controls{&journalTab, &itemsTab, &previousEntry, &nextEntry};
    for (WeaponSlot& slot : weaponSlots)
        controls.push_back(&slot);
    return controls;
}

void InventoryScreen::Update(engine::UiInput input, Rect canvas) {
    const PlayerEntity* player = LocalPlayer();
    const bool isOnAJourney = !IsPlaying(); // then there is no chapter whose journal could be read
    // Whatever ends ordinary play also closes the screen, and this comes before LayOut, which
    // needs the player and his journal.
    if (!player || isOnAJourney || !player->IsAlive() || IsFilmRunning()) return SetOpen(false);
    LayOut(canvas);
    // On the journal's page a sideways move turns entries. The exchange sets it to 0, so that the
    // selection below doesn't move on the same press.
    if (page == InventoryPage::Journal && input.moveX != 0) SelectEntry(selectedEntry + std::exchange(input.moveX, 0));
    // There are just two pages, so both buttons do the same: they change to the other one.
    if (Input().Button(UiAction::PreviousTab).PressedThisFrame() ||
        Input().Button(UiAction::NextTab).PressedThisFrame())
        ClickTab(page == InventoryPage::Journal ? InventoryPage::Items : InventoryPage::Journal);
    // The controls must be laid out by now, as the selection works with their places. The first
    // weapon is passed along, so there has to be at least one slot.
    selection.Update(input, Controls(), &weaponSlots.front());
}

void WeaponSlot::Submit() {
    Commands().Wield(*LocalPlayer(), *item);
}

void WeaponSlot::Draw(Painter& painter, Colour tint) const {
    constexpr float iconSize = 110; // with the room around the weapon
    const PlayerBelongings& carried = Carried();
    const bool isInHand = carried.weapon == item;
    if (isInHand) painter.Fill({place.x - 12, place.y + 8, 4, place.height - 16}, UiStyle::Accent);
    // A weapon without a picture still gets its name and its rounds.
    if (const engine::Sprite* icon = PanelPicture(item->name))
        painter.Draw(*icon, Rect::Around({place.x + 36, place.Centre().y}, iconSize, iconSize),
                     {1, 1, 1, isInteractable ? 1 : 0.2f});
    engine::TextStyle style{.size = UiStyle::Text, .colour = isInHand ? Colour::White : tint};
    painter.Draw(WeaponTextWithKey(*item), place.Part(0.21f, 0, 0.75f, 1), style);
    const ItemDef* rounds = item->Ammunition();
    // A weapon that uses no rounds ends here, with nothing on the right.
    if (!rounds) return;
    const int32_t reserve = carried.inventory[rounds->index];
    style.align = TextAlign::Right;
    // Without a magazine only the reserve is shown, as "40"; with one, what is loaded comes first,
    // as "8 / 40".
    painter.Draw(item->magazineSize == 0 ? std::to_string(reserve)
                                         : fmt::format("{} / {}", carried.magazine[item->magazineSlot], reserve),
                 place, style);
}

static bool IsListed(const ItemDef& item) {
    // The last case takes up the weapons that the constructor left out, so that each weapon
    // appears in one of the two places.
    return item.IsHeld() || item.behaviour == ItemBehaviour::Upgrade || (item.IsWeapon() && item.WearsOut());
}

void InventoryScreen::DrawItems(Painter& painter) const {
    constexpr int columns = 4;
    constexpr float largestRow = 150, iconSize = 88;
    const float width = pagePlace.width / columns;
    // Counted beforehand, because the height of the rows depends on how many things there are.
    const auto things = std::ranges::count_if(
        ItemTable::items, [](const ItemDef& item) { return IsListed(item) && Carried().Has(item.index); });
    if (things == 0)
        return painter.Draw(UiText("ITEMS_EMPTY"), pagePlace.Part(0, 0, 1, 0.1f),
                            {.size = UiStyle::Text, .colour = UiStyle::Plain});
    // Ten things in four columns are 2.5 rows, rounded up to 3; without the cast the last row
    // would be lost. On a page 600 high they could have 200 each but stop at 150, while eighteen
    // things make 5 rows of 120.
    const float height = std::min(largestRow, pagePlace.height / std::ceil(static_cast<float>(things) / columns));
    int place = 0;
    for (const ItemDef& item : ItemTable::items) {
        const int32_t count = Carried().inventory[item.index];
        if (!IsListed(item) || count <= 0) continue;
        // The place counts what is drawn, not the index in the table, so there are no gaps: place
        // 5 is the second column of the second row.
        const Rect cell{pagePlace.x + static_cast<float>(place % columns) * width,
                        pagePlace.y + static_cast<float>(place / columns) * height, width, height};
        ++place;
        if (const engine::Sprite* icon = PanelPicture(item.name))
            painter.Draw(
                *icon, Painter::Fit(*icon, Rect::Around({cell.Centre().x, cell.y + iconSize / 2}, iconSize, iconSize)));
        painter.Draw(ItemText(item), {cell.x, cell.y + iconSize + 6, cell.width, 30},
                     UiStyle::Centred(UiStyle::SmallText, UiStyle::Plain));
        // what wears out, and how much of it is left
        if (!item.WearsOut()) continue;
        const Rect gauge{cell.Centre().x - 50, cell.y + iconSize + 40, 100, 4};
        painter.Fill(gauge, UiStyle::Dim);
        // For these things the count carried is the number of uses left: 3 of 4 fill 75 of the
        // 100. The clamp keeps a larger count from running over the end.
        painter.Fill(gauge.Part(0, 0, Clamp01(static_cast<float>(count) / static_cast<float>(item.uses)), 1),
                     UiStyle::Accent);
    }
}

void InventoryScreen::Draw(Painter& painter) {
    if (!isOpen || !IsPlaying()) return;
    // Laid out again for the painter's own canvas, and so that the tabs, arrows and slots show
    // what Update has just changed. This is why Draw can't be const.
    LayOut(painter.Canvas());
    painter.Fill(painter.Canvas(), {0, 0, 0, 0.4f});
    UiStyle::DrawPanel(painter, plate);
    painter.Draw(UiText("WEAPONS"), {plate.x + 430, plate.y + 40, 400, 48},
                 {.size = UiStyle::LargeText, .weight = FontWeight::Bold});
    const engine::Button& shown = page == InventoryPage::Journal ? journalTab : itemsTab;
    painter.Fill({shown.place.x + 30, shown.place.Bottom() + 2, shown.place.width - 60, 3}, UiStyle::Accent);
    // The two tabs touch and are equally wide, so twice the width of the first spans both.
    UiStyle::DrawTabSigns(
        painter, {journalTab.place.x, journalTab.place.y, 2 * journalTab.place.width, journalTab.place.height});
    if (page == InventoryPage::Journal) DrawJournalPage(painter, pagePlace, selectedEntry);
    else DrawItems(painter);
    // Only a gamepad needs to be told its buttons. The line stands 12 below the plate, and
    // RoomForSubtitles leaves it free.
    if (Input().UsesGamepad())
        painter.Draw(SideBySide({UiTextWithKey("TAKE_IN_HAND", Input().Button(PlayerAction::Confirm)),
                                 UiTextWithKey("CLOSE", Input().Button(UiAction::Back))}),
                     {plate.x + 430, plate.Bottom() + 12, 800, 40},
                     UiStyle::OverGame(UiStyle::SmallText, Colour::White));
    portrait.Draw(painter, portraitPlace);
    // The controls come after the page, so the arrows in its lower corners stay visible. Inactive
    // ones are passed over, which hides the arrows when there is nothing to turn.
    for (engine::Control* control : Controls()) {
        if (!control->isActive) continue;
        // The mark goes first so that it lies behind the control, 14 wider on both sides.
        if (control == selection.Selected()) UiStyle::DrawSelected(painter, control->place.Grown(14, 0));
        selection.Draw(painter, *control);
    }
}
