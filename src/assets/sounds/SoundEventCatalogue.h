#pragma once

#include "engine/SoundEventId.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// The sound events of the game, by number and by name.
class SoundEventCatalogue {
public:
    static constexpr int32_t EntryCount = 1582; // of the older ones; newer ones are numbered by themselves
    static constexpr int32_t Silence = 1581;    // the empty event
    static constexpr int32_t FirstRecording = 5000;
    static constexpr int32_t FirstLine = 10000; // of newer lines that people say

    static SoundEventId Entry(int32_t number);
    // The empty event, and a line in the log, for a name that isn't there.
    static SoundEventId FindEvent(std::string_view name);

    // Their numbers by the names that maps and characters use.
    static const std::unordered_map<std::string, int32_t>& EventsByName();
};

// The long recordings of `talk/`: those of story/Recordings.cpp.
std::vector<std::string_view> NamesOfRecordings();
