#pragma once

#include <cmath>
#include <cstddef>
#include <numbers>
#include <random>
#include <vector>

// What the parts of a sound are made of. All sounds have the same rate; a sample lies between -1 and 1.

inline constexpr int SampleRate = 44100;
inline constexpr int StepSamples = 32; // between two changes of a pitch, a filter or a mouth
inline constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

using Signal = std::vector<float>;

inline size_t SamplesIn(float seconds) {
    return seconds > 0 ? static_cast<size_t>(seconds * SampleRate) : 0;
}

inline float Chance(std::mt19937& random, float from, float to) {
    return std::uniform_real_distribution<float>(from, to)(random);
}

// Lets through what lies around a frequency, below or above it; all three at once.
class Filter {
public:
    float low = 0, band = 0, high = 0;

    // A high quality makes it ring at its frequency.
    void Tune(float frequency, float quality) {
        g = std::tan(std::numbers::pi_v<float> * std::fmin(frequency, SampleRate * 0.45f) / SampleRate);
        k = 1 / quality;
        divisor = 1 / (1 + g * (g + k));
    }
    void Feed(float sample) {
        high = (sample - (g + k) * first - second) * divisor;
        band = g * high + first;
        low = g * band + second;
        first = g * high + band;
        second = g * band + low;
    }

private:
    float g = 0, k = 1, divisor = 1, first = 0, second = 0;
};

// How loud a part is over its time.
struct Envelope {
    float length;
    float rise = 0.002f;
    float hold = 0;
    float fall = 0; // the time in which it sinks to a third; 0: steady up to a short end

    float At(float time) const {
        const float up = time < rise ? time / rise : 1;
        const float down = fall > 0 && time > rise + hold ? std::exp(-(time - rise - hold) / fall) : 1;
        const float end = std::fmin(1.0f, (length - time) / std::fmin(0.03f, length / 4));
        return up * down * std::fmax(end, 0.0f);
    }
};
