/*
 * Paints the HUD in two layers: the status, which goes away while the HUD is hidden or the
 * inventory or menu is open, and the lines, which only an open menu takes away. The order of
 * painting is the order of stacking, so the cover lies over both layers and the frame rate over
 * the cover. Texts, fades and flags are only read here, and places are worked out anew from the
 * painter's canvas on each call. Prompt, caption, hints, panels and subtitles compete for the same
 * room, so whether and where one is drawn often depends on whether another is shown.
 */
#include "assets/settings/GeneralSettings.h"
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

#include <algorithm>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;

static bool IsInShop() {
    return IsPlaying() && Level().isShop;
}

void HudController::Draw(Painter& painter) const {
    if (IsStatusShown()) DrawStatus(painter);
    if (!Input().isMenuOpen()) DrawLines(painter);
    cover.Draw(painter);
    if (!GeneralOptions().showsFrameRate) return;
    // The 92 are the 80 of the box and 12 of space, so the box ends as far from the right edge as
    // it otherwise starts from the left one.
    const float left = isRich ? 12 : painter.Canvas().Right() - 92; // the objectives have the other corner
    painter.Draw(std::to_string(frameRate), {left, 8, 80, 24},
                 UiStyle::OverGame(UiStyle::SmallText, UiStyle::Plain, TextAlign::Left));
}

static void DrawCrosshair(Painter& painter) {
    constexpr float gap = 7, length = 10, thickness = 2;
    const Vector2 centre = painter.Canvas().Centre();
    constexpr Colour colour{0.93f, 0.96f, 0.94f, 0.9f};
    for (const Vector2 way : {Vector2{1, 0}, Vector2{-1, 0}, Vector2{0, 1}, Vector2{0, -1}}) {
        // An arm's middle lies 7 + 5 = 12 from the centre, so the arm runs from 7 to 17 and leaves
        // the aim itself open.
        const Vector2 middle = centre + way * (gap + length / 2);
        const float width = way.x != 0 ? length : thickness, height = way.x != 0 ? thickness : length;
        // The dark bar goes first and is 2 larger each way, which leaves a rim of 1 around the
        // light one, so that the cross can be seen on bright ground too.
        painter.Fill(Rect::Around(middle, width + 2, height + 2), {0, 0, 0, 0.5f});
        painter.Fill(Rect::Around(middle, width, height), colour);
    }
}

bool HudController::IsStatusShown() const {
    return !isHidden && !inventoryScreen.IsOpen() && !Input().isMenuOpen();
}

// The radial panels and the prompt stand in the same place, and one reads the level's name first.
bool HudController::AreHintsShown() const {
    return IsStatusShown() && prompt.empty() && !IsPanelShown() && !IsLevelTitleShown();
}

// What is hidden with the HUD.
void HudController::DrawStatus(Painter& painter) const {
    const PlayerEntity* player = LocalPlayer();
    if (!player || !IsPlaying()) return;
    hurtGlow.Draw(painter);
    // A dead player loses the crosshair alone; the readouts below are still drawn for him.
    if (player->IsAlive()) DrawCrosshair(painter);
    damageIndicators.Draw(painter);
    DrawPlayerReadouts(painter, *player);
    if (!IsLevelTitleShown()) DrawTasks(painter);
    // The caption gives way to a prompt or a radial panel. Its box starts at 0.565 of the height,
    // on a canvas 1080 high at 610, and ends at 650; the prompt's plate starts at 702 - 8 = 694.
    if (!prompt.empty() || IsPanelShown()) return;
    constexpr float captionPlace = 0.565f;
    const Rect canvas = painter.Canvas();
    painter.Draw(shownCaption, {0, canvas.height * captionPlace, canvas.width, 40},
                 UiStyle::OverGame(UiStyle::Text, Colour::White.WithAlpha(captionFade.Alpha()), TextAlign::Centre));
}

void HudController::DrawTasks(Painter& painter) const {
    constexpr float gap = 12;
    const bool showsHint = AreHintsShown() && !hints.Lines().empty();
    // Drawing the popups also tells where they end, so they must come before the reminder and the
    // hints that are placed by that edge.
    const float bottom = objectivePopups.Draw(painter);
    // The reminder comes last in rank: a fight, a hint or a radial panel each keeps it away.
    if (!isInFight && !showsHint && !IsPanelShown()) journalReminder.Draw(painter, bottom);
    if (showsHint) hints.Draw(painter, isRich ? UiStyle::Margin : bottom + gap); // the plain picture has all left
}

// What people say stands in the lower middle: above the companions, and clear of what fills the corners.
Rect HudController::RoomForSubtitles(Rect canvas) const {
    constexpr float widest = 900, aboveCompanions = 140, aboveReadouts = 170, readoutWidth = 480, gap = 16;
    if (inventoryScreen.IsOpen()) { // its plate would hide them; beside the help below it
        constexpr float besideHelp = -60, belowMiddle = InventoryScreen::PlateHeight / 2;
        // The room starts where the inventory's plate ends and takes what is left below it: half
        // the canvas less half the plate.
        return {canvas.Centre().x + besideHelp, canvas.Centre().y + belowMiddle, widest,
                canvas.height / 2 - belowMiddle};
    }
    if (IsInShop()) { // on a narrow canvas they move aside for the goods
        const float right =
            std::min(canvas.Centre().x + widest / 2, canvas.Right() - UiStyle::Margin - OfferPlateWidth - gap);
        // The right edge comes first, from the middle or from the goods, whichever is further
        // left. The left edge then stops at the margin, so a narrow canvas makes the room narrower
        // instead of pushing it off the screen.
        const float left = std::max(right - widest, UiStyle::Margin);
        return {left, 0, right - left, canvas.Bottom() - aboveCompanions};
    }
    const float top = talkPanel.IsShown() ? TalkPanel::LowerEdge(canvas) : 0;
    // The readouts take 480 on either side. A canvas 1920 wide leaves 960 between them, enough for
    // 900, and 140 stay free below; one 1600 wide leaves 640, so the words go up to 170.
    const bool isOverReadouts = widest > canvas.width - 2 * readoutWidth;
    const float bottom = canvas.Bottom() - (isOverReadouts ? aboveReadouts : aboveCompanions);
    return {canvas.Centre().x - widest / 2, top, widest, bottom - top};
}

// In a shop it stands along the lower edge, as in the menus, where it hides neither words nor goods.
static void DrawPrompt(Painter& painter, const std::string& prompt, float alpha) {
    constexpr float usualPlace = 0.65f; // a part of the canvas's height
    const Rect canvas = painter.Canvas();
    engine::TextStyle style = UiStyle::OverGame(IsInShop() ? UiStyle::SmallText : UiStyle::Text,
                                                Colour::White.WithAlpha(alpha), TextAlign::Centre);
    const float widest = canvas.width - UiStyle::Margin; // long names of keys need more
    // Text that is too wide shrinks and short text is never enlarged: 2000 wide with room for 1600
    // gives a factor of 0.8. The prompt must not be empty, since its width is the divisor;
    // DrawLines sees to that.
    style.size *= std::min(1.0f, widest / painter.Measure(prompt, style).x);
    // Measured a second time because the plate has to fit the size after shrinking.
    const Vector2 size = painter.Measure(prompt, style);
    const Rect plate = IsInShop() ? Rect{0, canvas.Bottom() - UiStyle::Margin, canvas.width, UiStyle::Margin}
                                  : Rect::Around({canvas.Centre().x, canvas.height * usualPlace + size.y / 2},
                                                 size.x + 48, size.y + 16);
    // The plate has an alpha of its own, so the fade is multiplied into it and plate and words
    // come and go together.
    painter.Fill(plate, UiStyle::Plate.WithAlpha(UiStyle::Plate.a * alpha));
    painter.Draw(prompt, plate, style);
}

static void DrawShop(Painter& painter, const std::string& readout) {
    constexpr float height = 60, padding = 20;
    const engine::TextStyle style{
        .size = UiStyle::LargeText, .colour = UiStyle::Readout, .align = TextAlign::Centre, .weight = FontWeight::Bold};
    // The lowest strip, as high as the margin, belongs to the shop's prompt; this plate stands 16
    // above it and is as wide as its text with 20 on both sides.
    const Rect plate{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 16 - height,
                     painter.Measure(readout, style).x + 2 * padding, height};
    UiStyle::DrawPanel(painter, plate);
    painter.Draw(readout, plate, style);
    // The cast relies on Trader::Kind being given to Trader objects only. Without a trader the
    // readout stands alone.
    if (const Entity* trader = World().FindByKind(Trader::Kind))
        DrawOfferPlate(painter, static_cast<const Trader&>(*trader));
}

// What is shown without the HUD too, in films and at a trader's.
void HudController::DrawLines(Painter& painter) const {
    const Rect canvas = painter.Canvas();
    // A dark red veil for the dead, as strong as 0.55 and growing with the prompt's fade. It is
    // painted first, so that the words below stay readable on top of it.
    if (const Character* player = Player(); player && !player->IsAlive())
        painter.Fill(canvas, {0.04f, 0, 0, 0.55f * promptFade.Alpha()});
    const bool isInventoryOpen = inventoryScreen.IsOpen();
    if (!IsFilmRunning() && !isInventoryOpen) {
        takenItems.Draw(painter);
        if (IsPlaying() && !Level().isHome) talkSigns.Draw(painter);
    }
    // Subtitles go on while the inventory is open, which is why RoomForSubtitles has a case for
    // it.
    if (!subtitlesHidden) subtitleLines.Draw(painter, RoomForSubtitles(canvas));
    if (!prompt.empty() && !isInventoryOpen) DrawPrompt(painter, prompt, promptFade.Alpha());
    if (!isInventoryOpen) DrawTitle(painter, titleText.Text(), TitleAlpha());
    painter.Draw(
        keepsakeText.Text(), {0, canvas.height * 0.12f, canvas.width, UiStyle::LargeText * 1.4f},
        UiStyle::OverGame(UiStyle::LargeText, Colour::White.WithAlpha(keepsakeText.Alpha()), TextAlign::Centre));
    constexpr float belowHints = 0.3f; // a part of the canvas's height, on the side that the tasks leave free
    // The open inventory fills the middle, so the note about saving moves up to the margin.
    const float top = isInventoryOpen ? UiStyle::Margin : canvas.height * belowHints;
    painter.Draw(savedText.Text(), {UiStyle::Margin, top, canvas.width - 2 * UiStyle::Margin, 40},
                 UiStyle::OverGame(UiStyle::Text, Colour::White.WithAlpha(savedText.Alpha()),
                                   isRich ? TextAlign::Left : TextAlign::Right));
    if (IsInShop() && !isInventoryOpen) DrawShop(painter, shopReadout);
    skipPrompt.Draw(painter);
    weaponWheel.Draw(painter);
    talkPanel.Draw(painter);
}
