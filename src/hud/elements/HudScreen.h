#pragma once

#include <cstdint>

class PlayerEntity;

namespace engine {
class Painter;
}

// Rounds in the weapon, and what is left of them in the player's pockets.
class HudScreen {
public:
    // The picture of the chosen ammunition; 0 for none.
    void SetItemIcon(int32_t icon) { currentIcon = icon; }
    void SetItemCount(int32_t count) { itemCount = count; }
    // Below 0 when the weapon has no magazine.
    void SetAmmoCount(int32_t count) { ammoCount = count; }

    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    void DrawExtraCount(engine::Painter& painter, const PlayerEntity& player, bool richStyle) const;

    int32_t currentIcon = 0, itemCount = 0, ammoCount = -1;
};

// What protects head, body and legs.
class HudScreenRows {
public:
    static constexpr int32_t HeavyFlag = 1024; // added to the protection of heavy armour

    void SetValues(int32_t head, int32_t body, int32_t legs);
    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    int32_t values[3] = {};
};
