/*
 * Shows one hint at a time, with the controls of the device in use written into it, and remembers
 * which hints the player has followed. `Show` fills in the text and settles which action counts as
 * following it; `Update` waits for that action, then notes the key as learned and ends the text.
 * From then on `Show` ignores that key.
 */
#include "hud/elements/ControlHint.h"

#include "engine/ui/Painter.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"

#include <algorithm>

void ControlHint::Update() {
    // A hint that asks for no action can't be learned; it just runs out.
    if (!IsShown() || !asked || !Input().Button(*asked).PressedThisFrame()) return;
    learned.push_back(shownKey);
    text.End();
}

void ControlHint::Show(std::string_view key) {
    if (std::ranges::find(learned, key) != learned.end()) return;
    const bool usesGamepad = Input().UsesGamepad();
    struct Placeholder {
        std::string_view name;
        PlayerAction action;
        bool isAsked = true; // who walks one way can walk the others too
    };
    // On a gamepad, pipe and pistol both stand for the button that goes through the weapons.
    const Placeholder placeholders[] = {{"{forward}", PlayerAction::MoveForward},
                                        {"{left}", PlayerAction::StepLeft, false},
                                        {"{back}", PlayerAction::MoveBack, false},
                                        {"{right}", PlayerAction::StepRight, false},
                                        {"{walk}", PlayerAction::Run},
                                        {"{jump}", PlayerAction::Jump},
                                        {"{crouch}", PlayerAction::Crouch},
                                        {"{use}", PlayerAction::Use},
                                        {"{pipe}", usesGamepad ? PlayerAction::NextWeapon : PlayerAction::Weapon1},
                                        {"{pistol}", usesGamepad ? PlayerAction::NextWeapon : PlayerAction::Weapon2},
                                        {"{shoot}", PlayerAction::Attack},
                                        {"{talk}", PlayerAction::TalkFirst},
                                        {"{insult}", PlayerAction::TalkSecond},
                                        {"{holster}", PlayerAction::Holster},
                                        {"{journal}", PlayerAction::ConversationPage2},
                                        {"{save}", PlayerAction::QuickSave}};
    std::string hint = UiText(usesGamepad && key == "HINT_MOVE" ? "HINT_MOVE_GAMEPAD" : key);
    asked.reset();
    // The key as it was passed, not its gamepad variant, so that a hint learned on one device is
    // learned for the other.
    shownKey = key;
    size_t last = 0;
    // The action named last in the text is the one to wait for, whatever the order of the table:
    // in `{jump}, then {use}` it is `{use}`. This must come before the replacement below, which
    // removes the names.
    for (const Placeholder& place : placeholders)
        if (const size_t at = hint.find(place.name); place.isAsked && at != hint.npos && at >= last) {
            last = at;
            asked = place.action;
        }
    for (const Placeholder& place : placeholders)
        if (const size_t at = hint.find(place.name); at != hint.npos)
            hint.replace(at, place.name.size(), ControlSigns(Input().Button(place.action)));
    // The same text still on the screen skips the fade-in, so a repeated call doesn't make it
    // flicker. After a change of controls the text differs and fades in anew.
    const bool isShown = hint == text.Text() && text.Alpha() > 0;
    text.Show(hint, isShown ? 0 : 0.3f, 4.2f, 0.7f);
}

void ControlHint::Draw(engine::Painter& painter) const {
    constexpr float height = 72, ending = 90; // where the plate fades out at both sides
    constexpr Color dark{0, 0, 0, 0.6f}, clear{0, 0, 0, 0};
    if (text.Alpha() <= 0) return;
    const engine::Painter::Layer fading(painter, text.Alpha());
    const engine::TextStyle style = UiStyle::OverGame(UiStyle::Text, Color::White, engine::TextAlign::Centre);
    const engine::Rect canvas = painter.Canvas();
    // Leaves 20 units free on either side of the centred text.
    const float width = painter.Measure(text.Text(), style).x + 40;
    const engine::Rect plate = engine::Rect::Around({canvas.Centre().x, canvas.height * 0.67f}, width, height);
    painter.Fill({plate.x - ending, plate.y, ending, height}, clear, dark);
    painter.Fill(plate, dark);
    painter.Fill({plate.Right(), plate.y, ending, height}, dark, clear);
    painter.Draw(text.Text(), plate, style);
}
