#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <random>
#include <string_view>

class ShippedGame;

// The keys and the mouse of the scripted player, and the time that passes meanwhile.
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
    void Look(float pitch, float yaw);
    void LookAt(Vector3 place);
    void HoldMouse(bool isDown);
    void LetGo();
    void PutAt(Vector3 place);

private:
    ShippedGame& game;
    int frame = 0;
};
