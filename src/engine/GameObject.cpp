/*
 * Creates scene objects and spreads activity through their tree. SetActive and Destroy change an
 * object's flags, and RefreshActivation derives the effective state from them, tells the
 * components and then goes down to the children.
 */
#include "engine/GameObject.h"

#include "engine/Component.h"
#include "engine/Scene.h"

namespace engine {

Transform& Component::GetTransform() const {
    return object->GetTransform();
}

GameObject& GameObject::Create(std::string name, Transform* parent) {
    return Create(std::move(name), std::make_unique<Transform>(), parent);
}

GameObject& GameObject::Create(std::string name, std::unique_ptr<Transform> transform, Transform* parent) {
    Scene::objects.emplace_back(new GameObject(std::move(name), std::move(transform)));
    GameObject& object = *Scene::objects.back();
    object.transform->SetParent(parent, false);
    return object;
}

GameObject::GameObject(std::string name, std::unique_ptr<Transform> place)
    : name(std::move(name)), transform(std::move(place)) {
    // The transform doesn't pass through Add, so its way back to the object is set here.
    transform->object = this;
}

GameObject::~GameObject() = default;

const std::vector<std::unique_ptr<GameObject>>& GameObject::Objects() {
    return Scene::objects;
}

GameObject* GameObject::Find(std::string_view name) {
    for (const auto& object : Scene::objects)
        if (object->activeInHierarchy && object->name == name) return object.get();
    return nullptr;
}

void GameObject::Add(std::unique_ptr<Component> component) {
    component->object = this;
    components.push_back(std::move(component));
    // Told even when the object is inactive: a Behaviour then puts off its Awake until the first
    // activation.
    components.back()->OnActivation(activeInHierarchy);
}

void GameObject::SetActive(bool wanted) {
    active = wanted;
    RefreshActivation();
}

void GameObject::RefreshActivation() {
    const Transform* parent = transform->Parent();
    bool now = active && !destroyed && (!parent || parent->GetGameObject().activeInHierarchy);
    if (now == activeInHierarchy) return;
    // Stored before anybody is told, so a nested call compares with the new state.
    activeInHierarchy = now;
    // Components and children may be added or leave while they are told; a second change meanwhile has told the rest.
    for (size_t i = 0; i < components.size() && activeInHierarchy == now; ++i)
        components[i]->OnActivation(now);
    for (int i = 0; i < transform->ChildCount() && activeInHierarchy == now; ++i)
        transform->GetChild(i)->GetGameObject().RefreshActivation();
}

void GameObject::Destroy() {
    if (destroyed) return;
    // Set first, so a component that destroys the object again while it is told returns at once.
    destroyed = true;
    transform->Detach();
    RefreshActivation();
    // Each child detaches itself in its own Destroy, which lets this loop end.
    while (transform->ChildCount() > 0)
        transform->GetChild(0)->GetGameObject().Destroy();
}

} // namespace engine
