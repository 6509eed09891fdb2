#pragma once

class PlayerEntity;

namespace engine {
class Painter;
}

// What the HUD reads off the player in each frame: his health, armour, money, ammunition, companions and what he
// carries. A new line is a function in PlayerReadouts.cpp.
void DrawPlayerReadouts(engine::Painter& painter, const PlayerEntity& player);
