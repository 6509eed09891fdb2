#pragma once

#include "engine/Behaviour.h"
#include "engine/SoundEventId.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Painter;
class Sound;
class VideoPlayer;
} // namespace engine

// An opening film. Its sound follows the picture.
struct IntroVideo {
    std::string clip;
    SoundEventId sound = {};
};

// What happens before the game itself: language and resolution as they were left, the opening films, a notice, and then
// the main scene. Any key goes on to the next thing.
class BootLoader : public engine::Behaviour {
public:
    explicit BootLoader(std::vector<IntroVideo> videos);
    ~BootLoader() override;

private:
    void Start() override { StartCoroutine(Run()); }

    engine::Routine Run();
    engine::Routine PlayVideo(const IntroVideo& video);
    engine::Routine ShowNotice();
    void Draw() const;

    const std::vector<IntroVideo> videos;
    engine::VideoPlayer* player = nullptr;
    std::shared_ptr<engine::Sound> sound;
    std::string notice;
    float noticeAlpha = 0;
    std::unique_ptr<engine::Painter> painter;
    int overlayListener = 0;
};
