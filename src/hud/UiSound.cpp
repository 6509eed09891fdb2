#include "hud/UiSound.h"

#include "engine/Time.h"
#include "world/sound/SoundSystem.h"

void PlayUiSound(SoundEventId event) {
    static SoundEventId last;
    static int lastFrame = 0;
    if (event == last && lastFrame == engine::Time::FrameCount()) return;
    last = event;
    lastFrame = engine::Time::FrameCount();
    Sound().PlayAt(event, {}, {.distance = SoundReach::AtListener});
}
