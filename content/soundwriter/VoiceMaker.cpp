#include "soundwriter/VoiceMaker.h"

#include <algorithm>
#include <array>
#include <string>

namespace {

constexpr size_t FormantCount = 4;

struct Mouth {
    std::array<float, FormantCount> frequencies;
    std::array<float, FormantCount> gains;
};

Mouth MouthFor(char vowel) {
    switch (vowel) {
    case 'e': return {{530, 1840, 2480, 3500}, {1, 0.4f, 0.3f, 0.1f}};
    case 'i': return {{270, 2290, 3010, 3600}, {1, 0.25f, 0.2f, 0.1f}};
    case 'o': return {{570, 840, 2410, 3300}, {1, 0.6f, 0.08f, 0.04f}};
    case 'u': return {{300, 870, 2240, 3200}, {1, 0.3f, 0.05f, 0.03f}};
    case 'm': return {{250, 1000, 2200, 3000}, {0.6f, 0.06f, 0.03f, 0.01f}};
    default: return {{730, 1090, 2440, 3400}, {1, 0.6f, 0.2f, 0.1f}};
    }
}

Mouth Between(const Mouth& a, const Mouth& b, float t) {
    Mouth result;
    for (size_t i = 0; i < FormantCount; ++i) {
        result.frequencies[i] = std::lerp(a.frequencies[i], b.frequencies[i], t);
        result.gains[i] = std::lerp(a.gains[i], b.gains[i], t);
    }
    return result;
}

Mouth MouthAt(std::string_view vowels, float progress) {
    if (vowels.size() < 2) return MouthFor(vowels.empty() ? 'a' : vowels[0]);
    const float place = std::clamp(progress, 0.0f, 0.9999f) * static_cast<float>(vowels.size() - 1);
    const auto index = static_cast<size_t>(place);
    return Between(MouthFor(vowels[index]), MouthFor(vowels[index + 1]), place - static_cast<float>(index));
}

} // namespace

void AddVoice(Signal& signal, float start, const Utterance& utterance, float gain, std::mt19937& random) {
    std::uniform_real_distribution<float> noise(-1, 1);
    std::array<Filter, FormantCount> formants;
    Mouth mouth = MouthAt(utterance.vowels, 0);
    float phase = 0, drift = 0;
    const size_t first = SamplesIn(start), count = SamplesIn(utterance.envelope.length);
    for (size_t i = 0; i < count && first + i < signal.size(); ++i) {
        const float time = static_cast<float>(i) / SampleRate, progress = time / utterance.envelope.length;
        if (i % 64 == 0) {
            mouth = MouthAt(utterance.vowels, progress);
            for (size_t f = 0; f < FormantCount; ++f)
                formants[f].Tune(mouth.frequencies[f] / utterance.size, 8);
            drift = drift * 0.9f + noise(random) * utterance.rough;
        }
        phase += std::lerp(utterance.pitch, utterance.endPitch, progress) * (1 + drift) / SampleRate;
        phase -= std::floor(phase);
        // The cords open slowly and shut at once.
        const float buzz = phase < 0.6f ? phase * phase * (0.6f - phase) * 12 - 0.25f : -0.25f;
        const float source = buzz * (1 - utterance.breath) + noise(random) * utterance.breath * 0.4f;
        float sum = 0;
        for (size_t f = 0; f < FormantCount; ++f) {
            formants[f].Feed(source);
            sum += formants[f].band * mouth.gains[f];
        }
        signal[first + i] += sum * gain * utterance.envelope.At(time);
    }
}

void AddTalk(Signal& signal, float start, const Talk& talk, float gain, std::mt19937& random) {
    std::uniform_real_distribution<float> chance(0, 1);
    constexpr std::string_view vowels = "aeiouaeo";
    const float end = start + talk.length;
    for (float time = start; time < end - 0.08f;) {
        const float left = 1 - (time - start) / talk.length; // sentences sink towards their end
        const float length = std::min(0.1f + 0.13f * chance(random), end - time);
        const float pitch = talk.pitch * (0.86f + 0.22f * left + 0.18f * chance(random) * (0.4f + talk.force));
        const std::string mouth{vowels[random() % vowels.size()], vowels[random() % vowels.size()]};
        if (chance(random) < 0.45f) { // a consonant with air
            Filter filter;
            filter.Tune(2500 + 3500 * chance(random), 1.5f);
            const Envelope envelope{.length = 0.05f, .rise = 0.01f, .fall = 0.02f};
            for (size_t i = 0; i < SamplesIn(envelope.length) && SamplesIn(time) + i < signal.size(); ++i) {
                filter.Feed(chance(random) * 2 - 1);
                signal[SamplesIn(time) + i] +=
                    filter.band * 0.09f * gain * envelope.At(static_cast<float>(i) / SampleRate);
            }
            time += 0.03f;
        }
        const Envelope envelope{.length = length, .rise = 0.025f, .hold = length * 0.4f, .fall = length * 0.35f};
        AddVoice(signal, time,
                 {.vowels = mouth,
                  .pitch = pitch,
                  .endPitch = pitch * (0.88f + 0.15f * chance(random)),
                  .breath = 0.08f + 0.1f * talk.force,
                  .rough = 0.006f + 0.02f * talk.force,
                  .size = talk.size,
                  .envelope = envelope},
                 gain * (0.7f + 0.3f * chance(random)), random);
        time += length + (chance(random) < 0.15f ? 0.12f : 0.015f);
    }
}
