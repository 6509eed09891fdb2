#pragma once

#include "engine/ui/Control.h"

#include <cstdint>
#include <string>
#include <vector>

// Shows one of several choices, with an arrow on either side to go through them. After the last one comes the first.
class ChoiceSelector : public engine::Control {
public:
    std::function<void(int32_t)> onChanged;

    // Keys of the interface's texts, or texts that are shown as they are.
    void SetItems(std::vector<std::string> newItems) { items = std::move(newItems); }

    void SetIndex(int32_t newIndex);
    void SetIndexWithoutNotify(int32_t newIndex);

    void Submit() override { SetIndex(index + 1); }
    void Click(Vector2 pointer) override;
    bool Step(int direction) override;

protected:
    void Draw(engine::Painter& painter, Colour tint) const override;

private:
    static constexpr float ArrowWidth = 28;

    std::vector<std::string> items;
    int32_t index = 0;
};
