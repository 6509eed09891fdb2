#pragma once

#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <vector>

class Entity;

namespace engine {
class Painter;
}

// The edges of the screen redden with each hit, the more it hurts, and clear at once.
class HurtGlow {
public:
    void Flash(int32_t damage);
    void Hide() { strength = 0; }
    void Update();
    void Draw(engine::Painter& painter) const;

private:
    float strength = 0;
};

// Arrows around the middle of the screen that point to whoever hurt the player.
class DamageIndicatorPool {
public:
    // Nothing for what has no direction: the world, the player himself, nobody.
    void Show(Entity* attacker);
    void HideAll() { indicators.clear(); }
    void Update();
    void Draw(engine::Painter& painter) const;

    // How far an arrow must turn from straight up, in degrees: positive to the left.
    static float GetDirectionAngle(Vector3 viewer, Vector3 viewAngles, Vector3 source);

    size_t Count() const { return indicators.size(); }

private:
    struct Indicator {
        EntityRef attacker;
        Vector3 source;  // where he was last
        float startTime; // game time
    };
    std::vector<Indicator> indicators;
};
