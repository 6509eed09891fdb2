#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <string>
#include <vector>

class Entity;

namespace engine {
class Painter;
}

// A ring of choices over the running game. The mouse or the right stick points at one.
class UiPanel {
public:
    virtual ~UiPanel() = default;

    bool IsActiveAndEnabled() const { return state != State::Closed; }
    void Activate();
    void Close();
    // At once, when the game is taken from the player.
    void Deactivate();
    void Update();
    void Draw(engine::Painter& painter) const;

protected:
    static constexpr int32_t NothingHighlighted = -2;

    struct Row {
        int32_t id;
        std::string text, detail;
        bool isInteractable = true;
        int32_t icon = 0; // 0: none
        bool isInHand = false;
    };

    virtual void OnActivate() {}
    virtual void OnDeactivate() {}
    // Whatever else confirms the highlighted row.
    virtual bool IsConfirmed() { return false; }
    virtual void OnChoose(int32_t id) = 0;

    void Choose(int32_t id);

    enum class State { Opening, Open, Closing, Closed } state = State::Closed;
    int32_t highlightedId = NothingHighlighted;
    std::vector<Row> rows;

private:
    Vector2 PlaceOf(size_t row) const;
    void Steer(Vector2 direction);

    float openness = 0; // 0 to 1
    Vector2 pointer;
};

// What the player can say to the character before him.
class CommandPanel : public UiPanel {
public:
    bool fireLatch = false; // the press of Fire that chose a row isn't a shot

    // Rows by bit: bit 1 is the first row.
    static int32_t GetRowMask(Entity& character);
    void ShowRowsByMask(int32_t mask);

private:
    bool IsConfirmed() override;
    void OnChoose(int32_t id) override;
};

// The weapons that the player carries. Time runs slowly meanwhile.
class WeaponWheelPanel : public UiPanel {
public:
    // Set while the wheel's choice is carried out, which some weapons answer to in their own way.
    static inline bool choosingFromWheel = false;

    // The button that held the wheel open was released.
    void ChooseHighlighted();

private:
    void OnActivate() override;
    void OnDeactivate() override;
    void OnChoose(int32_t id) override;

    float savedTimeScale = 1;
};
