#pragma once

#include "engine/ui/ColourBlock.h"
#include "engine/ui/Rect.h"
#include "engine/ui/TextLayout.h"

#include <functional>
#include <string>

namespace engine {

class Painter;

// Something of a menu that can be selected and used.
class Control {
public:
    virtual ~Control() = default;

    Rect place;                 // on the canvas
    Rect hitArea;               // what of it the pointer reaches
    bool isActive = true;       // shown
    bool isInteractable = true; // not dimmed
    ColourBlock colours;
    TextStyle textStyle;

    void SetPlace(Rect newPlace) { place = hitArea = newPlace; }
    // A part of a scrolled list.
    void SetPlace(Rect newPlace, Rect view) {
        place = newPlace;
        hitArea = newPlace.Intersected(view);
    }

    // Enter on it, or a click.
    virtual void Submit() {}
    virtual void Click(Vector2 /*pointer*/) { Submit(); }
    // Left and right while it is selected. False when that means nothing to it.
    virtual bool Step(int /*direction*/) { return false; }
    // The mouse button is held since it was pressed on the control.
    virtual void Drag(Vector2 /*pointer*/) {}

    struct State {
        bool isSelected = false, isPressed = false;
    };
    // Goes over from the last state's colour.
    void Draw(Painter& painter, State state);

protected:
    virtual void Draw(Painter& painter, Colour tint) const = 0;

private:
    Colour tint{0, 0, 0, 0};
    bool isDrawn = false;
};

class Button : public Control {
public:
    std::string text;
    std::function<void()> onClick;

    void Submit() override {
        if (onClick) onClick();
    }

protected:
    void Draw(Painter& painter, Colour tint) const override;
};

class Toggle : public Control {
public:
    std::function<void(bool)> onValueChanged;

    void SetIsOn(bool on);
    void SetIsOnWithoutNotify(bool on) { isOn = on; }

    void Submit() override { SetIsOn(!isOn); }

protected:
    void Draw(Painter& painter, Colour tint) const override;

private:
    bool isOn = false;
};

class Slider : public Control {
public:
    float minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
    int decimals = 2; // of the number beside it
    std::function<void(float)> onValueChanged;

    float Value() const { return value; }
    void SetValue(float newValue);
    void SetValueWithoutNotify(float newValue);

    bool Step(int direction) override;
    void Drag(Vector2 pointer) override;

protected:
    void Draw(Painter& painter, Colour tint) const override;

private:
    Rect Track() const;

    float value = 0;
};

} // namespace engine
