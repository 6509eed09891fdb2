#include "soundwriter/SpokenLines.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "world/speech/VoiceCategories.h"

#include <fmt/format.h>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

constexpr float TraderPitch = 100;
constexpr float Calm = 0.3f, Loud = 0.85f; // see Speaker

using Texts = std::map<std::string, std::string>;

Texts ReadTexts(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file.string() + " is missing");
    return nlohmann::json::parse(stream);
}

} // namespace

std::vector<SpokenLine> ListSpokenLines(const std::filesystem::path& texts) {
    constexpr float longest = 2;         // characters turn to each other and answer only after such short lines
    std::map<int32_t, SpokenLine> lines; // some events are said on several occasions
    Texts voices = ReadTexts(texts / "voicelinetexts.json");
    for (const VoiceCategory& category : VoiceCategories()) {
        for (int32_t line = 0; line < category.Count(); ++line) {
            const int32_t event = category.sounds[static_cast<size_t>(line)];
            const std::string& text = voices[category.TextKey(line)];
            if (text.empty())
                throw std::runtime_error(
                    fmt::format("voicelinetexts.json: {} needs its words", category.TextKey(line)));
            if (event == SoundEventCatalogue::Silence) continue;
            const bool isLoud = category.range != 0 || text.ends_with('!');
            lines.try_emplace(event, SpokenLine{event, text, category.pitch, isLoud ? Loud : Calm, longest});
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
