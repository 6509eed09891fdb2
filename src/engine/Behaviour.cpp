/*
 * Merges two switches, the object's activity and the behaviour's own, into one state and tells
 * only its changes, through Refresh.
 */
#include "engine/Behaviour.h"

#include "engine/Scene.h"

namespace engine {

void Behaviour::SetEnabled(bool wanted) {
    enabled = wanted;
    Refresh();
}

void Behaviour::OnActivation(bool nowActive) {
    active = nowActive;
    if (active && !awake) {
        awake = true;
        Scene::behaviours.push_back(this);
        Awake();
    }
    if (!active) StopAllCoroutines();
    Refresh();
}

void Behaviour::Refresh() {
    bool now = active && enabled;
    if (now == running) return;
    // Stored before the message, so a SetEnabled from within OnEnable compares with the new state.
    running = now;
    if (running) OnEnable();
    else OnDisable();
}

RoutineHandle Behaviour::StartCoroutine(Routine routine) {
    return Scene::Routines().Start(std::move(routine), this);
}

void Behaviour::StopAllCoroutines() {
    Scene::Routines().StopAll(this);
}

} // namespace engine
