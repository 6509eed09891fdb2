#pragma once

// The beat in which warnings blink: triangle waves from 0 to 1 and back that serve as alpha. They stand still while the
// game is paused.
class Blink {
public:
    static float Slow() { return slow.level; }
    static float Fast() { return fast.level; }
    // Once a frame.
    static void Update();

private:
    struct Wave {
        float rampsPerSecond;
        float level = 1;

        void Update(float time);
    };
    static Wave slow, fast;
};
