#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// How much a pickup gives, if not the item's usual amount.
enum class PickupAmount : uint8_t { Usual, Count, CarriedAmount };

// What tells one kind of pickup from the others.
struct ItemPickupKind {
    int32_t item = 0;
    int32_t soundEntry = 0;
    PickupAmount amount = PickupAmount::Usual;
    std::string_view modelName;
};

extern const std::array<ItemPickupKind, 54> ItemPickupKinds; // from Kinds::FirstPickup on
