#pragma once

#include "engine/input/WrittenInput.h"
#include "foundation/Vector.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

class Character;
class PlayersHands;
struct ItemDef;

// A gamepad for the scripted player: written events of its sticks and buttons do what keys, mouse and command lines do
// otherwise, in the time that thumbs take. What a person sees on the screen he may know: his weapons, who listens,
// which row of the menu is lit.
class PlayersGamepad {
public:
    explicit PlayersGamepad(PlayersHands& hands) : hands(hands) {}

    // What that key does.
    void Hold(std::string_view key, bool isDown);
    // He fires only at what he looks at.
    void HoldTrigger(bool isDown) { fires = isDown; }
    // From now on he turns there.
    void Look(Vector2 angles) { gaze = angles; }
    void FinishTurn();
    // False when no button does it, as with what is only for trials.
    bool Order(std::string_view line);
    // The screen says that a button talks to that person.
    static bool IsAskedToTalkTo(const Character& person);
    // By the cross, and by the menu.
    bool Save(std::string_view name);
    bool Load(std::string_view name);

    // For the next frame.
    engine::WrittenInput Write();

private:
    void Push(std::string_view control, float value);
    void Lean(std::string_view stick, Vector2 way);
    void Press(std::string_view button);
    void Choose(Vector2 way);
    void AwaitPanels();

    void Use();
    void Talk(std::string_view word);
    void TakeInHand(const ItemDef& weapon);
    Vector2 WayToWalk() const;
    Vector2 WayToTurn();
    bool LooksThere() const;
    void Crouch();

    PlayersHands& hands;
    std::string events;
    std::map<std::string, float, std::less<>> controls; // as they are pushed by now
    std::set<std::string_view> steps;                   // of the keys that walk
    std::optional<Vector2> gaze;                        // where he turns to: pitch and yaw
    bool crouches = false, fires = false;
};
