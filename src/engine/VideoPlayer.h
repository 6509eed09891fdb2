#pragma once

#include "engine/Behaviour.h"
#include "engine/Event.h"

#include <string>

namespace engine {

// Plays a clip of the game's files, `videos/intro.json` with its length: `{"seconds": 4.5}`. The picture stays black.
// A clip that can't be opened never gets prepared and leaves an error.
class VideoPlayer : public Behaviour {
public:
    std::string clip;
    float targetCameraAlpha = 1;
    Event<VideoPlayer&> seekCompleted;
    Event<VideoPlayer&, double> clockResync; // the picture's time in seconds has been set anew

    void Prepare();
    bool IsPrepared() const { return length > 0; }
    const std::string& Error() const { return error; }
    void Play();
    bool IsPlaying() const { return playing; }
    void Stop();

    double Time() const { return time; }
    void SetTime(double seconds);
    double Length() const { return length; }

private:
    void Update() override;

    std::string error;
    double time = 0, length = 0;
    bool playing = false;
};

} // namespace engine
