/*
 * Builds a page from one list of rows, which the Add functions push and then finish through
 * rows.back(). OnOpen runs the rows' load functions to bring the values in, and the controls' own
 * handlers write changes back. Update and Draw both begin with LayOut, which sets isActive from
 * the tab and isHidden, clamps the scroll and places everything. The choice of controls and the
 * drawing rely on its results, so a change of tab, scroll or hidden rows shows only after the next
 * LayOut.
 */
#include "menus/widgets/MenuPage.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "engine/ui/UiInput.h"
#include "hud/UiSound.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "menus/UiRoot.h"

#include <algorithm>
#include <cmath>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;

namespace {

constexpr float FooterHeight = 56, TabOffset = 120, ViewOffset = 192;
constexpr float ButtonTextSize = 40, ButtonRowHeight = 68, SpacerHeight = 24, NoteHeight = 32;
// A caption gets what lies between Indent and ControlStart: 560 - 28 = 532.
constexpr float ButtonWidth = 760, ControlStart = 560, ControlWidth = 440, Indent = 28;

} // namespace

// GoBack is virtual, so the button at the foot runs a derived page's version unless that page
// replaces onClick.
MenuPage::MenuPage(std::string_view titleKey) : titleKey(titleKey) {
    const auto click = [] { PlayUiSound(UiSound::Select); };
    selection.onSelect = click;
    selection.onSubmit = click;
    backButton.onClick = [this] { GoBack(); };
}

// The control lives on the heap, so the returned reference stays good when rows grows and moves
// its elements. A reference to the MenuRow itself would not, which is why callers use rows.back()
// right away, before another row is added.
template <class Control> Control& MenuPage::AddControl(std::string captionKey) {
    auto made = std::make_unique<Control>();
    Control& control = *made;
    control.colours = UiStyle::ControlColours;
    control.textStyle.size = UiStyle::Text;
    rows.push_back({.captionKey = std::move(captionKey), .control = std::move(made), .tab = LastTab()});
    return control;
}

// The text is looked up in load and not here, so it is fetched anew at each opening. With an empty
// key there is no load, and the text is left to the page.
engine::Button& MenuPage::AddSmallButton(std::string textKey, std::function<void()> onClick) {
    auto& button = AddControl<engine::Button>("");
    button.onClick = std::move(onClick);
    if (!textKey.empty()) rows.back().load = [&button, textKey = std::move(textKey)] { button.text = UiText(textKey); };
    return button;
}

engine::Button& MenuPage::AddButton(std::string textKey, std::function<void()> onClick) {
    engine::Button& button = AddSmallButton(std::move(textKey), std::move(onClick));
    button.textStyle.size = ButtonTextSize;
    rows.back().height = ButtonRowHeight;
    return button;
}

// A button that can't be used, so SelectFirst passes over it. It is drawn in its disabled colour,
// which is therefore set to that of plain text.
void MenuPage::AddNote(std::string textKey) {
    engine::Button& note = AddSmallButton(std::move(textKey), {});
    note.isInteractable = false;
    note.colours.disabled = UiStyle::Plain;
    note.textStyle.size = UiStyle::SmallText;
    rows.back().height = NoteHeight;
}

engine::Button& MenuPage::AddBox(std::string captionKey, std::function<void()> onClick) {
    auto& button = AddControl<engine::Button>(std::move(captionKey));
    button.onClick = std::move(onClick);
    return button;
}

engine::Slider& MenuPage::AddSlider(std::string captionKey, float& value, SliderRange range) {
    auto& slider = AddControl<engine::Slider>(std::move(captionKey));
    slider.minValue = range.min;
    slider.maxValue = range.max;
    slider.wholeNumbers = range.wholeNumbers;
    slider.decimals = range.decimals;
    // With a step of 0.1, 0.34 becomes 3.4, less 0.001 is 3.399, and rounds up to 4 steps, 0.4. A
    // 0.3 that comes out slightly above 3 steps still stays at 3. The slider is then moved to the
    // rounded value without notice, or this handler would be called again.
    slider.onValueChanged = [&slider, &value, step = range.step](float moved) {
        // a little less, since a tenth has no exact value; and 0 instead of -0, which would be read
        value = step == 0 ? moved : std::ceil(moved / step - 0.001f) * step + 0.0f;
        slider.SetValueWithoutNotify(value);
    };
    rows.back().load = [&slider, &value] { slider.SetValueWithoutNotify(value); };
    return slider;
}

engine::Toggle& MenuPage::AddToggle(std::string captionKey, bool& value) {
    auto& toggle = AddControl<engine::Toggle>(std::move(captionKey));
    toggle.onValueChanged = [&value](bool on) { value = on; };
    // Without notice, so that opening the page doesn't write the value back.
    rows.back().load = [&toggle, &value] { toggle.SetIsOnWithoutNotify(value); };
    return toggle;
}

ChoiceSelector& MenuPage::AddChoice(std::string captionKey, std::vector<std::string> items, int32_t& value) {
    return AddChoice(
        std::move(captionKey), std::move(items), [&value] { return value; },
        [&value](int32_t chosen) { value = chosen; });
}

// The items go in before load can run, because the selector ignores an index while it is empty.
// The functions are kept by the row and the selector, so what they capture must outlive the page's
// use of them.
ChoiceSelector& MenuPage::AddChoice(std::string captionKey, std::vector<std::string> items,
                                    std::function<int32_t()> read, std::function<void(int32_t)> write) {
    auto& choice = AddControl<ChoiceSelector>(std::move(captionKey));
    choice.SetItems(std::move(items));
    choice.onChanged = std::move(write);
    rows.back().load = [&choice, read = std::move(read)] { choice.SetIndexWithoutNotify(read()); };
    return choice;
}

// With neither control nor caption, it only adds its height in LayOutRows. Code that goes through
// rows must therefore expect a null control.
void MenuPage::AddSpacer() {
    rows.push_back({.height = SpacerHeight, .tab = LastTab()});
}

// Without tabs this is 0, the same as after the first BeginTab, so rows added before that call
// stand on the first tab. After three calls it is 2.
int32_t MenuPage::LastTab() const {
    return std::max<int32_t>(static_cast<int32_t>(tabs.size()) - 1, 0);
}

void MenuPage::BeginTab(std::string nameKey) {
    auto header = std::make_unique<engine::Button>();
    header->colours = UiStyle::ControlColours;
    header->textStyle = {.size = UiStyle::Text, .align = TextAlign::Centre};
    // The size is taken before the push, so it is the index that this tab is about to get.
    header->onClick = [this, index = static_cast<int32_t>(tabs.size())] { SelectTab(index); };
    tabs.push_back({std::move(nameKey), std::move(header)});
}

// Wraps round: of 3 tabs, -1 gives 2 and 3 gives 0. There must be at least one tab, which Update
// checks before it calls. The selection isn't touched here.
void MenuPage::SelectTab(int32_t index) {
    const auto count = static_cast<int32_t>(tabs.size());
    tabIndex = index < 0 ? count - 1 : index >= count ? 0 : index;
    scroll = 0;
}

// The control must belong to a row of this page, as the result of the search is used unchecked.
MenuRow& MenuPage::RowOf(const engine::Control& control) {
    return *std::ranges::find(rows, &control, [](const MenuRow& row) { return row.control.get(); });
}

void MenuPage::LoadRows() {
    for (MenuRow& row : rows)
        if (row.load) row.load();
}

void MenuPage::OnOpen() {
    scroll = 0;
    tabIndex = 0;
    // Real time, so that the page fades in even while the game's time stands still.
    openTime = engine::Time::UnscaledNow();
    LoadRows();
    SelectFirst();
}

// Tests the tab and isHidden itself instead of isActive, which is still that of the last layout
// when a page opens. The old selection is dropped first, so a page with nothing to select ends up
// with none.
void MenuPage::SelectFirst() {
    selection.Select(nullptr);
    for (MenuRow& row : rows)
        if (row.control && row.control->isInteractable && !row.isHidden && row.tab == tabIndex)
            return selection.Select(row.control.get());
}

void MenuPage::GoBack() {
    Ui().GoBack();
}

void MenuPage::LayOut(Rect canvas) {
    LayOutRows(canvas);

    constexpr float tabWidth = 200, footerWidth = 320;
    const Rect column = UiStyle::ColumnOf(canvas);
    float left = column.x;
    for (Tab& tab : tabs) {
        tab.header->SetPlace({left, TitleTop(canvas) + TabOffset, tabWidth, 48});
        tab.header->text = UiText(tab.nameKey);
        left += tabWidth;
    }
    left = column.x;
    // Comes before the loop and the text of the back button, since a derived page may change the
    // list of buttons and backKey in it.
    RefreshFooter();
    for (engine::Button* button : footer) {
        button->SetPlace({left, canvas.Bottom() - UiStyle::Margin - FooterHeight, footerWidth, 48});
        button->colours = UiStyle::ControlColours;
        button->textStyle.size = UiStyle::SmallText;
        left += footerWidth;
    }
    backButton.text = ControlSigns(Input().Button(UiAction::Back)) + "  " + UiText(backKey);
}

void MenuPage::LayOutRows(Rect canvas) {
    const Rect column = UiStyle::ColumnOf(canvas);
    // On a canvas 1080 high the rows start at 84 + 116 = 200, or at 84 + 192 = 276 below tabs.
    // HeaderBottom counts only for pages without tabs.
    const float viewTop = tabs.empty() ? HeaderBottom(canvas) : TitleTop(canvas) + ViewOffset;
    view = {0, viewTop, canvas.width, canvas.height - viewTop - UiStyle::Margin - FooterHeight - 24};
    contentHeight = 0;
    // The heights are summed up in a pass of their own, because the scroll has to be clamped
    // before a row can be placed.
    for (MenuRow& row : rows) {
        const bool isShown = !row.isHidden && row.tab == tabIndex;
        if (row.control) row.control->isActive = isShown;
        if (isShown) contentHeight += row.height;
    }
    // The one place that keeps the scroll in range; other code may overshoot. With 1000 of content
    // in a view of 800 it ends at 200, and content that fits holds it at 0.
    scroll = std::clamp(scroll, 0.0f, std::max(contentHeight - view.height, 0.0f));
    float top = view.y - scroll;
    for (MenuRow& row : rows) {
        if (row.isHidden || row.tab != tabIndex) continue;
        const Rect place = row.captionKey.empty() ? Rect{column.x + Indent, top, ButtonWidth - Indent, row.height}
                                                  : Rect{column.x + ControlStart, top, ControlWidth, row.height};
        if (row.control) row.control->SetPlace(place, view);
        // Cut to the view, so that the part of a row scrolled out of sight doesn't take the
        // pointer.
        if (row.control && row.captionKey.empty()) // all that lights up
            row.control->hitArea = Rect{column.x, top, ButtonWidth, row.height}.Intersected(view);
        top += row.height;
    }
}

// What is selected.
bool MenuPage::IsAboveAnotherRow() const {
    // The null check keeps a spacer from passing for the selected row when nothing is selected.
    const auto selected = std::ranges::find_if(
        rows, [this](const MenuRow& row) { return row.control && row.control.get() == selection.Selected(); });
    return selected != rows.end() && std::any_of(selected + 1, rows.end(), [](const MenuRow& row) {
               return engine::Selection::CanSelect(row.control.get());
           });
}

// Relies on isActive, so the rows must have been laid out for the current tab. The headers are
// always among them, whichever tab is open.
std::vector<engine::Control*> MenuPage::Controls(bool withFooter) {
    std::vector<engine::Control*> controls;
    for (MenuRow& row : rows)
        if (row.control && row.control->isActive) controls.push_back(row.control.get());
    for (Tab& tab : tabs)
        controls.push_back(tab.header.get());
    if (withFooter) controls.insert(controls.end(), footer.begin(), footer.end());
    return controls;
}

void MenuPage::Update(const engine::UiInput& input, Rect canvas) {
    LayOut(canvas);
    constexpr float notch = 90;
    // May leave the range for now; the next LayOut clamps it.
    scroll += input.scroll * notch;
    // Both pressed in the same frame cancel out to 0.
    const int tabStep =
        Input().Button(UiAction::NextTab).PressedThisFrame() - Input().Button(UiAction::PreviousTab).PressedThisFrame();
    if (tabStep != 0 && !tabs.empty()) {
        SelectTab(tabIndex + tabStep);
        // Switches the rows of the old tab off and those of the new one on before Controls
        // collects them below.
        LayOut(canvas);
        SelectFirst();
    }
    const auto isHeader = [this](const engine::Control* control) {
        return std::ranges::any_of(tabs, [control](const Tab& tab) { return tab.header.get() == control; });
    };
    // Noted before the selection moves, to tell arriving at a header from going along the headers.
    const bool wasHeader = isHeader(selection.Selected());
    const bool stepsToNextRow = input.moveY > 0 && (wasHeader || IsAboveAnotherRow()); // though the foot may be nearer
    // On the way down the foot is left out while a row remains below, and offered again from the
    // last one.
    const std::vector<engine::Control*> controls = Controls(!stepsToNextRow);
    const auto first = std::ranges::find_if(controls, engine::Selection::CanSelect);
    selection.Update(input, controls, first == controls.end() ? nullptr : *first);
    // from the rows up to the tab that they stand on
    if (input.moveY != 0 && !wasHeader && isHeader(selection.Selected())) selection.Select(tabs[tabIndex].header.get());
    // Only after a move by direction, or the view would jump back to the selection as soon as the
    // player scrolls away from it.
    if (input.moveX != 0 || input.moveY != 0) ScrollToSelection();
}

// Moves the scroll just as far as the row sticks out: with a view down to 800, a row that ends at
// 828 adds 28. Headers and the buttons at the foot are no rows and change nothing. Nothing
// selected must be ruled out too, since null would match a spacer.
void MenuPage::ScrollToSelection() {
    const engine::Control* selected = selection.Selected();
    const auto row = std::ranges::find(rows, selected, [](const MenuRow& one) { return one.control.get(); });
    if (!selected || row == rows.end()) return;
    if (selected->place.y < view.y) scroll -= view.y - selected->place.y;
    if (selected->place.Bottom() > view.Bottom()) scroll += selected->place.Bottom() - view.Bottom();
}

// Dark where the rows stand, so that the frozen game or the picture of the main menu still shows beside them.
void MenuPage::DrawBackdrop(Painter& painter) const {
    constexpr Colour dark{0, 0, 0, 0.82f}, dusky{0, 0, 0, 0.4f}, clear{0, 0, 0, 0};
    const Rect canvas = painter.Canvas(), column = UiStyle::ColumnOf(canvas);
    // Looks at the rows of all tabs, even hidden ones, so the width stays the same when the player
    // changes tabs.
    const bool isWide =
        hasLongLines || std::ranges::any_of(rows, [](const MenuRow& row) { return !row.captionKey.empty(); });
    const float edge = (column.x + (isWide ? column.width : ButtonWidth * 0.4f)) / canvas.width;
    // If a wide page has its edge at 0.5, the darkness falls to 0.4 at 0.61 and to nothing at
    // 0.72, but never past the canvas.
    const float end = std::min(edge + (isWide ? 0.22f : 0.36f), 1.0f), middle = (edge + end) / 2;
    painter.Fill(canvas.Part(0, 0, edge, 1), dark);
    painter.Fill(canvas.Part(edge, 0, middle, 1), dark, dusky);
    painter.Fill(canvas.Part(middle, 0, end, 1), dusky, clear);
}

float MenuPage::TitleTop(Rect canvas) {
    return IsLow(canvas) ? 44 : 84;
}

// The line under the title ends at 88 + 4 = 92, which leaves 24 above the rows.
float MenuPage::HeaderBottom(Rect canvas) const {
    return TitleTop(canvas) + 116;
}

void MenuPage::DrawHeader(Painter& painter, Rect column) const {
    const float top = TitleTop(column);
    painter.Draw(UiText(titleKey), {column.x, top, column.width, 80},
                 {.size = UiStyle::TitleText, .weight = FontWeight::Bold, .hasShadow = true});
    painter.Fill({column.x, top + 88, 96, 4}, UiStyle::Accent);
}

void MenuPage::Draw(Painter& painter) {
    constexpr float fadeTime = 0.18f;
    const Rect canvas = painter.Canvas();
    // Once more, since Update may have moved the scroll or the selection's tab after its own
    // layout.
    LayOut(canvas);
    DrawBackdrop(painter);
    // Holds for what is drawn while this object lives, so it needs a name. The backdrop came
    // before it and is there at once; the rest is half visible after 0.09 seconds.
    const Painter::Layer fading(painter, (engine::Time::UnscaledNow() - openTime) / fadeTime);
    DrawHeader(painter, UiStyle::ColumnOf(canvas));
    for (size_t i = 0; i < tabs.size(); ++i) {
        engine::Button& header = *tabs[i].header;
        const bool isOpen = static_cast<int32_t>(i) == tabIndex;
        painter.Fill({header.place.x, header.place.Bottom(), header.place.width, isOpen ? 4.0f : 2.0f},
                     isOpen ? UiStyle::Accent : UiStyle::Dim);
        DrawControl(painter, header, header.place);
    }
    if (!tabs.empty()) {
        const Rect first = tabs.front().header->place;
        UiStyle::DrawTabSigns(painter, {first.x, first.y, tabs.back().header->place.Right() - first.x, first.height});
    }
    DrawRows(painter);
    for (engine::Button* button : footer)
        DrawControl(painter, *button, button->place.Grown(14, 0));
    if (Input().UsesGamepad())
        painter.Draw(UiTextWithKey("CHOOSE", Input().Button(PlayerAction::Confirm)),
                     footer.back()->place.Moved({footer.back()->place.width, 0}),
                     {.size = UiStyle::SmallText, .colour = UiStyle::ControlColours.normal});
}

// The highlight is passed separately because it may be wider than the control, as with a row whose
// caption lights up too.
void MenuPage::DrawControl(Painter& painter, engine::Control& control, Rect highlight) const {
    if (&control == selection.Selected() && control.isInteractable) UiStyle::DrawSelected(painter, highlight);
    selection.Draw(painter, control);
}

void MenuPage::DrawRows(Painter& painter) {
    const Rect column = UiStyle::ColumnOf(painter.Canvas());
    const Painter::Layer clipped(painter, 1, view);
    for (MenuRow& row : rows) {
        if (!row.control || !row.control->isActive) continue;
        const Rect place = row.control->place;
        // Rows fully out of sight are skipped; those partly in it are cut by the layer above.
        if (place.Bottom() < view.y || place.y > view.Bottom()) continue;
        DrawControl(painter, *row.control,
                    {column.x, place.y, row.captionKey.empty() ? ButtonWidth : column.width, place.height});
        const Colour caption =
            row.control.get() == selection.Selected() ? Colour::White : UiStyle::ControlColours.normal;
        painter.Draw(UiText(row.captionKey), {column.x + Indent, place.y, ControlStart - Indent, place.height},
                     {.size = UiStyle::Text, .colour = caption});
    }
    if (contentHeight <= view.height) return;
    // With 600 of 1000 in view the part is 0.6 and the handle 360 long. At the full scroll of 400
    // it starts at 240 and so ends exactly at 600.
    const float part = view.height / contentHeight; // how far down the list is
    const Rect bar{column.Right() + 16, view.y, 5, view.height};
    painter.Fill(bar, UiStyle::Plate);
    painter.Fill({bar.x, bar.y + scroll * part, bar.width, bar.height * part}, UiStyle::Dim);
}
