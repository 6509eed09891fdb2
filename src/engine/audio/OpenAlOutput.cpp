#define AL_ALEXT_PROTOTYPES
#include "engine/audio/OpenAlOutput.h"

#include "engine/audio/RecordingFile.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <AL/al.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

namespace engine {

namespace {

constexpr float GreatestGain = 2; // a source can't have more than one, the listener can

// What reaches the ear that hears more of it.
float NearerEar(Vector3 direction) {
    constexpr float sides = 0.7f;
    return std::sqrt((1 + sides * std::fabs(Normalized(direction).x)) / 2);
}

// The highest of those that come in this frame and the next ones.
float PeakAhead(const std::vector<float>& peaks, const HeardSound& sound) {
    constexpr size_t ahead = 5;
    const auto first = std::min(static_cast<size_t>(sound.seconds * RecordingFile::PeaksInSecond), peaks.size());
    const std::span coming = std::span(peaks).subspan(first, std::min(ahead, peaks.size() - first));
    return coming.empty() ? 0 : std::ranges::max(coming);
}

} // namespace

std::unique_ptr<OpenAlOutput> OpenAlOutput::Open() {
    const std::string settings = Resources::ContentFolder() + "/config/sound_device.conf";
    setenv("ALSOFT_CONF", settings.c_str(), 0); // who has set his own keeps it
    constexpr ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    auto output = OpenOn(alcOpenDevice(nullptr), attributes);
    if (!output) LogOnce(LogLevel::Warning, "there is no sound device, the game is silent");
    return output;
}

std::unique_ptr<OpenAlOutput> OpenAlOutput::OpenOn(ALCdevice* device, const int* attributes) {
    ALCcontext* context = device ? alcCreateContext(device, attributes) : nullptr;
    if (context && alcMakeContextCurrent(context))
        return std::unique_ptr<OpenAlOutput>(new OpenAlOutput(device, context));
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    return nullptr;
}

OpenAlOutput::OpenAlOutput(ALCdevice* openDevice, ALCcontext* newContext) : device(openDevice), context(newContext) {
    alDistanceModel(AL_NONE); // loudness comes with each sound
    alListenerf(AL_GAIN, GreatestGain);
    if (alcIsExtensionPresent(device, ALC_EXT_EFX_NAME)) SetUpEffects();
}

OpenAlOutput::~OpenAlOutput() {
    for (const auto& [run, voice] : voices)
        alDeleteSources(1, &voice.source);
    alDeleteSources(static_cast<ALsizei>(ending.size()), ending.data());
    for (const auto& [name, recording] : recordings)
        alDeleteBuffers(1, &recording.buffer);
    if (room) alDeleteAuxiliaryEffectSlots(1, &room);
    if (wall) alDeleteFilters(1, &wall);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

bool OpenAlOutput::IsConnected() const {
    ALCint isConnected = ALC_TRUE;
    if (alcIsExtensionPresent(device, "ALC_EXT_disconnect")) alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    return isConnected == ALC_TRUE;
}

// A hall of bare walls, as the game's houses are, and what takes the high tones away.
void OpenAlOutput::SetUpEffects() {
    alGenFilters(1, &wall);
    alFilteri(wall, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    ALuint effect = 0;
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alEffectf(effect, AL_REVERB_GAIN, 0.7f);
    alEffectf(effect, AL_REVERB_DECAY_TIME, 1.3f);
    alEffectf(effect, AL_REVERB_DECAY_HFRATIO, 0.6f);
    alEffectf(effect, AL_REVERB_REFLECTIONS_GAIN, 0.3f);
    alEffectf(effect, AL_REVERB_LATE_REVERB_GAIN, 1);
    alGenAuxiliaryEffectSlots(1, &room);
    alAuxiliaryEffectSloti(room, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(effect));
    alDeleteEffects(1, &effect); // the slot keeps its settings
    alGetError();
}

OpenAlOutput::Recording& OpenAlOutput::Find(const std::string& name) {
    auto [entry, isNew] = recordings.try_emplace(name);
    Recording& recording = entry->second;
    recording.lastHeard = now;
    if (isNew) {
        auto when = std::launch::deferred;
        if (RecordingFile::IsLong(name)) when |= std::launch::async; // if there can be another thread
        recording.arriving = std::async(when, &RecordingFile::Read, name);
    }
    const bool hasArrived = recording.arriving.valid() &&
                            recording.arriving.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
    if (hasArrived) TakeIn(name, recording);
    return recording;
}

void OpenAlOutput::Load(const std::string& name) {
    Recording& recording = Find(name);
    if (recording.arriving.valid()) TakeIn(name, recording);
}

void OpenAlOutput::TakeIn(const std::string& name, Recording& recording) {
    try {
        RecordingFile file = recording.arriving.get();
        recording.bytes = file.samples.size() * sizeof(int16_t);
        recording.peaks = std::move(file.peaks);
        alGenBuffers(1, &recording.buffer);
        alBufferData(recording.buffer, file.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, file.samples.data(),
                     static_cast<ALsizei>(recording.bytes), file.rate);
        heldBytes += recording.bytes;
    } catch (const std::runtime_error& error) {
        LogError("the recording {} can't be read: {}", name, error.what());
    }
    ForgetUnheard();
}

// A game goes through far more recordings than a level needs.
void OpenAlOutput::ForgetUnheard() {
    constexpr size_t most = 32 << 20;
    constexpr uint32_t justHeard = 2;
    while (heldBytes > most) {
        const auto oldest = std::ranges::min_element(recordings, {}, [](const auto& entry) {
            return entry.second.bytes == 0 ? UINT32_MAX : entry.second.lastHeard; // what can't be read is told once
        });
        if (oldest->second.bytes == 0 || oldest->second.lastHeard + justHeard >= now) return;
        alGetError();
        alDeleteBuffers(1, &oldest->second.buffer);
        if (alGetError() != AL_NO_ERROR) return; // its source still fades
        heldBytes -= oldest->second.bytes;
        recordings.erase(oldest);
    }
}

// Everything gets quieter for a moment rather than louder than the device can play.
void OpenAlOutput::MakeRoom(std::span<const HeardSound> sounds) {
    constexpr float most = 0.9f, recovery = 0.05f;
    std::map<std::string_view, float> peaks; // the same recording twice meets itself
    for (const HeardSound& sound : sounds)
        if (const auto voice = voices.find(sound.run); voice != voices.end())
            peaks[sound.recording] += NearerEar(sound.direction) * std::min(sound.gain, GreatestGain) *
                                      PeakAhead(voice->second.recording->peaks, sound);
    float together = 0;
    for (const auto& [recording, peak] : peaks)
        together = std::hypot(together, peak);
    loudness = std::min(std::lerp(loudness, 1.0f, recovery), most / std::max(together, most));
    alListenerf(AL_GAIN, GreatestGain * loudness);
}

OpenAlOutput::Voice OpenAlOutput::Begin(const HeardSound& sound, Recording& recording) {
    Voice voice{0, &recording};
    alGenSources(1, &voice.source);
    if (alGetError() != AL_NO_ERROR) return {0, &recording}; // as many as the device can play already
    const ALuint source = voice.source;
    alSourcei(source, AL_BUFFER, static_cast<ALint>(recording.buffer));
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(source, AL_LOOPING, sound.loops);
    alSourcei(source, AL_AUXILIARY_SEND_FILTER_GAIN_AUTO, AL_FALSE); // the echo is as loud as the sound lets it be
    alSourcef(source, AL_SOURCE_RADIUS, 0.7f);                       // of a way of one: no ear hears anything alone
    return voice;
}

int64_t OpenAlOutput::DeviceTime() const {
    ALCint64SOFT time = 0;
    alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &time);
    return time;
}

// The device gets to silence by and by, without a click, but not before it next asks for sound.
void OpenAlOutput::EndUnheard(std::span<const HeardSound> sounds) {
    constexpr size_t most = 64; // else a device that hangs for a while would use up all sources
    if (DeviceTime() != deviceTime || ending.size() > most) {
        alDeleteSources(static_cast<ALsizei>(ending.size()), ending.data());
        ending.clear();
    }
    std::erase_if(voices, [&](const auto& entry) {
        if (std::ranges::find(sounds, entry.first, &HeardSound::run) != sounds.end()) return false;
        alSourcef(entry.second.source, AL_GAIN, 0);
        ending.push_back(entry.second.source);
        return true;
    });
    deviceTime = DeviceTime();
}

void OpenAlOutput::Play(std::span<const HeardSound> sounds, float echo) {
    ++now;
    EndUnheard(sounds);
    if (room) alAuxiliaryEffectSlotf(room, AL_EFFECTSLOT_GAIN, echo);
    for (const HeardSound& sound : sounds) {
        auto entry = voices.find(sound.run);
        const bool isNew = entry == voices.end();
        if (isNew) {
            Recording& recording = Find(sound.recording);
            if (recording.arriving.valid()) continue; // it joins in when it is there
            entry = voices.emplace(sound.run, Begin(sound, recording)).first;
        }
        entry->second.recording->lastHeard = now;
        const ALuint source = entry->second.source;
        if (source == 0) continue;
        Shape(source, sound);
        if (!isNew) continue;
        // What doesn't begin at its very start comes as it goes.
        const float start = sound.loops ? std::max(sound.seconds, 0.001f) : sound.seconds;
        alGetError(); // only the next call counts
        alSourcef(source, AL_SEC_OFFSET, start);
        if (alGetError() == AL_NO_ERROR) alSourcePlay(source); // else the recording is missing or over
    }
    MakeRoom(sounds);
}

void OpenAlOutput::Shape(unsigned source, const HeardSound& sound) const {
    constexpr float highBehindWalls = 0.03f;
    alSourcef(source, AL_GAIN, std::min(sound.gain / GreatestGain, 1.0f));
    alSourcef(source, AL_PITCH, sound.pitch);
    const Vector3 way = Normalized(sound.direction);
    alSource3f(source, AL_POSITION, way.x, way.y, -way.z);
    if (!wall) return;
    alFilterf(wall, AL_LOWPASS_GAINHF, std::pow(highBehindWalls, sound.muffled));
    const auto filter = static_cast<ALint>(wall);
    alSourcei(source, AL_DIRECT_FILTER, filter); // the source keeps the filter as it is now
    if (sound.echoes) alSource3i(source, AL_AUXILIARY_SEND_FILTER, static_cast<ALint>(room), 0, filter);
}

} // namespace engine
