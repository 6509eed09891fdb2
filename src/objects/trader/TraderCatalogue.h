#pragma once

#include <cstdint>
#include <string_view>

struct ItemDef;

// What the trader of the shop maps sells, by category and position of his menu. The model builder puts it on his
// shelves.

// His shops, in the order in which one comes to them. Chapter 1 has two, chapter 5 none.
enum class TraderShop : int32_t { FirstAmber, SecondAmber, Birch, Copper, Dune, Fjord };

struct TraderOffer {
    std::string_view item = {}; // its name in levels; empty: an empty place
    int32_t price = 0;
    int32_t quantity = 0;
    TraderShop since = TraderShop::FirstAmber; // the first shop that has it
    int32_t praise = 0;                        // the first of the two lines in which he recommends it

    const ItemDef* Item() const;
};

namespace TraderCategory {
enum Row : int32_t { Weapons, Upgrades, Ammunition, HeavyAmmunition, Healing, Armour, Count };
} // namespace TraderCategory

inline constexpr int32_t TraderPlaces = 8; // in each category
inline constexpr int32_t TraderFrames = 4; // of his screen's models for each category, and for each digit

const TraderOffer& GetTraderOffer(int32_t row, int32_t place);
// `shop` tells the two of chapter 1 apart.
bool IsOnOffer(int32_t chapter, int32_t shop, const TraderOffer& offer);
