/*
 * Teaches the controls with one hint at a time at the left edge of the screen. Update takes the
 * first hint that applies and isn't learned, keeps it until its control is used or time runs out,
 * and pauses before the next. Draw only reads the result: `current` is an index into the table, or
 * -1 for none, and `changeTime` is the start of the fade, the pause and the time limit alike.
 */
#include "ui/hud/ControlHints.h"

#include "combat/items/ItemTable.h"
#include "engine/input/InputDevice.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "game/Services.h"
#include "input/InputManager.h"
#include "persistence/SettingsManager.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "ui/UiStyle.h"
#include "ui/UiTexts.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <string>

using engine::Time;

namespace {

enum class When { Always, Armed, Swimming };

struct Hint {
    const char* textKey;
    When when;
    std::array<PlayerAction, 4> actions;  // filled up with the last one
    const char* gamepadTextKey = nullptr; // for what sticks do: says itself what to use
};
using enum PlayerAction;
// The order is the priority: in water the swimming hint comes before walking. The index is also
// the hint's bit in `learned`.
constexpr Hint hints[] = {
    {"HINT_SWIM", When::Swimming, {Jump, Crouch, Crouch, Crouch}},
    {"HINT_WALK", When::Always, {MoveForward, StepLeft, MoveBack, StepRight}, "HINT_WALK_STICKS"},
    {"HINT_FIRE", When::Armed, {Attack, Attack, Attack, Attack}},
    {"HINT_RELOAD", When::Armed, {Reload, Reload, Reload, Reload}},
    {"HINT_JUMP", When::Always, {Jump, Jump, Jump, Jump}},
    {"HINT_CROUCH", When::Always, {Crouch, Crouch, Crouch, Crouch}},
    {"HINT_WEAPONS", When::Armed, {HudPanel, HudPanel, HudPanel, HudPanel}},
    {"HINT_JOURNAL", When::Always, {ConversationPage2, ConversationPage2, ConversationPage2, ConversationPage2}},
};
// Pause is both the shortest time a hint stays and the gap before the next one.
constexpr float FadeTime = 0.35f, Pause = 1.2f, LongestTime = 20;

bool UsesGamepad() {
    return Input().GetCurrentDevice().Kind() == engine::DeviceKind::Gamepad;
}

bool Applies(const Hint& hint, const PlayerEntity& player) {
    constexpr int32_t FirstFirearm = 43, Waist = 2;
    const ItemDef* weapon = player.Client().persistent.weapon;
    switch (hint.when) {
    case When::Always: return true;
    // No weapon, or one with an index below 43, counts as unarmed.
    case When::Armed: return weapon && weapon->index >= FirstFirearm;
    case When::Swimming: return player.liquidLevel >= Waist;
    }
    return false;
}

bool WasUsed(const Hint& hint) {
    // Stick movement has no button to ask, so the move axes are read for hints with a text of
    // their own for the gamepad.
    if (hint.gamepadTextKey && UsesGamepad()) return Input().GetMoveX() != 0 || Input().GetMoveY() != 0;
    // One of the actions is enough: stepping left alone teaches walking.
    return std::ranges::any_of(hint.actions, [](PlayerAction action) { return Input().Button(action).IsHeld(); });
}

} // namespace

void ControlHints::Update() {
    constexpr int32_t FirstUnit = 1;
    // Null unless a game is being played; the tests below rely on that being checked first.
    const PlayerEntity* player = Flow().IsPlaying() ? Flow().GetPlayer() : nullptr;
    const bool isWanted = player && !player->Client().inSequence && Flow().GetCurrentUnit() == FirstUnit &&
                          Game().GetSkill() != GameRoot::HighestSkill && !Settings().applied.general.gameplayOption;
    if (!isWanted) {
        // Not marked as learned, so a hint cut off by a sequence can come again.
        current = -1;
        return;
    }
    const float age = Time::Now() - changeTime;
    if (current >= 0) {
        // Use counts only from 1.2 seconds on: a key let go after 0.5 teaches nothing, one still
        // held at 1.2 does. An unused hint stays at 19 seconds and is marked as learned at 20.
        if (age < Pause || (!WasUsed(hints[current]) && age < LongestTime)) return;
        learned |= 1u << current;
        current = -1;
        changeTime = Time::Now();
    } else if (age > Pause) {
        for (int32_t i = 0; i < std::ssize(hints) && current < 0; ++i)
            if (!(learned >> i & 1) && Applies(hints[i], *player)) current = i;
        // If nothing applies, the time stays as it is, so the search is repeated on each update
        // and a hint comes as soon as it fits.
        if (current >= 0) changeTime = Time::Now();
    }
}

void ControlHints::Draw(engine::Painter& painter) const {
    constexpr float Height = 68;
    if (current < 0) return;
    const Hint& hint = hints[current];
    std::string text;
    if (hint.gamepadTextKey && UsesGamepad()) {
        text = UiText(hint.gamepadTextKey);
    } else {
        // Skips the repeats that fill up the array: Jump, Crouch, Crouch, Crouch gives two signs.
        // Only neighbours are compared, so equal actions must stand together.
        for (size_t i = 0; i < hint.actions.size(); ++i)
            if (i == 0 || hint.actions[i] != hint.actions[i - 1])
                text += ControlSigns(Input().Button(hint.actions[i])) + " ";
        text += " " + UiText(hint.textKey);
    }
    // Half visible after 0.175 seconds and full from 0.35 on; there is no fading out.
    const float alpha = Mathf::Clamp01((Time::Now() - changeTime) / FadeTime);
    const engine::Painter::Layer fading(painter, alpha);
    const engine::TextStyle style = UiStyle::OverGame(UiStyle::Text, Color::White);
    // As wide as the text plus 160; the text begins at 48, which leaves 112 behind it.
    const engine::Rect place{0, painter.Canvas().height * 0.3f, painter.Measure(text, style).x + 160, Height};
    painter.Fill(place, {0, 0, 0, 0.62f}, {0, 0, 0, 0.2f});
    painter.Fill({0, place.y, 6, Height}, UiStyle::Accent);
    painter.Draw(text, {UiStyle::Margin, place.y, place.width, Height}, style);
}
