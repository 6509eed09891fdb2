/*
 * Draws the passing notices over the game: the picture and name of something picked up, two signs
 * for remarks, and a blinking icon with a key prompt. Update, Show and Advance change the state,
 * and the Draw methods only read it. The picture ages by calls of Update and the signs by
 * Time::Now(), while the pickup name takes its alpha from the player's stats and needs no queue.
 * Where the registry has no sprite, the picture is left out.
 */
#include "ui/hud/HudNotices.h"

#include "assets/HudSpriteRegistry.h"
#include "combat/items/ItemTable.h"
#include "engine/ui/Painter.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "foundation/Numbers.h"
#include "game/Services.h"
#include "input/InputManager.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "ui/HudController.h"
#include "ui/UiStyle.h"
#include "ui/UiTexts.h"

#include <array>

using engine::Painter;
using engine::Rect;
using engine::TextAlign;
using engine::Time;

// The picture shrinks toward the middle of its lower edge, by so much a frame.
static constexpr float StartSize = 1.3f, WidthLoss = 0.004f, HeightLoss = 0.008f, AlphaLoss = 0.004f;

void HudNoticeQueue::Update() {
    constexpr float Interval = 0.5f;
    // A waiting notice replaces the current one even while that is still shrinking, but two starts
    // lie more than half a second apart, so a burst of them can be seen one by one.
    if (!pending.empty() && Time::Now() > nextShowTime) {
        nextShowTime = Time::Now() + Interval;
        currentId = pending.front();
        pending.pop_front();
        age = 0;
        isShown = true;
    }
    if (!isShown) return;
    ++age;
    // Age counts calls, not seconds. The height is 1.3 - 1.296 = 0.004 at age 162 and below zero
    // at 163, so a picture lasts 162 updates; after that its rectangle would turn inside out.
    isShown = StartSize - HeightLoss * static_cast<float>(age) > 0;
}

// The name of what was taken stays a little longer than its picture.
static void DrawPickupName(Painter& painter, Rect place) {
    constexpr int32_t PickupText = 8, PickupAlpha = 17, FirstPickupText = 1440;
    const Entity* player = Player();
    if (!player) return;
    const auto& stats = player->Client().viewState.stats;
    // The stat holds an item index moved up by 1440, so 1443 means item 3. When the table has no
    // such item, no name is drawn.
    const ItemDef* item = ItemTable::GetByIndex(stats[PickupText] - FirstPickupText);
    if (!item) return;
    const Color colour = UiBlinkClock::WithAlpha(Color::White, static_cast<float>(stats[PickupAlpha]) / 255);
    painter.Draw(TextOf("InventoryTexts", ToUpper(item->displayNameKey)), place,
                 UiStyle::OverGame(UiStyle::Text, colour, TextAlign::Right));
}

void HudNoticeQueue::Draw(Painter& painter, bool richStyle) const {
    const Rect canvas = painter.Canvas();
    const Rect box{canvas.Right() - UiStyle::Margin - 150, canvas.Bottom() - 420, 120, 120};
    DrawPickupName(painter, {canvas.Right() - UiStyle::Margin - 500, box.Bottom() + 16, 500, 36});
    const engine::Sprite* sprite = isShown ? HudWidgets().sprites.Get(currentId, richStyle) : nullptr;
    if (!sprite) return;
    const auto frames = static_cast<float>(age);
    // Both sides come in equally, so the middle stays at 0.65 of the box. At age 50 the picture
    // spans 0.2 to 1.1 and is 0.9 high. With a start of 1.3 it sticks out over the top and the
    // right of the box at first.
    const float left = WidthLoss * frames, right = StartSize - WidthLoss * frames;
    const float height = StartSize - HeightLoss * frames;
    painter.Draw(*sprite, Painter::Fit(*sprite, box.Part(left, 1 - height, right, 1)),
                 UiBlinkClock::WithAlpha(Color::White, 1 - AlphaLoss * frames));
}

namespace {

enum class Mood : uint8_t { Angry, Cold, Neutral, Friendly };

// What the two signs show of each kind of remark.
struct RemarkRow {
    Mood status, speaker;
};
// The kind of a remark is the row number, so the order matters: kind 2 makes the status sign angry
// and the voice cold.
constexpr std::array<RemarkRow, 10> remarks = {{
    {Mood::Neutral, Mood::Neutral},
    {Mood::Friendly, Mood::Neutral},
    {Mood::Angry, Mood::Cold},
    {Mood::Angry, Mood::Angry},
    {Mood::Friendly, Mood::Friendly},
    {Mood::Neutral, Mood::Neutral},
    {Mood::Friendly, Mood::Neutral},
    {Mood::Angry, Mood::Angry},
    {Mood::Friendly, Mood::Neutral},
    {Mood::Neutral, Mood::Neutral},
}};

// A kind outside 0 to 9 is shown as row 0, neutral on both signs.
const RemarkRow& RemarkOf(int32_t kind) {
    return kind >= 0 && kind < std::ssize(remarks) ? remarks[kind] : remarks[0];
}

Color ColourOf(Mood mood) {
    switch (mood) {
    case Mood::Angry: return {0.9f, 0.2f, 0.15f, 1};
    case Mood::Cold: return {0.45f, 0.65f, 0.9f, 1};
    case Mood::Friendly: return {0.4f, 0.85f, 0.4f, 1};
    case Mood::Neutral: break;
    }
    return Color::White;
}

void DrawBubble(Painter& painter, Vector2 centre, Color colour) {
    const Rect body = Rect::Around(centre, 56, 38);
    // The plate's own alpha is multiplied by the sign's, so the body fades together with its
    // outline and tail.
    painter.Fill(body, UiBlinkClock::WithAlpha(UiStyle::Plate, UiStyle::Plate.a * colour.a));
    painter.Outline(body, 3, colour);
    painter.FillPolygon(std::array{Vector2{centre.x - 12, body.Bottom()}, Vector2{centre.x + 2, body.Bottom()},
                                   Vector2{centre.x - 12, body.Bottom() + 12}},
                        colour);
}

} // namespace

float HudMessageIndicator::Sign::Alpha() const {
    constexpr float Hold = 2, FadeTime = 2;
    // Full for two seconds, then gone in two more: after 3 seconds it is 1 - (3 - 2) / 2 = 0.5.
    // The clamp cuts off the values above 1 during the hold.
    return Mathf::Clamp01(1 - (Time::Now() - shownAt - Hold) / FadeTime);
}

// Only the chosen sign starts anew; the other goes on fading. The text isn't used.
void HudMessageIndicator::Show(bool statusIcon, int32_t kind, std::string_view) {
    (statusIcon ? status : speaker) = {kind, Time::Now()};
}

void HudMessageIndicator::Draw(Painter& painter) const {
    constexpr float FrameTime = 0.2f;
    const Vector2 middle{painter.Canvas().Centre().x, UiStyle::Margin + 30};
    if (const float alpha = status.Alpha(); alpha > 0) {
        const Mood mood = RemarkOf(status.kind).status;
        const Vector2 centre = middle - Vector2{40, 0};
        DrawBubble(painter, centre, UiBlinkClock::WithAlpha(ColourOf(mood), alpha));
        painter.Draw(mood == Mood::Angry      ? "!"
                     : mood == Mood::Friendly ? "+"
                                              : "...",
                     Rect::Around(centre, 56, 38),
                     {.size = UiStyle::Text,
                      .colour = UiBlinkClock::WithAlpha(ColourOf(mood), alpha),
                      .align = TextAlign::Centre,
                      .weight = engine::FontWeight::Bold});
    }
    if (const float alpha = speaker.Alpha(); alpha > 0) {
        // a voice: bars that go up and down
        constexpr float Heights[4][3] = {{10, 22, 14}, {18, 12, 24}, {26, 18, 10}, {14, 26, 18}};
        const Color colour = UiBlinkClock::WithAlpha(ColourOf(RemarkOf(speaker.kind).speaker), alpha);
        // Four poses of 0.2 seconds each, over again every 0.8: at 0.5 seconds the quotient 2.5 is
        // cut to 2, and the bars are 26, 18 and 10 high.
        const auto& heights = Heights[static_cast<int>(Time::Now() / FrameTime) % 4];
        for (int bar = 0; bar < 3; ++bar)
            painter.Fill(Rect::Around(middle + Vector2{28.0f + 12 * static_cast<float>(bar), 0}, 6, heights[bar]),
                         colour);
    }
}

void HudIconNotice::Advance() {
    constexpr int32_t SilentSteps = 3;
    // The first three calls only count; the fourth shows the icon.
    if (++steps > SilentSteps) isShown = true;
}

void HudIconNotice::Draw(Painter& painter, bool richStyle) const {
    if (!isShown) return;
    constexpr int32_t JournalIcon = 149;
    // One value for icon and prompt keeps them blinking in step. The prompt is drawn even if the
    // icon has no sprite.
    const float blink = UiBlinkClock::SlowBlink();
    const Rect place{UiStyle::Margin, painter.Canvas().Centre().y - 32, 64, 64};
    if (const engine::Sprite* icon = HudWidgets().sprites.Get(JournalIcon, richStyle))
        painter.Draw(*icon, Painter::Fit(*icon, place), UiBlinkClock::WithAlpha(Color::White, blink));
    painter.Draw(Input().GetPromptText(Input().Button(PlayerAction::ConversationPage2)), place.Moved({80, 0}),
                 UiStyle::OverGame(UiStyle::Text, UiBlinkClock::WithAlpha(UiStyle::Readout, blink)));
}
