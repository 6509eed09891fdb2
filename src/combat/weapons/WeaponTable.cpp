/*
 * Holds the frame numbers, parts and reload data of the player's weapons as constants, one row for
 * each, and finds a row by its item index. The frame code reads its ranges from here, and the
 * model code reads partCount and upgradeItem. Lookup goes by position, so the order of the rows is
 * part of the data.
 */
#include "combat/weapons/WeaponTable.h"

#include "assets/sounds/WeaponSounds.h"
#include "entities/ItemIndex.h"

namespace {

// Each range starts one after the end of the one before. The pistol rises up to frame 5, fires and
// reloads in 6 to 28, idles in 29 to 44 and is lowered in 45 to 49. Unused places in fireFrames
// and pauseFrames are 0, which the frame code skips. The flamethrower lists 6 to 13, its whole
// firing range, so it fires on each of those frames.
constexpr WeaponRow Rows[] = {
    {.item = ItemIndex::Pipe,
     .activateLast = 5,
     .fireLast = 13,
     .idleLast = 31,
     .deactivateLast = 36,
     .fireFrames = {8, 11},
     .partCount = 2},
    {.item = ItemIndex::Knife,
     .activateLast = 5,
     .fireLast = 13,
     .idleLast = 31,
     .deactivateLast = 36,
     .fireFrames = {8, 11},
     .partCount = 2},
    {.item = ItemIndex::Pistol,
     .activateLast = 5,
     .fireLast = 28,
     .idleLast = 44,
     .deactivateLast = 49,
     .fireFrames = {6, 10},
     .partCount = 4,
     .upgradeItem = ItemIndex::LongBarrel,
     .reload = {.firstFrame = 28, .lastFrame = 44, .capacity = 10, .startFrame = 10}},
    {.item = ItemIndex::QuietPistol,
     .activateLast = 20,
     .fireLast = 49,
     .idleLast = 65,
     .deactivateLast = 75,
     .fireFrames = {21, 25, 44},
     .partCount = 4,
     .upgradeItem = ItemIndex::LongBarrel,
     .reload =
         {.firstFrame = 50, .lastFrame = 65, .capacity = 10, .startFrame = 25, .state = WeaponState::AlternateReload}},
    {.item = ItemIndex::Shotgun,
     .activateLast = 5,
     .fireLast = 32,
     .idleLast = 40,
     .deactivateLast = 45,
     .fireFrames = {6, 16},
     .partCount = 2},
    {.item = ItemIndex::MachinePistol,
     .activateLast = 3,
     .fireLast = 29,
     .idleLast = 40,
     .deactivateLast = 46,
     .fireFrames = {4, 5},
     .partCount = 3,
     .reload = {.firstFrame = 30, .lastFrame = 40, .capacity = 50, .startFrame = 6, .sound = WeaponSound::ReloadRapid}},
    {.item = ItemIndex::Rifle,
     .activateLast = 4,
     .fireLast = 42,
     .idleLast = 53,
     .deactivateLast = 59,
     .fireFrames = {5, 7, 9, 12, 19},
     .partCount = 3,
     .upgradeItem = ItemIndex::RifleDrum,
     .reload =
         {.firstFrame = 43, .lastFrame = 53, .capacity = 30, .startFrame = 20, .sound = WeaponSound::ReloadAimed}},
    {.item = ItemIndex::GrenadeLauncher,
     .activateLast = 4,
     .fireLast = 32,
     .idleLast = 40,
     .deactivateLast = 45,
     .fireFrames = {5, 16},
     .partCount = 4,
     .reload =
         {.firstFrame = 33, .lastFrame = 40, .capacity = 3, .startFrame = 17, .sound = WeaponSound::ReloadGrenades}},
    {.item = ItemIndex::RocketLauncher,
     .activateLast = 5,
     .fireLast = 29,
     .idleLast = 41,
     .deactivateLast = 47,
     .fireFrames = {6, 13},
     .partCount = 4,
     .reload =
         {.firstFrame = 30, .lastFrame = 41, .capacity = 5, .startFrame = 14, .sound = WeaponSound::ReloadRockets}},
    {.item = ItemIndex::Flamethrower,
     .activateLast = 5,
     .fireLast = 13,
     .idleLast = 25,
     .deactivateLast = 31,
     .pauseFrames = {18, 24},
     .fireFrames = {6, 7, 8, 9, 10, 11, 12, 13},
     .partCount = 2},
};

} // namespace

// The pipe's index maps to row 0, so the rows must follow the item indices without a gap. The
// row's own item field isn't compared, and the index isn't checked: callers may pass weapons of
// this table only.
const WeaponRow& WeaponRowOf(int32_t item) {
    return Rows[item - ItemIndex::Pipe];
}
