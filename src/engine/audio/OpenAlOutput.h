#pragma once

#include "engine/audio/RecordingFile.h"
#include "engine/audio/SoundOutput.h"

#include <AL/alc.h>
#include <future>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Plays through the system's usual sound device.
class OpenAlOutput final : public SoundOutput {
public:
    // None, with the reason in the log, when there is no device.
    static std::unique_ptr<OpenAlOutput> Open();
    // Takes over an open device; none when it is missing or refuses these settings of a context.
    static std::unique_ptr<OpenAlOutput> OpenOn(ALCdevice* device, const int* attributes);
    ~OpenAlOutput() override;

    void Load(const std::string& recording) override;
    void Play(std::span<const HeardSound> sounds, float echo) override;
    bool IsConnected() const override;

private:
    OpenAlOutput(ALCdevice* device, ALCcontext* context);
    struct Recording {
        std::future<RecordingFile> arriving; // while a long one is being read
        unsigned buffer = 0;                 // 0: it can't be read
        size_t bytes = 0;
        std::vector<float> peaks; // of each hundredth of a second
        uint32_t lastHeard = 0;   // the number of that call of Play
    };
    struct Voice {
        unsigned source = 0;
        Recording* recording = nullptr;
    };

    void SetUpEffects();
    Recording& Find(const std::string& name);
    void TakeIn(const std::string& name, Recording& recording);
    void ForgetUnheard();
    void MakeRoom(std::span<const HeardSound> sounds);
    int64_t DeviceTime() const; // how much it has asked for
    void EndUnheard(std::span<const HeardSound> sounds);
    Voice Begin(const HeardSound& sound, Recording& recording);
    void Shape(unsigned source, const HeardSound& sound) const;

    ALCdevice* device;
    ALCcontext* context;
    std::map<std::string, Recording, std::less<>> recordings;
    size_t heldBytes = 0;             // of all recordings
    uint32_t now = 0;                 // calls of Play
    std::map<uint32_t, Voice> voices; // by run
    std::vector<unsigned> ending;     // sources that fade before they go
    int64_t deviceTime = 0;           // at the last call of Play
    float loudness = 1;               // of everything, less while too much is heard at once
    unsigned room = 0, wall = 0;      // an echo and a filter; 0: the device knows none
};

} // namespace engine
