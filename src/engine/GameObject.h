#pragma once

#include "engine/Transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Component;

// A named object of the scene: a place in the tree of objects and the components that give it its looks and behaviour.
// The scene owns all objects. What is destroyed is gone for everybody at once, its memory at the end of the frame.
class GameObject {
public:
    static GameObject& Create(std::string name, Transform* parent = nullptr);
    // With a transform of another class, such as a rectangle of the UI.
    static GameObject& Create(std::string name, std::unique_ptr<Transform> transform, Transform* parent = nullptr);
    // The first active object of that name, none when there is no such object.
    static GameObject* Find(std::string_view name);

    ~GameObject();
    GameObject(const GameObject&) = delete;
    GameObject& operator=(const GameObject&) = delete;

    std::string name;

    void Destroy();
    bool IsDestroyed() const { return destroyed; }

    bool ActiveSelf() const { return active; }
    // Active itself and below active objects only.
    bool ActiveInHierarchy() const { return activeInHierarchy; }
    void SetActive(bool active);

    Transform& GetTransform() const { return *transform; }

    template <class T, class... Args> T& AddComponent(Args&&... args) {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        Add(std::move(component));
        return added;
    }

    // The first component of a class or of one derived from it, none when there is none.
    template <class T> T* GetComponent() const {
        for (const auto& component : components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    // From the object itself downwards: each object before its children, and these in their order.
    template <class T> std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<T*> found;
        Collect(found, includeInactive);
        return found;
    }
    template <class T> T* GetComponentInChildren(bool includeInactive = false) const {
        auto found = GetComponentsInChildren<T>(includeInactive);
        return found.empty() ? nullptr : found.front();
    }

    // The first component of that class in the scene.
    template <class T> static T* FindComponent(bool includeInactive = false) {
        for (const auto& object : Objects())
            if (!object->destroyed && (includeInactive || object->activeInHierarchy))
                if (T* found = object->template GetComponent<T>()) return found;
        return nullptr;
    }

private:
    friend class Host;
    friend class Scene;
    friend class Transform;

    GameObject(std::string name, std::unique_ptr<Transform> transform);
    static const std::vector<std::unique_ptr<GameObject>>& Objects();

    void Add(std::unique_ptr<Component> component);
    void RefreshActivation();

    template <class T> void Collect(std::vector<T*>& found, bool includeInactive) const {
        if (!includeInactive && !activeInHierarchy) return;
        for (const auto& component : components)
            if (auto* one = dynamic_cast<T*>(component.get())) found.push_back(one);
        for (const Transform* child : transform->Children())
            child->GetGameObject().Collect(found, includeInactive);
    }

    std::unique_ptr<Transform> transform;
    std::vector<std::unique_ptr<Component>> components;
    bool active = true, activeInHierarchy = false, destroyed = false;
};

} // namespace engine
