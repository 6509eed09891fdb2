/*
 * Brings the texts of the subtitles together with sound events, pitch and force, ready to be
 * spoken. ListSpokenLines gathers the short lines of characters, traders and the story into one
 * list, while AddRecordings fills recipes with the cues of long recordings. Pitch depends on who
 * speaks and force mostly on how the text ends. Both throw when a file of texts is missing.
 */
#include "soundwriter/SpokenLines.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "story/StoryVoices.h"
#include "world/speech/CueScriptPlayer.h"
#include "world/speech/PersonalVoices.h"
#include "world/speech/VoiceCategories.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

constexpr float TraderPitch = 100;
constexpr float Calm = 0.3f, Loud = 0.85f; // see Speaker

float ForceOf(std::string_view text) {
    return text.ends_with('!') ? Loud : Calm;
}

using Texts = std::map<std::string, std::string, std::less<>>;

Texts ReadTexts(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file.string() + " is missing");
    return nlohmann::json::parse(stream);
}

// An empty text counts as missing. The reference points into texts, which has to outlive it.
const std::string& WordsOf(std::string_view key, const Texts& texts) {
    const auto words = texts.find(key);
    if (words == texts.end() || words->second.empty())
        throw std::runtime_error(fmt::format("{} needs its words in texts/en", key));
    return words->second;
}

} // namespace

std::vector<SpokenLine> ListSpokenLines(const std::filesystem::path& texts) {
    constexpr float longest = 2;         // characters turn to each other and answer only after such short lines
    // try_emplace keeps the first line of an event, so the order of the passes decides: characters
    // before traders before the story. The map also sorts the list by event.
    std::map<int32_t, SpokenLine> lines; // some events are said on several occasions
    const Texts voices = ReadTexts(texts / "voicelinetexts.json");
    for (const VoiceCategory& category : VoiceCategories()) {
        for (int32_t line = 0; line < category.Count(); ++line) {
            const int32_t event = category.sounds[static_cast<size_t>(line)];
            // Looked up before the check for silence, so even a silent line needs its words.
            const std::string& text = WordsOf(category.TextKey(line), voices);
            if (event == SoundEventCatalogue::Silence) continue;
            const float force = category.range != 0 ? Loud : ForceOf(text);
            lines.try_emplace(event, SpokenLine{event, {text, {.pitch = category.pitch, .force = force}, longest}});
        }
    }
    const auto& events = SoundEventCatalogue::EventsByName();
    // Keys that name no event are skipped without an error.
    for (const auto& [key, text] : ReadTexts(texts / "tradertexts.json"))
        if (const auto event = events.find(key); event != events.end())
            lines.try_emplace(event->second, SpokenLine{event->second, {text, {.pitch = TraderPitch, .force = Calm}}});

    const Texts story = ReadTexts(texts / "storylinetexts.json");
    // The texts are numbered from 1 in the order of StoryLineVoices, so a voice put in the middle
    // shifts the texts of all after it.
    for (int32_t line = 1; const auto& [speaker, event] : StoryLineVoices) {
        const std::string& text = WordsOf(fmt::format("story_{}", line++), story);
        lines.try_emplace(event, SpokenLine{event, {text, {.pitch = PitchOf(speaker), .force = ForceOf(text)}}});
    }

    std::vector<SpokenLine> list;
    for (const auto& [event, line] : lines)
        list.push_back(line);
    return list;
}

void AddRecordings(std::vector<SoundRecipe>& recipes, const std::filesystem::path& texts) {
    constexpr float breath = 0.15f;
    const Texts subtitles = ReadTexts(texts / "cuescripttexts.json");
    for (const CueList& list : AllCueLists()) {
        const std::string name = fmt::format("talk/{}", list.recording);
        const int32_t event = SoundEventCatalogue::EventsByName().at(name + ".snd");
        // Only a recipe with exactly this one event is taken; one that lists two events is passed
        // over and a new one is added.
        auto recipe = std::ranges::find(recipes, std::vector{event}, &SoundRecipe::events);
        if (recipe == recipes.end())
            recipe = recipes.insert(recipe, {.name = name,
                                             .group = engine::SoundGroup::Voices,
                                             .events = {event},
                                             .loudness = 0.45f,
                                             .distances = {8, 90}});
        for (size_t i = 0; i < list.cues.size(); ++i) {
            const auto& [start, speaker] = list.cues[i];
            const std::string& text = WordsOf(list.TextKey(i), subtitles);
            // A force set in the recipe beats the punctuation.
            const float force = recipe->force > 0 ? recipe->force : ForceOf(text);
            SpokenText said{.text = text, .speaker = {.pitch = PitchOf(speaker), .force = force}, .start = start};
            // Speech has to end a breath before the next cue: cues at 2 and 5 seconds leave 5 -
            // 0.15 - 2 = 2.85. The last cue keeps the usual limit of SpokenText.
            if (i + 1 < list.cues.size()) said.longest = list.cues[i + 1].time - breath - start;
            recipe->spoken.push_back(std::move(said));
        }
    }
}
