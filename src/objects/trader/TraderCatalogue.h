#pragma once

#include <cstdint>

// What the trader of the shop maps sells, by category and position of his menu.

struct TraderOffer {
    int32_t item = 0; // 0: an empty place
    int32_t price = 0;
    int32_t quantity = 0;
    int32_t praise = 0; // the first of the two lines in which he recommends it
};

namespace TraderCategory {
enum Row : int32_t { Weapons, Upgrades, Ammunition, HeavyAmmunition, Healing, Armour, Count };
} // namespace TraderCategory

inline constexpr int32_t TraderPlaces = 8; // in each category

const TraderOffer& GetTraderOffer(int32_t row, int32_t place);
// He gets more from chapter to chapter. The first one has two shops.
bool IsOnOffer(int32_t chapter, int32_t shop, int32_t row, int32_t place);
