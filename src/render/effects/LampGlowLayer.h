#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Effect {
struct LampGlow;
}
struct Gaze;
class ParticleLayer;
class PlayerCharacter;

// The glow that is seen around a lamp.
struct LampGlow {
    Vector3 position;
    float size = 0;
    int32_t style = 0;    // of its light
    float visibility = 0; // 1 in sight, then falling

    bool IsInSight(const Gaze& gaze) const;
};

// The lamps of one level, by the shape of their glow.
struct LevelLampGlows {
    static constexpr size_t ShapeCount = 5, Room = 128;
    std::array<std::vector<LampGlow>, ShapeCount> byShape;
};

class LampGlowLayer {
public:
    explicit LampGlowLayer(ParticleLayer& particles) : particles(particles) {}

    void BindLevel(LevelLampGlows* newLevel) { level = newLevel; }
    void Register(const Effect::LampGlow& glow);
    void Update(const PlayerCharacter& player, float seconds);

private:
    void Show(const LampGlow& glow, size_t shape, float distance) const;

    LevelLampGlows* level = nullptr;
    ParticleLayer& particles;
};
