#pragma once

#include "hud/RadialPanel.h"

class Character;

// What the player can say to the character before him.
class TalkPanel : public RadialPanel {
public:
    // Not while one of the two speaks, nor right after the player's last words.
    static bool IsReadyFor(const Character& character);
    // Below it nothing is covered.
    static float LowerEdge(engine::Rect canvas);
    void OpenFor(Character& character);

private:
    bool IsConfirmed() override;
    void OnChoose(int32_t id) override;
    Vector2 PlaceOf(size_t row) const override;
    Shape ShapeIn(engine::Rect canvas) const override;
    void DrawOnPlate(engine::Painter& painter, const Row& row, engine::Rect plate, Colour colour) const override;
    void DrawHelp(engine::Painter& painter, Vector2 centre) const override;
};
