/*
 * Turns a stream of stereo samples into loudness figures. Feed weighs each sample with its side's
 * filters and gathers the squares into blocks of a tenth of a second; the loudness figures are
 * worked out from these blocks when asked for, most of them through overlapping windows. Filters
 * and the unfinished block live on between calls, so a sound may be fed in pieces.
 */
#include "sound/Loudness.h"

#include <algorithm>
#include <cmath>

namespace {

float Decibels(double square) {
    // Takes a mean square, hence 10 and not 20 times the logarithm: 0.01 gives -20. The limit is
    // -120 dB, so silence never reaches the logarithm.
    return square > 1e-12 ? static_cast<float>(10 * std::log10(square)) : Loudness::Nothing;
}

// `past` holds the last two samples that went in and the last two that came out.
double Filter(std::array<double, 4>& past, double sample, const std::array<double, 5>& by) {
    const double out = by[0] * sample + by[1] * past[0] + by[2] * past[1] - by[3] * past[2] - by[4] * past[3];
    // The right side is built from the old values before it is assigned, so the newer samples move
    // back by one place.
    past = {sample, past[0], out, past[2]};
    return out;
}

} // namespace

double Loudness::Ear::Weigh(double sample) {
    // These coefficients hold for 48000 samples a second only; another rate needs others.
    constexpr std::array<double, 5> head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241,
                                         0.73248077421585};
    constexpr std::array<double, 5> bass{1, -2, 1, -1.99004745483398, 0.99007225036621};
    return Filter(second, Filter(first, sample, head), bass);
}

void Loudness::Feed(std::span<const float> samples) {
    // Left and right alternate. A last sample without its partner is left out.
    for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        for (size_t side = 0; side < 2; ++side) {
            const double weighed = ears[side].Weigh(samples[i + side]);
            // Both sides are added and not averaged, so a sound on both is 3 dB louder than on
            // one.
            sum += weighed * weighed;
            peak = std::max(peak, std::fabs(samples[i + side]));
        }
        if (++count < BlockLength) continue;
        blocks.push_back(sum / static_cast<double>(BlockLength));
        sum = 0;
        count = 0;
    }
}

std::vector<float> Loudness::Windows() const {
    std::vector<float> windows;
    // Each window starts one block after the last: ten blocks give seven windows, fewer than four
    // give none.
    for (size_t i = 0; i + BlocksInWindow <= blocks.size(); ++i) {
        double square = 0;
        for (size_t k = 0; k < BlocksInWindow; ++k)
            square += blocks[i + k] / BlocksInWindow;
        windows.push_back(std::max(Decibels(square) - 0.691f, Nothing));
    }
    return windows;
}

float Loudness::Loudest() const {
    const auto windows = Windows();
    return windows.empty() ? Nothing : std::ranges::max(windows);
}

float Loudness::Usual() const {
    auto windows = Windows();
    if (windows.empty()) return Nothing;
    std::ranges::sort(windows);
    return windows[windows.size() / 2];
}

float Loudness::Whole() const {
    constexpr float pause = -70, quietPart = 10;
    const auto windows = Windows();
    // Averages squares, not decibels. The windows already contain the offset of 0.691, so it isn't
    // taken off again.
    const auto meanAbove = [&](float limit) {
        double sumOfSquares = 0;
        size_t above = 0;
        for (float window : windows) {
            if (window <= limit) continue;
            sumOfSquares += std::pow(10, window / 10);
            ++above;
        }
        return above == 0 ? Nothing : Decibels(sumOfSquares / static_cast<double>(above));
    };
    // First the mean of all above -70, then of those less than 10 below that mean. Windows of -20,
    // -20 and -40 have a mean of -21.7, so -40 drops out and -20 remains.
    return meanAbove(std::max(pause, meanAbove(pause) - quietPart));
}

float Loudness::Peak() const {
    return Decibels(static_cast<double>(peak) * peak);
}

float Loudness::LongestBelow(float limit) const {
    size_t longest = 0, now = 0;
    for (double block : blocks) {
        // One louder block starts the count anew; 25 quiet ones in a row are 2.5 seconds.
        now = Decibels(block) < limit ? now + 1 : 0;
        longest = std::max(longest, now);
    }
    return static_cast<float>(longest) / 10;
}
