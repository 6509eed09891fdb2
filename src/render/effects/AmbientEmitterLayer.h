#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <vector>

class Character;
class Entity;
class SpriteLayer;

// The glow that is seen around a lamp.
struct AmbientEmitter {
    Vector3 position;
    float size = 0;
    int32_t style = 0;    // of its light
    float visibility = 0; // 1 in sight, then falling

    bool IsInSight(const Character& player, Vector3 eye, Vector3 forward) const;
};

// The lamps of one level, by the shape of their glow.
struct LevelEmitters {
    static constexpr size_t ShapeCount = 5, Room = 128;
    std::array<std::vector<AmbientEmitter>, ShapeCount> byShape;
};

class AmbientEmitterLayer {
public:
    explicit AmbientEmitterLayer(SpriteLayer& sprites) : sprites(sprites) {}

    void BindLevel(LevelEmitters* newLevel) { level = newLevel; }
    void Register(Entity& light);
    void Update(const Character& player, float seconds);

private:
    void Show(AmbientEmitter& emitter, size_t shape, float distance) const;

    LevelEmitters* level = nullptr;
    SpriteLayer& sprites;
};
