#pragma once

#include <cstdint>

class Entity;

// A ring of choices over the running game.
class UiPanel {
public:
    virtual ~UiPanel() = default;

    bool IsActiveAndEnabled() const { return shown; }
    void Activate();
    void Close();

protected:
    bool shown = false;
};

// What the player can say to the character before him.
class CommandPanel : public UiPanel {
public:
    bool fireLatch = false; // the press of Fire that chose a row isn't a shot

    // Rows by bit: bit 1 is the first row.
    static int32_t GetRowMask(Entity& character);
    void ShowRowsByMask(int32_t mask);
};

class WeaponWheelPanel : public UiPanel {
public:
    // Set while the wheel's choice is carried out, which some weapons answer to in their own way.
    static inline bool choosingFromWheel = false;
};
