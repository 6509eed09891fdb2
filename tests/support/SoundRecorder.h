/*
 * Takes the place of the sound output and keeps just the latest batch: Play drops the one before,
 * and Recordings joins the names in what is left.
 */
#pragma once

#include "engine/audio/SoundOutput.h"

#include <vector>

// Keeps what would be heard, instead of playing it.
class SoundRecorder final : public engine::SoundOutput {
public:
    std::vector<engine::HeardSound> sounds;

    void Load(const std::string&) override {}
    void Play(std::span<const engine::HeardSound> heard, float) override {
        sounds.clear();
        for (const auto& sound : heard)
            sounds.push_back(sound);
    }
    // Sounds `step` and `door` give "step door"; no sounds give an empty text.
    std::string Recordings() const {
        std::string text;
        for (const auto& sound : sounds)
            text += (text.empty() ? "" : " ") + sound.recording;
        return text;
    }
};
