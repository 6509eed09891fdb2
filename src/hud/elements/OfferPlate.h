#pragma once

class Trader;

namespace engine {
class Painter;
}

inline constexpr float OfferPlateWidth = 450;

// What the player has come to in a trader's menu: its name, and of goods a larger picture and the price.
void DrawOfferPlate(engine::Painter& painter, const Trader& trader);
