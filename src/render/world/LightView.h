#pragma once

#include "foundation/Matrix4x4.h"
#include "render/views/ProjectionBuilder.h"
#include "render/views/ViewFrustum.h"

class Entity;

// A light that casts shadows. What carries it casts none.
struct LightSource {
    Vector4 eye; // in the engine's axes
    Vector3 place;
    float range = 0;
    const Entity* carrier = nullptr;
};

// One of the directions in which a light looks for what is in its way.
struct LightView {
    Matrix4x4 viewProjection;
    ViewFrustum frustum;

    LightView(const LightSource& light, const ProjectionBuilder::ViewAxes& axes, float fieldOfView);
    bool Sees(const Entity& entity) const;
};
