/*
 * Shows three pictures in turn, with sparks and the game's name over them, until a click, enter or
 * one of two buttons leads to the main menu. Nothing is stepped from frame to frame: picture,
 * movement, fading and sparks all follow from the time since Show. Show and GoOn both clear the
 * menus through UiRoot::CloseAll, which calls Close here in turn. DrawViews is also the background
 * of the pages outside a game, so it loads the pictures whenever they are missing.
 */
#include "menus/TitleScreen.h"

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/input/InputSystem.h"
#include "engine/Resources.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/MenuRequest.h"
#include "foundation/Numbers.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "menus/UiRoot.h"

#include <algorithm>
#include <cmath>

using engine::Rect;

// CloseAll has to come first: it hides the cursor and, through Close, clears isActive, so both
// would be undone if they were set before it.
void TitleScreen::Show() {
    Ui().CloseAll();
    engine::Screen::ShowCursor(true, false);
    isActive = true;
    beginning = engine::Time::UnscaledNow();
}

// Leaves beginning alone, so the pictures go on behind the main menu from where they were, though
// Close has dropped them and the next DrawViews loads them again. The emptied way back makes
// GoBack on the main menu return to the title.
void TitleScreen::GoOn() {
    Ui().CloseAll();
    engine::Screen::ShowCursor(true, false);
    Ui().OpenPage(UiPage::MainMenu);
}

void TitleScreen::Close() {
    isActive = false;
    views = {};
}

void TitleScreen::Update() {
    const bool isClicked = engine::InputSystem::Mouse().Find("left")->WasPressedThisFrame();
    const bool isEntered = engine::InputSystem::Keyboard().Find("enter")->WasPressedThisFrame();
    const bool isBegun =
        Input().Button(UiAction::Skip).PressedThisFrame() || Input().Button(PlayerAction::Menu).PressedThisFrame();
    if (isClicked || isEntered || isBegun) GoOn();
}

// A part of the picture that fills the canvas, whatever its proportions, and moves slowly over it.
void TitleScreen::DrawView(engine::Painter& painter, size_t number, float age, float alpha) const {
    constexpr float largest = 0.96f, shrinking = 0.006f, drift = 0.02f; // in parts of the picture, by second
    const Rect canvas = painter.Canvas();
    // Without its picture, what has been painted beneath stays visible.
    if (!views[number]) return;
    engine::Sprite view = engine::Painter::Whole(views[number]);
    const Vector2 whole = view.size;
    // The tighter side decides, so the part never reaches beyond the picture. A picture of 2000 by
    // 1000 on a canvas of 1920 by 1080 gives min(1.04, 0.93) * 0.96 = 0.89 at age 0, a part of
    // about 1707 by 960.
    const float fit = std::min(whole.x / canvas.width, whole.y / canvas.height) * (largest - shrinking * age);
    view.size = Vector2{canvas.width, canvas.height} * fit;
    // With the cross-fade, age runs to 18.5 at most, so this goes from 0.34 to 0.71 and stays
    // between the picture's edges. Odd numbers go the other way, from 0.66 to 0.29.
    const float across = 0.5f + drift * (age - 8) * (number % 2 == 0 ? 1.0f : -1.0f);
    view.position = {(whole.x - view.size.x) * across, (whole.y - view.size.y) / 2};
    painter.Draw(view, canvas, Colour::White.WithAlpha(alpha));
}

// Sparks that rise from below and go out.
static void DrawSparks(engine::Painter& painter, float time) {
    constexpr int count = 36;
    const Rect canvas = painter.Canvas();
    for (int i = 0; i < count; ++i) {
        // Fractions made from the index stand in for random numbers, so a spark keeps its course
        // without being stored.
        const float seed = Repeat(static_cast<float>(i) * 0.618034f, 1), other = Repeat(seed * 7.13f, 1);
        const float rise = Repeat(seed + time * (0.03f + 0.04f * other), 1);
        const float sway = std::sin(time * (0.4f + other) + seed * 20) * 30;
        const Vector2 place{canvas.width * Repeat(other + 0.13f * seed, 1) + sway, canvas.height * (1 - rise)};
        // Glow falls to 0 as rise nears 1, so the jump from the top back to the bottom is not
        // seen.
        const float size = 2 + 3 * seed, glow = (1 - rise) * (0.6f + 0.4f * std::sin(time * 5 + seed * 50));
        painter.FillRounded(Rect::Around(place, size * 4, size * 4), size * 2, {1, 0.45f, 0.1f, 0.12f * glow});
        painter.FillRounded(Rect::Around(place, size, size), size / 2, {1, 0.75f, 0.35f, 0.9f * glow});
    }
}

void TitleScreen::DrawViews(engine::Painter& painter) {
    constexpr const char* names[ViewCount] = {"ui/title_arrival", "ui/title_abbey", "ui/title_harbour"};
    constexpr float duration = 16, crossFade = 2.5f, dawn = 0.8f;
    painter.Fill(painter.Canvas(), Colour::Black);
    for (size_t i = 0; i < ViewCount; ++i)
        if (!views[i]) views[i] = engine::Resources::Load<engine::Texture2D>(names[i]);
    const float time = engine::Time::UnscaledNow() - beginning, age = Repeat(time, duration);
    const size_t current = static_cast<size_t>(time / duration) % ViewCount;
    const bool isFirst = time < duration; // it comes out of the dark, soon: a dim sun is a sick one
    // The old picture lies at full strength beneath the new one, its age carried on past 16 so
    // that its movement does not jump. At 49 seconds picture 0 has age 1 and alpha 0.4, over
    // picture 2 at age 17. Adding ViewCount before taking 1 away keeps the unsigned number from
    // wrapping.
    if (age < crossFade && !isFirst) DrawView(painter, (current + ViewCount - 1) % ViewCount, age + duration, 1);
    DrawView(painter, current, age, Clamp01(age / (isFirst ? dawn : crossFade)));
    DrawSparks(painter, time);
}

void TitleScreen::DrawName(engine::Painter& painter, Rect column, float top) {
    constexpr float size = 150, spacing = 0.16f;
    painter.Draw(ToUpper(UiText("MAIN_MENU")), {column.x, top, column.width, size},
                 {.size = size,
                  .colour = {1, 0.93f, 0.82f, 1},
                  .weight = engine::FontWeight::Bold,
                  .hasShadow = true,
                  .spacing = spacing});
    painter.Fill({column.x, top + size + 8, 560, 4}, UiStyle::Accent, UiStyle::Accent.WithAlpha(0));
    engine::TextStyle style = UiStyle::OverGame(UiStyle::Text, {0.93f, 0.85f, 0.74f, 1});
    style.spacing = 0.08f;
    painter.Draw(UiText("TITLE_LINE"), {column.x, top + size + 24, column.width, 44}, style);
}

void TitleScreen::Draw(engine::Painter& painter) {
    const Rect canvas = painter.Canvas(), column = UiStyle::ColumnOf(canvas);
    DrawViews(painter);
    painter.FillDown(canvas.Part(0, 0.45f, 1, 1), {0, 0, 0, 0}, {0, 0, 0, 0.75f});
    DrawName(painter, column, canvas.Bottom() - 520);
    // Goes between 0.6 and 1, up and down again in two seconds.
    const float breath = 0.6f + 0.4f * PingPong(engine::Time::UnscaledNow(), 1);
    const ButtonState& begin = Input().Button(UiAction::Skip);
    const engine::InputDevice* gamepad = engine::InputSystem::CurrentGamepad();
    const bool mayUseEither = gamepad && !Input().UsesGamepad(); // nothing has been pressed yet
    painter.Draw((mayUseEither ? ControlSigns(begin, gamepad) + "  " : "") + UiTextWithKey("TITLE_HINT", begin),
                 {column.x, canvas.Bottom() - 195, 800, 48},
                 UiStyle::OverGame(UiStyle::Text, Colour::White.WithAlpha(breath)));
}
