#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

namespace engine {

class Camera;

// A component that takes part in the frame. Messages come in this order: Awake once, as soon as the object is active;
// OnEnable and OnDisable whenever it begins or ceases to be both active and enabled; Start once, before the first
// Update; then in each frame Update, LateUpdate after all updates, and the two camera messages around each camera.
class Behaviour : public Component {
public:
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return running; }

    // Runs the routine up to its first wait. It ends with this behaviour, or when the object becomes inactive.
    RoutineHandle StartCoroutine(Routine routine);
    void StopAllCoroutines();

protected:
    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void BeforeCameraRender(Camera&) {}
    virtual void AfterCameraRender(Camera&) {}
    virtual void OnDisable() {}

private:
    friend class Scene;
    void OnActivation(bool active) override;
    void Refresh();

    bool enabled = true;  // wanted
    bool active = false;  // the object is active
    bool running = false; // both, and has been told so
    bool awake = false, started = false;
};

} // namespace engine
