#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Painter;
struct Rect;
} // namespace engine

// A ring of choices over the running game. The mouse or the right stick points at one.
class RadialPanel {
public:
    virtual ~RadialPanel() = default;

    bool IsShown() const { return state != State::Closed; }
    void Activate();
    void Close();
    // At once, when the game is taken from the player.
    void Deactivate();
    void Update();
    void Draw(engine::Painter& painter) const;

protected:
    static constexpr float PlateWidth = 290;

    struct Row {
        int32_t id;
        std::string text, detail = {};
        bool isInteractable = true;
        std::string_view picture = {};
        bool isInHand = false;
    };

    struct Shape {
        Vector2 centre, radii;
        float plateHeight;
        float dimming; // of the game behind it
    };

    virtual void OnActivate() {}
    virtual void OnDeactivate() {}
    // Whatever else confirms the highlighted row.
    virtual bool IsConfirmed() { return false; }
    virtual void OnChoose(int32_t id) = 0;
    // Where a row lies from the middle, 1 being the edge of the ring.
    virtual Vector2 PlaceOf(size_t row) const = 0;
    virtual Shape ShapeIn(engine::Rect canvas) const = 0;
    virtual void DrawOnPlate(engine::Painter& painter, const Row& row, engine::Rect plate, Colour colour) const = 0;
    virtual void DrawHelp(engine::Painter&, Vector2 /*centre*/) const {}

    void ChooseHighlighted();
    bool IsWaiting() const { return state == State::Opening || state == State::Open; }

    std::vector<Row> rows;
    std::optional<size_t> highlighted;

private:
    void Steer(Vector2 direction);
    void DrawRow(engine::Painter& painter, const Row& row, engine::Rect plate, bool isHighlighted) const;

    enum class State { Opening, Open, Closing, Closed } state = State::Closed;
    float openness = 0; // 0 to 1
    Vector2 pointer;
};
