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
    {{{ItemIndex::QuietPistol, 10},
      {ItemIndex::HairTrigger, 25},
      {ItemIndex::LongBarrel, 50},
      {ItemIndex::QuickLoader, 25},
      {ItemIndex::RifleDrum, 50}}},
    {{{ItemIndex::Bullets, 5, 10},
      {ItemIndex::Shells, 25, 5},
      {ItemIndex::Cartridges, 20, 30},
      {ItemIndex::Grenades, 100, 3}}},
    {{{ItemIndex::Rockets, 100, 5}, {ItemIndex::Fuel, 25, 100}}},
    {{{ItemIndex::Bandage, 25}, {ItemIndex::FirstAid, 50}}},
    {{{ItemIndex::LeatherCap, 100},
      {ItemIndex::SteelHelmet, 200},
      {ItemIndex::PaddedVest, 150},
      {ItemIndex::SteelVest, 300},
      {ItemIndex::PaddedGreaves, 100},
      {ItemIndex::SteelGreaves, 200}}},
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
