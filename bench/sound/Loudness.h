#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <vector>

// Measures what two ears hear, 48000 samples a second side by side, as broadcasters do (ITU-R BS.1770).
class Loudness {
public:
    static constexpr int Rate = 48000;
    static constexpr float Nothing = -120;

    void Feed(std::span<const float> samples);

    // LUFS of the loudest 0.4 seconds, and of that which half of the time is louder than.
    float Loudest() const;
    float Usual() const;
    float Whole() const; // without its pauses
    float Peak() const;  // dB, 0 is full scale
    // Seconds that are quieter than the limit, at the longest stretch.
    float LongestBelow(float limit) const;

private:
    static constexpr size_t BlockLength = Rate / 10, BlocksInWindow = 4;

    // Lifts what ears hear best, takes away what they hardly hear.
    struct Ear {
        std::array<double, 4> first{}, second{};
        double Weigh(double sample);
    };
    std::vector<float> Windows() const;

    std::array<Ear, 2> ears;
    std::vector<double> blocks; // the mean square of each tenth of a second
    double sum = 0;
    size_t count = 0;
    float peak = 0;
};
