#pragma once

#include "foundation/Service.h"
#include "foundation/Vector.h"
#include "world/lights/LightStyle.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class Entity;

namespace LightOption {
inline constexpr int32_t Off = 1;
inline constexpr int32_t Shimmer = 2; // no light, but motes around it
inline constexpr int32_t LightsPeople = 8;
} // namespace LightOption

// A lamp that the map placed.
struct LevelLamp {
    Vector3 origin;
    float radius = 0;
    float radiusSquared = 0;
    int32_t style = 0;
    Vector4 colour;
    Vector4 lightPosition; // in the engine's axes, as the shaders want it
};

// The lamps of one level, and the light styles that its switches turn on and off.
struct LevelLights {
    static constexpr size_t LightLimit = 512;
    static constexpr int32_t FirstStyle = 32;

    std::vector<std::shared_ptr<LevelLamp>> lights;
    std::array<LightStyle, 31> styles; // from FirstStyle on
};

// The light of the current level: styles that flicker and pulse, and the lamps that shine on each entity. Part of the
// simulation, so it works without drawing.
class Lighting {
public:
    static constexpr int32_t StyleCount = 64;
    // What a switched lamp puts into its style.
    static constexpr std::string_view OnPattern = "m";
    static constexpr std::string_view OffPattern = "a";

    Lighting();

    void SetStyleTable(LevelLights* table);
    // Forgets the lamps; the styles stay.
    static void ClearLamps(LevelLights& table) { table.lights.clear(); }

    // Once a frame.
    void Animate(float seconds);
    // Only the level's own styles, 32 to 62, can be set.
    void SetStyle(int32_t style, std::string_view letters);
    // As it is now; what the picture shows follows with the next step of the styles.
    float GetStyleValue(int32_t style) const;
    const std::array<float, StyleCount>& GetStyleValues() const { return styleValues; }
    // Swings between 0.2 and 1.
    float GetPulseValue() const { return pulseValue; }

    void AddLamp(Vector3 place, float radius, int32_t style, Vector3 colour);
    // Finds the nearest lamps that shine on the entity, four at most.
    void AssignEntityLights(Entity& entity);
    // A piece begins with the light of what it came off.
    void CopyState(const Entity& from, Entity& to, Vector3 position);

private:
    const LightStyle* FindStyle(int32_t style) const;
    void StepStyles();
    void RefreshStyleValues();
    bool ShinesOn(const LevelLamp& light, const Entity& entity) const;
    bool IsLightVisible(const Entity& entity, const LevelLamp& light) const;

    LevelLights* levelLights = nullptr;
    std::vector<std::shared_ptr<LevelLamp>> candidates; // of the entity being sampled
    std::array<LightStyle, 21> defaultStyles;           // 0 to 20; 21 to 31 are always dark
    LightStyle offStyle;                                // 63
    std::array<float, StyleCount> styleValues{};
    float styleTimer = 0.1f, pulseTimer = 0.1f;
    float pulsePhase = 0, pulseValue = 0;
};

inline Lighting& Lights() {
    return The<Lighting>();
}
