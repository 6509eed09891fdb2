/*
 * Builds, lays out and runs a menu page of rows, with tabs if there are any and a footer. The Add
 * methods append rows from top to bottom, and BeginTab claims those added after it. OnOpen loads
 * the controls from the values they stand for; later a changed control writes its value back at
 * once. Update and Draw both begin with LayOut, because the places, isActive, view and
 * contentHeight that the other steps rely on are set there. Tab, scroll and selection carry over
 * from frame to frame.
 */
#include "ui/menu/MenuPage.h"

#include "audio/SoundEventCatalogue.h"
#include "engine/input/InputSystem.h"
#include "engine/ui/Painter.h"
#include "engine/ui/UiInput.h"
#include "game/flow/GameFlowController.h"
#include "game/Services.h"
#include "input/InputManager.h"
#include "ui/UiRoot.h"
#include "ui/UiStyle.h"
#include "ui/UiTexts.h"

#include <algorithm>
#include <cmath>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;

namespace {

constexpr float TitleTop = 84, TabTop = 168, ViewTop = 236, FooterHeight = 56;
constexpr float ButtonTextSize = 34, ButtonRowHeight = 58, SpacerHeight = 22;
constexpr float ButtonWidth = 620, ControlWidth = 400, Gutter = 28; // between captions and controls

} // namespace

MenuPage::MenuPage(std::string_view titleKey) : titleKey(titleKey) {
    const auto click = [] { Ui().PlayUiSound(SoundEventCatalogue::Entry(UiRoot::SelectSound)); };
    selection.onSelect = click;
    selection.onSubmit = click;
    // The handler keeps the page's address, so the page has to stay where it was built.
    backButton.onClick = [this] { GoBack(); };
}

// Takes over the control, which may be null, as for a spacer. The row joins the tab begun last:
// with three tabs that is 2. Rows added before the first BeginTab get 0 as well, so they share the
// first tab.
MenuRow& MenuPage::AddRow(std::string captionKey, std::unique_ptr<engine::Control> control) {
    if (control) {
        control->colours = UiStyle::ControlColours;
        control->textStyle.size = UiStyle::Text;
    }
    rows.push_back({.captionKey = std::move(captionKey),
                    .control = std::move(control),
                    .tab = std::max<int32_t>(static_cast<int32_t>(tabs.size()) - 1, 0)});
    return rows.back();
}

engine::Button& MenuPage::AddButton(std::string textKey, std::function<void()> onClick) {
    auto made = std::make_unique<engine::Button>();
    // Taken before the pointer moves into the row. It stays good, since the control itself lies on
    // the heap and doesn't move along with its row.
    engine::Button& button = *made;
    button.onClick = std::move(onClick);
    MenuRow& row = AddRow("", std::move(made));
    row.height = ButtonRowHeight;
    // The text is fetched on loading, so a new language shows once the rows are loaded again.
    // Without a key, the text is left to the caller.
    if (!textKey.empty()) row.load = [&button, textKey = std::move(textKey)] { button.text = UiText(textKey); };
    // Must follow AddRow, which puts its own text size on the control.
    button.textStyle = {.size = ButtonTextSize, .align = TextAlign::Centre};
    return button;
}

engine::Button& MenuPage::AddBox(std::string captionKey, std::function<void()> onClick) {
    auto made = std::make_unique<engine::Button>();
    engine::Button& button = *made;
    button.onClick = std::move(onClick);
    AddRow(std::move(captionKey), std::move(made));
    return button;
}

// The row keeps a reference to value, which therefore has to outlive the page's use of it. Moves
// are rounded up to multiples of the step, counted from zero and not from the minimum: with a step
// of 0.1, a move to 0.34 gives ceil(3.4 - 0.001) = 4, so 0.4. A step of 0 keeps the value as
// moved.
engine::Slider& MenuPage::AddSlider(std::string captionKey, float& value, SliderRange range) {
    auto made = std::make_unique<engine::Slider>();
    engine::Slider& slider = *made;
    slider.minValue = range.min;
    slider.maxValue = range.max;
    slider.wholeNumbers = range.wholeNumbers;
    slider.decimals = range.decimals;
    slider.onValueChanged = [&slider, &value, step = range.step](float moved) {
        // a little less, since a tenth has no exact value
        value = step == 0 ? moved : std::ceil(moved / step - 0.001f) * step;
        // Puts the handle where the rounded value is, without setting off this handler again.
        slider.SetValueWithoutNotify(value);
    };
    AddRow(std::move(captionKey), std::move(made)).load = [&slider, &value] { slider.SetValueWithoutNotify(value); };
    return slider;
}

engine::Toggle& MenuPage::AddToggle(std::string captionKey, bool& value) {
    auto made = std::make_unique<engine::Toggle>();
    engine::Toggle& toggle = *made;
    toggle.onValueChanged = [&value](bool on) { value = on; };
    AddRow(std::move(captionKey), std::move(made)).load = [&toggle, &value] { toggle.SetIsOnWithoutNotify(value); };
    return toggle;
}

ChoiceSelector& MenuPage::AddChoice(std::string captionKey, std::vector<std::string> items, int32_t& value) {
    return AddChoice(
        std::move(captionKey), std::move(items), [&value] { return value; },
        [&value](int32_t chosen) { value = chosen; });
}

// The page keeps no copy of the value: read is asked whenever the rows are loaded, write is called
// when the choice changes.
ChoiceSelector& MenuPage::AddChoice(std::string captionKey, std::vector<std::string> items,
                                    std::function<int32_t()> read, std::function<void(int32_t)> write) {
    auto made = std::make_unique<ChoiceSelector>();
    ChoiceSelector& choice = *made;
    choice.SetItems(std::move(items));
    choice.onChanged = std::move(write);
    AddRow(std::move(captionKey), std::move(made)).load = [&choice, read = std::move(read)] {
        choice.SetIndexWithoutNotify(read());
    };
    return choice;
}

void MenuPage::AddSpacer() {
    AddRow("", nullptr).height = SpacerHeight;
}

void MenuPage::BeginTab(std::string nameKey) {
    auto header = std::make_unique<engine::Button>();
    header->colours = UiStyle::ControlColours;
    header->textStyle = {.size = UiStyle::Text, .align = TextAlign::Centre};
    // The header isn't in tabs yet, so the present size is the index it will have.
    header->onClick = [this, index = static_cast<int32_t>(tabs.size())] { SelectTab(index); };
    tabs.push_back({std::move(nameKey), std::move(header)});
}

void MenuPage::SelectTab(int32_t index) {
    const auto count = static_cast<int32_t>(tabs.size());
    // A step past either end wraps round: of three tabs, -1 gives 2 and 3 gives 0. With no tabs,
    // -1 would stay -1, a tab that no row belongs to, so Update asks for tabs before it steps.
    tabIndex = index < 0 ? count - 1 : index >= count ? 0 : index;
    scroll = 0;
}

MenuRow& MenuPage::RowOf(const engine::Control& control) {
    // The control must belong to one of the rows here, for the search result is used without a
    // test.
    return *std::ranges::find(rows, &control, [](const MenuRow& row) { return row.control.get(); });
}

void MenuPage::LoadRows() {
    for (MenuRow& row : rows)
        if (row.load) row.load();
}

void MenuPage::OnOpen() {
    scroll = 0;
    LoadRows();
    const bool usesGamepad = Input().GetCurrentDevice().Kind() == engine::DeviceKind::Gamepad;
    // The tab stays as it was left, but the old selection goes. Only with a gamepad is something
    // selected at once: the first row that can be selected and isn't hidden.
    selection.Select(nullptr);
    if (!usesGamepad) return;
    for (MenuRow& row : rows)
        if (engine::Selection::CanSelect(row.control.get()) && !row.isHidden)
            return selection.Select(row.control.get());
}

void MenuPage::GoBack() {
    Ui().GoBack();
}

void MenuPage::LayOut(Rect canvas) {
    LayOutRows(canvas);

    constexpr float TabWidth = 190, FooterWidth = 330;
    float left = canvas.Centre().x - TabWidth * static_cast<float>(tabs.size()) / 2;
    for (Tab& tab : tabs) {
        tab.header->SetPlace({left, TabTop, TabWidth, 40});
        tab.header->text = UiText(tab.nameKey);
        left += TabWidth;
    }
    const std::vector<engine::Button*> footer = Footer();
    left = canvas.Centre().x - FooterWidth * static_cast<float>(footer.size()) / 2;
    for (engine::Button* button : footer) {
        button->SetPlace({left, canvas.Bottom() - UiStyle::Margin - FooterHeight, FooterWidth, 40});
        button->colours = UiStyle::ControlColours;
        button->textStyle = {.size = UiStyle::SmallText, .align = TextAlign::Centre};
        left += FooterWidth;
    }
    // Set at each layout, so the prompt follows the current binding and device.
    backButton.text = UiText(backKey) + "  " + Input().GetPromptText(Input().Button(UiAction::Back));
}

// In the middle of the page when they fit, else scrolled.
void MenuPage::LayOutRows(Rect canvas) {
    view = {0, ViewTop, canvas.width, canvas.height - ViewTop - UiStyle::Margin - FooterHeight - 24};
    contentHeight = 0;
    // Two passes, because the scroll range and the centring need the full height before the first
    // row can be placed. Rows made inactive here are also passed over by Controls and DrawRows.
    for (MenuRow& row : rows) {
        const bool isShown = !row.isHidden && row.tab == tabIndex;
        if (row.control) row.control->isActive = isShown;
        if (isShown) contentHeight += row.height;
    }
    // With a view of 600, rows of 900 in all scroll from 0 to 300. Rows of 400 can't scroll and
    // begin 100 below the top of the view.
    scroll = Mathf::Clamp(scroll, 0, Mathf::Max(contentHeight - view.height, 0));
    float top = view.y - scroll + Mathf::Max((view.height - contentHeight) / 2, 0);
    const float middle = canvas.Centre().x;
    for (MenuRow& row : rows) {
        if (row.isHidden || row.tab != tabIndex) continue;
        const Rect place = row.captionKey.empty() ? Rect{middle - ButtonWidth / 2, top, ButtonWidth, row.height}
                                                  : Rect{middle + Gutter, top, ControlWidth, row.height};
        if (row.control) row.control->SetPlace(place, view);
        top += row.height;
    }
}

// Needs a layout before it, since isActive decides which rows count. The order matters: Update
// offers the first selectable control as the fallback, so rows come before tabs and footer.
std::vector<engine::Control*> MenuPage::Controls() {
    std::vector<engine::Control*> controls;
    for (MenuRow& row : rows)
        if (row.control && row.control->isActive) controls.push_back(row.control.get());
    for (Tab& tab : tabs)
        controls.push_back(tab.header.get());
    for (engine::Button* button : Footer())
        controls.push_back(button);
    return controls;
}

void MenuPage::Update(const engine::UiInput& input, Rect canvas) {
    LayOut(canvas);
    constexpr float Notch = 90;
    // Not clamped here; the next layout does that.
    scroll += input.scroll * Notch;
    if (const engine::InputDevice* gamepad = engine::InputSystem::CurrentGamepad(); gamepad && !tabs.empty()) {
        if (gamepad->Find("leftTrigger")->WasPressedThisFrame()) SelectTab(tabIndex - 1);
        else if (gamepad->Find("rightTrigger")->WasPressedThisFrame()) SelectTab(tabIndex + 1);
    }
    const std::vector<engine::Control*> controls = Controls();
    const auto first = std::ranges::find_if(controls, engine::Selection::CanSelect);
    selection.Update(input, controls, first == controls.end() ? nullptr : *first);
    // Only after a move by direction. Done in each frame, it would pull the selected row back into
    // view and undo the wheel.
    if (input.moveX != 0 || input.moveY != 0) ScrollToSelection();
}

void MenuPage::ScrollToSelection() {
    const engine::Control* selected = selection.Selected();
    const auto row = std::ranges::find(rows, selected, [](const MenuRow& one) { return one.control.get(); });
    // Tab headers and footer buttons aren't rows and don't scroll. The null test is needed as
    // well, because a spacer's control is null too and would match an empty selection.
    if (!selected || row == rows.end()) return;
    if (selected->place.y < view.y) scroll -= view.y - selected->place.y;
    if (selected->place.Bottom() > view.Bottom()) scroll += selected->place.Bottom() - view.Bottom();
}

// Dark where the rows stand, so that the frozen game or the picture of the front end still shows at both sides.
void MenuPage::DrawBackdrop(Painter& painter) const {
    constexpr Color Side{0, 0, 0, 0.35f}, Middle{0, 0, 0, 0.8f};
    const Rect canvas = painter.Canvas();
    painter.Fill(canvas.Part(0, 0, 0.3f, 1), Side, Middle);
    painter.Fill(canvas.Part(0.3f, 0, 0.7f, 1), Middle);
    painter.Fill(canvas.Part(0.7f, 0, 1, 1), Middle, Side);
}

void MenuPage::Draw(Painter& painter) {
    const Rect canvas = painter.Canvas();
    // The tab or the scroll may have changed in Update after its own layout.
    LayOut(canvas);
    DrawBackdrop(painter);
    painter.Draw(UiText(titleKey), {0, TitleTop - 40, canvas.width, 80},
                 {.size = UiStyle::TitleText, .align = TextAlign::Centre, .weight = FontWeight::Bold});
    painter.Fill({canvas.Centre().x - 60, TitleTop + 44, 120, 3}, UiStyle::Accent);
    for (size_t i = 0; i < tabs.size(); ++i) {
        engine::Button& header = *tabs[i].header;
        if (static_cast<int32_t>(i) == tabIndex)
            painter.Fill({header.place.x + 20, header.place.Bottom() + 4, header.place.width - 40, 3}, UiStyle::Accent);
        selection.Draw(painter, header);
    }
    DrawRows(painter);
    for (engine::Button* button : Footer())
        selection.Draw(painter, *button);
}

void MenuPage::DrawRows(Painter& painter) {
    const float middle = painter.Canvas().Centre().x;
    const Painter::Layer clipped(painter, 1, view);
    for (MenuRow& row : rows) {
        if (!row.control || !row.control->isActive) continue;
        const Rect place = row.control->place;
        if (place.Bottom() < view.y || place.y > view.Bottom()) continue;
        const Color caption = row.control.get() == selection.Selected() ? Color::White : UiStyle::Plain;
        painter.Draw(UiText(row.captionKey), {0, place.y, middle - Gutter, place.height},
                     {.size = UiStyle::Text, .colour = caption, .align = TextAlign::Right});
        selection.Draw(painter, *row.control);
    }
    if (contentHeight <= view.height) return;
    // The mark is to the bar as the view is to the list: 600 of 900 makes it 400 long, and the
    // furthest scroll of 300 moves it down by 200, just to the end of the bar.
    const float part = view.height / contentHeight; // how far down the list is
    const Rect bar{middle + 480, view.y, 4, view.height};
    painter.Fill(bar, UiStyle::Plate);
    painter.Fill({bar.x, bar.y + scroll * part, bar.width, bar.height * part}, UiStyle::Dim);
}
