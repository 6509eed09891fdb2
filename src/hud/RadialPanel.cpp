#include "hud/RadialPanel.h"

#include "combat/items/ItemTable.h"
#include "engine/input/InputSystem.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/Chapter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/Numbers.h"
#include "hud/HudController.h"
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
#include <fmt/format.h>
#include <limits>
#include <numbers>
#include <vector>

using engine::InputSystem;
using engine::Time;

static constexpr float PlateWidth = 290;
// Answers lie in an arc below the face of who is spoken to, and what the player can do below them.
static constexpr float BelowFace = 70, ArcHeight = 150, HelpBelowArc = 70, HelpHeight = 40;

void RadialPanel::Activate() {
    if (IsWaiting()) return;
    Deactivate(); // it may still be closing
    OnActivate();
    state = State::Opening;
    openness = 0;
    highlighted.reset();
    pointer = {};
}

void RadialPanel::Close() {
    if (IsWaiting()) state = State::Closing;
}

void RadialPanel::Deactivate() {
    if (state == State::Closed) return;
    state = State::Closed;
    OnDeactivate();
}

void RadialPanel::ChooseHighlighted() {
    Close();
    if (highlighted) OnChoose(rows[*highlighted].id);
}

void RadialPanel::Update() {
    constexpr float fadeSpeed = 4.5f, mouseWeight = 0.1f, leastPush = 0.2f;
    if (state == State::Closed) return;
    const float change = fadeSpeed * Time::UnscaledDeltaTime();
    openness = FloatMath::Clamp01(openness + (state == State::Closing ? -change : change));
    if (state == State::Closing) {
        if (openness <= 0) Deactivate();
        return;
    }
    if (openness >= 1) state = State::Open;

    const Vector2 push = Vector2{Input().Axis(PlayerAction::LookX), Input().Axis(PlayerAction::LookY)} +
                         InputSystem::MouseMovement() * mouseWeight;
    if (Length(push) > leastPush) Steer({push.x, -push.y});
    const bool isClicked = InputSystem::Mouse().Find("left")->WasPressedThisFrame();
    if (!isClicked && !Input().Button(PlayerAction::Confirm).PressedThisFrame() && !IsConfirmed()) return;
    Input().ForgetPresses(); // or a long click would be a shot, too
    ChooseHighlighted();
}

void RadialPanel::Steer(Vector2 direction) {
    pointer = ClampLength(pointer + Normalized(direction), 1);
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < rows.size(); ++i) {
        const float distance = Distance(pointer, PlaceOf(i));
        if (!rows[i].isInteractable || distance >= nearest) continue;
        nearest = distance;
        highlighted = i;
    }
}

void RadialPanel::Draw(engine::Painter& painter) const {
    if (state == State::Closed) return;
    const Shape shape = ShapeIn(painter.Canvas());
    painter.Fill(painter.Canvas(), {0, 0, 0, shape.dimming * openness});
    const engine::Painter::Layer layer(painter, openness, shape.centre, openness);
    for (size_t i = 0; i < rows.size(); ++i) {
        const Vector2 place = PlaceOf(i),
                      middle = shape.centre + Vector2{place.x * shape.radii.x, place.y * shape.radii.y};
        DrawRow(painter, rows[i], engine::Rect::Around(middle, PlateWidth, shape.plateHeight), i == highlighted);
    }
    DrawHelp(painter, shape.centre);
}

void RadialPanel::DrawRow(engine::Painter& painter, const Row& row, engine::Rect plate, bool isHighlighted) const {
    constexpr float corner = 10;
    const Colour colour = row.isInHand          ? UiStyle::Accent
                          : !row.isInteractable ? UiStyle::Dim
                          : isHighlighted       ? Colour::White
                                                : UiStyle::Plain;
    if (isHighlighted) plate = plate.Grown(12, 6);
    painter.FillRounded(plate.Grown(2, 2), corner, UiStyle::Accent.WithAlpha(isHighlighted ? 1 : 0.25f));
    painter.FillRounded(plate, corner,
                        isHighlighted ? Colour{0.3f, 0.16f, 0.05f, 0.95f} : Colour{0.06f, 0.055f, 0.05f, 0.9f});
    DrawOnPlate(painter, row, plate, colour);
}

static engine::TextStyle Centred(float size, Colour colour) {
    return {.size = size, .colour = colour, .align = engine::TextAlign::Centre};
}

// --- TalkPanel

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
    const Relation* relation = Relations().FindRelation(character, *Player());
    if (relation && relation->flags & RelationFlag::FollowsPlayer)
        return {{"ORDER_FOLLOW", Tone::Friendly}, {"ORDER_WAIT", Tone::Rude}, {"ORDER_GO", Tone::Order}};
    if (relation && relation->flags & RelationFlag::HireOffered)
        return {{"TALK_PAY", Tone::Friendly}, {"TALK_REFUSE", Tone::Rude}};
    const Question question = relation ? relation->question : Question::None;
    return {{YesTo(question), Tone::Friendly}, {question == Question::None ? "TALK_RUDE" : "TALK_REFUSE", Tone::Rude}};
}

bool TalkPanel::IsReadyFor(const Character& character) {
    const bool cowers = character.side == Side::None && character.crouchesUntil > Level().levelTime;
    return !cowers && Level().talkReadyTime <= Level().levelTime && !VoiceLineBank::IsSpeaking(character) &&
           !VoiceLineBank::IsSpeaking(*Player());
}

void TalkPanel::OpenFor(Character& character) {
    if (!IsReadyFor(character)) return;
    rows.clear();
    const std::string coins = std::to_string(LocalPlayer()->Record().carried.money);
    for (const auto& [key, tone] : RowsFor(character)) {
        std::string text = UiText(key);
        ReplaceAll(text, "{coins}", coins);
        rows.push_back({static_cast<int32_t>(tone), text});
    }
    Activate();
    highlighted = 0; // to press the key once more is a kind word
}

float TalkPanel::LowerEdge(engine::Rect canvas) {
    return canvas.Centre().y + BelowFace + ArcHeight + HelpBelowArc + HelpHeight / 2;
}

bool TalkPanel::IsConfirmed() {
    return Input().Button(PlayerAction::Attack).PressedThisFrame() ||
           Input().Button(PlayerAction::Use).PressedThisFrame();
}

// From the left over the bottom to the right, so that the face above stays free.
Vector2 TalkPanel::PlaceOf(size_t row) const {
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
    painter.Draw(row.text, plate, Centred(UiStyle::Text, colour));
}

void TalkPanel::DrawHelp(engine::Painter& painter, Vector2 centre) const {
    const PlayerAction choose = Input().UsesGamepad() ? PlayerAction::Confirm : PlayerAction::Use;
    painter.Draw(SideBySide({UiTextWithKey("CHOOSE_ANSWER", Input().Button(choose)),
                             UiTextWithKey("LEAVE_TALK", Input().Button(UiAction::Back))}),
                 engine::Rect::Around(centre + Vector2{0, ArcHeight + HelpBelowArc}, 900, HelpHeight),
                 UiStyle::OverGame(UiStyle::SmallText, Colour::White, engine::TextAlign::Centre));
}

void TalkPanel::OnChoose(int32_t id) {
    Commands().Talk(*LocalPlayer(), static_cast<Tone>(id));
}

// --- WeaponWheelPanel

static constexpr int32_t HolsterRow = -1;

// Pockets and magazine, in colours that warn.
static std::string DescribeRounds(const ItemDef& weapon, const PlayerBelongings& carried) {
    const ItemDef* rounds = weapon.Ammunition();
    if (!rounds) return "";
    const auto coloured = [](int32_t count, int32_t low) {
        const Colour colour = count <= 0 ? Colour::Red : count <= low ? UiStyle::Accent : UiStyle::Readout;
        return fmt::format("{}{}</color>", UiStyle::ColourTag(colour), count);
    };
    const int32_t reserve = carried.inventory[rounds->index];
    if (weapon.magazineSize == 0) return coloured(reserve, 25);
    return coloured(carried.magazine[weapon.magazineSlot], 0) + " / " + coloured(reserve, 1);
}

void WeaponWheelPanel::OnActivate() {
    constexpr float slowMotion = 0.25f;
    savedTimeScale = Time::TimeScale();
    Time::SetTimeScale(slowMotion);
    const PlayerBelongings& carried = Player()->Record().carried;
    rows = {{HolsterRow, UiText("ACTION_HOLSTER")}};
    for (const ItemDef& weapon : ItemTable::items) {
        if (!weapon.IsWeapon() || weapon.WearsOut() || carried.inventory[weapon.index] == 0) continue;
        const bool isInHand = carried.weapon == &weapon && !carried.newWeapon;
        rows.push_back({weapon.index, WeaponTextWithKey(weapon), DescribeRounds(weapon, carried), !isInHand,
                        weapon.name, isInHand});
    }
}

void WeaponWheelPanel::OnDeactivate() {
    Time::SetTimeScale(savedTimeScale);
}

void WeaponWheelPanel::LetGo() {
    if (IsWaiting()) ChooseHighlighted();
}

// Clockwise, the first one at the top.
Vector2 WeaponWheelPanel::PlaceOf(size_t row) const {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(row) / static_cast<float>(rows.size());
    return {std::sin(angle), -std::cos(angle)};
}

RadialPanel::Shape WeaponWheelPanel::ShapeIn(engine::Rect canvas) const {
    const Vector2 centre = canvas.Centre();
    return {.centre = centre,
            .radii = {FloatMath::Min(530, centre.x - PlateWidth / 2), FloatMath::Min(350, centre.y - 90)},
            .plateHeight = 132,
            .dimming = 0.4f};
}

void WeaponWheelPanel::DrawOnPlate(engine::Painter& painter, const Row& row, engine::Rect plate, Colour colour) const {
    constexpr float pictureSize = 170; // with the room around the weapon
    if (row.picture.empty()) return painter.Draw(row.text, plate, Centred(UiStyle::SmallText, colour));
    if (const engine::Sprite* picture = PanelPicture(row.picture))
        painter.Draw(*picture, engine::Rect::Around({plate.Centre().x, plate.y + 38}, pictureSize, pictureSize));
    painter.Draw(row.text, plate.Part(0, 0.5f, 1, 0.75f), Centred(UiStyle::SmallText, colour));
    painter.Draw(row.detail, plate.Part(0, 0.74f, 1, 0.96f), Centred(UiStyle::SmallText, UiStyle::Plain));
}

void WeaponWheelPanel::OnChoose(int32_t id) {
    if (id == HolsterRow) Commands().HolsterOrDraw(*LocalPlayer());
    else Commands().Wield(*LocalPlayer(), *ItemTable::Find(id));
}
