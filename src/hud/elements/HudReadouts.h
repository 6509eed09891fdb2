#pragma once

#include <array>
#include <cstdint>

namespace engine {
class Painter;
}

// The player's money.
class HudNumberDisplay {
public:
    void Set(int32_t newValue) { value = newValue; }
    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    int32_t value = 0;
};

class HudHealthDisplay {
public:
    void Set(int32_t newHealth, int32_t newMaximum);
    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    int32_t health = 0, maximum = 0;
};

enum class CompanionState : int32_t { Follows = 0, Sent = 1, Waits = 2, Fights = 3 };

// The health of up to two companions, and what they are doing.
class HudCompanionBars {
public:
    struct Bar {
        bool isShown = false;
        float health = 0, maximum = 0;
        CompanionState state = CompanionState::Follows;
    };
    std::array<Bar, 2> bars;

    void Draw(engine::Painter& painter, bool richStyle) const;
};

// The key items that the player carries, as pictures.
class HudInventoryBar {
public:
    void SetInventory(const std::array<int32_t, 256>& counts);
    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    static constexpr std::array<int32_t, 10> slots{15, 19, 23, 24, 26, 27, 28, 29, 30, 38}; // item indices
    std::array<bool, 10> isCarried{};
};
