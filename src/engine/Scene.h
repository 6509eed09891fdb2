#pragma once

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Behaviour;
class Camera;
class GameObject;
class RoutineRunner;

// All objects there are, and the messages of their behaviours.
class Scene {
public:
    using Builder = void (*)();

    // What builds the objects of a named scene.
    static void Register(std::string_view name, Builder build);
    // Ends the running scene with all its objects between this frame and the next and builds the named one.
    static void Load(std::string_view name);

    static RoutineRunner& Routines();

    // The steps of a frame, which the host takes in this order.
    static void BuildRequested();
    static void Update();
    static void LateUpdate();
    static void BeforeCamera(Camera& camera);
    static void AfterCamera(Camera& camera);
    static void RemoveDestroyed();

    // Destroys everything.
    static void Clear();

private:
    friend class Behaviour;
    friend class GameObject;
    template <class Call> static void Tell(Call call);

    static std::vector<std::unique_ptr<GameObject>> objects;
    static std::vector<Behaviour*> behaviours; // in the order of their making; empty places are removed between frames
};

} // namespace engine
