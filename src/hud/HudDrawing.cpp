#include "assets/SettingsRecord.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "hud/elements/OfferPlate.h"
#include "hud/elements/PlayerReadouts.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "objects/trader/Trader.h"
#include "player/PlayerEntity.h"
#include "world/EntityWorld.h"

#include <cmath>
#include <numbers>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;
using engine::Time;

// The name of a level stands in the same place over its cover and over the game, so that one becomes the other.
static constexpr float TitleTop = 0.18f; // a part of the canvas's height

static bool IsInShop() {
    return IsPlaying() && Level().isShop;
}

static void UnderlineTitle(Painter& painter, float alpha) {
    const Rect canvas = painter.Canvas();
    painter.Fill(Rect::Around({canvas.Centre().x, canvas.height * TitleTop + 112}, 240 * alpha, 4),
                 UiStyle::Accent.WithAlpha(alpha));
}

// What the player is told there may be too long for such large letters.
static void DrawTitle(Painter& painter, const std::string& text, float alpha) {
    const Rect canvas = painter.Canvas();
    engine::TextStyle style =
        UiStyle::OverGame(UiStyle::TitleText, Colour::White.WithAlpha(alpha), TextAlign::Centre, FontWeight::Bold);
    const float room = canvas.width - 2 * UiStyle::Margin;
    if (painter.Measure(text, style).x > room) {
        style.size = UiStyle::LargeText;
        style.wrapWidth = room;
    }
    painter.Draw(text, {0, canvas.height * TitleTop, canvas.width, UiStyle::TitleText * 1.4f}, style);
    UnderlineTitle(painter, alpha);
}

void HudController::Draw(Painter& painter) const {
    if (IsStatusShown()) DrawStatus(painter);
    if (!Input().isMenuOpen()) DrawLines(painter);
    DrawMapChange(painter);
    if (!Options().general.showsFrameRate) return;
    const float left = isRich ? 12 : painter.Canvas().Right() - 92; // the objectives have the other corner
    painter.Draw(std::to_string(frameRate), {left, 8, 80, 24},
                 UiStyle::OverGame(UiStyle::SmallText, UiStyle::Plain, TextAlign::Left));
}

static void DrawCrosshair(Painter& painter) {
    constexpr float gap = 7, length = 10, thickness = 2;
    const Vector2 centre = painter.Canvas().Centre();
    constexpr Colour colour{0.93f, 0.96f, 0.94f, 0.9f};
    for (const Vector2 way : {Vector2{1, 0}, Vector2{-1, 0}, Vector2{0, 1}, Vector2{0, -1}}) {
        const Vector2 middle = centre + way * (gap + length / 2);
        const float width = way.x != 0 ? length : thickness, height = way.x != 0 ? thickness : length;
        painter.Fill(Rect::Around(middle, width + 2, height + 2), {0, 0, 0, 0.5f});
        painter.Fill(Rect::Around(middle, width, height), colour);
    }
}

bool HudController::IsStatusShown() const {
    return !isHidden && !inventoryScreen.IsOpen() && !Input().isMenuOpen();
}

// The radial panels and the prompt stand in the same place.
bool HudController::AreHintsShown() const {
    return IsStatusShown() && prompt.empty() && !IsPanelShown();
}

// What is hidden with the HUD.
void HudController::DrawStatus(Painter& painter) const {
    const PlayerEntity* player = LocalPlayer();
    if (!player || !IsPlaying()) return;
    hurtGlow.Draw(painter);
    if (player->IsAlive()) DrawCrosshair(painter);
    damageIndicators.Draw(painter);
    DrawPlayerReadouts(painter, *player);
    journalReminder.Draw(painter);
    objectivePopups.Draw(painter);
    if (!AreHintsShown()) return;
    hints.Draw(painter);
    constexpr float captionPlace = 0.565f;
    const Rect canvas = painter.Canvas();
    painter.Draw(shownCaption, {0, canvas.height * captionPlace, canvas.width, 40},
                 UiStyle::OverGame(UiStyle::Text, Colour::White.WithAlpha(captionFade.Alpha()), TextAlign::Centre));
}

// What people say stands in the lower middle: above the companions, and clear of what fills the corners.
Rect HudController::RoomForSubtitles(Rect canvas) const {
    constexpr float widest = 900, aboveCompanions = 140, aboveReadouts = 170, readoutWidth = 480, gap = 16;
    if (IsInShop()) { // on a narrow canvas they move aside for the goods
        const float right =
            FloatMath::Min(canvas.Centre().x + widest / 2, canvas.Right() - UiStyle::Margin - OfferPlateWidth - gap);
        const float left = FloatMath::Max(right - widest, UiStyle::Margin);
        return {left, 0, right - left, canvas.Bottom() - aboveCompanions};
    }
    const float top = talkPanel.IsShown() ? TalkPanel::LowerEdge(canvas) : 0;
    const bool isOverReadouts = widest > canvas.width - 2 * readoutWidth;
    const float bottom = canvas.Bottom() - (isOverReadouts ? aboveReadouts : aboveCompanions);
    return {canvas.Centre().x - widest / 2, top, widest, bottom - top};
}

// In a shop it stands along the lower edge, as in the menus, where it hides neither words nor goods.
static void DrawPrompt(Painter& painter, const std::string& prompt, float alpha) {
    constexpr float usualPlace = 0.65f; // a part of the canvas's height
    const Rect canvas = painter.Canvas();
    const engine::TextStyle style = UiStyle::OverGame(IsInShop() ? UiStyle::SmallText : UiStyle::Text,
                                                      Colour::White.WithAlpha(alpha), TextAlign::Centre);
    const Vector2 size = painter.Measure(prompt, style);
    const Rect plate = IsInShop() ? Rect{0, canvas.Bottom() - UiStyle::Margin, canvas.width, UiStyle::Margin}
                                  : Rect::Around({canvas.Centre().x, canvas.height * usualPlace + size.y / 2},
                                                 size.x + 48, size.y + 16);
    painter.Fill(plate, UiStyle::Plate.WithAlpha(UiStyle::Plate.a * alpha));
    painter.Draw(prompt, plate, style);
}

static void DrawShop(Painter& painter, const std::string& readout) {
    painter.Draw(readout, {UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 60, 700, 40},
                 UiStyle::OverGame(UiStyle::LargeText, UiStyle::Readout, TextAlign::Left, FontWeight::Bold));
    if (const Entity* trader = World().FindByKind(Trader::Kind))
        DrawOfferPlate(painter, static_cast<const Trader&>(*trader));
}

// What is shown without the HUD too, in films and at a trader's.
void HudController::DrawLines(Painter& painter) const {
    const Rect canvas = painter.Canvas();
    if (const Character* player = Player(); player && !player->IsAlive())
        painter.Fill(canvas, {0.04f, 0, 0, 0.55f * promptFade.Alpha()});
    if (!IsFilmRunning()) {
        takenItems.Draw(painter);
        talkSigns.Draw(painter);
    }
    if (!subtitlesHidden) subtitleLines.Draw(painter, RoomForSubtitles(canvas));
    if (!prompt.empty() && !inventoryScreen.IsOpen()) DrawPrompt(painter, prompt, promptFade.Alpha());
    DrawTitle(painter, titleText.Text(), TitleAlpha());
    painter.Draw(
        keepsakeText.Text(), {0, canvas.height * 0.12f, canvas.width, UiStyle::LargeText * 1.4f},
        UiStyle::OverGame(UiStyle::LargeText, Colour::White.WithAlpha(keepsakeText.Alpha()), TextAlign::Centre));
    if (IsInShop() && !inventoryScreen.IsOpen()) DrawShop(painter, shopReadout);
    DrawSkipPrompt(painter);
    weaponWheel.Draw(painter);
    talkPanel.Draw(painter);
}

void HudController::DrawSkipPrompt(Painter& painter) const {
    if (skipPromptAlpha <= 0) return;
    const Rect canvas = painter.Canvas();
    const Rect place{canvas.Right() - UiStyle::Margin - 360, canvas.Bottom() - UiStyle::Margin - 48, 360, 36};
    const Colour colour = Colour::White.WithAlpha(std::sqrt(FloatMath::Clamp01(skipPromptAlpha))); // to be read at once
    painter.Draw(UiTextWithKey("HOLD_TO_SKIP", Input().Button(PlayerAction::Jump)), place,
                 UiStyle::OverGame(UiStyle::Text, colour, TextAlign::Right));
    const Rect bar{place.x, place.Bottom() + 6, place.width, 4};
    painter.Fill(bar, UiStyle::Plate.WithAlpha(UiStyle::Plate.a * colour.a));
    painter.Fill(bar.Part(1 - skipProgress, 0, 1, 1), UiStyle::Accent.WithAlpha(colour.a));
}

// Dots that run round, the last one fading, while all of them pulse.
static void DrawBusySign(Painter& painter, Vector2 centre, float alpha) {
    constexpr int dots = 8;
    constexpr float radius = 16;
    const float pulse = 0.25f + FloatMath::PingPong(Time::UnscaledNow(), 0.5f);
    for (int dot = 0; dot < dots; ++dot) {
        const float part = static_cast<float>(dot) / dots, angle = part * 2 * std::numbers::pi_v<float>;
        const float age = FloatMath::Repeat(part - Time::UnscaledNow(), 1);
        const Vector2 place = centre + Vector2{std::cos(angle), std::sin(angle)} * radius;
        painter.Fill(Rect::Around(place, 6, 6), UiStyle::Plain.WithAlpha(alpha * age * pulse));
    }
}

// The dimmed picture fills the canvas, whatever its proportions.
static void DrawCoverPicture(Painter& painter, std::shared_ptr<engine::Texture2D> picture) {
    const Rect canvas = painter.Canvas();
    painter.FillDown(canvas, {0.05f, 0.035f, 0.025f, 1}, Colour::Black);
    if (!picture) return;
    const engine::Sprite view = Painter::Whole(std::move(picture));
    const float fit = FloatMath::Max(canvas.width / view.size.x, canvas.height / view.size.y);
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
    if (!map.empty()) {
        line(UiText(PartOfGame(map)), top - 44,
             {.size = UiStyle::SmallText, .colour = UiStyle::Accent, .spacing = 0.2f});
        line(UiText(map), top, {.size = UiStyle::TitleText, .weight = FontWeight::Bold});
        UnderlineTitle(painter, 1);
    }
    line(UiText("LOADING"), canvas.height * 0.86f, {.size = UiStyle::Text, .colour = UiStyle::Plain});
    DrawBusySign(painter, {canvas.Centre().x, canvas.height * 0.82f}, 1);
}

void HudController::DrawMapChange(Painter& painter) const {
    if (IsCovered()) {
        const Painter::Layer fading(painter, cover.Alpha());
        const std::string& map = Game().targetMapName;
        coverPicture = engine::Resources::Load<engine::Texture2D>("ui/cover_" + PartOfGame(map));
        DrawCoverPicture(painter, coverPicture);
        return DrawCover(painter, map);
    }
    coverPicture = nullptr;
    constexpr float busyTime = 1.5f, fadeTime = 0.5f;
    const Vector2 corner{painter.Canvas().Right() - UiStyle::Margin - 16, UiStyle::Margin + 16};
    const float age = Time::UnscaledNow() - busyStart;
    if (age < busyTime + fadeTime) DrawBusySign(painter, corner, FloatMath::Clamp01(1 - (age - busyTime) / fadeTime));
}
