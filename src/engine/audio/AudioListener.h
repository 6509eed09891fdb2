#pragma once

#include "engine/audio/AudioRuntime.h"
#include "engine/Behaviour.h"
#include "engine/GameObject.h"

namespace engine {

// The ears of the scene, on the object that carries it.
class AudioListener : public Behaviour {
protected:
    void LateUpdate() override {
        const Transform& place = GetGameObject().GetTransform();
        AudioRuntime::PutListener(place.Position(), place.Rotation());
    }
};

} // namespace engine
