#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>

struct ModelCacheEntry;

// Wear of one mesh of a model part.
struct ModelSlotLayer {
    int32_t damage = 0;
    int32_t currentState = 0; // which picture it shows: 0 as new, 1 hurt, 2 torn
};

// One of the models that an entity is put together from.
struct ModelSlot {
    std::shared_ptr<ModelCacheEntry> model;
    uint8_t hiddenMeshMask = 0; // bit n: mesh n isn't drawn
    int32_t skinIndex = 0;      // entry of the entity texture registry
    std::array<ModelSlotLayer, 8> layers;

    void Show(bool isShown = true) { hiddenMeshMask = isShown ? 0 : 0xFF; }
    void Hide() { Show(false); }
    bool IsWhole() const { return hiddenMeshMask == 0; }
    bool Shows(size_t mesh) const { return mesh >= 8 || !(hiddenMeshMask >> mesh & 1); }
};

using ModelSlots = std::array<ModelSlot, 8>;

// Which slot holds what of a character. Shots hit all but the weapons.
namespace BodySlot {
enum : int32_t { Head, Legs, Torso, Weapon, OtherWeapon, Hat, FaceWear };
} // namespace BodySlot
