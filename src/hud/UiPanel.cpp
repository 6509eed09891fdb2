#include "hud/UiPanel.h"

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
#include "input/InputManager.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/StoryScripts.h"
#include "world/EntityPairTable.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <limits>
#include <numbers>

using engine::InputSystem;
using engine::Time;

void UiPanel::Activate() {
    if (state == State::Opening || state == State::Open) return;
    Deactivate(); // it may still be closing
    OnActivate();
    state = State::Opening;
    openness = 0;
    highlightedId = NothingHighlighted;
    pointer = {};
}

void UiPanel::Close() {
    if (state == State::Opening || state == State::Open) state = State::Closing;
}

void UiPanel::Deactivate() {
    if (state == State::Closed) return;
    state = State::Closed;
    OnDeactivate();
}

void UiPanel::Choose(int32_t id) {
    Close();
    if (id != NothingHighlighted) OnChoose(id);
}

void UiPanel::Update() {
    constexpr float fadeSpeed = 4.5f, mouseWeight = 0.1f, leastPush = 0.2f;
    if (state == State::Closed) return;
    const float change = fadeSpeed * Time::UnscaledDeltaTime();
    openness = Mathf::Clamp01(openness + (state == State::Closing ? -change : change));
    if (state == State::Closing) return openness > 0 ? void() : Deactivate();
    if (openness >= 1) state = State::Open;

    const Vector2 push = Vector2{Input().GetLookX(), Input().GetLookY()} + InputSystem::MouseMovement() * mouseWeight;
    if (Length(push) > leastPush) Steer({push.x, -push.y});
    const bool isClicked = InputSystem::Mouse().Find("left")->WasPressedThisFrame();
    if (isClicked || Input().Button(PlayerAction::AltAttack).PressedThisFrame() || IsConfirmed()) Choose(highlightedId);
}

// Rows stand clockwise, the first one at the top. The ring's radius is 1 here.
Vector2 UiPanel::PlaceOf(size_t row) const {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(row) / static_cast<float>(rows.size());
    return {std::sin(angle), -std::cos(angle)};
}

void UiPanel::Steer(Vector2 direction) {
    pointer = ClampLength(pointer + Normalized(direction), 1);
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < rows.size(); ++i) {
        const float distance = Distance(pointer, PlaceOf(i));
        if (!rows[i].isInteractable || distance >= nearest) continue;
        nearest = distance;
        highlightedId = rows[i].id;
    }
}

void UiPanel::Draw(engine::Painter& painter) const {
    constexpr float corner = 10, iconSize = 170; // with the room around the weapon
    if (state == State::Closed) return;
    painter.Fill(painter.Canvas(), {0, 0, 0, 0.4f * openness});
    const Vector2 centre = painter.Canvas().Centre();
    engine::Painter::Layer layer(painter, openness, centre, openness);
    const bool hasIcons = std::ranges::any_of(rows, [](const Row& row) { return row.icon != 0; });
    const Vector2 ring = hasIcons ? Vector2{470, Mathf::Min(330, centre.y - 90)} : Vector2{330, 150};
    for (size_t i = 0; i < rows.size(); ++i) {
        const Row& row = rows[i];
        const bool isHighlighted = row.id == highlightedId;
        const Vector2 place = PlaceOf(i);
        const engine::Rect plate =
            engine::Rect::Around(centre + Vector2{place.x * ring.x, place.y * ring.y}, 290, hasIcons ? 132 : 72)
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
        if (const engine::Sprite* icon = row.icon ? HudWidgets().sprites.Get(row.icon, true) : nullptr)
            painter.Draw(*icon, engine::Rect::Around({plate.Centre().x, plate.y + 38}, iconSize, iconSize),
                         {1, 1, 1, row.isInteractable || row.isInHand ? 1 : 0.4f});
        draw(row.text, row.icon ? plate.Part(0, 0.5f, 1, 0.75f) : plate, UiStyle::SmallText, colour);
        draw(row.detail, plate.Part(0, 0.74f, 1, 0.96f), UiStyle::SmallText, UiStyle::Plain);
    }
    if (highlightedId == NothingHighlighted && !hasIcons)
        painter.Draw(UiText(Input().UsesGamepad() ? "CHOOSE_BY_STICK" : "CHOOSE_BY_MOUSE"),
                     engine::Rect::Around(centre, 500, 40),
                     UiStyle::OverGame(UiStyle::Text, Color::White, engine::TextAlign::Centre));
}

static void RunCommand(std::string_view line) {
    UserCommand command;
    Commands().Execute(*LocalPlayer(), command, line);
}

int32_t CommandPanel::GetRowMask(Entity& character) {
    constexpr int32_t strangers = 6, followers = 112, storyFollowers = 120;
    const ActorRelation* relation = Pairs().FindRelation(character, *Player());
    if (!relation || !(relation->flags & RelationFlag::FollowsPlayer)) return strangers;
    return Story().TakesDoorOrders(*Player(), character) ? storyFollowers : followers;
}

void CommandPanel::ShowRowsByMask(int32_t mask) {
    // The last three rows are the same three commands as orders to a companion.
    constexpr const char* texts[] = {"TALK_FRIENDLY", "TALK_RUDE",  "TALK_STORY",
                                     "ORDER_FOLLOW",  "ORDER_WAIT", "ORDER_GO"};
    constexpr int32_t commandCount = 3;
    if (Level().talkReadyTime > Level().levelTime) return;
    rows.clear();
    for (int32_t i = 0; i < std::ssize(texts); ++i)
        if (mask & 2 << i) rows.push_back({i % commandCount, UiText(texts[i]), ""});
    Activate();
}

bool CommandPanel::IsConfirmed() {
    if (Input().Button(PlayerAction::Attack).PressedThisFrame()) return fireLatch = true;
    return Input().Button(PlayerAction::Use).PressedThisFrame();
}

void CommandPanel::OnChoose(int32_t id) {
    constexpr std::string_view words[] = {CommandWord::TalkFirst, CommandWord::TalkSecond, CommandWord::TalkThird};
    RunCommand(words[id]);
}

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
    savedTimeScale = Time::TimeScale();
    Time::SetTimeScale(slowMotion);
    const PlayerPersistent& carried = Player()->Client().persistent;
    rows = {{HolsterRow, UiText("ACTION_HOLSTER"), ""}};
    for (int32_t index : weapons) {
        const ItemDef& weapon = *ItemTable::GetByIndex(index);
        if (carried.inventory[index] != 1) continue;
        const bool isInHand = carried.weapon == &weapon && !carried.newWeapon;
        rows.push_back({index, TextOf("InventoryTexts", ToUpper(weapon.displayNameKey)),
                        DescribeRounds(weapon, carried), !isInHand, weapon.ListIcon(), isInHand});
    }
}

void WeaponWheelPanel::OnDeactivate() {
    Time::SetTimeScale(savedTimeScale);
}

void WeaponWheelPanel::ChooseHighlighted() {
    if (state == State::Opening || state == State::Open) Choose(highlightedId);
}

void WeaponWheelPanel::OnChoose(int32_t id) {
    choosingFromWheel = true;
    if (id == HolsterRow) RunCommand(CommandWord::Holster);
    else RunCommand(fmt::format("{} {}", CommandWord::Wield, ItemTable::GetByIndex(id)->pickupName));
    choosingFromWheel = false;
}
