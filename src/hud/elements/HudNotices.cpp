#include "hud/elements/HudNotices.h"

#include "assets/HudSpriteRegistry.h"
#include "combat/items/ItemTable.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/GameState.h"
#include "entities/HudStat.h"
#include "entities/PlayerClient.h"
#include "foundation/Numbers.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "player/PlayerEntity.h"

#include <array>
#include <iterator>

using engine::Painter;
using engine::Rect;
using engine::TextAlign;
using engine::Time;

// The picture shrinks toward the middle of its lower edge, by so much in a sixtieth of a second.
static constexpr float StartSize = 1.3f, WidthLoss = 0.004f, HeightLoss = 0.008f, AlphaLoss = 0.004f;

void HudNoticeQueue::Update() {
    constexpr float interval = 0.5f;
    if (!pending.empty() && Time::Now() > nextShowTime) {
        nextShowTime = Time::Now() + interval;
        currentItem = pending.front();
        pending.pop_front();
        age = 0;
        isShown = true;
    }
    if (!isShown) return;
    age += Time::UnscaledDeltaTime() * 60;
    isShown = StartSize - HeightLoss * age > 0;
}

// The name of what was taken last stays a little longer than its picture.
void HudNoticeQueue::DrawName(Painter& painter, Rect place) const {
    const Entity* player = Player();
    if (!player) return;
    const auto& stats = player->Client().viewState.stats;
    const ItemDef* item =
        ItemTable::GetByIndex(isShown ? currentItem : stats[HudStat::NoticeText] - HudStat::FirstItemNotice);
    if (!item) return;
    const float alpha = isShown ? 1 : static_cast<float>(stats[HudStat::NoticeAlpha]) / 255;
    const Color colour = UiBlinkClock::WithAlpha(Color::White, alpha);
    painter.Draw(TextOf("InventoryTexts", ToUpper(item->displayNameKey)), place,
                 UiStyle::OverGame(UiStyle::Text, colour, TextAlign::Right));
}

void HudNoticeQueue::Draw(Painter& painter, bool richStyle) const {
    const Rect canvas = painter.Canvas();
    const Rect box{canvas.Right() - UiStyle::Margin - 150, canvas.Bottom() - 420, 120, 120};
    DrawName(painter, {canvas.Right() - UiStyle::Margin - 500, box.Bottom() + 16, 500, 36});
    const ItemDef* item = ItemTable::GetByIndex(CurrentItem());
    const engine::Sprite* sprite = item ? HudWidgets().sprites.Get(item->iconId, richStyle) : nullptr;
    if (!sprite) return;
    const float left = WidthLoss * age, right = StartSize - WidthLoss * age;
    const float height = StartSize - HeightLoss * age;
    painter.Draw(*sprite, Painter::Fit(*sprite, box.Part(left, 1 - height, right, 1)),
                 UiBlinkClock::WithAlpha(Color::White, 1 - AlphaLoss * age));
}

namespace {

// The pictures for each kind of remark: how it was taken, and the first of four of a speaking face.
struct RemarkRow {
    int32_t status, face;
};
constexpr int32_t Refused = 162, Considered = 163, Agreed = 164, Bubble = 165;
constexpr int32_t AngryFace = 26, ShockedFace = 30, CalmFace = 34, FriendlyFace = 38;
constexpr std::array<RemarkRow, 10> Remarks = {{
    {Considered, CalmFace},
    {Agreed, CalmFace},
    {Refused, ShockedFace},
    {Refused, AngryFace},
    {Agreed, FriendlyFace},
    {Considered, CalmFace},
    {Agreed, CalmFace},
    {Refused, AngryFace},
    {Agreed, CalmFace},
    {Considered, CalmFace},
}};

const RemarkRow& RemarkOf(int32_t kind) {
    return kind >= 0 && kind < std::ssize(Remarks) ? Remarks[kind] : Remarks[0];
}

} // namespace

float HudMessageIndicator::Sign::Alpha() const {
    constexpr float hold = 2, fadeTime = 2;
    return Mathf::Clamp01(1 - (Time::Now() - shownAt - hold) / fadeTime);
}

void HudMessageIndicator::Show(bool statusIcon, int32_t kind) {
    (statusIcon ? status : speaker) = {kind, Time::Now()};
}

void HudMessageIndicator::Draw(Painter& painter, bool richStyle) const {
    constexpr float frameTime = 0.2f, size = 88;
    const Rect left{painter.Canvas().Centre().x - size - 6, UiStyle::Margin, size, size};
    const auto draw = [&](int32_t number, Rect place, float alpha) {
        const Color colour = !richStyle          ? Color::White
                             : number == Refused ? Color::Red
                             : number == Agreed  ? Color::Green
                                                 : Color::White;
        if (const engine::Sprite* sprite = HudWidgets().sprites.Get(number, richStyle))
            painter.Draw(*sprite, place, UiBlinkClock::WithAlpha(colour, alpha));
    };
    draw(Bubble, left, status.Alpha());
    draw(RemarkOf(status.kind).status, left.Part(0.22f, 0.14f, 0.78f, 0.7f), status.Alpha());
    const int32_t frame = static_cast<int32_t>(Time::Now() / frameTime) % 4;
    draw(RemarkOf(speaker.kind).face + frame, left.Moved({size + 12, 0}), speaker.Alpha());
}

void HudIconNotice::Advance() {
    constexpr int32_t silentSteps = 3;
    if (++steps > silentSteps) isShown = true;
}

void HudIconNotice::Draw(Painter& painter, bool richStyle) const {
    if (!isShown) return;
    constexpr int32_t journalIcon = 149;
    const float blink = UiBlinkClock::SlowBlink();
    const Rect place{UiStyle::Margin, painter.Canvas().Centre().y - 32, 64, 64};
    if (const engine::Sprite* icon = HudWidgets().sprites.Get(journalIcon, richStyle))
        painter.Draw(*icon, Painter::Fit(*icon, place), UiBlinkClock::WithAlpha(Color::White, blink));
    painter.Draw(ControlSigns(Input().Button(PlayerAction::Journal)), place.Moved({80, 0}),
                 UiStyle::OverGame(UiStyle::Text, UiBlinkClock::WithAlpha(UiStyle::Readout, blink)));
}
