/*
 * Lists what voices say, one line for each sound event, with its text, pitch and loudness. Lines
 * of the voice categories are added first and those of traders after them; the first line for an
 * event stays, and later ones are ignored. Lines without text are dropped at the end, and the list
 * comes out in the order of the events.
 */
#include "builder/SpokenLines.h"

#include "audio/SoundEventCatalogue.h"
#include "audio/voices/VoiceCategories.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

constexpr int32_t LastCategory = 116;
constexpr float PlayerPitch = 112, TraderPitch = 100, RoughPitch = 96, UsualPitch = 126;

using Texts = std::map<std::string, std::string>;

Texts ReadTexts(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file.string() + " is missing");
    return nlohmann::json::parse(stream);
}

// The player always has the same voice; of all others nobody knows which line is whose.
float PitchOf(int32_t category, int32_t event) {
    constexpr int32_t ofPlayer[] = {3, 8, 9, 10, 11, 12, 13, 19, 24};
    constexpr int32_t firstRough = 82;
    if (std::ranges::count(ofPlayer, category) > 0) return PlayerPitch;
    // event * 5 % 9 runs from 0 to 8, so the factor lies between 0.88 and 1.12 and neighbours
    // differ clearly: event 1 gives 5 and 1.03, event 2 gives 1 and 0.91.
    const float variety = 0.88f + 0.03f * static_cast<float>(event * 5 % 9);
    return (category < firstRough ? UsualPitch : RoughPitch) * variety;
}

} // namespace

std::vector<SpokenLine> ListSpokenLines(const std::filesystem::path& texts) {
    constexpr float calm = 0.3f, loud = 0.85f;
    std::map<int32_t, SpokenLine> lines; // some events are said on several occasions
    const auto add = [&](int32_t event, const std::string& text, float pitch, bool isLoud) {
        // The last entry of the catalogue gets no line.
        if (event < SoundEventCatalogue::EntryCount - 1)
            lines.try_emplace(event, event, text, pitch, isLoud ? loud : calm);
    };

    Texts voices = ReadTexts(texts / "voicelinetexts.json");
    for (int32_t id = 1; id <= LastCategory; ++id) {
        const VoiceCategory* category = FindVoiceCategory(id);
        // For an id without a category the pointer is null, and the loop ends before it begins.
        for (int32_t line = 0; category && line < category->Count(); ++line) {
            const int32_t event = category->sounds[static_cast<size_t>(line)];
            // A missing key gives an empty text here instead of an error; such lines are dropped
            // below.
            const std::string& text = voices[fmt::format("voice_{}_{}", id, line)];
            add(event, text, PitchOf(id, event), category->range != 0 || text.ends_with('!'));
        }
    }
    for (const auto& [key, text] : ReadTexts(texts / "vendortexts.json"))
        if (const auto found = SoundEventCatalogue::EventsByName().find(key);
            found != SoundEventCatalogue::EventsByName().end())
            add(found->second, text, TraderPitch, false);

    std::vector<SpokenLine> list;
    for (const auto& [event, line] : lines)
        if (!line.text.empty()) list.push_back(line);
    return list;
}
