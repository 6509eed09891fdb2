#pragma once

#include "combat/damage/Rubble.h"
#include "entities/Kinds.h"

#include <string_view>

// What comes off bodies.

// A mesh torn out of a body. It stains the ground below and fades away after some seconds.
class BodyChunk : public Rubble {
public:
    static constexpr int32_t Kind = Kinds::BodyChunk;

    BodyChunk();

    // From the place of one mesh of the victim, which frees the chunk when there is no such mesh.
    void Launch(Entity& victim, int32_t part, int32_t mesh, Vector3 direction);
    void LaunchFromEffect(Vector3 origin, Vector3 velocity);

private:
    void Age() override;
    void DropGroundMark();
};

// A small splinter. It is gone after two seconds or the first hit.
class BodySplinter : public Rubble {
public:
    static constexpr int32_t Kind = 284;

    BodySplinter();

    void Launch(float speed, Vector3 origin, Vector3 baseVelocity);
};

// Something that a character wore. It stays where it falls.
class WornThing : public Rubble {
public:
    static constexpr int32_t Kind = 285;

    WornThing();

    void Launch(std::string_view modelName, Vector3 origin, Vector3 direction);
};

// All that is left of a character that was torn apart.
class LastPiece : public Rubble {
public:
    static constexpr int32_t Kind = 294;

    LastPiece();

    void Launch(const Entity& source, Vector3 offset);
};

// Chunks that fly off from around a place.
struct ChunkBurst {
    Vector3 position, direction = {};
    int32_t count = 1;
    float speed = 0;
    float spread = 0; // of the places where they begin
};
void ThrowBodyChunks(const ChunkBurst& burst);
