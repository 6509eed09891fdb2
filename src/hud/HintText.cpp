/*
 * Builds the text of a hint for the device in use. It fetches the text, cuts or joins it at the
 * mark for later parts, fills in the advice to draw a weapon, and last replaces control words with
 * the signs of their buttons. That order matters: the advice is itself a text, and control words
 * it brings along are replaced with the rest.
 */
#include "hud/HintText.h"

#include "assets/settings/GeneralSettings.h"
#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"

#include <algorithm>
#include <fmt/format.h>
#include <iterator>

// The words are what the hint texts write in braces, so a word changed here must change in the
// texts too. The word walk stands for the Run action.
static constexpr struct Control {
    std::string_view word;
    PlayerAction action;
} Controls[] = {{"forward", PlayerAction::MoveForward},
                {"left", PlayerAction::StepLeft},
                {"back", PlayerAction::MoveBack},
                {"right", PlayerAction::StepRight},
                {"walk", PlayerAction::Run},
                {"jump", PlayerAction::Jump},
                {"crouch", PlayerAction::Crouch},
                {"use", PlayerAction::Use},
                {"pipe", PlayerAction::Weapon1},
                {"pistol", PlayerAction::Weapon2},
                {"shoot", PlayerAction::Attack},
                {"talk", PlayerAction::TalkFirst},
                {"insult", PlayerAction::TalkSecond},
                {"order", PlayerAction::TalkThird},
                {"holster", PlayerAction::Holster},
                {"journal", PlayerAction::Journal},
                {"save", PlayerAction::QuickSave},
                {"style", PlayerAction::SwitchVisualStyle}};

// Expects the word without its braces: jump is found, {jump} isn't.
std::optional<PlayerAction> ActionOfWord(std::string_view word) {
    const auto* control = std::ranges::find(Controls, word, &Control::word);
    return control == std::end(Controls) ? std::nullopt : std::optional(control->action);
}

// A gamepad has no button for a single weapon.
static PlayerAction ActionOnDevice(PlayerAction action) {
    const bool isWeapon = action == PlayerAction::Weapon1 || action == PlayerAction::Weapon2;
    return isWeapon && Input().UsesGamepad() ? PlayerAction::NextWeapon : action;
}

// Whoever has the weapon in hand needn't read how to draw it.
static void TellToDraw(std::string& text, PlayerAction key, std::string_view place, std::string_view words) {
    // Without a player there is no weapon in hand, and the advice is given.
    const ItemDef* weapon = Player() ? Player()->Record().carried.weapon : nullptr;
    ReplaceAll(text, place, weapon && weapon->key == key ? "" : UiText(words));
}

std::string HintText(std::string_view key, bool tellsAll) {
    constexpr std::string_view more = "{more}";
    std::string text = UiTextForDevice(key);
    // Without the mark, find answers npos and substr keeps the whole text. With it,
    // "Run{more}Jump" becomes "Run" here, or "Run. Jump" when all is told.
    if (!tellsAll) text = text.substr(0, text.find(more));
    ReplaceAll(text, more, ". ");
    TellToDraw(text, PlayerAction::Weapon1, "{draw_pipe}", "DRAW_PIPE");
    TellToDraw(text, PlayerAction::Weapon2, "{draw_pistol}", "DRAW_PISTOL");
    // Must come before the loop, which would put a sign in the place of {walk}. The two spaces are
    // part of what is searched for, so no gap stays behind.
    if (!GeneralOptions().alwaysRun) ReplaceAll(text, "{walk}  ", ""); // he walks anyway, and that key lets him run
    // Doubled braces stand for plain ones in the format, so jump gives {jump}. Looking for the
    // place first means that buttons are asked for only when the text names them.
    for (const Control& control : Controls)
        if (const std::string place = fmt::format("{{{}}}", control.word); text.find(place) != text.npos)
            ReplaceAll(text, place, ControlSigns(Input().Button(ActionOnDevice(control.action))));
    return text;
}
