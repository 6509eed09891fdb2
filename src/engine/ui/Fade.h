#pragma once

namespace engine {

// An opacity on its way to another one. It runs by itself and ends exactly on its target.
class Fade {
public:
    explicit Fade(float alpha = 0) : from(alpha), target(alpha) {}

    // In game time, or in real time that runs on behind menus. Zero seconds act at once.
    void To(float alpha, float seconds, bool inRealTime = false);
    float Alpha() const;
    float Target() const { return target; }

private:
    float from, target;
    float start = 0, duration = 0;
    bool isRealTime = false;
};

} // namespace engine
