/*
 * Plays by a gamepad: turns held keys, a wanted direction of sight and orders into lines of
 * written input. Changes of buttons and sticks go through `Push`, which remembers the last value
 * of each control, and `Write` hands over the gathered lines once and empties the store. Held keys
 * and the gaze are applied anew whenever `Write` runs, while orders press buttons over several
 * frames and wait by `hands` in between. While a panel is shown, `Write` leaves the right stick
 * alone, for an order to choose with it.
 */
#include "support/player/PlayersGamepad.h"

#include "assets/DataFolderFiles.h"
#include "combat/items/ItemTable.h"
#include "engine/input/InputAction.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/LiquidLevel.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "game/SaveNames.h"
#include "game/saves/SaveFiles.h"
#include "hud/HudController.h"
#include "hud/UiTexts.h"
#include "menus/UiRoot.h"
#include "menus/widgets/MenuPage.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/PlayersHands.h"
#include "world/CharacterRelations.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <iterator>
#include <numbers>
#include <utility>

#include <fmt/format.h>

// In seconds.
static constexpr float ShortPress = 0.05f;

// The dead press nothing, or they'd go on from their last save by themselves.
static bool IsDead() {
    return IsPlaying() && !PlayersBody().IsAlive();
}

engine::WrittenInput PlayersGamepad::Write() {
    const bool isFree = IsInPlay() && !IsDead() && !Level().isShop && !Ui().IsMenuOpen();
    Lean("leftStick", isFree ? WayToWalk() : Vector2{});
    if (!Hud().IsPanelShown()) {
        Lean("rightStick", isFree ? WayToTurn() : Vector2{});
        Push("rightTrigger", isFree && fires && LooksThere() ? 1 : 0);
        if (isFree) Crouch();
    }
    return engine::WrittenInput::Parse(std::exchange(events, {}));
}

void PlayersGamepad::Push(std::string_view control, float value) {
    float& now = controls[std::string(control)];
    // Only a change makes a line, so a second press needs a release in between. A control that
    // wasn't used before counts as 0.
    if (std::exchange(now, value) == value) return;
    events += fmt::format("{} gamepad/{} {}\n", engine::Time::FrameCount() + 1, control, value);
}

// So far beyond the dead zone.
void PlayersGamepad::Lean(std::string_view stick, Vector2 way) {
    constexpr float rest = engine::InputAction::DeadZone;
    const auto beyond = [](float part) {
        // With a dead zone of 0.2, say, a push of 0.5 becomes 0.6, and even the smallest one
        // counts.
        return part == 0 ? 0 : std::copysign(rest + (1 - rest) * std::abs(part), part);
    };
    Push(fmt::format("{}/x", stick), beyond(way.x));
    Push(fmt::format("{}/y", stick), beyond(way.y));
}

void PlayersGamepad::Press(std::string_view button) {
    Push(button, 1);
    hands.Wait(ShortPress);
    Push(button, 0);
    // The release gets a frame of its own, or it would run into another press of the same button.
    hands.NextFrame();
}

void PlayersGamepad::Hold(std::string_view key, bool isDown) {
    if (key == "space") Push("south", isDown && !IsDead() ? 1 : 0);
    else if (key == "c") crouches = isDown;
    else if (isDown) steps.insert(key);
    else steps.erase(key);
}

// Where he turns to is ahead already: he walks there before he looks there.
Vector2 PlayersGamepad::WayToWalk() const {
    const auto push = [&](const char* there, const char* back) {
        return static_cast<float>(steps.contains(there)) - static_cast<float>(steps.contains(back));
    };
    const Vector2 way = ClampLength({push("d", "a"), push("w", "s")}, 1);
    const float turn = gaze ? GameMath::DegToRad(gaze->y - PlayersBody().Record().lookAngles.y) : 0;
    // With `w` held and the gaze 90 degrees of yaw ahead, (0, 1) becomes (-1, 0), a push to the
    // left.
    return {way.x * std::cos(turn) - way.y * std::sin(turn), way.x * std::sin(turn) + way.y * std::cos(turn)};
}

// The farther he has to turn, the farther he pushes the stick.
Vector2 PlayersGamepad::WayToTurn() {
    constexpr float far = 4, near = 0.1f; // degrees
    constexpr float upAndDown = 2;        // which is slower
    if (!gaze) return {};
    const Vector3 angles = PlayersBody().Record().lookAngles;
    const Vector2 missing{std::remainder(angles.y - gaze->y, 360.0f), upAndDown * (angles.x - gaze->x)};
    const float distance = Length(missing);
    // Dropping the gaze is what tells `FinishTurn` that he is there. It also keeps the division
    // below from a distance of zero.
    if (distance < near) gaze.reset();
    // One degree away gives half a push, four or more a full one; the root keeps him from creeping
    // over the last bit.
    return gaze ? missing * (std::sqrt(std::min(distance / far, 1.0f)) / distance) : Vector2{};
}

// Nearly.
bool PlayersGamepad::LooksThere() const {
    constexpr float enough = 2; // degrees
    const Vector3 angles = PlayersBody().Record().lookAngles;
    return !gaze || Length(Vector2{angles.x - gaze->x, std::remainder(angles.y - gaze->y, 360.0f)}) < enough;
}

void PlayersGamepad::FinishTurn() {
    constexpr float patience = 2;
    // The gaze goes when `WayToTurn` finds him near enough; the two seconds are for when he
    // doesn't get there.
    for (const int end = hands.In(patience); gaze && IsInPlay() && hands.Now() < end;)
        hands.NextFrame();
}

// It stays until the next press; but whoever has dived comes up by the jump button, as he is told.
void PlayersGamepad::Crouch() {
    const bool swims = PlayersBody().liquid.level >= LiquidLevel::Waist;
    const bool mustPress = crouches != Game().crouchActive && (crouches || !swims);
    // A press switches the crouch, so the next call lets go, and the one after presses again if
    // the game still hasn't followed.
    Push("east", mustPress && controls["east"] == 0 ? 1 : 0);
}

bool PlayersGamepad::IsAskedToTalkTo(const Character& person) {
    return Game().lookedAtCharacter == &person && TalkPanel::IsReadyFor(person);
}

// True means dealt with, even if nothing was pressed; false leaves the line to the caller.
bool PlayersGamepad::Order(std::string_view line) {
    using namespace CommandWord;
    constexpr std::pair<std::string_view, std::string_view> atTraders[] = {
        {MoveForward, "dpad/up"}, {MoveBack, "dpad/down"}, {MoveLeft, "dpad/left"}, {MoveRight, "dpad/right"},
        {UseItem, "south"},       {TalkFirst, "south"},    {LeaveShop, "east"}};
    if (!IsInPlay() || IsDead()) return true; // and nobody hears him
    if (Level().isShop) {
        const auto deed = std::ranges::find(atTraders, line, &std::pair<std::string_view, std::string_view>::first);
        if (deed != std::end(atTraders)) Press(deed->second);
        return deed != std::end(atTraders);
    }
    if (line == Interact) Use();
    else if (line == Holster) Press("dpad/up");
    else if (line == TalkFirst || line == TalkSecond || line == TalkThird) Talk(line);
    else if (line.starts_with(Wield)) TakeInHand(*ItemTable::Find(line.substr(Wield.size() + 1)));
    else if (line != Reload) return false;
    else if (!Commands().Usable() && !Game().lookedAtCharacter) Press("west"); // or he'd use that
    return true;
}

// Whoever stands in the way isn't meant.
void PlayersGamepad::Use() {
    // The button acts on what he looks at, so the turn must be over first.
    FinishTurn();
    Press("west");
    if (Hud().talkPanel.IsShown()) Press("east");
    AwaitPanels();
}

// By the ring of answers. Kind words are on its left, rude ones on its right; companions have an order in between.
void PlayersGamepad::Talk(std::string_view word) {
    FinishTurn();
    const Character* listener = Game().lookedAtCharacter;
    const bool isCompanion = listener && IsCompanion(*listener);
    Press("west");
    if (!Hud().talkPanel.IsShown()) return;
    // For somebody who is no companion there is no order in the middle, so the second word goes to
    // the right like the third.
    if (word == CommandWord::TalkFirst) Choose({-1, 0});
    else if (word == CommandWord::TalkSecond && isCompanion) Choose({0, -1});
    else Choose({1, 0});
    Press("south");
    AwaitPanels();
}

// By the wheel, clockwise from the top, where he puts away what he has.
void PlayersGamepad::TakeInHand(const ItemDef& weapon) {
    const PlayerBelongings& carried = PlayersBody().Record().carried;
    if (!carried.Has(weapon.index) || (carried.weapon == &weapon && !carried.requestedWeapon)) return;
    int place = 0, places = 1;
    for (const ItemDef& item : ItemTable::items) {
        if (!item.IsWeapon() || !carried.Has(item.index)) continue;
        if (&item == &weapon) place = places;
        ++places;
    }
    // Place 0 is the top. The second of three weapons has place 2 of 4, half a turn, so the stick
    // points straight down.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(place) / static_cast<float>(places);
    Push("leftShoulder", 1);
    hands.Wait(ShortPress);
    Choose({std::sin(angle), std::cos(angle)});
    // The shoulder button keeps the wheel open, so he lets go of it only after the choice.
    Push("leftShoulder", 0);
    AwaitPanels();
}

void PlayersGamepad::Choose(Vector2 way) {
    Lean("rightStick", way);
    hands.Wait(ShortPress);
    Lean("rightStick", {});
}

// While they fade he neither shoots nor looks around.
void PlayersGamepad::AwaitPanels() {
    // At least one frame passes before the first look at the panel, so the release just pushed
    // gets through.
    do
        hands.NextFrame();
    while (IsInPlay() && Hud().IsPanelShown());
}

// There is one quick save, of which he keeps copies.
static void CopySave(std::string_view from, std::string_view to) {
    const std::string folder = fmt::format("{}/slot{}", DataFolder().GetSaveFolder(), Game().saveSlot);
    // For `copy_file` it is an error to copy a file onto itself.
    if (from == to) return;
    for (const char* ending : {".save", ".json"})
        std::filesystem::copy_file(fmt::format("{}/{}{}", folder, from, ending),
                                   fmt::format("{}/{}{}", folder, to, ending),
                                   std::filesystem::copy_options::overwrite_existing);
}

bool PlayersGamepad::Save(std::string_view name) {
    Press("dpad/down");
    SaveFiles::WaitUntilWritten();
    hands.Wait(ShortPress);
    const bool isSaved = Hud().GetSavedText() == UiText("GAME_SAVED");
    // Without the notice the quick save may be an older one, which mustn't get this name.
    if (isSaved) CopySave(SaveNames::Quick, name);
    return isSaved;
}

bool PlayersGamepad::Load(std::string_view name) {
    constexpr float patience = 60;
    for (const int end = hands.In(patience); !IsPlaying() && hands.Now() < end;)
        hands.NextFrame(); // between two maps there is no menu
    // The row pressed below loads the quick save, so the wanted one must lie there by then.
    CopySave(name, SaveNames::Quick);
    Press("start");
    MenuPage* menu = Ui().GetOpenPage();
    if (!menu) return false;
    const engine::Control* loads = menu->Rows()[1].control.get(); // below the row that saves
    // Gives up after one press more than there are rows, in case the selection doesn't get there.
    for (size_t steps = 0; menu->GetSelection().Selected() != loads; ++steps) {
        if (steps > menu->Rows().size()) return false;
        Press("dpad/down");
    }
    Press("south");
    // True means that play has stopped, not yet that the saved game runs.
    return !IsPlaying();
}
