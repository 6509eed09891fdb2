/*
 * Shows the title picture until a click, Enter or the Skip action leads on to the front-end page.
 * Update leaves through SetActive(false), which opens that page, while Close only clears the flag
 * and lets go of the picture. DrawPicture loads the picture when it is missing, so drawing after
 * Close loads it again.
 */
#include "ui/TitleScreen.h"

#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/input/InputSystem.h"
#include "engine/Resources.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "game/Services.h"
#include "input/InputManager.h"
#include "ui/pages/MusicPlayerPage.h"
#include "ui/UiRoot.h"
#include "ui/UiStyle.h"
#include "ui/UiTexts.h"

using engine::Rect;

void TitleScreen::SetActive(bool active) {
    constexpr int32_t TitleMusic = 894;
    // Comes first in both directions: on the way out, the front-end page opened below would
    // otherwise be closed again.
    Ui().CloseAll();
    isActive = active;
    engine::Screen::ShowCursor(true, false);
    if (!isActive) return Ui().OpenPage(UiPage::FrontEnd, true);
    // Music starts only if no 2D sound is playing and the music player isn't in use, so it doesn't
    // play over either.
    if (!Sound().Is2DPlaying() && !MusicPlayerPage::IsInUse()) Sound().Play2DInstance(SoundEventCatalogue::Entry(TitleMusic));
}

void TitleScreen::Close() {
    isActive = false;
    picture.reset();
}

void TitleScreen::Update() {
    // isActive isn't asked here, so this is to be called only while the title is up.
    const bool isClicked = engine::InputSystem::Mouse().Find("left")->WasPressedThisFrame();
    const bool isEntered = engine::InputSystem::Keyboard().Find("enter")->WasPressedThisFrame();
    if (isClicked || isEntered || Input().Button(UiAction::Skip).PressedThisFrame()) SetActive(false);
}

void TitleScreen::DrawPicture(engine::Painter& painter) {
    const Rect canvas = painter.Canvas();
    painter.Fill(canvas, Color::Black);
    if (!picture) picture = engine::Resources::Load<engine::Texture2D>("ui/title");
    // The canvas is black by now, and the next drawing tries to load again.
    if (!picture) return;
    // covers the canvas, whatever its proportions
    const engine::Sprite sprite = engine::Painter::Whole(picture);
    // The larger ratio wins. A 1000 x 1000 picture on a 1920 x 1080 canvas has 1.92 and 1.08, so
    // it is drawn 1920 x 1920 and loses 420 above and below.
    const float factor = Mathf::Max(canvas.width / sprite.size.x, canvas.height / sprite.size.y);
    painter.Draw(sprite, Rect::Around(canvas.Centre(), sprite.size.x * factor, sprite.size.y * factor),
                 UiBlinkClock::palette[20]);
}

void TitleScreen::Draw(engine::Painter& painter) {
    constexpr float NameSize = 150;
    const Rect canvas = painter.Canvas();
    DrawPicture(painter);
    painter.FillDown(canvas.Part(0, 0.4f, 1, 1), {0, 0, 0, 0}, {0, 0, 0, 0.8f});
    painter.Draw(UiText("MAIN_MENU"), canvas.Part(0, 0.28f, 1, 0.5f),
                 UiStyle::OverGame(NameSize, Color::White, engine::TextAlign::Centre, engine::FontWeight::Bold));
    painter.Fill(Rect::Around({canvas.Centre().x, canvas.height * 0.5f}, 180, 4), UiStyle::Accent);
    // Swings between 0.65 and 1 and back in two seconds. Unscaled time keeps it moving when game
    // time stands still.
    const float breath = 0.65f + 0.35f * Mathf::PingPong(engine::Time::UnscaledNow(), 1);
    painter.Draw(
        UiText("TITLE_HINT") + "  " + Input().GetPromptText(Input().Button(UiAction::Skip)),
        canvas.Part(0, 0.78f, 1, 0.84f),
        UiStyle::OverGame(UiStyle::Text, UiBlinkClock::WithAlpha(UiStyle::Plain, breath), engine::TextAlign::Centre));
}
