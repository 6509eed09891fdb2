#pragma once

#include "engine/SoundEventId.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Sounds that are paused and set louder together.
enum class SoundGroup : uint8_t { Effects, Ambience, Voices, Music, Interface };
inline constexpr size_t SoundGroupCount = 5;

// Heard in full up to the first distance, gone at the second.
struct SoundDistances {
    float full = 3, end = 55;
};

// What is heard when the game names an event.
struct SoundEvent {
    SoundEventId id{};
    SoundGroup group = SoundGroup::Effects;
    bool is3D = true;
    bool isOneShot = true; // else it goes on until it is stopped
    int32_t lengthMs = 0;
    float volume = 1;
    SoundDistances distances{};
    std::vector<std::string> recordings{}; // one of them by chance; none: silence
    mutable size_t lastRecording = SIZE_MAX;
};

// The events of the game, as its content has them.
class SoundBank {
public:
    SoundBank() = default;
    explicit SoundBank(std::vector<SoundEvent> events);

    // Throws std::runtime_error for a damaged file.
    static SoundBank Read(std::span<const std::byte> file);
    static std::string Write(std::span<const SoundEvent> events);

    std::shared_ptr<const SoundEvent> Find(const SoundEventId& id) const;
    size_t Size() const { return events.size(); }

private:
    std::map<SoundEventId, std::shared_ptr<const SoundEvent>> events;
};

// As 46f8b7c5-8ad5-404c-a183-d7b1838faecd.
std::string ToText(const SoundEventId& id);

} // namespace engine
