/*
 * Creates the player's record with his character and keeps his armour. SetArmour writes both the
 * durability array and the inventory; GetArmour reads the first, the totals read the second.
 */
#include "entities/PlayerRecord.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "foundation/Numbers.h"

#include <cmath>

PlayerCharacter::PlayerCharacter() : record(std::make_unique<PlayerRecord>()) {
    isPlayer = true;
}
// Defined here, where PlayerRecord is complete, as std::unique_ptr needs in order to delete it.
PlayerCharacter::~PlayerCharacter() = default;

bool IsFilmRunning() {
    return Player() && Player()->Record().film;
}

// Takes only LeatherCap to SteelGreaves, 8 to 13, which become places 0 to 5.
float PlayerRecord::GetArmour(int32_t item) const {
    return armour[item - ItemIndex::LeatherCap];
}

void PlayerRecord::SetArmour(int32_t item, float value) {
    armour[item - ItemIndex::LeatherCap] = value;
    carried.inventory[item] = ToInt32(std::ceil(value));
}

void PlayerRecord::RemoveArmour() {
    for (int32_t item = ItemIndex::LeatherCap; item <= ItemIndex::SteelGreaves; ++item)
        SetArmour(item, 0);
}

// Adds rounded counts: 12.3 and 40 left give 13 + 40 = 53.
int32_t PlayerRecord::HeadArmourTotal() const {
    return carried.inventory[ItemIndex::LeatherCap] + carried.inventory[ItemIndex::SteelHelmet];
}

int32_t PlayerRecord::TorsoArmourTotal() const {
    return carried.inventory[ItemIndex::PaddedVest] + carried.inventory[ItemIndex::SteelVest];
}

int32_t PlayerRecord::LegArmourTotal() const {
    return carried.inventory[ItemIndex::PaddedGreaves] + carried.inventory[ItemIndex::SteelGreaves];
}
