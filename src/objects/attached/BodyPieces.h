#pragma once

#include "entities/Entity.h"

// What comes off bodies.

// A mesh torn out of a body (kind 283).
class BodyChunkEntity : public Entity {
public:
    void Launch(Entity& victim, int32_t part, int32_t mesh, Vector3 direction);
    void LaunchFromEffect(Vector3 origin, Vector3 velocity);
};

// A small splinter (kind 284).
class BodyPieceEntity : public Entity {
public:
    void Launch(float speed, Vector3 origin, Vector3 baseVelocity);
};

// Something that a character wore (kind 285).
class DetachedPartEntity : public Entity {
public:
    void Launch(std::string_view modelName, Vector3 origin, Vector3 direction);
};
