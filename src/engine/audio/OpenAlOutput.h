#pragma once

#include "engine/audio/SoundOutput.h"

#include <AL/alc.h>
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

    void Load(const std::string& recording) override { BufferOf(recording); }
    void Play(std::span<const HeardSound> sounds, float echo) override;

private:
    OpenAlOutput(ALCdevice* device, ALCcontext* context);
    void SetUpEffects();
    unsigned BufferOf(const std::string& recording);
    unsigned Begin(const HeardSound& sound);
    void Shape(unsigned source, const HeardSound& sound) const;

    ALCdevice* device;
    ALCcontext* context;
    std::map<std::string, unsigned, std::less<>> buffers; // 0 for a recording that can't be read
    std::map<uint32_t, unsigned> sources;                 // by run
    std::vector<unsigned> ending;                         // sources that fade before they go
    unsigned room = 0, wall = 0;                          // an echo and a filter; 0: the device knows none
};

} // namespace engine
