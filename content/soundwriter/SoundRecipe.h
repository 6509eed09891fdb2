#pragma once

#include "engine/audio/SoundBank.h"
#include "soundwriter/Signal.h"
#include "soundwriter/VoiceMaker.h"
#include "sourcetext/SourceLine.h"

#include <filesystem>
#include <string>
#include <vector>

// How a recording is made, and which events play it. sources/sounds/README.md explains the lines.
struct SoundRecipe {
    std::string name;
    engine::SoundGroup group = engine::SoundGroup::Effects;
    std::vector<int32_t> events{}; // entries of the catalogue
    bool servesOthers = false;     // also all events that no recipe names
    int takes = 1;                 // recordings that differ a little
    bool loops = false;
    float length = 0; // of its events in seconds; 0: that of the recording
    float loudness = 1;
    engine::SoundDistances distances{};
    float force = 0;                  // with which all is spoken; 0: as the words are
    std::vector<SpokenText> spoken{}; // before anything is done to it
    std::vector<SourceLine> parts{};

    static std::vector<SoundRecipe> ReadAll(const std::filesystem::path& file);

    std::string TakeName(int take) const;
    // Side by side the samples of both ears for music, else of one. The same recipe and take always sound the same.
    Signal Make(int take) const;
    std::string Inputs(int take) const; // all that it depends on
    bool IsSpeech() const;
    int Channels() const { return group == engine::SoundGroup::Music ? 2 : 1; }
};
