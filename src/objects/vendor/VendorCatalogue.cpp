/*
 * Answers what a shop sells from two fixed tables: Catalogue holds the offers by category and
 * place, and Stocks says how many of those places a shop has. The two functions check their own
 * ranges and don't call each other, so an offer that GetVendorOffer finds may still not be on
 * sale.
 */
#include "objects/vendor/VendorCatalogue.h"

#include <array>
#include <cstddef>

namespace {

using Places = std::array<VendorOffer, VendorPlaces>;

constexpr std::array<Places, VendorCategory::Count> Catalogue{{
    {{{43, 50, 10}, {45, 150, 10}, {46, 250, 50}, {47, 750, 30}, {48, 200, 3}, {49, 350, 5}, {50, 500, 100}}},
    {{{44, 10}, {54, 25}, {52, 50}, {53, 25}, {51, 50}}},
    {{{2, 5, 10}, {7, 25, 5}, {1, 20, 30}, {5, 100, 3}}},
    {{{6, 100, 5}, {4, 25, 100}}},
    {{{22, 25}, {21, 50}}},
    {{{8, 100}, {9, 200}, {10, 150}, {11, 300}, {12, 100}, {13, 200}}},
}};

// How many places of each category, from the first on. The second shop of chapter 1 comes last.
using Stock = std::array<int32_t, VendorCategory::Count>;
// A count must not pass the filled places of its row in Catalogue, else IsOnOffer would agree to
// an empty offer.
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

const VendorOffer& GetVendorOffer(int32_t row, int32_t place) {
    // Static, because the caller gets a reference that must outlive the call.
    static constexpr VendorOffer none{};
    bool exists = row >= 0 && row < VendorCategory::Count && place >= 0 && place < VendorPlaces;
    return exists ? Catalogue[row][place] : none;
}

bool IsOnOffer(int32_t chapter, int32_t shop, int32_t row, int32_t place) {
    if (chapter < 1 || chapter > 6 || row < 0 || row >= VendorCategory::Count) return false;
    bool isSecondShop = chapter == 1 && shop != 1;
    const Stock& stock = isSecondShop ? Stocks.back() : Stocks[chapter - 1];
    return place >= 0 && place < stock[row];
}
