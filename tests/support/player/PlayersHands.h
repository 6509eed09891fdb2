#pragma once

#include "foundation/Vector.h"
#include "support/player/PlayersGamepad.h"

#include <cstdint>
#include <optional>
#include <random>
#include <string_view>

class Character;
class ShippedGame;

// The keys and the mouse of the scripted player, or his gamepad, and the time that passes meanwhile.
class PlayersHands {
public:
    PlayersHands(ShippedGame& game, uint32_t seed) : random(seed), game(game) {}

    static constexpr int FramesPerSecond = 60;

    std::mt19937 random;         // for all that he does by chance
    bool isInvulnerable = false; // for whom only the way matters

    // Counted in frames.
    int Now() const { return frame; }
    int In(float seconds) const { return frame + static_cast<int>(seconds * FramesPerSecond); }
    void NextFrame();
    void Wait(float seconds);

    // A command line, such as "wield pistol" or "grant bullets 60".
    void Order(std::string_view line);
    void Wield(std::string_view weapon);
    void Hold(const char* key, bool isDown);
    void Look(float pitch, float yaw);
    void LookAt(Vector3 place);
    static Vector2 AnglesTo(Vector3 place); // pitch and yaw
    // A stick takes its time.
    void FinishTurn();
    void HoldMouse(bool isDown);
    void LetGo();
    void PutAt(Vector3 place);

    // With a gamepad he needs the ring of answers, which doesn't open at any time.
    bool MayTalkTo(const Character& person) const;
    // False when the game doesn't let him.
    bool Save(std::string_view name);
    bool Load(std::string_view name);

    // From now on nothing that he does reaches the game but by its events.
    void TakeGamepad() { gamepad.emplace(*this); }
    bool HasGamepad() const { return gamepad.has_value(); }

private:
    ShippedGame& game;
    std::optional<PlayersGamepad> gamepad;
    int frame = 0;
};
