#pragma once

#include "hud/RadialPanel.h"

// The weapons that the player carries. Time runs slowly meanwhile.
class WeaponWheelPanel : public RadialPanel {
public:
    // The button that held the wheel open was released.
    void LetGo();

private:
    void OnActivate() override;
    void OnDeactivate() override;
    void OnChoose(int32_t id) override;
    Vector2 PlaceOf(size_t row) const override;
    Shape ShapeIn(engine::Rect canvas) const override;
    void DrawOnPlate(engine::Painter& painter, const Row& row, engine::Rect plate, Colour colour) const override;

    float savedTimeScale = 1;
};
