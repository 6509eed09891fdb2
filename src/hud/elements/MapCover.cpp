/*
 * Draws the cover that hides a change of maps, the small busy sign that can follow it, and the
 * title shown over the game. Draw asks the fade which of the first two is due: while the cover has
 * some alpha it draws picture, names and sign in one layer, afterwards only the sign in the corner
 * until its time is up. The title and the cover's map name share TitleTop, size and underline, so
 * a change to one has to be made to the other.
 */
#include "hud/elements/MapCover.h"

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;
using engine::Time;

static constexpr float TitleTop = 0.18f; // a part of the canvas's height

static void UnderlineTitle(Painter& painter, float alpha) {
    const Rect canvas = painter.Canvas();
    // The line grows out from the middle as it appears: at alpha 0.5 it is 120 wide, at 1 it is
    // 240.
    painter.Fill(Rect::Around({canvas.Centre().x, canvas.height * TitleTop + 112}, 240 * alpha, 4),
                 UiStyle::Accent.WithAlpha(alpha));
}

// What the player is told there may be too long for such large letters.
void DrawTitle(Painter& painter, const std::string& text, float alpha) {
    const Rect canvas = painter.Canvas();
    engine::TextStyle style =
        UiStyle::OverGame(UiStyle::TitleText, Colour::White.WithAlpha(alpha), TextAlign::Centre, FontWeight::Bold);
    const float room = canvas.width - 2 * UiStyle::Margin;
    // Measured in one line first; only a text wider than the canvas without its margins gets the
    // smaller letters and is broken.
    if (painter.Measure(text, style).x > room) {
        style.size = UiStyle::LargeText;
        style.wrapWidth = room;
    }
    painter.Draw(text, {0, canvas.height * TitleTop, canvas.width, UiStyle::TitleText * 1.4f}, style);
    UnderlineTitle(painter, alpha);
}

// Dots that run round, the last one fading, while all of them pulse.
static void DrawBusySign(Painter& painter, Vector2 centre, float alpha) {
    constexpr int dots = 8;
    constexpr float radius = 16;
    const float pulse = 0.25f + PingPong(Time::UnscaledNow(), 0.5f);
    for (int dot = 0; dot < dots; ++dot) {
        const float part = static_cast<float>(dot) / dots, angle = part * 2 * std::numbers::pi_v<float>;
        // The dot the time has just passed is brightest and fades for a second until its next
        // turn. At 0.3 s dot 2, at 0.25 of the circle, has 0.95, and dot 3, at 0.375, only 0.075.
        const float age = Repeat(part - Time::UnscaledNow(), 1);
        const Vector2 place = centre + Vector2{std::cos(angle), std::sin(angle)} * radius;
        painter.Fill(Rect::Around(place, 6, 6), UiStyle::Plain.WithAlpha(alpha * age * pulse));
    }
}

// Some maps have their own, the others that of their chapter.
static std::shared_ptr<engine::Texture2D> PictureFor(const std::string& map) {
    const auto find = [](const std::string& name) {
        return engine::Resources::Load<engine::Texture2D>("ui/cover_" + name);
    };
    auto picture = find(map);
    return picture ? picture : find(PartOfGame(map));
}

// The dimmed picture fills the canvas, whatever its proportions.
static void DrawCoverPicture(Painter& painter, std::shared_ptr<engine::Texture2D> picture) {
    const Rect canvas = painter.Canvas();
    painter.FillDown(canvas, {0.05f, 0.035f, 0.025f, 1}, Colour::Black);
    if (!picture) return;
    const engine::Sprite view = Painter::Whole(std::move(picture));
    // The larger of the two ratios leaves no edge bare. A picture of 1000 by 1000 on a canvas of
    // 1600 by 900 is scaled by 1.6, and 350 of it are lost above and below.
    const float fit = std::max(canvas.width / view.size.x, canvas.height / view.size.y);
    painter.Draw(view, Rect::Around(canvas.Centre(), view.size.x * fit, view.size.y * fit), {1, 1, 1, 0.5f});
    painter.FillDown(canvas.Part(0, 0, 1, 0.4f), {0, 0, 0, 0.6f}, {0, 0, 0, 0});
    painter.FillDown(canvas.Part(0, 0.6f, 1, 1), {0, 0, 0, 0}, {0, 0, 0, 0.8f});
}

static void DrawCover(Painter& painter, const std::string& map) {
    const Rect canvas = painter.Canvas();
    const auto line = [&](const std::string& text, float top, engine::TextStyle style) {
        style.align = TextAlign::Centre;
        painter.Draw(text, {0, top, canvas.width, style.size * 1.4f}, style);
    };
    const float top = canvas.height * TitleTop;
    // Without a map there is no name to show, only the loading line and the sign.
    if (!map.empty()) {
        line(UiText(PartOfGame(map)), top - 44,
             {.size = UiStyle::SmallText, .colour = UiStyle::Accent, .spacing = 0.2f});
        line(UiText(map), top, {.size = UiStyle::TitleText, .weight = FontWeight::Bold});
        UnderlineTitle(painter, 1);
    }
    line(UiText("LOADING"), canvas.height * 0.86f, {.size = UiStyle::Text, .colour = UiStyle::Plain});
    DrawBusySign(painter, {canvas.Centre().x, canvas.height * 0.82f}, 1);
}

void MapCover::ShowBusySign() {
    busyStart = Time::UnscaledNow();
}

void MapCover::Draw(Painter& painter) const {
    if (IsShown()) {
        // Needs its name: the layer has to live until DrawCover has returned, or the fade would
        // not apply to what is drawn below.
        const Painter::Layer fading(painter, fade.Alpha());
        picture = PictureFor(map);
        DrawCoverPicture(painter, picture);
        return DrawCover(painter, map);
    }
    // Lets go of the large picture as soon as the cover is gone.
    picture = nullptr;
    constexpr float busyTime = 1.5f, fadeTime = 0.5f;
    const Vector2 corner{painter.Canvas().Right() - UiStyle::Margin / 2, UiStyle::Margin / 2}; // outside all texts
    const float age = Time::UnscaledNow() - busyStart;
    // Full for 1.5 s, then fading: at 1.75 s it is at half. The initial busyStart of -100 lies too
    // far back for a sign to appear before the first call of ShowBusySign.
    if (age < busyTime + fadeTime) DrawBusySign(painter, corner, Clamp01(1 - (age - busyTime) / fadeTime));
}
