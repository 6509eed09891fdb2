/*
 * Holds the trader's stock and answers what lies at a place of his menu and whether the shop at
 * hand sells it yet. Trader finds an offer by row and place, then passes it to IsOnOffer with the
 * chapter and shop. What one shop has, the later ones have too.
 */
#include "objects/trader/TraderCatalogue.h"

#include "combat/items/ItemTable.h"

#include <array>
#include <optional>

namespace {

using enum TraderShop;
using Places = std::array<TraderOffer, TraderPlaces>;

// Rows follow TraderCategory::Row and count from 0, while the menu counts from 1. Places not
// listed keep an empty item. Praise names the first of two neighbouring lines, so 12 stands for 12
// and 13; weapons need none, as ValidateWeapon draws its line at random.
constexpr std::array<Places, TraderCategory::Count> Catalogue{{
    {{{.item = "pistol", .price = 50, .quantity = 10},
      {.item = "shotgun", .price = 150, .quantity = 10, .since = SecondAmber},
      {.item = "machine_pistol", .price = 250, .quantity = 50, .since = Birch},
      {.item = "rifle", .price = 750, .quantity = 30, .since = Copper},
      {.item = "grenade_launcher", .price = 200, .quantity = 3, .since = Dune},
      {.item = "rocket_launcher", .price = 350, .quantity = 5, .since = Dune},
      {.item = "flamethrower", .price = 500, .quantity = 100, .since = Fjord}}},
    {{{.item = "quiet_pistol", .price = 10, .praise = 12},
      {.item = "hair_trigger", .price = 25, .since = SecondAmber, .praise = 8},
      {.item = "long_barrel", .price = 50, .since = Birch, .praise = 2},
      {.item = "quick_loader", .price = 25, .since = Copper, .praise = 6},
      {.item = "rifle_drum", .price = 50, .since = Copper, .praise = 16}}},
    {{{.item = "bullets", .price = 5, .quantity = 10, .praise = 2},
      {.item = "shells", .price = 25, .quantity = 5, .since = SecondAmber, .praise = 12},
      {.item = "cartridges", .price = 20, .quantity = 30, .since = Copper, .praise = 20},
      {.item = "grenades", .price = 100, .quantity = 3, .since = Dune, .praise = 6}}},
    {{{.item = "rockets", .price = 100, .quantity = 5, .since = Dune, .praise = 16},
      {.item = "fuel", .price = 25, .quantity = 100, .since = Fjord, .praise = 18}}},
    {{{.item = "bandage", .price = 25}, {.item = "first_aid", .price = 50}}},
    {{{.item = "leather_cap", .price = 100},
      {.item = "steel_helmet", .price = 200, .since = SecondAmber, .praise = 2},
      {.item = "padded_vest", .price = 150, .since = SecondAmber, .praise = 4},
      {.item = "steel_vest", .price = 300, .since = Copper, .praise = 6},
      {.item = "padded_greaves", .price = 100, .since = Copper, .praise = 8},
      {.item = "steel_greaves", .price = 200, .since = Dune, .praise = 10}}},
}};

} // namespace

const ItemDef* TraderOffer::Item() const {
    return ItemTable::Find(item);
}

const TraderOffer& GetTraderOffer(int32_t row, int32_t place) {
    // Lasts as long as the program, so the reference stays valid for rows and places outside the
    // table. The way out, category 8, asks for row 7 and gets this.
    static constexpr TraderOffer none{};
    bool exists = row >= 0 && row < TraderCategory::Count && place >= 0 && place < TraderPlaces;
    return exists ? Catalogue[row][place] : none;
}

static std::optional<TraderShop> ShopOf(int32_t chapter, int32_t shop) {
    switch (chapter) {
    case 1: return shop == 1 ? FirstAmber : SecondAmber;
    case 2: return Birch;
    case 3: return Copper;
    case 4: return Dune;
    case 6: return Fjord;
    default: return std::nullopt;
    }
}

bool IsOnOffer(int32_t chapter, int32_t shop, const TraderOffer& offer) {
    const std::optional<TraderShop> here = ShopOf(chapter, shop);
    // Relies on the order of TraderShop: chapter 3 is Copper, so the shotgun, sold since
    // SecondAmber, is on offer and the flamethrower, sold from Fjord on, is not. Without a shop,
    // as in chapter 5, nothing is.
    return !offer.item.empty() && here && offer.since <= *here;
}
