/*
 * Records the takes of all recipes and the lines that characters say, and writes a bank that ties
 * the recordings to numbered events. The table of events is filled in order of precedence: recipes
 * first, then spoken lines, then a standard event for the entries still free. Recordings are made
 * before their events, since lengths may be measured from the finished files. The standard event
 * comes from the first recipe that serves others, and without one the build stops.
 */
#include "builder/BuildSounds.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/SoundEventNames.h"
#include "soundwriter/SoundMaker.h"
#include "soundwriter/SoundRecipe.h"
#include "soundwriter/SpokenLines.h"
#include "soundwriter/VoiceMaker.h"
#include "toolkit/ContentPart.h"
#include "toolkit/Files.h"
#include "toolkit/Parallel.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <set>
#include <sndfile.h>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

std::vector<SoundRecipe> ReadRecipes(const fs::path& folder) {
    std::set<fs::path> files; // in the same order everywhere
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".sounds") files.insert(entry.path());
    std::vector<SoundRecipe> recipes;
    for (const fs::path& file : files)
        std::ranges::move(SoundRecipe::ReadAll(file), std::back_inserter(recipes));
    return recipes;
}

void SaveRecording(const Signal& signal, int channels, const fs::path& path, int rate = SampleRate) {
    fs::create_directories(path.parent_path());
    SF_INFO info{.frames = 0,
                 .samplerate = rate,
                 .channels = channels,
                 .format = SF_FORMAT_FLAC | SF_FORMAT_PCM_16,
                 .sections = 0,
                 .seekable = 0};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    // This counts single samples, not frames: 2000 samples in two channels make 1000 frames. The
    // size therefore has to be a multiple of the channels.
    const auto count = static_cast<sf_count_t>(signal.size());
    const bool isWritten = file && sf_write_float(file, signal.data(), count) == count;
    // The file is closed before the throw, so that a failed write doesn't leave it open.
    if (file) sf_close(file);
    if (!isWritten) throw std::runtime_error(path.string() + " can't be written");
}

// Half the rate and twelve bits are enough for it.
void SaveSpeech(const Signal& signal, const fs::path& path) {
    constexpr float steps = 2048;
    Signal half;
    // Each pair of samples becomes its mean, and an odd last sample is dropped: five samples give
    // two. A mean of 0.3 is 614.4 steps, which rounds to 614 and is kept as 614 / 2048.
    for (size_t i = 1; i < signal.size(); i += 2)
        half.push_back(std::round((signal[i - 1] + signal[i]) / 2 * steps) / steps);
    SaveRecording(half, 1, path, SampleRate / 2);
}

int32_t Milliseconds(const fs::path& recording) {
    SF_INFO info{};
    SNDFILE* file = sf_open(recording.c_str(), SFM_READ, &info);
    if (!file) throw std::runtime_error(recording.string() + " can't be read");
    sf_close(file);
    // Adds half a frame before cutting to whole milliseconds. 22 frames at 22050 Hz give 45 * 500
    // / 22050 = 1, where 22 * 1000 / 22050 would be cut to 0.
    return static_cast<int32_t>((2 * info.frames + 1) * 500 / info.samplerate); // speech has lost half a sample
}

void RecordTakes(const std::vector<SoundRecipe>& recipes, ContentPart& part) {
    // One flat list lets the takes of a single recipe run side by side too. It points into
    // `recipes`, which must not grow or move meanwhile.
    std::vector<std::pair<const SoundRecipe*, int>> takes;
    for (const SoundRecipe& recipe : recipes)
        for (int take = 0; take < recipe.takes; ++take)
            takes.push_back({&recipe, take});
    ForEachInParallel(takes.size(), [&](size_t i) {
        const auto& [recipe, take] = takes[i];
        part.Bring(recipe->Inputs(take), [&](const fs::path& folder) {
            const fs::path file = folder / (recipe->TakeName(take) + ".flac");
            const Signal signal = recipe->Make(take);
            if (recipe->IsSpeech()) SaveSpeech(signal, file);
            else SaveRecording(signal, recipe->Channels(), file);
        });
    });
}

// What a recipe gives its events, before they get identifiers.
engine::SoundEvent MakeEvent(const SoundRecipe& recipe, const fs::path& recordings) {
    // Only a sound with one channel can have a place in the world, and those of the interface have
    // none even then.
    engine::SoundEvent event{.group = recipe.group,
                             .is3D = recipe.Channels() == 1 && recipe.group != engine::SoundGroup::Interface,
                             .isOneShot = !recipe.loops,
                             .lengthMs = static_cast<int32_t>(recipe.length * 1000),
                             .volume = recipe.loudness,
                             .distances = recipe.distances};
    for (int take = 0; take < recipe.takes; ++take) {
        const std::string name = recipe.TakeName(take);
        // A recipe without a positive length is as long as its longest take: 800 and 1200 ms give
        // 1200. The recordings must exist by now. A length of 1.5 seconds is taken as 1500 without
        // a look at the files.
        if (recipe.length <= 0) event.lengthMs = std::max(event.lengthMs, Milliseconds(recordings / (name + ".flac")));
        event.recordings.push_back(name);
    }
    return event;
}

using Events = std::map<int32_t, engine::SoundEvent>; // by entry

Events ListEvents(const std::vector<SoundRecipe>& recipes, const fs::path& recordings) {
    Events events;
    for (const SoundRecipe& recipe : recipes) {
        const engine::SoundEvent event = MakeEvent(recipe, recordings);
        // No recipe overrides another: an entry that is already taken stops the build, and the
        // message names the first recording of its holder.
        for (int32_t entry : recipe.events)
            if (!events.try_emplace(entry, event).second)
                throw std::runtime_error(
                    fmt::format("{} and {} play the same sound", events[entry].recordings.front(), recipe.name));
    }
    return events;
}

// Every line that characters say has a recording of its own, unless a recipe knows better.
void RecordLines(Events& events, const engine::SoundEvent& standard, std::vector<SpokenLine> lines, ContentPart& part) {
    // Claims entries and filters at once. A line stays only if its event was still free, so
    // recipes win, and of several lines with one event a single one is recorded.
    std::erase_if(lines, [&](const SpokenLine& line) { return !events.try_emplace(line.event, standard).second; });
    // The table has stopped growing here. The threads only look entries up, and each changes an
    // event of its own, so they need no lock.
    ForEachInParallel(lines.size(), [&](size_t i) {
        const auto& [entry, said] = lines[i];
        engine::SoundEvent& event = events.at(entry);
        const std::string name = fmt::format("lines/{}", entry), fileName = name + ".flac";
        const std::string inputs =
            fmt::format("{} {} {} {} {}", name, said.speaker.pitch, said.speaker.force, said.longest, said.text);
        part.Bring(inputs, [&](const fs::path& folder) {
            // Each line has its own generator, seeded by its entry, so the voice doesn't depend on
            // which thread comes first.
            std::mt19937 random(static_cast<uint32_t>(entry));
            Signal signal = Speak(said, random);
            Level(signal);
            SaveSpeech(signal, folder / fileName);
        });
        event.recordings = {name};
        // Measured after Bring, from the file in the output folder. A line is never listed as
        // shorter than the standard: 900 ms beside a standard of 1500 become 1500.
        event.lengthMs = std::max(standard.lengthMs, Milliseconds(part.output / fileName));
    });
}

// Each event that no recipe names keeps one recording, so that the same words always sound alike.
void FillUp(Events& events, const engine::SoundEvent& standard) {
    for (int32_t entry = 0; entry < SoundEventCatalogue::Silence; ++entry) {
        const auto [event, isNew] = events.try_emplace(entry, standard);
        // The choice depends only on the entry. With five recordings, entries 0, 1 and 2 get
        // numbers 0, 2 and 4. The standard needs at least one recording, or the remainder would
        // divide by zero.
        if (isNew) event->second.recordings = {standard.recordings[entry * 7 % standard.recordings.size()]};
    }
}

// Has to run before RecordLines and FillUp, which would fill the gaps and so hide that a recipe is
// missing.
void CheckNamedSounds(const Events& events) {
    for (const SoundEventName& row : SoundEventNames)
        if (!events.contains(row.entry))
            throw std::runtime_error(fmt::format("no recipe in content/sources/sounds plays \"{}\"", row.name));
}

void WriteBank(Events events, ContentPart& part) {
    std::vector<engine::SoundEvent> listed;
    for (auto& [entry, event] : events) {
        // Until here events are known by their entry alone. The map is sorted, so equal events
        // give the same text, which also serves as the input of its own file.
        event.id = SoundEventCatalogue::Entry(entry);
        listed.push_back(std::move(event));
    }
    const std::string bank = engine::SoundBank::Write(listed);
    part.Bring(bank, [&](const fs::path& folder) { SaveText(bank, folder / "bank.json"); });
}

} // namespace

void BuildSounds(const fs::path& sources, const fs::path& texts, ContentPart& part) {
    std::vector<SoundRecipe> recipes = ReadRecipes(sources);
    // This may change the list of recipes, so it comes before RecordTakes points into it.
    AddRecordings(recipes, texts);
    RecordTakes(recipes, part);
    Events events = ListEvents(recipes, part.output);
    CheckNamedSounds(events);
    const auto ofOthers = std::ranges::find(recipes, true, &SoundRecipe::servesOthers);
    if (ofOthers == recipes.end()) throw std::runtime_error("no recipe in content/sources/sounds serves `others`");
    const engine::SoundEvent standard = MakeEvent(*ofOthers, part.output);
    RecordLines(events, standard, ListSpokenLines(texts), part);
    FillUp(events, standard);
    WriteBank(std::move(events), part);
}
