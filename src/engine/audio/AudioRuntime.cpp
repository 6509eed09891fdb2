/*
 * Keeps one file-wide state: the sounds made so far, the bank they come from, volumes, echo and
 * the listener's pose. The setters only store values. Update then moves the clocks, works out how
 * loud and from which side each sound reaches the listener, and hands that list to the output.
 * Time passes the same without an output, since sounds are advanced here and not by the device. A
 * sound's life starts in Create and ends in the Update that finds it stopped and no longer usable
 * by a holder.
 */
#include "engine/audio/AudioRuntime.h"

#include "engine/audio/SoundOutput.h"
#include "engine/Resources.h"
#include "foundation/Log.h"
#include "foundation/Quaternions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <utility>
#include <vector>

namespace engine {

namespace {

constexpr const char* BankFile = "sounds/bank.json";

struct Group {
    float volume = 1;
    bool isPaused = false;
};

struct Runtime {
    std::unique_ptr<SoundOutput> output;
    // A failed read leaves an empty bank here, so the file isn't tried again until Reset.
    std::optional<SoundBank> bank; // read at its first use
    std::vector<std::shared_ptr<Sound>> sounds;
    std::array<Group, SoundGroupCount> groups;
    float volume = 1;
    float echo = 0, wantedEcho = 0;
    Vector3 listenerPosition;
    Quaternion listenerRotation;
    std::vector<HeardSound> heard;
};

Runtime runtime;

Group& GroupOf(SoundGroup group) {
    return runtime.groups[static_cast<size_t>(group)];
}

// A missing or damaged bank becomes an empty one, so callers need no error path of their own.
SoundBank ReadBank() {
    auto file = Resources::ReadFile(BankFile);
    if (!file) {
        LogOnce(LogLevel::Warning, fmt::format("{}: there is no sound bank, the game stays silent", BankFile));
        return {};
    }
    try {
        return SoundBank::Read(*file);
    } catch (const std::runtime_error& error) {
        LogError("{}: {}", BankFile, error.what());
        return {};
    }
}

std::shared_ptr<const SoundEvent> FindEvent(const SoundEventId& id) {
    if (!runtime.bank) runtime.bank = ReadBank();
    auto event = runtime.bank->Find(id);
    // With an empty bank the cause is already in the log, so single events aren't reported.
    if (!event && runtime.bank->Size() != 0)
        LogOnce(LogLevel::Error, fmt::format("{}: the sound bank has no event {}", BankFile, ToText(id)));
    return event;
}

// What surrounds the listener comes from the left, and at another place of the recording from the right.
void AddBothSides(HeardSound sound, float length) {
    constexpr uint32_t otherRun = 0x80000000;
    sound.gain *= 0.8f;
    sound.direction = {-1, 0, 0};
    runtime.heard.push_back(sound);
    sound.run |= otherRun;
    sound.seconds = std::fmod(sound.seconds + length / 2, length);
    sound.direction = {1, 0, 0};
    runtime.heard.push_back(sound);
}

} // namespace

// Drops the bank, group settings and listener too, so a bank of one's own has to be set after
// this.
void AudioRuntime::Reset(std::unique_ptr<SoundOutput> output) {
    runtime = {};
    SetOutput(std::move(output));
}

// Sounds under way stay in the list, so the new output picks them up in the middle at the next
// Update.
void AudioRuntime::SetOutput(std::unique_ptr<SoundOutput> output) {
    runtime.output = std::move(output);
}

bool AudioRuntime::HasOutput() {
    return runtime.output && runtime.output->IsConnected();
}

void AudioRuntime::SetBank(SoundBank bank) {
    runtime.bank = std::move(bank);
}

std::shared_ptr<Sound> AudioRuntime::Create(const SoundEventId& id) {
    auto event = FindEvent(id);
    if (!event) return nullptr;
    // The list shares ownership with the caller, so a sound that plays on isn't cut off when the
    // caller lets go of it.
    return runtime.sounds.emplace_back(std::make_shared<Sound>(std::move(event)));
}

void AudioRuntime::Preload(const SoundEventId& id) {
    auto event = FindEvent(id);
    // Without an output this still reads the bank, and reports an event that it lacks.
    if (!event || !runtime.output) return;
    for (const std::string& recording : event->recordings)
        runtime.output->Load(recording);
}

void AudioRuntime::StopAllOf(const SoundEventId& event) {
    // Leaves the list as it is; the next Update takes out what has ended.
    for (const auto& sound : runtime.sounds) {
        if (sound->Event().id != event) continue;
        sound->Stop();
        sound->Release();
    }
}

void AudioRuntime::SetGroupPaused(SoundGroup group, bool paused) {
    GroupOf(group).isPaused = paused;
}
void AudioRuntime::SetGroupVolume(SoundGroup group, float volume) {
    GroupOf(group).volume = volume;
}
void AudioRuntime::SetVolume(float volume) {
    runtime.volume = volume;
}
// Only the aim: Update brings the heard echo there bit by bit.
void AudioRuntime::SetEcho(float strength) {
    runtime.wantedEcho = strength;
}
void AudioRuntime::PutListener(Vector3 position, Quaternion rotation) {
    runtime.listenerPosition = position;
    runtime.listenerRotation = rotation;
}

// Many pellets or barrels of one moment together are only a little louder than one.
void AudioRuntime::ShareBeginnings() {
    std::map<const SoundEvent*, int> counts;
    const auto begins = [](const Sound& sound) {
        return sound.state == SoundPlaybackState::Playing && sound.seconds == 0 && !sound.isPaused;
    };
    for (const auto& sound : runtime.sounds)
        if (begins(*sound)) ++counts[&sound->Event()];
    for (const auto& sound : runtime.sounds)
        if (begins(*sound)) sound->share = std::pow(static_cast<float>(counts[&sound->Event()]), -0.33f);
}

void AudioRuntime::Update(float seconds) {
    constexpr float leastGain = 0.001f, echoChange = 2; // in a second
    // From 0 to 1 takes half a second. Negative seconds would turn the bounds of the clamp around,
    // which it doesn't allow.
    runtime.echo += std::clamp(runtime.wantedEcho - runtime.echo, -seconds * echoChange, seconds * echoChange);
    runtime.heard.clear();
    ShareBeginnings();
    for (const auto& sound : runtime.sounds) {
        const SoundEvent& event = sound->Event();
        const Group& group = GroupOf(event.group);
        // What is paused keeps its time and is left out of the list, so it goes on from the same
        // place later.
        if (sound->State() == SoundPlaybackState::Stopped || sound->isPaused || group.isPaused) continue;
        // The output has to start where this step begins, so the time is taken before Advance.
        const auto begun = static_cast<float>(sound->seconds);
        sound->Advance(seconds);
        const float gain = sound->GainAt(runtime.listenerPosition) * group.volume * runtime.volume;
        // Checked only after Advance: a sound too quiet to hear keeps its time and comes back at
        // the right place.
        if (!sound->recording || gain < leastGain || sound->State() == SoundPlaybackState::Stopped) continue;

        const bool hasPlace = event.is3D && !sound->staysAtListener;
        // Still in the world's axes; the inverse rotation below turns it into the listener's.
        const Vector3 way = sound->position - runtime.listenerPosition;
        HeardSound heard{.run = sound->run,
                         .recording = *sound->recording,
                         .loops = !event.isOneShot,
                         .seconds = begun * sound->HeardPitch(),
                         .gain = gain,
                         .pitch = sound->HeardPitch(),
                         .muffled = sound->heardMuffled,
                         .direction = hasPlace ? Rotate(Inverse(runtime.listenerRotation), way) : Vector3{},
                         .echoes = event.is3D && event.group != SoundGroup::Ambience};
        if (heard.loops && event.is3D && !hasPlace) AddBothSides(heard, event.lengthMs / 1000.0f);
        else runtime.heard.push_back(heard);
    }
    if (runtime.output) runtime.output->Play(runtime.heard, runtime.echo);
    // Nobody can start these again.
    std::erase_if(runtime.sounds, [](const auto& sound) {
        // A count of one is the list's own pointer.
        return sound->State() == SoundPlaybackState::Stopped && (!sound->IsValid() || sound.use_count() == 1);
    });
}

// With the output set aside, Update moves the time but plays nothing.
void AudioRuntime::UpdateUnheard(float seconds) {
    auto output = std::exchange(runtime.output, nullptr);
    Update(seconds);
    runtime.output = std::move(output);
}

} // namespace engine
