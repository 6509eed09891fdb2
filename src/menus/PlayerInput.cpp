/*
 * Turns buttons, sticks and mouse into one command and runs the player by it. BuildUserCommand
 * first lets the Read methods fill the command and lookDelta, then Turn applies the look and the
 * running speed, and RunCommands repeats the command for each step of the frame. The command
 * outlives the frame, so that a tap isn't lost when no step was due. Actions that aren't part of
 * movement go out at once as command words. The save keys are read apart from all this, by
 * ReadSaveKeys.
 */
#include "menus/PlayerInput.h"

#include "assets/settings/ControlSettings.h"
#include "assets/settings/FightSettings.h"
#include "assets/settings/GeneralSettings.h"
#include "combat/items/ItemTable.h"
#include "engine/input/InputSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/LiquidLevel.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "hud/HudController.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "menus/UiRoot.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <set>

// While running, Turn doubles it to 400.
static constexpr int16_t MoveSpeed = 200;

static bool Pressed(PlayerAction action) {
    return Input().Button(action).PressedThisFrame();
}
static bool Held(PlayerAction action) {
    return Input().Button(action).IsHeld();
}
// A notch of the wheel is let go in the frame of its press.
static bool HeldOrPressed(PlayerAction action) {
    return Held(action) || Pressed(action);
}
// As the player wants it: each press changes the state, or the state lasts as long as the press.
static void UpdateToggleOrHold(bool& state, bool toggles, PlayerAction action) {
    // Holding overwrites the state in every frame, while toggling leaves it alone between presses.
    if (!toggles) state = Held(action);
    else if (Pressed(action)) state = !state;
}

void PlayerInput::BuildUserCommand(PlayerEntity& player, float seconds, int steps) {
    // ReadLook adds to it and is skipped under a menu, where the last turn would otherwise be
    // applied again.
    lookDelta = {};
    if (!Ui().IsMenuOpen() && !Hud().inventoryScreen.IsOpen()) {
        ReadActionButtons(player);
        ReadMovement(player);
        ReadUseAndTalk(player);
        ReadLook(player, seconds);
    }

    const bool isAlive = player.IsAlive();
    if (isAlive && player.Record().viewState.moveState.moveType != PlayerMoveType::Frozen) {
        Turn(player);
    } else {
        // A frame can pass without a step, so the press waits for the next one.
        if (!isAlive && (Pressed(PlayerAction::Attack) || Pressed(PlayerAction::Use) || Pressed(PlayerAction::Jump)))
            Game().reloadRequested = true;
        // The key that has skipped a film is still held when he can move again, or that would count as a new press.
        command = {.angles = command.angles, .upMove = isAlive ? command.upMove : int16_t{0}};
    }
    RunCommands(player, steps);
    // Without a step in this frame, what was tapped waits for the next.
    const bool waits = steps == 0;
    // Fields not named here, such as forwardMove, go back to their defaults and are read afresh in
    // the next frame. A waiting jump is set back to MoveSpeed because Turn may have doubled it
    // already: kept at 400, it would become 800 in the next frame.
    command = {.buttons = waits ? command.buttons : uint8_t{0},
               .angles = command.angles,
               .upMove = waits && command.upMove > 0 ? MoveSpeed : int16_t{0}};
}

void PlayerInput::Turn(PlayerEntity& player) {
    PlayerRecord& record = player.Record();
    // Brings each angle into the range from -180 up to, but not including, 180: 270 becomes -90,
    // and -200 becomes 160. It has to come before the clamp below, which would make 90 of 270 and
    // so turn the wrong way.
    for (int axis = 0; axis < 3; ++axis)
        lookDelta[axis] -= 360 * std::floor((lookDelta[axis] + 180) / 360);
    lookDelta.x = std::clamp(lookDelta.x, -90.0f, 90.0f);
    // Both sets of angles take the same turn, so any offset between them stays, apart from the
    // limit on x. The turn is subtracted: looking up or to the right lowers the angle.
    for (Vector3* angles : {&record.lookAngles, &record.viewState.viewAngles}) {
        *angles -= lookDelta;
        angles->x = std::clamp(angles->x, -89.0f, 89.0f);
    }
    command.angles = record.lookAngles;
    // Doubles once for the frame and not once per step, as all steps share this command. It must
    // come after reading, which sets the plain speeds.
    if (!Game().runActive) return;
    command.forwardMove *= 2;
    command.sideMove *= 2;
    command.upMove *= 2;
}

void PlayerInput::RunCommands(PlayerEntity& player, int count) {
    // Every step lasts equally long; a slow frame runs more of them, not longer ones.
    command.duration = StepSeconds;
    // Through an exit the rest of the frame's time belongs to neither map.
    for (; count > 0 && IsPlaying(); --count)
        player.RunCommand(command);
}

void PlayerInput::SendOnPress(PlayerAction action, PlayerEntity& player, std::string_view line) {
    if (Pressed(action)) Commands().Execute(player, command, line);
}

void PlayerInput::ReadActionButtons(PlayerEntity& player) {
    if (Hud().IsPanelShown()) return;

    // Added with |=, so that a tap still waiting from a frame without a step isn't wiped out.
    if (HeldOrPressed(PlayerAction::Attack)) command.buttons |= UserButton::Attack;

    SendOnPress(PlayerAction::Holster, player, CommandWord::Holster);
    // Built at the first call and kept from then on. The set holds each key once, so a key shared
    // by several weapons counts as one press.
    static const std::set<PlayerAction> weaponKeys = ItemTable::WeaponKeys();
    for (PlayerAction key : weaponKeys)
        if (Pressed(key)) Commands().PressWeaponKey(player, key);
    SendOnPress(PlayerAction::Reload, player, CommandWord::Reload);
    SendOnPress(PlayerAction::NextWeapon, player, CommandWord::NextWeapon);
    SendOnPress(PlayerAction::PreviousWeapon, player, CommandWord::PreviousWeapon);
}

void PlayerInput::ReadMovement(PlayerEntity& player) {
    // In a shop nothing below is read, neither the sticks nor jumping, crouching and running.
    if (Level().isShop) return ReadSteps(player);

    constexpr std::pair<PlayerAction, std::string_view> moveKeys[] = {
        {PlayerAction::MoveForward, CommandWord::MoveForward},
        {PlayerAction::MoveBack, CommandWord::MoveBack},
        {PlayerAction::StepLeft, CommandWord::MoveLeft},
        {PlayerAction::StepRight, CommandWord::MoveRight},
    };
    const float stickX = Input().Axis(PlayerAction::MoveX), stickY = Input().Axis(PlayerAction::MoveY);
    // The stick of a gamepad that lies there unused may not rest in its middle.
    const bool usesKeys = std::ranges::any_of(moveKeys, [](const auto& key) { return Held(key.first); });
    // Half a push of the stick gives 100. One held key is enough to shut the stick out altogether,
    // so the two never add up.
    if (!usesKeys && (stickX != 0 || stickY != 0)) {
        command.forwardMove = static_cast<int16_t>(MoveSpeed * stickY);
        command.sideMove = static_cast<int16_t>(MoveSpeed * stickX);
    } else {
        for (auto [action, word] : moveKeys)
            if (Held(action)) Commands().Execute(player, command, word);
    }

    const GeneralSettings& settings = GeneralOptions();
    GameState& game = Game();
    if (HeldOrPressed(PlayerAction::Jump) && !Hud().talkPanel.IsShown()) command.upMove = MoveSpeed;
    UpdateToggleOrHold(game.crouchActive,
                       Input().UsesGamepad() ? settings.crouchTogglesGamepad : settings.crouchTogglesKeyboard,
                       PlayerAction::Crouch);
    // Or a crouch that stays until the next press would drown whoever swims up.
    if (Pressed(PlayerAction::Jump) && player.liquid.level >= LiquidLevel::Waist) game.crouchActive = false;
    UpdateToggleOrHold(game.runActive, settings.runToggles, PlayerAction::Run);
    // Flips the state that was just read from the key, so the key now means walking. With toggling
    // the state carries over between frames, and this would flip it back and forth in each of
    // them.
    if (!settings.runToggles && settings.alwaysRun) game.runActive = !game.runActive;
    // Stands last so that crouching wins over a jump, be it from this frame or one still waiting.
    if (game.crouchActive) command.upMove = -MoveSpeed;
}

// In a shop the directions go through what is offered: the keys that walk elsewhere, and whatever does so in menus.
void PlayerInput::ReadSteps(PlayerEntity& player) {
    const engine::UiInput steps = shopSteps.Read(1);
    // A key may count both as a menu step and as a walking key; joined by an or, they send the
    // word once.
    const auto send = [&](bool isMeant, PlayerAction key, std::string_view word) {
        if (isMeant || Pressed(key)) Commands().Execute(player, command, word);
    };
    send(steps.moveY < 0, PlayerAction::MoveForward, CommandWord::MoveForward);
    send(steps.moveY > 0, PlayerAction::MoveBack, CommandWord::MoveBack);
    send(steps.moveX < 0, PlayerAction::StepLeft, CommandWord::MoveLeft);
    send(steps.moveX > 0, PlayerAction::StepRight, CommandWord::MoveRight);
}

void PlayerInput::ReadUseAndTalk(PlayerEntity& player) {
    if (HeldOrPressed(PlayerAction::Use)) ReadUse(player);
    if (Level().isShop) {
        // The attack key buys or uses here in addition to setting its button in ReadActionButtons.
        if (Pressed(PlayerAction::Attack) || Pressed(PlayerAction::Confirm))
            Commands().Execute(player, command, CommandWord::UseItem);
        if (Input().Button(UiAction::Back).PressedThisFrame())
            Commands().Execute(player, command, CommandWord::LeaveShop);
    }
    constexpr std::pair<PlayerAction, std::string_view> talkKeys[] = {
        {PlayerAction::TalkFirst, CommandWord::TalkFirst},
        {PlayerAction::TalkSecond, CommandWord::TalkSecond},
        {PlayerAction::TalkThird, CommandWord::TalkThird}};
    for (auto [action, word] : talkKeys) {
        if (!Pressed(action)) continue;
        Hud().talkPanel.Close(); // he has chosen without it
        Commands().Execute(player, command, word);
    }
    if (Pressed(PlayerAction::Lamp)) Commands().ToggleLamp(player);
}

void PlayerInput::ReadUse(PlayerEntity& player) {
    TalkPanel& panel = Hud().talkPanel;
    Character* character = Game().lookedAtCharacter;
    // With nobody looked at, the key closes an open panel or else acts on the world. The word goes
    // out on the press alone, while the button stays set for as long as the key is held.
    if (!character) {
        if (panel.IsShown()) return panel.Close();
        SendOnPress(PlayerAction::Use, player, CommandWord::Interact);
        command.buttons |= UserButton::Use;
        return;
    }
    // This is also called while the key is merely held. Without the test for a new press, the
    // panel would open and close in alternate frames.
    if (!Pressed(PlayerAction::Use) || FightOptions().classicRules) return;
    if (panel.IsShown()) return panel.Close(); // this very press may have closed it already
    panel.OpenFor(*character);
    KeepFacing(*character, player);
}

void PlayerInput::ReadLook(const PlayerEntity& player, float seconds) {
    // Leaving here also skips gamepadLook, whose time at the rim stands still meanwhile.
    if (Hud().IsPanelShown()) {
        lookDelta = {};
        return;
    }
    // Degrees for each unit of mouse movement at a sensitivity of 1: 10 units turn by 2. Unlike
    // the stick it isn't multiplied by seconds, as the mouse reports a distance and not a speed.
    constexpr float mouseScale = 0.2f;
    const ControlSettings& settings = ControlOptions();
    const float sign = settings.invertLook ? -1 : 1;
    Vector2 look = gamepadLook.Turn(player, seconds);
    if (settings.mouseLook)
        look = look + engine::InputSystem::MouseMovement() * (mouseScale * settings.mouseSensitivity);
    // The axes cross over: look.y is the turn up, which is a turn about x. Only this one follows
    // invertLook.
    lookDelta.x += look.y * sign;
    lookDelta.y += look.x;
}

// With the cross of a gamepad he means one of the things before him.
static bool MeansSaves() {
    return !Input().UsesGamepad() || !(Level().isShop || Hud().IsPanelShown() || Hud().inventoryScreen.IsOpen());
}

static void QuickSave(const PlayerEntity& player) {
    // Only the first reason that applies is shown, and the game is saved if none does.
    if (IsFilmRunning()) Hud().ShowSaved("NOT_SAVED_FILM");
    else if (player.deathState != DeathState::Alive) Hud().ShowSaved("NOT_SAVED_DEAD");
    else if (player.IsAboutToDie()) Hud().ShowSaved("NOT_SAVED_DYING");
    else Flow().SaveToSlot(SaveNames::Quick, [] { Hud().ShowSaved("GAME_SAVED"); });
}

void PlayerInput::ReadSaveKeys() {
    if (Ui().IsMenuOpen() || !MeansSaves()) return;
    // With the inventory open, saving stays possible but loading doesn't. During a film, a load is
    // passed over without a word, while a save shows why it was refused.
    const bool isReading = Hud().inventoryScreen.IsOpen();
    if (Pressed(PlayerAction::QuickSave)) QuickSave(*LocalPlayer());
    if (Pressed(PlayerAction::QuickLoad) && !isReading && !IsFilmRunning()) Flow().LoadFromSlot(SaveNames::Quick);
}
