#pragma once

#include "engine/Program.h"
#include "engine/Routine.h"
#include "engine/SoundEventId.h"
#include "engine/ui/Painter.h"

#include <string>
#include <vector>

// An opening film with its sound. Its picture stays black; `videos/intro.json` tells how long: `{"seconds": 4.5}`.
struct IntroVideo {
    std::string clip;
    SoundEventId sound = {};
};

// What happens before the game itself: language and resolution as they were left, the opening films, of which there are
// none yet, and a notice. Any key goes on to the next thing.
class OpeningScreens : public engine::Program {
public:
    explicit OpeningScreens(std::vector<IntroVideo> videos = {});
    ~OpeningScreens() override;

    void Draw() override;
    bool IsDone() const override { return !run.IsRunning(); }

private:
    engine::Routine Run();
    engine::Routine ShowNotice();

    const std::vector<IntroVideo> videos;
    std::string notice;
    float noticeAlpha = 0;
    engine::Painter painter;
    engine::RoutineHandle run;
};
