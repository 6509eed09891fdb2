#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <span>
#include <string>

namespace engine {

// A sound as it reaches the listener's ears.
struct HeardSound {
    uint32_t run; // the same as long as it goes on, another one after each start and jump
    const std::string& recording;
    bool loops;
    float seconds; // into the recording
    float gain;
    float pitch;
    float muffled;     // 0 clear, 1 as behind a wall
    Vector3 direction; // x to the right, y up, z ahead; zero: from everywhere
    bool echoes;
};

// A device that makes sounds heard. Without one everything else goes on alike, in silence.
class SoundOutput {
public:
    virtual ~SoundOutput() = default;

    // Reads a recording ahead of its first use.
    virtual void Load(const std::string& recording) = 0;
    // All that is heard from now on. What is missing ends, what is new begins.
    virtual void Play(std::span<const HeardSound> sounds, float echo) = 0;
    // False once somebody has pulled the device out.
    virtual bool IsConnected() const { return true; }
};

} // namespace engine
