#include "soundwriter/SpokenLines.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "world/speech/VoiceCategories.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

constexpr float PlayerPitch = 112, TraderPitch = 100, RoughPitch = 96, UsualPitch = 126;
constexpr float Calm = 0.3f, Loud = 0.85f; // see Speaker

using Texts = std::map<std::string, std::string>;

Texts ReadTexts(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file.string() + " is missing");
    return nlohmann::json::parse(stream);
}

SpokenLine MakeLine(int32_t category, int32_t event, const std::string& text, bool isLoud) {
    constexpr int32_t ofPlayer[] = {3, 8, 9, 10, 11, 12, 13, 19, 22, 24, 28, 34, 35, 79, 80};
    constexpr int32_t firstRough = 82;
    constexpr float longest = 2; // characters turn to each other and answer only after such short lines
    const float force = isLoud ? Loud : Calm;
    if (std::ranges::count(ofPlayer, category) > 0) return {event, text, PlayerPitch, force, longest};
    // Each speaker has his own way to say it: the game turns the pitch.
    return {event, text, category < firstRough ? UsualPitch : RoughPitch, force, longest};
}

} // namespace

std::vector<SpokenLine> ListSpokenLines(const std::filesystem::path& texts) {
    constexpr int32_t silence = SoundEventCatalogue::EntryCount - 1;
    std::map<int32_t, SpokenLine> lines; // some events are said on several occasions
    Texts voices = ReadTexts(texts / "voicelinetexts.json");
    for (int32_t id = 1; id <= LastVoiceCategory; ++id) {
        const VoiceCategory* category = FindVoiceCategory(id);
        for (int32_t line = 0; category && line < category->Count(); ++line) {
            const int32_t event = category->sounds[static_cast<size_t>(line)];
            const std::string& text = voices[fmt::format("voice_{}_{}", id, line)];
            if (event == silence || text.empty()) continue;
            lines.try_emplace(event, MakeLine(id, event, text, category->range != 0 || text.ends_with('!')));
        }
    }
    const auto& events = SoundEventCatalogue::EventsByName();
    for (const auto& [key, text] : ReadTexts(texts / "tradertexts.json"))
        if (const auto event = events.find(key); event != events.end())
            lines.try_emplace(event->second, SpokenLine{event->second, text, TraderPitch, Calm, 10});

    std::vector<SpokenLine> list;
    for (const auto& [event, line] : lines)
        list.push_back(line);
    return list;
}
