#pragma once

#include "foundation/Vector.h"

#include <vector>

class Entity;

// A light in the air, of a flash or of something that glows.
struct DynamicLight {
    Vector3 position;
    Vector3 previousPosition; // at the start of the step
    Vector3 colour;
    float radius = 0;
    const Entity* carrier = nullptr; // casts no shadow in its own light; only ever compared
    // Of one that fades.
    float startRadius = 0, lifetime = 0, timeLeft = 0;
};

// A lamp that somebody carries before him.
struct CarriedLamp {
    bool isPlayers = false;
    Vector3 position, previousPosition;
    Vector3 angles, previousAngles;
    const Entity* carrier = nullptr;
};

// The lights that come and go with what happens. Part of the simulation, so it works without drawing; each kind has
// room for a number of lights, and those beyond it are dropped.
class DynamicLightLayer {
public:
    // For this step only: whoever carries a light adds it anew each time.
    void AddCarriedLight(const Entity& entity, Vector3 colour, float radius);
    void AddMovingLight(Vector3 position, Vector3 previousPosition, Vector3 colour, float radius);
    void AddCarriedLamp(const Entity& carrier);
    // Shrinks to nothing over its lifetime, in seconds.
    void AddFadingLight(Vector3 position, Vector3 colour, float radius, float lifetime);

    void BeginStep();
    void Update(float seconds);
    void Clear();

    // Those that follow something, and those that stay where they began.
    const std::vector<DynamicLight>& MovingLights() const { return movingLights; }
    const std::vector<DynamicLight>& FadingLights() const { return fadingLights; }
    const std::vector<CarriedLamp>& CarriedLamps() const { return carriedLamps; }

private:
    std::vector<DynamicLight> movingLights, fadingLights;
    std::vector<CarriedLamp> carriedLamps;
};
