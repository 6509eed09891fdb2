#define AL_ALEXT_PROTOTYPES
#include "engine/audio/OpenAlOutput.h"

#include "engine/audio/RecordingFile.h"
#include "foundation/Log.h"

#include <AL/al.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine {

namespace {

constexpr float GreatestGain = 2; // a source can't have more than one, the listener can

} // namespace

std::unique_ptr<OpenAlOutput> OpenAlOutput::Open() {
    constexpr ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    auto output = OpenOn(alcOpenDevice(nullptr), attributes);
    if (!output) LogWarning("there is no sound device, the game stays silent");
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
    for (const auto& [run, source] : sources)
        alDeleteSources(1, &source);
    alDeleteSources(static_cast<ALsizei>(ending.size()), ending.data());
    for (const auto& [recording, buffer] : buffers)
        if (buffer) alDeleteBuffers(1, &buffer);
    if (room) alDeleteAuxiliaryEffectSlots(1, &room);
    if (wall) alDeleteFilters(1, &wall);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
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

unsigned OpenAlOutput::BufferOf(const std::string& recording) {
    auto [entry, isNew] = buffers.try_emplace(recording, 0);
    if (!isNew) return entry->second;
    try {
        const RecordingFile file = RecordingFile::Read(recording);
        alGenBuffers(1, &entry->second);
        alBufferData(entry->second, file.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, file.samples.data(),
                     static_cast<ALsizei>(file.samples.size() * sizeof(int16_t)), file.rate);
    } catch (const std::runtime_error& error) {
        LogError("the recording {} can't be read: {}", recording, error.what());
    }
    return entry->second;
}

unsigned OpenAlOutput::Begin(const HeardSound& sound) {
    const ALuint buffer = BufferOf(sound.recording);
    ALuint source = 0;
    alGenSources(1, &source);
    if (alGetError() != AL_NO_ERROR) return 0; // as many as the device can play already
    alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(source, AL_LOOPING, sound.loops);
    alSourcei(source, AL_AUXILIARY_SEND_FILTER_GAIN_AUTO, AL_FALSE); // the echo is as loud as the sound lets it be
    alSourcef(source, AL_SOURCE_RADIUS, 0.7f);                       // of a way of one: no ear hears anything alone
    return source;
}

void OpenAlOutput::Play(std::span<const HeardSound> sounds, float echo) {
    alDeleteSources(static_cast<ALsizei>(ending.size()), ending.data());
    ending.clear();
    std::erase_if(sources, [&](const auto& entry) {
        if (std::ranges::find(sounds, entry.first, &HeardSound::run) != sounds.end()) return false;
        alSourcef(entry.second, AL_GAIN, 0); // the device gets there by and by, without a click
        ending.push_back(entry.second);
        return true;
    });
    if (room) alAuxiliaryEffectSlotf(room, AL_EFFECTSLOT_GAIN, echo);
    for (const HeardSound& sound : sounds) {
        auto entry = sources.find(sound.run);
        const bool isNew = entry == sources.end();
        if (isNew) entry = sources.emplace(sound.run, Begin(sound)).first;
        const ALuint source = entry->second;
        if (source == 0) continue;
        Shape(source, sound);
        if (!isNew) continue;
        if (sound.loops) alSourcef(source, AL_GAIN, 0); // it comes as it goes
        alGetError();                                   // only the next call counts
        alSourcef(source, AL_SEC_OFFSET, sound.seconds);
        if (alGetError() == AL_NO_ERROR) alSourcePlay(source); // else the recording is missing or over
    }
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
