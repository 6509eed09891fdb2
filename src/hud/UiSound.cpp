/*
 * Plays interface sounds by their catalogue number at the listener, skipping an immediate repeat
 * within the same frame.
 */
#include "hud/UiSound.h"

#include "engine/Time.h"
#include "world/sound/SoundSystem.h"

void PlayUiSound(UiSound sound) {
    static UiSound last;
    static int lastFrame = 0;
    if (sound == last && lastFrame == engine::Time::FrameCount()) return;
    last = sound;
    lastFrame = engine::Time::FrameCount();
    Sound().PlayAt(static_cast<int32_t>(sound), {}, {.distance = SoundReach::AtListener});
}
