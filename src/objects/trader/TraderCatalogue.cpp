#include "objects/trader/TraderCatalogue.h"

#include "entities/ItemIndex.h"

#include <array>
#include <cstddef>

namespace {

using Places = std::array<TraderOffer, TraderPlaces>;

constexpr std::array<Places, TraderCategory::Count> Catalogue{{
    {{{ItemIndex::Pistol, 50, 10},
      {ItemIndex::Shotgun, 150, 10},
      {ItemIndex::MachinePistol, 250, 50},
      {ItemIndex::Rifle, 750, 30},
      {ItemIndex::GrenadeLauncher, 200, 3},
      {ItemIndex::RocketLauncher, 350, 5},
      {ItemIndex::Flamethrower, 500, 100}}},
    {{{.item = ItemIndex::QuietPistol, .price = 10, .praise = 12},
      {.item = ItemIndex::HairTrigger, .price = 25, .praise = 8},
      {.item = ItemIndex::LongBarrel, .price = 50, .praise = 2},
      {.item = ItemIndex::QuickLoader, .price = 25, .praise = 6},
      {.item = ItemIndex::RifleDrum, .price = 50, .praise = 16}}},
    {{{.item = ItemIndex::Bullets, .price = 5, .quantity = 10, .praise = 2},
      {.item = ItemIndex::Shells, .price = 25, .quantity = 5, .praise = 12},
      {.item = ItemIndex::Cartridges, .price = 20, .quantity = 30, .praise = 20},
      {.item = ItemIndex::Grenades, .price = 100, .quantity = 3, .praise = 6}}},
    {{{.item = ItemIndex::Rockets, .price = 100, .quantity = 5, .praise = 16},
      {.item = ItemIndex::Fuel, .price = 25, .quantity = 100, .praise = 18}}},
    {{{ItemIndex::Bandage, 25}, {ItemIndex::FirstAid, 50}}},
    {{{.item = ItemIndex::LeatherCap, .price = 100, .praise = 0},
      {.item = ItemIndex::SteelHelmet, .price = 200, .praise = 2},
      {.item = ItemIndex::PaddedVest, .price = 150, .praise = 4},
      {.item = ItemIndex::SteelVest, .price = 300, .praise = 6},
      {.item = ItemIndex::PaddedGreaves, .price = 100, .praise = 8},
      {.item = ItemIndex::SteelGreaves, .price = 200, .praise = 10}}},
}};

// How many places of each category, from the first on. The second shop of chapter 1 comes last.
using Stock = std::array<int32_t, TraderCategory::Count>;
constexpr std::array<Stock, 7> Stocks{{
    {1, 1, 1, 0, 2, 1},
    {3, 3, 2, 0, 2, 3},
    {4, 5, 3, 0, 2, 5},
    {6, 5, 4, 1, 2, 6},
    {},
    {7, 5, 4, 2, 2, 6},
    {2, 2, 2, 0, 2, 3},
}};

} // namespace

const TraderOffer& GetTraderOffer(int32_t row, int32_t place) {
    static constexpr TraderOffer none{};
    bool exists = row >= 0 && row < TraderCategory::Count && place >= 0 && place < TraderPlaces;
    return exists ? Catalogue[row][place] : none;
}

bool IsOnOffer(int32_t chapter, int32_t shop, int32_t row, int32_t place) {
    if (chapter < 1 || chapter > 6 || row < 0 || row >= TraderCategory::Count) return false;
    bool isSecondShop = chapter == 1 && shop != 1;
    const Stock& stock = isSecondShop ? Stocks.back() : Stocks[chapter - 1];
    return place >= 0 && place < stock[row];
}
