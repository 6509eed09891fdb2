/*
 * Offers answers to a character as rows of a radial panel and sends the chosen one as a tone.
 * OpenFor picks the rows from the relation between character and player, fills in the texts and
 * activates the ring; the base class then steers and confirms, and calls OnChoose. The layout
 * constants are shared by the ring, the help line and LowerEdge, so that all three move together.
 */
#include "hud/TalkPanel.h"

#include "engine/ui/Painter.h"
#include "entities/Chapter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/speech/VoiceLineBank.h"

#include <cmath>
#include <numbers>
#include <vector>

// Answers lie in an arc below the face of who is spoken to, and what the player can do below them.
static constexpr float BelowFace = 70, ArcHeight = 150, HelpBelowArc = 70, HelpHeight = 40;

struct TalkRow {
    const char* text;
    Tone tone;
};

// What a kind word means to who has asked something.
static const char* YesTo(Question question) {
    switch (question) {
    case Question::None: return "TALK_FRIENDLY";
    case Question::Drawing: return "TALK_HAND_OVER";
    case Question::Work:
    case Question::Passport: return "TALK_PROMISE";
    case Question::Coin: return "TALK_GIVE_COIN";
    case Question::Debt: return "TALK_LEND";
    default: return "TALK_PAY";
    }
}

// To a companion the same tones are orders.
static std::vector<TalkRow> RowsFor(const Character& character) {
    if (IsCompanion(character))
        return {{"ORDER_FOLLOW", Tone::Friendly}, {"ORDER_WAIT", Tone::Rude}, {"ORDER_GO", Tone::Order}};
    const Relation* relation = Relations().FindRelation(character, *Player());
    if (relation && relation->flags & RelationFlag::HireOffered)
        return {{"TALK_PAY", Tone::Friendly}, {"TALK_REFUSE", Tone::Rude}};
    if (relation && relation->flags & RelationFlag::PriceQuoted)
        return {{"TALK_HIRE", Tone::Friendly}, {"TALK_REFUSE", Tone::Rude}};
    const Question question = relation ? relation->question : Question::None;
    return {{YesTo(question), Tone::Friendly}, {question == Question::None ? "TALK_RUDE" : "TALK_REFUSE", Tone::Rude}};
}

bool TalkPanel::IsReadyFor(const Character& character) {
    return Level().talkReadyTime <= Level().levelTime && !VoiceLineBank::IsSpeaking(character) &&
           !VoiceLineBank::IsSpeaking(*Player());
}

// Rows are built anew at each opening, so the amount of money in the texts is current. Nothing
// happens when the character isn't ready.
void TalkPanel::OpenFor(Character& character) {
    if (!IsReadyFor(character)) return;
    rows.clear();
    const std::string coins = std::to_string(LocalPlayer()->Record().carried.money);
    for (const auto& [key, tone] : RowsFor(character)) {
        std::string text = UiText(key);
        ReplaceAll(text, "{coins}", coins);
        // The tone doubles as the row's id, which OnChoose casts back.
        rows.push_back({static_cast<int32_t>(tone), text});
    }
    Activate();
    // This has to follow Activate, which clears the highlight.
    highlighted = 0; // to press the key once more is a kind word
}

// The lower edge of the help line: 70 + 150 + 70 + 20 = 310 below the middle of the canvas.
float TalkPanel::LowerEdge(engine::Rect canvas) {
    return canvas.Centre().y + BelowFace + ArcHeight + HelpBelowArc + HelpHeight / 2;
}

// These come on top of the click and the Confirm button that the base class checks itself.
bool TalkPanel::IsConfirmed() {
    return Input().Button(PlayerAction::Attack).PressedThisFrame() ||
           Input().Button(PlayerAction::Use).PressedThisFrame();
}

// From the left over the bottom to the right, so that the face above stays free.
Vector2 TalkPanel::PlaceOf(size_t row) const {
    // A lone row goes to the bottom, which also avoids a division by zero. Two rows get the parts
    // 0 and 1 and lie at {-1, 0} and {1, 0}; a third between them would lie at {0, 1}.
    const float part = rows.size() < 2 ? 0.5f : static_cast<float>(row) / static_cast<float>(rows.size() - 1);
    const float angle = std::numbers::pi_v<float> * part;
    return {-std::cos(angle), std::sin(angle)};
}

RadialPanel::Shape TalkPanel::ShapeIn(engine::Rect canvas) const {
    return {.centre = canvas.Centre() + Vector2{0, BelowFace},
            .radii = {340, ArcHeight},
            .plateHeight = 72,
            .dimming = 0.2f};
}

void TalkPanel::DrawOnPlate(engine::Painter& painter, const Row& row, engine::Rect plate, Colour colour) const {
    painter.Draw(row.text, plate, UiStyle::Centred(UiStyle::Text, colour));
}

void TalkPanel::DrawHelp(engine::Painter& painter, Vector2 centre) const {
    // Only one of the buttons that choose is named, the one that suits the device in use.
    const PlayerAction choose = Input().UsesGamepad() ? PlayerAction::Confirm : PlayerAction::Use;
    painter.Draw(SideBySide({UiTextWithKey("CHOOSE_ANSWER", Input().Button(choose)),
                             UiTextWithKey("LEAVE_TALK", Input().Button(UiAction::Back))}),
                 engine::Rect::Around(centre + Vector2{0, ArcHeight + HelpBelowArc}, 900, HelpHeight),
                 UiStyle::OverGame(UiStyle::SmallText, Colour::White, engine::TextAlign::Centre));
}

void TalkPanel::OnChoose(int32_t id) {
    Commands().Talk(*LocalPlayer(), static_cast<Tone>(id));
}
