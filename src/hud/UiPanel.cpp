/*
 * Runs a ring of choices and two uses of it: words or orders to a character, and a weapon wheel
 * that slows the game. The base part handles the fade, the steering and the drawing, and hands the
 * id of the chosen row to OnChoose, which turns it into a command line for the local player. The
 * command panel fills its rows before Activate, the wheel in OnActivate. Whether a row has an icon
 * decides the layout of the whole ring.
 */
#include "hud/UiPanel.h"

#include "assets/SettingsRecord.h"
#include "combat/items/ItemTable.h"
#include "engine/input/InputSystem.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "foundation/Numbers.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "hud/WeaponKeys.h"
#include "input/InputManager.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/StoryScripts.h"
#include "world/EntityPairTable.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <limits>
#include <numbers>

using engine::InputSystem;
using engine::Time;

// The order matters: the old closing is finished first, so that its OnDeactivate has run before
// OnActivate sets things up again. The highlight is cleared last, so each opening starts without
// one.
void UiPanel::Activate() {
    if (IsWaiting()) return;
    Deactivate(); // it may still be closing
    OnActivate();
    state = State::Opening;
    openness = 0;
    highlighted.reset();
    pointer = {};
}

// This only starts the fade out. OnDeactivate follows from Update once openness is down to 0.
void UiPanel::Close() {
    if (IsWaiting()) state = State::Closing;
}

void UiPanel::Deactivate() {
    if (state == State::Closed) return;
    state = State::Closed;
    OnDeactivate();
}

// Without a highlight the panel just closes. The state is already Closing when OnChoose runs.
void UiPanel::ChooseHighlighted() {
    Close();
    if (highlighted) OnChoose(rows[*highlighted].id);
}

void UiPanel::Update() {
    constexpr float fadeSpeed = 4.5f, mouseWeight = 0.1f, leastPush = 0.2f;
    if (state == State::Closed) return;
    // Unscaled time, since the weapon wheel slows the game clock while it is open.
    const float change = fadeSpeed * Time::UnscaledDeltaTime();
    openness = Mathf::Clamp01(openness + (state == State::Closing ? -change : change));
    // A closing panel takes no more input, so a second press during the fade can't choose again.
    if (state == State::Closing) return openness > 0 ? void() : Deactivate();
    if (openness >= 1) state = State::Open;

    const Vector2 push = Vector2{Input().GetLookX(), Input().GetLookY()} + InputSystem::MouseMovement() * mouseWeight;
    if (Length(push) > leastPush) Steer({push.x, -push.y});
    const bool isClicked = InputSystem::Mouse().Find("left")->WasPressedThisFrame();
    if (!isClicked && !Input().Button(PlayerAction::AltAttack).PressedThisFrame() && !IsConfirmed()) return;
    Input().ForgetPresses(); // or a long click would be a shot, too
    ChooseHighlighted();
}

// Adds a unit step to the pointer, keeps it within the ring and highlights the nearest
// interactable row. A push against the current direction therefore passes through the middle
// first. With no interactable row the highlight doesn't change.
void UiPanel::Steer(Vector2 direction) {
    pointer = ClampLength(pointer + Normalized(direction), 1);
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < rows.size(); ++i) {
        const float distance = Distance(pointer, PlaceOf(i));
        if (!rows[i].isInteractable || distance >= nearest) continue;
        nearest = distance;
        highlighted = i;
    }
}

void UiPanel::Draw(engine::Painter& painter) const {
    constexpr float corner = 10, plateWidth = 290, belowFace = 70;
    constexpr float iconSize = 170; // with the room around the weapon
    if (state == State::Closed) return;
    // One row with an icon switches the whole ring to the larger layout: centred on the canvas,
    // with a darker background, taller plates and no help line.
    const bool hasIcons = std::ranges::any_of(rows, [](const Row& row) { return row.icon != 0; });
    const Vector2 centre = painter.Canvas().Centre() + Vector2{0, hasIcons ? 0 : belowFace};
    painter.Fill(painter.Canvas(), {0, 0, 0, (hasIcons ? 0.4f : 0.2f) * openness});
    engine::Painter::Layer layer(painter, openness, centre, openness);
    // The icon ring shrinks on small canvases so that its plates stay inside: with the centre at x
    // = 600 the radius is 600 - 145 = 455 instead of 530. The 90 kept vertically covers half a
    // plate, 66, and some room.
    const Vector2 ring = hasIcons ? Vector2{Mathf::Min(530, centre.x - plateWidth / 2), Mathf::Min(350, centre.y - 90)}
                                  : Vector2{340, 150};
    for (size_t i = 0; i < rows.size(); ++i) {
        const Row& row = rows[i];
        const bool isHighlighted = i == highlighted;
        const Vector2 place = PlaceOf(i);
        const engine::Rect plate =
            engine::Rect::Around(centre + Vector2{place.x * ring.x, place.y * ring.y}, plateWidth, hasIcons ? 132 : 72)
                .Grown(isHighlighted ? 12 : 0, isHighlighted ? 6 : 0);
        const Color colour = row.isInHand          ? UiStyle::Accent
                             : !row.isInteractable ? UiStyle::Dim
                             : isHighlighted       ? Color::White
                                                   : UiStyle::Plain;
        painter.FillRounded(plate.Grown(2, 2), corner,
                            UiBlinkClock::WithAlpha(UiStyle::Accent, isHighlighted ? 1 : 0.25f));
        painter.FillRounded(plate, corner,
                            isHighlighted ? Color{0.3f, 0.16f, 0.05f, 0.95f} : Color{0.06f, 0.055f, 0.05f, 0.9f});
        const auto draw = [&](const std::string& text, engine::Rect where, float size, Color textColour) {
            painter.Draw(text, where, {.size = size, .colour = textColour, .align = engine::TextAlign::Centre});
        };
        if (!hasIcons) {
            draw(row.text, plate, UiStyle::Text, colour);
            continue;
        }
        // A row without an icon, such as the one for the holster, gets its text in the middle of
        // the plate instead.
        if (const engine::Sprite* icon =
                row.icon ? HudWidgets().sprites.Get(row.icon, Options().display.visualStyle == VisualStyle::Rich)
                         : nullptr)
            painter.Draw(*icon, engine::Rect::Around({plate.Centre().x, plate.y + 38}, iconSize, iconSize),
                         {1, 1, 1, row.isInteractable || row.isInHand ? 1 : 0.4f});
        draw(row.text, row.icon ? plate.Part(0, 0.5f, 1, 0.75f) : plate, UiStyle::SmallText, colour);
        draw(row.detail, plate.Part(0, 0.74f, 1, 0.96f), UiStyle::SmallText, UiStyle::Plain);
    }
    if (hasIcons) return;
    painter.Draw(UiText(Input().UsesGamepad() ? "CHOOSE_BY_STICK" : "CHOOSE_BY_MOUSE") + "     " +
                     UiTextWithKey("LEAVE_TALK", Input().Button(UiAction::Back)),
                 engine::Rect::Around(centre + Vector2{0, ring.y + 70}, 900, 40),
                 UiStyle::OverGame(UiStyle::SmallText, Color::White, engine::TextAlign::Centre));
}

static void RunCommand(std::string_view line) {
    UserCommand command;
    Commands().Execute(*LocalPlayer(), command, line);
}

// Rows by bit: bit 1 is the first row.
static int32_t RowsFor(Entity& character) {
    // Row i shows when the bit 2 << i is set. So 6 (2 + 4) gives the first two rows, 112 (16 + 32
    // + 64) the three orders, and 120 adds the third row to the orders.
    constexpr int32_t strangers = 6, followers = 112, storyFollowers = 120;
    const ActorRelation* relation = Pairs().FindRelation(character, *Player());
    if (!relation || !(relation->flags & RelationFlag::FollowsPlayer)) return strangers;
    return Story().TakesDoorOrders(*Player(), character) ? storyFollowers : followers;
}

bool CommandPanel::IsReadyFor(const Entity& character) {
    return Level().talkReadyTime <= Level().levelTime && !VoiceLineBank::IsSpeaking(character) &&
           !VoiceLineBank::IsSpeaking(*Player());
}

// Builds the rows that the mask allows and opens the ring, or does nothing while the character
// isn't ready.
void CommandPanel::OpenFor(Entity& character) {
    // The last three rows are the same three commands as orders to a companion.
    constexpr const char* texts[] = {"TALK_FRIENDLY", "TALK_RUDE",  "TALK_STORY",
                                     "ORDER_FOLLOW",  "ORDER_WAIT", "ORDER_GO"};
    constexpr int32_t commandCount = 3;
    if (!IsReadyFor(character)) return;
    const int32_t mask = RowsFor(character);
    rows.clear();
    for (int32_t i = 0; i < std::ssize(texts); ++i)
        if (mask & 2 << i) rows.push_back({i % commandCount, UiText(texts[i]), ""});
    Activate();
}

bool CommandPanel::IsConfirmed() {
    return Input().Button(PlayerAction::Attack).PressedThisFrame() ||
           Input().Button(PlayerAction::Use).PressedThisFrame();
}

// From the left over the bottom to the right, so that the face above stays free.
Vector2 CommandPanel::PlaceOf(size_t row) const {
    // A single row lies at the bottom, and the division by zero is avoided.
    const float part = rows.size() < 2 ? 0.5f : static_cast<float>(row) / static_cast<float>(rows.size() - 1);
    const float angle = std::numbers::pi_v<float> * part;
    return {-std::cos(angle), std::sin(angle)};
}

void CommandPanel::OnChoose(int32_t id) {
    // Indexed by the row's id, so the order must match the texts in OpenFor and their count must
    // stay at three.
    constexpr std::string_view words[] = {CommandWord::TalkFirst, CommandWord::TalkSecond, CommandWord::TalkThird};
    RunCommand(words[id]);
}

// Negative, so that it can't be taken for one of the item indices that the other rows use as ids.
static constexpr int32_t HolsterRow = -1;

// Pockets and magazine, in colours that warn.
static std::string DescribeRounds(const ItemDef& weapon, const PlayerPersistent& carried) {
    const ItemDef* rounds = ItemTable::FindByPickupName(weapon.ammoName);
    if (!rounds) return "";
    const auto coloured = [](int32_t count, int32_t low) {
        const Color colour = count <= 0 ? Color::Red : count <= low ? UiStyle::Accent : UiStyle::Readout;
        return fmt::format("{}{}</color>", UiBlinkClock::ColourToHex(colour), count);
    };
    const int32_t reserve = carried.inventory[rounds->index];
    if (weapon.magazineSize == 0) return coloured(reserve, 25);
    return coloured(carried.magazine[weapon.weaponSlot], 0) + " / " + coloured(reserve, 1);
}

void WeaponWheelPanel::OnActivate() {
    constexpr int32_t weapons[] = {41, 42, 43, 45, 46, 47, 48, 49, 50};
    constexpr float slowMotion = 0.25f;
    // Activate finishes a wheel that is still closing before it gets here. Otherwise the slowed
    // scale would be saved as the normal one, and time would stay slow afterwards.
    savedTimeScale = Time::TimeScale();
    Time::SetTimeScale(slowMotion);
    const PlayerPersistent& carried = Player()->Client().persistent;
    rows = {{HolsterRow, UiText("ACTION_HOLSTER"), ""}};
    for (int32_t index : weapons) {
        const ItemDef& weapon = *ItemTable::GetByIndex(index);
        if (carried.inventory[index] != 1) continue;
        // While a change of weapon is pending, no row counts as in hand, so the old weapon can be
        // chosen again.
        const bool isInHand = carried.weapon == &weapon && !carried.newWeapon;
        rows.push_back({index, WeaponNameWithKey(index, TextOf("InventoryTexts", ToUpper(weapon.displayNameKey))),
                        DescribeRounds(weapon, carried), !isInHand, weapon.ListIcon(), isInHand});
    }
}

// Runs when the fade out has ended, not when a row is chosen, so time stays slow for that short
// while.
void WeaponWheelPanel::OnDeactivate() {
    Time::SetTimeScale(savedTimeScale);
}

// If a click has already chosen a row, the panel is closing and the release does nothing, so the
// choice isn't made twice.
void WeaponWheelPanel::LetGo() {
    if (IsWaiting()) ChooseHighlighted();
}

// Clockwise, the first one at the top.
Vector2 WeaponWheelPanel::PlaceOf(size_t row) const {
    // With four rows, row 0 lies at {0, -1}, the top, and row 1 at {1, 0}, the right. The holster
    // row is there even without weapons, so the size is never 0.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(row) / static_cast<float>(rows.size());
    return {std::sin(angle), -std::cos(angle)};
}

void WeaponWheelPanel::OnChoose(int32_t id) {
    // The flag is up only for the length of the command, and must be lowered again before other
    // commands run.
    Game().choosingFromWheel = true;
    if (id == HolsterRow) RunCommand(CommandWord::Holster);
    else RunCommand(fmt::format("{} {}", CommandWord::Wield, ItemTable::GetByIndex(id)->pickupName));
    Game().choosingFromWheel = false;
}
