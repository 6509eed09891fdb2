/*
 * Draws three kinds of short notices: items just taken, signs of a conversation, and the reminder
 * of the journal. Each class stores when something was shown, or how long ago, and works out size
 * or visibility from that, so little has to be updated from frame to frame. Taken items wait in a
 * queue and come one by one; a new word or face replaces the one before it at once.
 */
#include "hud/elements/HudNotices.h"

#include "combat/items/ItemTable.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "player/PlayerEntity.h"
#include "world/speech/VoiceCategories.h"

#include <fmt/format.h>

using engine::Painter;
using engine::Rect;
using engine::TextAlign;
using engine::Time;

// The picture shrinks toward the middle of its lower edge, by so much in a sixtieth of a second.
static constexpr float StartSize = 1.3f, WidthLoss = 0.004f, HeightLoss = 0.008f, AlphaLoss = 0.004f;

void HudTakenItems::Update() {
    constexpr float interval = 0.5f;
    // Items taken together follow each other at least half a second apart. The next one replaces a
    // picture that is still shrinking.
    if (!pending.empty() && Time::Now() > nextShowTime) {
        nextShowTime = Time::Now() + interval;
        currentItem = pending.front();
        pending.pop_front();
        age = 0;
        isShown = true;
    }
    if (!isShown) return;
    // Counted in sixtieths of a second of real time, so that the picture shrinks at the same pace
    // in slow motion.
    age += Time::UnscaledDeltaTime() * 60;
    // The height reaches zero after 1.3 / 0.008 = 162.5 steps, about 2.7 seconds.
    isShown = StartSize - HeightLoss * age > 0;
}

float HudTakenItems::NameAlpha(const PlayerRecord& record) {
    constexpr float fadeTime = 1.5f;
    // Fully visible until 1.5 seconds before `shownUntil`, and half visible 0.75 before it.
    return Clamp01((record.taken.shownUntil - Level().levelTime) / fadeTime);
}

void HudTakenItems::DrawName(Painter& painter, Rect place) const {
    if (!IsPlaying()) return;
    const PlayerRecord& record = Player()->Record();
    // While a picture is shown, the name belongs to it and doesn't fade; afterwards it is that of
    // the record's item, which fades by level time.
    const ItemDef* item = ItemTable::Find(isShown ? currentItem : record.taken.index);
    if (!item) return;
    const Colour colour = Colour::White.WithAlpha(isShown ? 1 : NameAlpha(record));
    painter.Draw(ItemText(*item), place, UiStyle::OverGame(UiStyle::Text, colour, TextAlign::Right));
}

void HudTakenItems::Draw(Painter& painter) const {
    const Rect canvas = painter.Canvas();
    const bool isOnCounter = IsPlaying() && Level().isShop;
    const float edge = isOnCounter ? canvas.Centre().x + 150 : canvas.Right() - UiStyle::Margin;
    const Rect box{edge - 150, canvas.Bottom() - 420, 120, 120};
    DrawName(painter, {edge - 500, box.Bottom() + 16, 500, 36});
    const ItemDef* item = ItemTable::Find(CurrentItem());
    const engine::Sprite* sprite = item ? HudPicture(item->name) : nullptr;
    if (!sprite) return;
    // Both sides move in equally, so the middle stays at 0.65 of the box: from 0 to 1.3 at first,
    // from 0.4 to 0.9 after 100 steps. The height is then 0.5 as well, measured up from the lower
    // edge.
    const float left = WidthLoss * age, right = StartSize - WidthLoss * age;
    const float height = StartSize - HeightLoss * age;
    painter.Draw(*sprite, Painter::Fit(*sprite, box.Part(left, 1 - height, right, 1)),
                 Colour::White.WithAlpha(1 - AlphaLoss * age));
}

void HudTalkSigns::ShowWord(TalkSign sign) {
    word = sign;
    wordShownAt = Time::Now();
}

void HudTalkSigns::ShowFace(SpeakerFace shown, Entity* attacker) {
    face = shown;
    faceShownAt = Time::Now();
    // Kept apart from `enemy`, so that a face whose enemy is gone can be told from one that never
    // had any.
    isOfEnemy = attacker != nullptr;
    enemy = attacker;
}

void HudTalkSigns::Update() {
    // It isn't enough that he lives: he must still have the player as his enemy. Faces without an
    // attacker skip this and simply fade with time.
    const bool isFighting = enemy && enemy->IsAlive() && enemy->enemy && enemy->enemy->isPlayer;
    if (isOfEnemy && !isFighting) faceShownAt = Never;
}

static std::string_view PictureOf(TalkSign word) {
    switch (word) {
    case TalkSign::Friendly:
    case TalkSign::Yes: return "agreed";
    case TalkSign::Rude:
    case TalkSign::No: return "refused";
    default: return "considered";
    }
}

static std::string_view PictureOf(SpeakerFace face) {
    return face == SpeakerFace::Angry ? "angry" : face == SpeakerFace::Friendly ? "friendly" : "calm";
}

// Of what was shown at that time.
static float AlphaSince(float shownAt) {
    constexpr float hold = 2, fadeTime = 2;
    // Full for two seconds, half after three, gone after four.
    return Clamp01(1 - (Time::Now() - shownAt - hold) / fadeTime);
}

void HudTalkSigns::Draw(Painter& painter) const {
    constexpr float frameTime = 0.2f, size = 88;
    const Rect left{painter.Canvas().Centre().x - size - 6, UiStyle::Margin, size, size};
    const auto draw = [&](std::string_view name, Rect place, float alpha) {
        // Colours are for the rich HUD, and there just for the two answers; the bubble and the
        // faces stay white.
        const Colour colour = !Hud().IsRich()     ? Colour::White
                              : name == "refused" ? Colour::Red
                              : name == "agreed"  ? Colour::Green
                                                  : Colour::White;
        if (const engine::Sprite* picture = HudPicture(name)) painter.Draw(*picture, place, colour.WithAlpha(alpha));
    };
    draw("bubble", left, AlphaSince(wordShownAt));
    draw(PictureOf(word), left.Part(0.22f, 0.14f, 0.78f, 0.7f), AlphaSince(wordShownAt));
    // Four frames in a loop of 0.8 seconds: at 0.5 seconds the number is 2, which makes `calm2` of
    // a calm face.
    const int32_t frame = static_cast<int32_t>(Time::Now() / frameTime) % 4;
    draw(fmt::format("{}{}", PictureOf(face), frame), left.Moved({size + 12, 0}), AlphaSince(faceShownAt));
}

void HudJournalReminder::Advance() {
    constexpr int32_t silentSteps = 3, reminders = 2;
    constexpr float seconds = 10;
    ++steps;
    // The first three steps pass in silence, the fourth and fifth show the reminder for ten
    // seconds each, and later ones don't.
    if (steps > silentSteps && steps <= silentSteps + reminders) shownUntil = Time::Now() + seconds;
}

bool HudJournalReminder::IsShown() const {
    return Time::Now() < shownUntil;
}

void HudJournalReminder::Draw(Painter& painter, float top) const {
    constexpr float size = 36, gap = 8;
    // Outside a reminder the level sets the brightness, from 0 to 255: 51 gives an alpha of 0.2,
    // and 0 draws nothing.
    const float alpha = IsShown() ? 1 : static_cast<float>(Level().journalSignBrightness) / 255;
    if (alpha <= 0) return;
    const Painter::Layer fading(painter, Clamp01(alpha));
    const engine::TextStyle style = UiStyle::OverGame(UiStyle::SmallText, UiStyle::Plain);
    // Without a reminder the icon stands alone, and the width below shrinks to it.
    const std::string text =
        IsShown() ? ControlSigns(Input().Button(PlayerAction::Journal)) + "  " + UiText("JOURNAL") : "";
    const float width = text.empty() ? size : size + gap + painter.Measure(text, style).x;
    // The rich HUD has it at the right edge, so the width must be known before the place.
    const float left = Hud().IsRich() ? painter.Canvas().Right() - UiStyle::Margin - width : UiStyle::Margin;
    const Rect place{left, top + gap, width, size};
    if (const engine::Sprite* icon = HudPicture("journal"))
        painter.Draw(*icon, Painter::Fit(*icon, {place.x, place.y, size, size}));
    painter.Draw(text, {place.x + size + gap, place.y, width, size}, style);
}
