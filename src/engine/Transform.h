#pragma once

#include "foundation/Matrix4x4.h"

#include <string_view>
#include <vector>

namespace engine {

class GameObject;

// Where an object stands, and its place in the tree of objects. Local values are seen from the parent.
class Transform {
public:
    Transform() = default;
    virtual ~Transform() = default;
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};

    GameObject& GetGameObject() const { return *object; }

    Transform* Parent() const { return parent; }
    // Puts it behind the parent's other children. The object keeps its place in the world, or its local values.
    void SetParent(Transform* newParent, bool worldPositionStays = true);
    int ChildCount() const { return static_cast<int>(children.size()); }
    Transform* GetChild(int index) const { return children.at(index); }
    const std::vector<Transform*>& Children() const { return children; }
    // A descendant by its names from here, such as `Footer/ApplyButton`; none when there is no such object.
    Transform* Find(std::string_view path) const;
    int SiblingIndex() const;
    void SetAsFirstSibling();

    Vector3 Position() const;
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Vector3 EulerAngles() const;
    void SetEulerAngles(Vector3 angles);

    // By angles and a way of its own axes.
    void Rotate(Vector3 angles);
    void Translate(Vector3 way);

    Matrix4x4 LocalToWorldMatrix() const;

private:
    friend class GameObject;
    void Detach();

    GameObject* object = nullptr;
    Transform* parent = nullptr;
    std::vector<Transform*> children;
};

} // namespace engine
