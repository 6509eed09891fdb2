#include "engine/Transform.h"

#include "engine/GameObject.h"
#include "foundation/Quaternions.h"

#include <algorithm>

namespace engine {

void Transform::SetParent(Transform* newParent, bool worldPositionStays) {
    for (const Transform* above = newParent; above; above = above->parent)
        if (above == this) throw std::logic_error("an object can't stand below itself: " + object->name);
    Vector3 position = Position();
    Quaternion rotation = Rotation();

    Detach();
    parent = newParent;
    if (parent) parent->children.push_back(this);

    if (worldPositionStays) {
        SetRotation(rotation);
        SetPosition(position);
    }
    object->RefreshActivation();
}

void Transform::Detach() {
    if (parent) std::erase(parent->children, this);
    parent = nullptr;
}

Transform* Transform::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (Transform* child : children) {
        if (child->object->name != first) continue;
        return slash == path.npos ? child : child->Find(path.substr(slash + 1));
    }
    return nullptr;
}

int Transform::SiblingIndex() const {
    if (!parent) return 0;
    return static_cast<int>(std::ranges::find(parent->children, this) - parent->children.begin());
}

void Transform::SetAsFirstSibling() {
    if (!parent) return;
    auto& row = parent->children;
    std::rotate(row.begin(), row.begin() + SiblingIndex(), row.begin() + SiblingIndex() + 1);
}

Vector3 Transform::Position() const {
    return parent ? parent->LocalToWorldMatrix().TransformPoint(localPosition) : localPosition;
}

void Transform::SetPosition(Vector3 position) {
    localPosition = parent ? parent->LocalToWorldMatrix().Inverse().TransformPoint(position) : position;
}

Quaternion Transform::Rotation() const {
    return parent ? parent->Rotation() * localRotation : localRotation;
}

void Transform::SetRotation(Quaternion rotation) {
    localRotation = parent ? Inverse(parent->Rotation()) * rotation : rotation;
}

Vector3 Transform::EulerAngles() const {
    return ::EulerAngles(Rotation());
}

void Transform::SetEulerAngles(Vector3 angles) {
    SetRotation(EulerRotation(angles));
}

void Transform::Rotate(Vector3 angles) {
    localRotation = localRotation * EulerRotation(angles);
}

void Transform::Translate(Vector3 way) {
    localPosition += ::Rotate(localRotation, way);
}

Matrix4x4 Transform::LocalToWorldMatrix() const {
    Matrix4x4 local = Matrix4x4::Place(localPosition, localRotation, localScale);
    return parent ? parent->LocalToWorldMatrix() * local : local;
}

} // namespace engine
