#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

namespace CameraOption {
inline constexpr int32_t AtEyes = 1; // begins with what the player sees at that moment
} // namespace CameraOption

// A place from which a film is seen. It may travel, turn or follow somebody with its view, and names the next one.
class CameraPoint : public Entity {
public:
    static constexpr int32_t Kind = Kinds::CameraPoint;
    static constexpr Vector3 Eye{0, 0, 40}; // of the player, who is put here

    CameraPoint(const MapKeys& keys);

    void Enter();
    // A step of its way.
    void Advance();
    void PutBack();
    float SecondsShown(float usual) const;

    std::string storyStep; // that is played as it is shown
    int32_t fieldOfView = 0;
    float travelSeconds = 0; // at full speed, after startDelay
    float fadeSeconds = 0;   // to black, at its end
    float enterTime = 0, endTime = 0;
    float pace = 0;                       // the share of its full speed
    EntityRef lookTarget;                 // whom the view follows
    Vector3 anglesBefore, positionBefore; // come back when it has been shown

private:
    void ChangeSpeed();
    void FaceLookTarget();
    void ShowView() const;

    Vector3 angleOffset;
    Vector3 drift, driftAlongView; // units a second
    Vector3 turn;                  // degrees a second
    float startDelay = 0, acceleration = 0, deceleration = 0;
};
