/*
 * Keeps the playing state of one sound and works out how loud it is at a listener's place. Start
 * picks a recording and a pitch variation, Advance moves the clock, the fade and the muffling on,
 * and GainAt combines them with the distance. Start and SetTimeline take a new run number from a
 * counter shared by all sounds, which marks a restart or a jump as something other than steady
 * progress.
 */
#include "engine/audio/Sound.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace engine {

namespace {

constexpr float QuietBehindWalls = 0.35f;

uint32_t lastRun = 0;
std::minstd_rand chance; // of its own, so that what is heard never changes what happens

// Never the one that was heard last.
const std::string* ChooseRecording(const SoundEvent& event) {
    const size_t count = event.recordings.size();
    if (count == 0) return nullptr;
    size_t& last = event.lastRecording;
    // The first pick takes any recording, as `lastRecording` begins at SIZE_MAX. After that the
    // step is 1 to count - 1: of four recordings with 2 heard last, the next is 3, 0 or 1.
    if (last >= count) last = chance() % count;
    else if (count > 1) last = (last + 1 + chance() % (count - 1)) % count;
    return &event.recordings[last];
}

// No two shots are quite alike.
float ChooseVariation(const SoundEvent& event) {
    constexpr float most = 0.04f;
    if (event.group != SoundGroup::Effects || !event.isOneShot) return 1;
    return std::uniform_real_distribution<float>(1 - most, 1 + most)(chance);
}

} // namespace

Sound::Sound(std::shared_ptr<const SoundEvent> soundEvent)
    : distances(soundEvent->distances), event(std::move(soundEvent)) {}

void Sound::Start() {
    if (isReleased) return;
    state = SoundPlaybackState::Playing;
    recording = ChooseRecording(*event);
    variation = ChooseVariation(*event);
    // Muffling begins at its present value; only later changes glide.
    heardMuffled = muffled;
    run = ++lastRun;
    seconds = 0;
    fade = 1;
}

void Sound::Stop() {
    state = SoundPlaybackState::Stopped;
}

void Sound::FadeOut() {
    if (state != SoundPlaybackState::Stopped) state = SoundPlaybackState::Stopping;
}

int32_t Sound::Timeline() const {
    return state == SoundPlaybackState::Stopped ? -1 : static_cast<int32_t>(std::lround(seconds * 1000));
}

void Sound::SetTimeline(int32_t milliseconds) {
    if (state == SoundPlaybackState::Stopped) return;
    seconds = std::clamp(milliseconds, 0, event->lengthMs) / 1000.0;
    run = ++lastRun;
}

void Sound::Advance(float passed) {
    constexpr float fadeSeconds = 0.5f, corner = 0.25f; // in which somebody gets around it
    if (state == SoundPlaybackState::Stopping) fade -= passed / fadeSeconds;
    heardMuffled += std::clamp(muffled - heardMuffled, -passed / corner, passed / corner);
    // A higher pitch ends sooner: 2000 ms at 1.25 last 1.6 seconds.
    const double length = event->lengthMs / 1000.0 / HeardPitch();
    seconds += passed;
    // This has to come before the wrap below, which brings `seconds` under `length` again.
    if (playsOnce && !event->isOneShot && seconds >= length) FadeOut();
    if (!event->isOneShot && length > 0) seconds = std::fmod(seconds, length);
    if (fade <= 0 || (event->isOneShot && seconds >= length)) Stop();
}

float Sound::GainAt(Vector3 listener) const {
    const float gain = event->volume * volume * fade * share * std::lerp(1.0f, QuietBehindWalls, heardMuffled);
    if (!event->is3D || staysAtListener) return gain;
    const float full = std::max(distances.full, event->distances.full);
    const float end = std::max(distances.end, event->distances.end);
    const float distance = Length(position - listener);
    if (distance <= full) return gain;
    // Past this test full < distance < end holds, so the division and the root below are defined.
    // With 3 and 55, a distance of 29 leaves about 0.20 * 0.71 = 0.14 of the gain.
    if (distance >= end) return 0;
    // As in the open, but a little less, and down to nothing at the end.
    return gain * std::pow(full / distance, 0.7f) * std::sqrt((end - distance) / (end - full));
}

} // namespace engine
