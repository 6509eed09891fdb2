#pragma once

namespace engine {

class GameObject;
class Transform;

// A part of a scene object. AddComponent sets the object after construction, before any message.
class Component {
public:
    Component() = default;
    virtual ~Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    GameObject& GetGameObject() const { return *object; }
    Transform& GetTransform() const;

protected:
    // The object has become active or inactive, or is about to go.
    virtual void OnActivation(bool /*active*/) {}

private:
    friend class GameObject;
    GameObject* object = nullptr;
};

} // namespace engine
