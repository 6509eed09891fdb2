#include "engine/Scene.h"

#include "engine/Behaviour.h"
#include "engine/GameObject.h"
#include "foundation/Log.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <string>

namespace engine {

std::vector<std::unique_ptr<GameObject>> Scene::objects;
std::vector<Behaviour*> Scene::behaviours;

namespace {

std::map<std::string, Scene::Builder, std::less<>> builders;
Scene::Builder requested = nullptr;

} // namespace

void Scene::Register(std::string_view name, Builder build) {
    builders[std::string(name)] = build;
}

void Scene::Load(std::string_view name) {
    auto found = builders.find(name);
    if (found == builders.end()) throw std::logic_error("no scene is called " + std::string(name));
    requested = found->second;
}

RoutineRunner& Scene::Routines() {
    static RoutineRunner routines;
    return routines;
}

void Scene::BuildRequested() {
    Builder build = std::exchange(requested, nullptr);
    if (!build) return;
    Clear();
    build();
}

// An error in one behaviour's message is logged and ends only that message. Behaviours that come up meanwhile wait for
// the next round.
template <class Call> void Scene::Tell(Call call) {
    for (size_t i = 0, count = behaviours.size(); i < count; ++i) {
        Behaviour& behaviour = *behaviours[i];
        if (!behaviour.running) continue;
        try {
            call(behaviour);
        } catch (const std::exception& error) {
            LogError("{}: {}", behaviour.GetGameObject().name, error.what());
        }
    }
}

void Scene::Update() {
    Tell([](Behaviour& behaviour) {
        if (std::exchange(behaviour.started, true)) return;
        behaviour.Start();
    });
    Tell([](Behaviour& behaviour) {
        if (behaviour.started) behaviour.Update();
    });
}

void Scene::LateUpdate() {
    Tell([](Behaviour& behaviour) {
        if (behaviour.started) behaviour.LateUpdate();
    });
}

void Scene::BeforeCamera(Camera& camera) {
    Tell([&](Behaviour& behaviour) { behaviour.BeforeCameraRender(camera); });
}

void Scene::AfterCamera(Camera& camera) {
    Tell([&](Behaviour& behaviour) { behaviour.AfterCameraRender(camera); });
}

void Scene::RemoveDestroyed() {
    std::erase_if(behaviours, [](const Behaviour* behaviour) { return behaviour->GetGameObject().IsDestroyed(); });
    // Out of the list before they end, since that may look for other objects.
    auto firstGone = std::ranges::stable_partition(objects, [](const auto& object) { return !object->IsDestroyed(); });
    std::vector<std::unique_ptr<GameObject>> gone;
    std::ranges::move(firstGone, std::back_inserter(gone));
    objects.erase(firstGone.begin(), objects.end());
}

void Scene::Clear() {
    Routines().StopAll();
    while (!objects.empty()) {
        for (size_t i = 0; i < objects.size(); ++i)
            objects[i]->Destroy();
        RemoveDestroyed();
    }
}

} // namespace engine
