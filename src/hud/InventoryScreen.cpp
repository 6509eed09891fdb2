#include "hud/InventoryScreen.h"

#include "combat/items/ItemTable.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "engine/ui/UiInput.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "hud/HudController.h"
#include "hud/UiSound.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "objects/triggers/FiringTriggers.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/StoryProgress.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <span>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;

static const PlayerBelongings& Carried() {
    return LocalPlayer()->Record().carried;
}

void InventoryScreen::Initialise() {
    for (const ItemDef& item : ItemTable::items) {
        if (!item.IsWeapon() || item.WearsOut()) continue;
        WeaponSlot& slot = weaponSlots.emplace_back();
        slot.item = &item;
        slot.colours = UiStyle::ControlColours;
    }
    for (engine::Button* button : {&journalTab, &itemsTab, &previousEntry, &nextEntry}) {
        button->colours = UiStyle::ControlColours;
        button->textStyle = {.size = UiStyle::Text, .align = TextAlign::Centre};
    }
    journalTab.onClick = [this] { ClickTab(InventoryPage::Journal); };
    itemsTab.onClick = [this] { ClickTab(InventoryPage::Items); };
    previousEntry.text = "<";
    nextEntry.text = ">";
    previousEntry.onClick = [this] { SelectEntry(selectedEntry - 1); };
    nextEntry.onClick = [this] { SelectEntry(selectedEntry + 1); };
}

void InventoryScreen::SetOpen(bool open) {
    if (open && Game().skill == GameState::HighestSkill) return;
    Game().inventoryIsOpen = isOpen = open;
    portraitPictures.clear();
    if (isOpen) LoadPortrait();
    const bool usesGamepad = Input().UsesGamepad();
    selection.Select(isOpen && usesGamepad ? &weaponSlots.front() : nullptr);
    if (!usesGamepad) {
        const bool isFree = isOpen || Input().isMenuOpen() || (HasLevel() && Level().isShop);
        engine::Screen::ShowCursor(isFree, !isFree);
    }
    if (!isOpen) return;
    selectedEntry = -1;
    const auto entries = Progress().Journal();
    const auto marked = std::ranges::find_if(entries, &JournalEntry::isCurrent);
    FindEntry(marked == entries.end() ? 0 : static_cast<int32_t>(marked - entries.begin()));
}

static bool IsKnown(const JournalEntry& entry) {
    return entry.flagMask == 0 || (Carried().storyFlags & entry.flagMask) != 0;
}

void InventoryScreen::ClickTab(InventoryPage wanted) {
    page = wanted;
    if (page == InventoryPage::Journal) Hud().journalReminder.Hide();
    PlayUiSound(page == InventoryPage::Journal ? UiSound::TurnPage : UiSound::ShowItems);
}

void InventoryScreen::SelectEntry(int32_t index) {
    if (FindEntry(index)) PlayUiSound(UiSound::TurnPage);
}

bool InventoryScreen::FindEntry(int32_t index) {
    const auto entries = Progress().Journal();
    const auto count = static_cast<int32_t>(entries.size());
    if (count == 0) return false;
    const int32_t step = index < selectedEntry ? -1 : 1;
    const auto wrapped = [count](int32_t place) { return (place % count + count) % count; };
    for (int32_t i = 0; i < count; ++i) {
        const int32_t candidate = wrapped(index + i * step);
        if (!IsKnown(entries[candidate])) continue;
        selectedEntry = candidate;
        return true;
    }
    selectedEntry = 0;
    return false;
}

// The player on the left, his weapons beside him, then a page of the journal or of carried items.
void InventoryScreen::LayOut(Rect canvas) {
    constexpr float tabWidth = 220, usualSlot = 72, slotsHeight = 9 * usualSlot;
    const float slotHeight = std::min(usualSlot, slotsHeight / static_cast<float>(weaponSlots.size()));
    plate = Rect::Around(canvas.Centre(), 1720, 800);
    portrait = {plate.x + 40, plate.y + 40, 340, plate.height - 80};
    pagePlace = {plate.x + 960, plate.y + 120, 720, plate.height - 160};
    float top = plate.y + 116;
    for (WeaponSlot& slot : weaponSlots) {
        slot.SetPlace({plate.x + 430, top, 470, slotHeight});
        slot.isInteractable = Carried().inventory[slot.item->index] > 0;
        top += slotHeight;
    }
    journalTab.SetPlace({pagePlace.x, plate.y + 40, tabWidth, 48});
    itemsTab.SetPlace({pagePlace.x + tabWidth, plate.y + 40, tabWidth, 48});
    journalTab.text = UiText("JOURNAL");
    itemsTab.text = UiText("ITEMS");
    const bool hasChoice = std::ranges::count_if(Progress().Journal(), IsKnown) > 1;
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
    if (!player || isOnAJourney || !player->IsAlive() || IsFilmRunning()) return SetOpen(false);
    LayOut(canvas);
    if (page == InventoryPage::Journal && input.moveX != 0) SelectEntry(selectedEntry + std::exchange(input.moveX, 0));
    if (Input().Button(UiAction::PreviousTab).PressedThisFrame() ||
        Input().Button(UiAction::NextTab).PressedThisFrame())
        ClickTab(page == InventoryPage::Journal ? InventoryPage::Items : InventoryPage::Journal);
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
    if (const engine::Sprite* icon = PanelPicture(item->name))
        painter.Draw(*icon, Rect::Around({place.x + 36, place.Centre().y}, iconSize, iconSize),
                     {1, 1, 1, isInteractable ? 1 : 0.2f});
    engine::TextStyle style{.size = UiStyle::Text, .colour = isInHand ? Colour::White : tint};
    painter.Draw(WeaponTextWithKey(*item), place.Part(0.21f, 0, 0.75f, 1), style);
    const ItemDef* rounds = item->Ammunition();
    if (!rounds) return;
    const int32_t reserve = carried.inventory[rounds->index];
    style.align = TextAlign::Right;
    painter.Draw(item->magazineSize == 0 ? std::to_string(reserve)
                                         : fmt::format("{} / {}", carried.magazine[item->magazineSlot], reserve),
                 place, style);
}

namespace {

struct JournalRow {
    std::string text;
    float height = 0;
    bool isSelected = false;
};

std::vector<JournalRow> ListKnownEntries(Painter& painter, const engine::TextStyle& style, int32_t selected) {
    const auto entries = Progress().Journal();
    std::vector<JournalRow> rows;
    for (size_t i = 0; i < entries.size(); ++i) {
        if (!IsKnown(entries[i])) continue;
        std::string text = TextOf("JournalTexts", fmt::format("objective_{}_{}", Level().chapter, i));
        const float height = painter.Measure(text, style).y;
        rows.push_back({std::move(text), height, static_cast<int32_t>(i) == selected});
    }
    return rows;
}

// As many rows as fit above the selected one stay in sight with it.
size_t FirstInSight(std::span<const JournalRow> rows, float gap, float room) {
    const auto selected = std::ranges::find_if(rows, &JournalRow::isSelected);
    size_t first = selected == rows.end() ? 0 : static_cast<size_t>(selected - rows.begin());
    room -= rows[first].height;
    while (first > 0 && (room -= rows[first - 1].height + gap) >= 0)
        --first;
    return first;
}

} // namespace

// What is to be done now, above what the chapter is about. Returns the room that is left.
static Rect DrawTasks(Painter& painter, Rect page) {
    constexpr float gap = 8, indent = 20, mostOfPage = 0.6f;
    std::vector<std::string> tasks;
    for (std::string_view hint : TriggerVolume::OpenTasks())
        tasks.push_back(HintText(hint, false));
    for (const HudObjectivePopups::Popup& objective : Hud().objectivePopups.Popups())
        if (objective.outcome == HudObjectivePopups::Outcome::Open) tasks.push_back(objective.text);
    if (tasks.empty()) return page;

    const engine::TextStyle style{.size = UiStyle::SmallText, .wrapWidth = page.width - indent};
    float top = page.y;
    for (const std::string& task : tasks) {
        const float height = painter.Measure(task, style).y;
        if (top + height > page.y + mostOfPage * page.height) break;
        painter.Fill({page.x, top + 6, 4, height - 12}, UiStyle::Accent);
        painter.Draw(task, {page.x + indent, top, page.width - indent, height}, style);
        top += height + gap;
    }
    painter.Fill({page.x, top + gap, page.width, 1}, UiStyle::Dim);
    top += 3 * gap;
    return {page.x, top, page.width, page.Bottom() - top};
}

void InventoryScreen::DrawJournal(Painter& painter) const {
    constexpr float leastGap = 12, largestGap = 32, indent = 20;
    const Rect list = DrawTasks(painter, pagePlace.Part(0, 0, 1, 0.9f));
    engine::TextStyle style{.size = UiStyle::Text, .wrapWidth = list.width - indent};
    const std::vector<JournalRow> rows = ListKnownEntries(painter, style, selectedEntry);
    if (rows.empty())
        return painter.Draw(UiText("JOURNAL_EMPTY"), list.Part(0, 0, 1, 0.1f),
                            {.size = UiStyle::Text, .colour = UiStyle::Plain});
    float rest = list.height;
    for (const JournalRow& entry : rows)
        rest -= entry.height;
    const float gap = std::clamp(rest / static_cast<float>(rows.size()), leastGap, largestGap);
    Rect row{list.x, list.y, list.width, 0};
    for (const JournalRow& entry : std::span(rows).subspan(FirstInSight(rows, gap, list.height))) {
        row.height = entry.height + gap;
        if (row.Bottom() > list.Bottom() + gap) break;
        if (entry.isSelected) UiStyle::DrawSelected(painter, row);
        style.colour = entry.isSelected ? Colour::White : UiStyle::Plain;
        painter.Draw(entry.text, {row.x + indent, row.y, row.width - indent, row.height}, style);
        row.y += row.height;
    }
}

static bool IsListed(const ItemDef& item) {
    return item.IsHeld() || item.behaviour == ItemBehaviour::Upgrade || (item.IsWeapon() && item.WearsOut());
}

void InventoryScreen::DrawItems(Painter& painter) const {
    constexpr int columns = 4;
    constexpr float largestRow = 150, Icon = 88;
    const float width = pagePlace.width / columns;
    const auto things = std::ranges::count_if(
        ItemTable::items, [](const ItemDef& item) { return IsListed(item) && Carried().inventory[item.index] > 0; });
    const float height = FloatMath::Min(largestRow, pagePlace.height / std::ceil(static_cast<float>(things) / columns));
    int place = 0;
    for (const ItemDef& item : ItemTable::items) {
        const int32_t count = Carried().inventory[item.index];
        if (!IsListed(item) || count <= 0) continue;
        const Rect cell{pagePlace.x + static_cast<float>(place % columns) * width,
                        pagePlace.y + static_cast<float>(place / columns) * height, width, height};
        ++place;
        if (const engine::Sprite* icon = PanelPicture(item.name))
            painter.Draw(*icon, Painter::Fit(*icon, Rect::Around({cell.Centre().x, cell.y + Icon / 2}, Icon, Icon)));
        painter.Draw(ItemText(item), {cell.x, cell.y + Icon + 6, cell.width, 30},
                     {.size = UiStyle::SmallText, .colour = UiStyle::Plain, .align = TextAlign::Centre});
        // what wears out, and how much of it is left
        if (!item.WearsOut()) continue;
        const Rect gauge{cell.Centre().x - 50, cell.y + Icon + 40, 100, 4};
        painter.Fill(gauge, UiStyle::Dim);
        painter.Fill(gauge.Part(0, 0, FloatMath::Clamp01(static_cast<float>(count) / static_cast<float>(item.uses)), 1),
                     UiStyle::Accent);
    }
}

// He himself, and over him what he wears: of two pieces for the same part the stronger one.
void InventoryScreen::LoadPortrait() {
    const auto load = [this](const std::string& name) {
        if (auto picture = engine::Resources::Load<engine::Texture2D>("ui/" + name))
            portraitPictures.push_back(picture);
    };
    load("portrait");
    for (const int32_t light : {ItemIndex::PaddedGreaves, ItemIndex::PaddedVest, ItemIndex::LeatherCap})
        for (const int32_t item : {light + 1, light}) {
            if (Carried().inventory[item] <= 0) continue;
            load(fmt::format("portrait_{}", ItemTable::Find(item)->name));
            break;
        }
}

// One pose passes into the next.
void InventoryScreen::DrawFigure(Painter& painter, Rect place, const std::shared_ptr<engine::Texture2D>& picture) {
    constexpr int poses = 8;
    constexpr float posesInASecond = 1.65f;
    const float time = engine::Time::UnscaledNow() * posesInASecond;
    const auto draw = [&](int pose, float alpha) {
        engine::Sprite sprite = Painter::Whole(picture);
        sprite.size.x /= poses;
        sprite.position.x = sprite.size.x * static_cast<float>(pose % poses);
        painter.Draw(sprite, place, {1, 1, 1, alpha});
    };
    const int pose = static_cast<int>(time);
    draw(pose, 1);
    draw(pose + 1, time - static_cast<float>(pose));
}

// With the state of the armour where it is worn.
void InventoryScreen::DrawPortrait(Painter& painter) const {
    constexpr float numberWidth = 90;
    const PlayerEntity& player = *LocalPlayer();
    const PlayerRecord& record = player.Record();
    const Rect body = portrait.Part(0, 0, 1, 0.84f);
    for (const auto& picture : portraitPictures)
        DrawFigure(painter, Rect::Around({body.Centre().x - 30, body.Centre().y}, body.height / 2, body.height),
                   picture);
    const auto value = [&](const std::string& text, const char* key, Rect place) {
        painter.Draw(text, place.Part(0, 0, 1, 0.62f),
                     {.size = UiStyle::LargeText,
                      .colour = UiStyle::Readout,
                      .align = TextAlign::Centre,
                      .weight = FontWeight::Bold});
        painter.Draw(UiText(key), place.Part(0, 0.62f, 1, 1),
                     {.size = UiStyle::SmallText, .colour = UiStyle::Plain, .align = TextAlign::Centre});
    };
    const Rect number{body.Right() - numberWidth, body.y, numberWidth, 76};
    value(std::to_string(record.HeadArmourTotal()), "ARMOUR_HEAD", number.Moved({0, body.height * 0.03f}));
    value(std::to_string(record.TorsoArmourTotal()), "ARMOUR_BODY", number.Moved({0, body.height * 0.32f}));
    value(std::to_string(record.LegArmourTotal()), "ARMOUR_LEGS", number.Moved({0, body.height * 0.7f}));
    value(fmt::format("{}/{:.0f}", static_cast<int32_t>(player.health), player.maxHealth), "HEALTH",
          portrait.Part(0, 0.88f, 0.5f, 1));
    value(std::to_string(record.carried.money), "MONEY", portrait.Part(0.5f, 0.88f, 1, 1));
}

void InventoryScreen::Draw(Painter& painter) {
    if (!isOpen || !IsPlaying()) return;
    LayOut(painter.Canvas());
    painter.Fill(painter.Canvas(), {0, 0, 0, 0.4f});
    UiStyle::DrawPanel(painter, plate);
    painter.Draw(UiText("WEAPONS"), {plate.x + 430, plate.y + 40, 400, 48},
                 {.size = UiStyle::LargeText, .weight = FontWeight::Bold});
    const engine::Button& shown = page == InventoryPage::Journal ? journalTab : itemsTab;
    painter.Fill({shown.place.x + 30, shown.place.Bottom() + 2, shown.place.width - 60, 3}, UiStyle::Accent);
    UiStyle::DrawTabSigns(
        painter, {journalTab.place.x, journalTab.place.y, 2 * journalTab.place.width, journalTab.place.height});
    if (page == InventoryPage::Journal) DrawJournal(painter);
    else DrawItems(painter);
    if (Input().UsesGamepad())
        painter.Draw(UiTextWithKey("TAKE_IN_HAND", Input().Button(PlayerAction::Confirm)) + "     " +
                         UiTextWithKey("CLOSE", Input().Button(UiAction::Back)),
                     {plate.x + 430, plate.Bottom() + 12, 800, 40},
                     UiStyle::OverGame(UiStyle::SmallText, Colour::White));
    DrawPortrait(painter);
    for (engine::Control* control : Controls()) {
        if (!control->isActive) continue;
        if (control == selection.Selected()) UiStyle::DrawSelected(painter, control->place.Grown(14, 0));
        selection.Draw(painter, *control);
    }
}
