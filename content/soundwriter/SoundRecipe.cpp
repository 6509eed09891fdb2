/*
 * Turns a source of sounds into recipes and recipes into samples. ReadAll starts a recipe at each
 * line whose first word is a header and gives the lines below it to that recipe as parts, unread
 * until Make hands them to MakeSound. Inputs writes down what Make works from, so the two have to
 * change together.
 */
#include "soundwriter/SoundRecipe.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "foundation/Numbers.h"
#include "soundwriter/SoundMaker.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

using engine::SoundGroup;

namespace {

// The place in this list is cast to SoundGroup, so the order has to be that of the enum: "voice"
// stands at 2 and becomes group 2.
constexpr std::array<std::string_view, engine::SoundGroupCount> Headers{"effect", "ambience", "voice", "music",
                                                                        "interface"};

// A number below EntryCount is the event itself. Any other word is looked up as a name without its
// ending: "talk/a" finds "talk/a.snd".
int32_t EventOf(const SourceLine& line, const std::string& word) {
    if (const auto number = ParseInt32(word); number && *number < SoundEventCatalogue::EntryCount) return *number;
    const auto& names = SoundEventCatalogue::EventsByName();
    const auto found = names.find(word + ".snd");
    if (found == names.end()) line.Fail("there is no sound event " + word);
    return found->second;
}

float UsualNear(SoundGroup group) {
    return group == SoundGroup::Ambience ? 10 : group == SoundGroup::Voices ? 8 : 5;
}

SoundRecipe Begin(const SourceLine& line, SoundGroup group) {
    SoundRecipe recipe{.name = line.Word(1), .group = group};
    for (size_t i = 2; i < line.WordCount(); ++i) {
        if (line.Word(i) == "others") recipe.servesOthers = true;
        else recipe.events.push_back(EventOf(line, line.Word(i)));
    }
    recipe.takes = static_cast<int>(line.Value("takes", 1));
    recipe.loops = line.Value("loop", 0) != 0;
    recipe.length = line.Value("length", 0);
    recipe.loudness = line.Value("loud", 1);
    recipe.force = line.Value("force", 0);
    recipe.distances = {line.Value("near", UsualNear(group)), line.Value("far", 55)};
    return recipe;
}

} // namespace

std::vector<SoundRecipe> SoundRecipe::ReadAll(const std::filesystem::path& file) {
    std::vector<SoundRecipe> recipes;
    for (SourceLine& line : SourceLine::ReadAll(file)) {
        const auto header = std::ranges::find(Headers, line.Word(0));
        if (header != Headers.end()) recipes.push_back(Begin(line, static_cast<SoundGroup>(header - Headers.begin())));
        else if (recipes.empty()) line.Fail("a sound must begin here");
        else recipes.back().parts.push_back(std::move(line));
    }
    return recipes;
}

// Take 0 of several takes of "step" is "step1"; a single take keeps the bare name.
std::string SoundRecipe::TakeName(int take) const {
    return takes == 1 ? name : fmt::format("{}{}", name, take + 1);
}

// Loudness, distances and events are left out because Make doesn't read them.
std::string SoundRecipe::Inputs(int take) const {
    std::string inputs = fmt::format("{} {} {} {} {}", TakeName(take), name, take, Channels(), loops);
    for (const auto& [text, speaker, longest, start] : spoken)
        inputs += fmt::format("\n{} {} {} {} {}", speaker.pitch, speaker.force, longest, start, text);
    for (const SourceLine& part : parts)
        inputs += '\n' + part.Written();
    return inputs;
}

// Also true without any parts, as for the recipes that AddRecordings adds.
bool SoundRecipe::IsSpeech() const {
    return std::ranges::all_of(parts, [](const SourceLine& part) { return part.Word(0) == "talk"; });
}

Signal SoundRecipe::Make(int take) const {
    // The ear is part of the name that decides chance, so left and right differ. Right must be at
    // least as long as left.
    const auto make = [&](int ear) {
        return MakeSound(spoken, parts, fmt::format("{} {} {}", name, take, ear), loops);
    };
    const Signal left = make(0);
    if (Channels() == 1) return left;
    const Signal right = make(1);
    Signal both;
    for (size_t i = 0; i < left.size(); ++i) {
        both.push_back(left[i]);
        both.push_back(right[i]);
    }
    return both;
}
