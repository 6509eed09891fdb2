#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Selection.h"
#include "menus/widgets/ChoiceSelector.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Painter;
struct UiInput;
} // namespace engine

// What a slider of a page goes through. Values are rounded up to the step; 0 takes them as they come.
struct SliderRange {
    float min = 0, max = 1;
    float step = 0;
    int decimals = 2;
    bool wholeNumbers = false;
};

// A row of a page: a caption, a control or both side by side.
struct MenuRow {
    std::string captionKey{};
    std::unique_ptr<engine::Control> control{};
    std::function<void()> load{}; // shows the value that the control stands for
    float height = 48;
    int32_t tab = 0;
    bool isHidden = false;
};

// A page of the menus: a title, rows that scroll when they are many, perhaps on several tabs, and buttons at the foot.
class MenuPage {
public:
    explicit MenuPage(std::string_view titleKey);
    virtual ~MenuPage() = default;
    MenuPage(const MenuPage&) = delete;
    MenuPage& operator=(const MenuPage&) = delete;

    virtual void OnOpen();
    virtual void OnClose() {}
    virtual void Update(const engine::UiInput& input, engine::Rect canvas);
    virtual void Draw(engine::Painter& painter);
    // The player wants to leave the page.
    virtual void GoBack();

    // A step on the way from the page that opened it: whoever goes back leaves both.
    bool leavesWithItsOpener = false;
    bool hasLongLines = false; // then it is dark behind them, too

    const std::vector<MenuRow>& Rows() const { return rows; }
    engine::Selection& GetSelection() { return selection; }

protected:
    std::string titleKey;

    // Text keys are looked up whenever the page is shown.
    engine::Button& AddButton(std::string textKey, std::function<void()> onClick);
    // The same among captions, as small as they are.
    engine::Button& AddSmallButton(std::string textKey, std::function<void()> onClick);
    // Explains the row above it.
    void AddNote(std::string textKey);
    // A caption with a button whose text the page sets.
    engine::Button& AddBox(std::string captionKey, std::function<void()> onClick);
    // These three read and write the value, which must live as long as the page.
    engine::Slider& AddSlider(std::string captionKey, float& value, SliderRange range);
    engine::Toggle& AddToggle(std::string captionKey, bool& value);
    ChoiceSelector& AddChoice(std::string captionKey, std::vector<std::string> items, int32_t& value);
    // The same for a value that has to be worked out.
    ChoiceSelector& AddChoice(std::string captionKey, std::vector<std::string> items, std::function<int32_t()> read,
                              std::function<void(int32_t)> write);
    void AddSpacer();
    // The rows that follow stand on a tab of their own.
    void BeginTab(std::string nameKey);
    void SelectTab(int32_t index);

    MenuRow& RowOf(const engine::Control& control);
    void LoadRows();

    engine::Selection selection;
    engine::Button backButton; // at the foot of the page
    std::string backKey = "BACK";

    // Large texts leave little room for a header.
    static bool IsLow(engine::Rect canvas) { return canvas.height < 900; }
    // The page's name in its column, and where the rows begin below it.
    virtual void DrawHeader(engine::Painter& painter, engine::Rect column) const;
    virtual float HeaderBottom(engine::Rect canvas) const;
    // Before each drawing: what the buttons at the foot say, and which there are.
    virtual void RefreshFooter() {}
    std::vector<engine::Button*> footer{&backButton};

private:
    struct Tab {
        std::string nameKey;
        std::unique_ptr<engine::Button> header;
    };

    // The control of a new row, which is the last one.
    template <class Control> Control& AddControl(std::string captionKey);
    int32_t LastTab() const; // which new rows stand on
    static float TitleTop(engine::Rect canvas);
    void LayOut(engine::Rect canvas);
    void LayOutRows(engine::Rect canvas);
    void SelectFirst();
    void ScrollToSelection();
    std::vector<engine::Control*> Controls(bool withFooter);
    bool IsAboveAnotherRow() const;
    void DrawBackdrop(engine::Painter& painter) const;
    void DrawRows(engine::Painter& painter);
    void DrawControl(engine::Painter& painter, engine::Control& control, engine::Rect highlight) const;

    std::vector<MenuRow> rows;
    std::vector<Tab> tabs;
    int32_t tabIndex = 0;
    engine::Rect view; // of the rows
    float scroll = 0, contentHeight = 0;
    float openTime = 0; // real time
};
