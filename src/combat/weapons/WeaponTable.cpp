#include "combat/weapons/WeaponTable.h"

#include "entities/ItemIndex.h"

namespace {

constexpr WeaponRow Rows[] = {
    {ItemIndex::Pipe, 5, 13, 31, 36, {}, {8, 11}, 2},
    {ItemIndex::Knife, 5, 13, 31, 36, {}, {8, 11}, 2},
    {ItemIndex::Pistol, 5, 28, 44, 49, {}, {6, 10}, 4, 52, {28, 44, 10, 10, 0, WeaponState::Reloading}},
    {ItemIndex::SparePistol,
     20,
     49,
     65,
     75,
     {},
     {21, 25, 44},
     4,
     52,
     {50, 65, 10, 25, 0, WeaponState::AlternateReload}},
    {ItemIndex::Shotgun, 5, 32, 40, 45, {}, {6, 16}, 2},
    {ItemIndex::MachinePistol, 3, 29, 40, 46, {}, {4, 5}, 3, 0, {30, 40, 50, 6, 1272}},
    {ItemIndex::Rifle, 4, 42, 53, 59, {}, {5, 7, 9, 12, 19}, 3, 51, {43, 53, 30, 20, 1270}},
    {ItemIndex::GrenadeLauncher, 4, 32, 40, 45, {}, {5, 16}, 4, 0, {33, 40, 3, 17, 1268}},
    {ItemIndex::RocketLauncher, 5, 29, 41, 47, {}, {6, 13}, 4, 0, {30, 41, 5, 14, 1295}},
    {ItemIndex::Flamethrower, 5, 13, 25, 31, {18, 24}, {6, 7, 8, 9, 10, 11, 12, 13}, 2},
};

} // namespace

const WeaponRow& WeaponRowOf(int32_t item) {
    return Rows[item - ItemIndex::Pipe];
}
