/*
 * Makes voices by sending a buzz and noise through rings tuned to the shapes of a mouth. Speak and
 * AddTalk turn words into a Sentence, a row of Moments, and Say glides a Throat from one Moment to
 * the next; AddVoice does without words and drives a Throat straight from vowels and an envelope.
 * Words are pronounced, stressed, bent by End and fitted to their time by Stretch before any
 * sample of them is made. The caller's random is drawn from all along the way, so an added or
 * moved draw changes what follows.
 */
#include "soundwriter/VoiceMaker.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string>
#include <utility>
#include <vector>

namespace {

constexpr float Closing = 0.05f; // seconds in which speech dies away

// Where the mouth makes a sound ring. The highest place hardly moves.
using Mouth = std::array<float, 3>;

Mouth Between(const Mouth& a, const Mouth& b, float t) {
    return {std::lerp(a[0], b[0], t), std::lerp(a[1], b[1], t), std::lerp(a[2], b[2], t)};
}

class Throat {
public:
    // A smaller size moves all rings up: at 0.85 the fixed 3500 becomes about 4118. Must run
    // before the first Next, which feeds the rings.
    void Shape(const Mouth& mouth, float size) {
        const std::array<float, 4> places{mouth[0], mouth[1], mouth[2], 3500};
        for (size_t i = 0; i < places.size(); ++i)
            rings[i].Tune(places[i] / size, 8);
    }
    // `bright` from a calm voice (0) to a shout (1).
    float Next(float pitch, float voice, float breath, float bright) {
        // With the signs in turns, or neighbours would drown what lies between them.
        constexpr std::array<float, 4> gains{1, -0.8f, 0.6f, -0.35f};
        // Phase is the place within one swing of the cords, from 0 to 1. Keeping only the fraction
        // lets the pitch change at any sample without a jump.
        phase += pitch / SampleRate;
        phase -= std::floor(phase);
        // The cords open slowly and shut at once.
        const float buzz = phase < OpenPart ? (2 * OpenPart * phase - 3 * phase * phase) * 3 : 0;
        // Smooths the buzz: at bright 0 it follows by 5% of the difference per sample and loses
        // its edge, at 1 by 40% and keeps more of it.
        dull += (buzz - dull) * (0.05f + 0.35f * bright);
        const float source = voice * dull + breath * noise(random);
        float sum = 0;
        for (size_t i = 0; i < rings.size(); ++i) {
            rings[i].Feed(source);
            sum += rings[i].band * gains[i];
        }
        return sum;
    }

private:
    static constexpr float OpenPart = 0.6f;

    std::array<Filter, 4> rings;
    float phase = 0, dull = 0;
    // The seed is fixed, so the breath of each Throat is the same noise and takes nothing from the
    // caller's random.
    std::minstd_rand random{1};
    std::uniform_real_distribution<float> noise{-1, 1};
};

Mouth MouthFor(char vowel) {
    switch (vowel) {
    case 'e': return {530, 1840, 2480};
    case 'i': return {270, 2290, 3010};
    case 'o': return {570, 840, 2410};
    case 'u': return {300, 870, 2240};
    case 'm': return {250, 1000, 2200};
    default: return {730, 1090, 2440};
    }
}

Mouth MouthAt(std::string_view vowels, float progress) {
    if (vowels.size() < 2) return MouthFor(vowels.empty() ? 'a' : vowels[0]);
    // Staying below 1 keeps index + 1 within the vowels. For "aou" a progress of 0.75 gives place
    // 1.5, halfway between o and u.
    const float place = std::clamp(progress, 0.0f, 0.9999f) * static_cast<float>(vowels.size() - 1);
    const auto index = static_cast<size_t>(place);
    return Between(MouthFor(vowels[index]), MouthFor(vowels[index + 1]), place - static_cast<float>(index));
}

// --- Speech

// One sound of speech: how loud the cords and the air at the teeth are, and the time before it with the mouth shut.
struct Phone {
    char letter;
    Mouth mouth;
    float voice = 1, length = 0.1f;
    float air = 0, airPlace = 3000;
    float shut = 0;
};

// Capitals stand for two letters: sh, ch, th, ee, oo.
constexpr Phone Phones[] = {
    {'a', {730, 1180, 2440}, 1, 0.11f},
    {'e', {530, 1750, 2480}, 1, 0.09f},
    {'i', {400, 1990, 2550}, 1, 0.08f},
    {'o', {570, 920, 2410}, 1, 0.11f},
    {'u', {450, 1050, 2240}, 1, 0.09f},
    {'y', {330, 2150, 2800}, 1, 0.08f},
    {'E', {280, 2250, 2950}, 1, 0.13f},
    {'O', {310, 900, 2200}, 1, 0.13f},
    {'l', {360, 1250, 2700}, 0.55f, 0.055f},
    {'r', {400, 1250, 1700}, 0.55f, 0.055f},
    {'w', {310, 720, 2250}, 0.5f, 0.05f},
    {'m', {250, 1000, 2200}, 0.32f, 0.065f},
    {'n', {250, 1550, 2500}, 0.32f, 0.055f},
    {'b', {280, 850, 2300}, 0.4f, 0.015f, 0.2f, 900, 0.045f},
    {'d', {280, 1750, 2700}, 0.4f, 0.015f, 0.2f, 3500, 0.035f},
    {'g', {280, 1950, 2300}, 0.4f, 0.02f, 0.2f, 2000, 0.045f},
    {'j', {280, 1850, 2600}, 0.3f, 0.05f, 0.3f, 3000, 0.03f},
    {'p', {300, 850, 2300}, 0, 0.025f, 0.4f, 1100, 0.055f},
    {'t', {300, 1750, 2700}, 0, 0.028f, 0.5f, 4300, 0.045f},
    {'k', {300, 1950, 2300}, 0, 0.032f, 0.5f, 1900, 0.05f},
    {'C', {300, 1850, 2600}, 0, 0.065f, 0.5f, 3200, 0.035f},
    {'f', {340, 1000, 2300}, 0, 0.07f, 0.14f, 6500},
    {'s', {320, 1700, 2650}, 0, 0.08f, 0.4f, 6300},
    {'S', {300, 1850, 2600}, 0, 0.09f, 0.45f, 3000},
    {'T', {340, 1400, 2600}, 0.2f, 0.045f, 0.09f, 5500},
    {'h', {550, 1400, 2450}, 0, 0.045f, 0.18f, 1500},
    {'v', {300, 1000, 2300}, 0.4f, 0.05f, 0.06f, 6000},
    {'z', {300, 1700, 2600}, 0.35f, 0.06f, 0.22f, 6000},
};

bool IsVowel(char letter) {
    return std::string_view("aeiouyEO").find(letter) != std::string_view::npos;
}

// How a word is said, roughly.
std::string Pronounce(std::string word) {
    // Applied in this order: "igh" must come before "gh", and "ch", "ck", "ce" and "ci" before
    // "c". So "knight" becomes "knait" and then "nait". No rule may yield its own left side, or
    // the search below could go on forever.
    constexpr std::array<std::pair<const char*, const char*>, 22> rules{
        {{"igh", "ai"}, {"sh", "S"}, {"ch", "C"}, {"th", "T"},  {"ck", "k"},  {"ph", "f"},  {"wh", "w"},  {"qu", "kw"},
         {"ee", "E"},   {"ea", "E"}, {"oo", "O"}, {"ou", "au"}, {"ow", "au"}, {"ce", "se"}, {"ci", "si"}, {"kn", "n"},
         {"gh", ""},    {"x", "ks"}, {"c", "k"},  {"q", "k"},   {"ay", "ei"}, {"ng", "n"}}};
    if (word.size() > 3 && word.back() == 'e') word.pop_back(); // isn't said
    for (const auto& [written, said] : rules)
        for (size_t at = 0; (at = word.find(written, at)) != std::string::npos;)
            word.replace(at, std::string_view(written).size(), said);
    word.erase(std::unique(word.begin(), word.end()), word.end());
    return word;
}

// A part of speech as it is to be made; the throat glides from one to the next.
struct Moment {
    Mouth mouth;
    float length, voice, air, airPlace, pitch;
};

class Sentence {
public:
    Sentence(const Speaker& speaker, std::mt19937& random) : speaker(speaker), random(random) {}

    // Only words of more than three letters get a stress, on their first vowel, so "the" stays
    // weak. Letters without a Phone are passed over.
    void Add(const std::string& word) {
        const bool isWeighty = word.size() > 3;
        bool isFirst = true;
        for (char letter : Pronounce(word)) {
            const auto* phone = std::ranges::find(Phones, letter, &Phone::letter);
            if (phone == std::end(Phones)) continue;
            const bool isStressed = isWeighty && isFirst && IsVowel(letter);
            Add(*phone, isStressed);
            if (IsVowel(letter)) isFirst = false;
        }
    }
    // The mouth stays where the last sound left it, while cords and air fall silent.
    void Pause(float length) {
        const Mouth rest = moments.empty() ? Mouth{500, 1450, 2450} : moments.back().mouth;
        moments.push_back({rest, length, 0, 0, 3000, 1});
    }
    // Sentences sink towards their end; questions rise there.
    void End(bool isQuestion) {
        // Needs the whole sentence in place, since progress is a share of its length before
        // anything is drawn out. Pitch is multiplied by 1.12 at the start and towards 0.88 at the
        // end. The last fifth is slower and bent once more: at 0.8 a question gets 0.928 * 1.35 =
        // 1.25, anything else 0.928 * 0.92 = 0.85.
        float length = 0, time = 0;
        for (size_t i = first; i < moments.size(); ++i)
            length += moments[i].length;
        for (size_t i = first; i < moments.size(); ++i) {
            const float progress = time / length;
            time += moments[i].length;
            moments[i].pitch *= 1.12f - 0.24f * progress;
            if (progress < 0.8f) continue;
            moments[i].length *= 1.25f;
            moments[i].pitch *= isQuestion ? 1.35f : 0.92f;
        }
        // What has ended isn't bent again. So "?!" remains a question: the second mark finds an
        // empty sentence.
        first = moments.size();
    }

    float Length() const {
        float sum = 0;
        for (const Moment& moment : moments)
            sum += moment.length;
        return sum;
    }
    void Stretch(float factor) {
        for (Moment& moment : moments)
            moment.length *= factor;
    }

    std::vector<Moment> moments;

private:
    void Add(const Phone& phone, bool isStressed) {
        const bool isVowel = IsVowel(phone.letter);
        const float tone = isStressed ? 1.1f + 0.12f * speaker.force : 0.97f;
        const float pitch = speaker.pitch * tone * Chance(random, 0.96f, 1.04f);
        // Multiplies the length, so more is slower: chance aside, a stressed vowel lasts 1.3 /
        // 0.85, about 1.5 times as long as a weak one.
        const float speed = Chance(random, 0.85f, 1.15f) * (isStressed ? 1.3f : isVowel ? 0.85f : 1);
        // Before a sound such as b or p the mouth closes with a fifth of its voice and no air,
        // then the short burst follows. For p, whose voice is 0, that is silence.
        if (phone.shut > 0) moments.push_back({phone.mouth, phone.shut, phone.voice * 0.2f, 0, phone.airPlace, pitch});
        // Whoever speaks carelessly shapes only what matters.
        constexpr Mouth lazy{500, 1450, 2450};
        // A weak vowel goes 35% of the way to lazy: 730 becomes 649.5.
        const Mouth mouth = isVowel && !isStressed ? Between(phone.mouth, lazy, 0.35f) : phone.mouth;
        const float voice = phone.voice * (isStressed || !isVowel ? 1 : 0.75f);
        moments.push_back({mouth, phone.length * speed, voice, phone.air, phone.airPlace, pitch});
    }

    // Held by reference: speaker and random have to outlive the Sentence.
    const Speaker& speaker;
    std::mt19937& random;
    size_t first = 0; // of the sentence that is being said
};

// Needs at least one Moment. The signal is filled in whole steps up to the summed end, so what one
// Moment runs over is taken from the next and errors don't add up. Each step goes a fixed share of
// the way to the wanted values, so short Moments, as in hurried speech, come less close to their
// shapes.
Signal Say(const std::vector<Moment>& moments, const Speaker& speaker, std::mt19937& random) {
    Signal signal;
    Throat throat;
    Filter teeth;
    Moment now = moments.front();
    now.voice = now.air = 0;
    // Without a size a high voice gets a small head: pitch 100 gives 1.036, pitch 200 gives 0.856.
    const float size = speaker.size > 0 ? speaker.size : std::clamp(1 - (speaker.pitch - 120) * 0.0018f, 0.85f, 1.06f);
    float drift = 0, end = 0;
    for (const Moment& wanted : moments) {
        end += wanted.length;
        while (signal.size() < SamplesIn(end)) {
            // The jaw is slower than the cords, and those are slower than the air.
            now.mouth = Between(now.mouth, wanted.mouth, 0.045f);
            now.pitch += (wanted.pitch - now.pitch) * 0.03f;
            now.voice += (wanted.voice - now.voice) * 0.09f;
            now.air += (wanted.air - now.air) * 0.2f;
            drift = drift * 0.9f + Chance(random, -1, 1) * (0.004f + 0.01f * speaker.force);
            throat.Shape(now.mouth, size);
            teeth.Tune(wanted.airPlace, 1.4f);
            const float breath = now.voice * (0.03f + 0.06f * speaker.force);
            for (int i = 0; i < StepSamples; ++i) {
                teeth.Feed(Chance(random, -1, 1));
                signal.push_back(throat.Next(now.pitch * (1 + drift), now.voice, breath, speaker.force) +
                                 teeth.band * now.air);
            }
        }
    }
    return signal;
}

std::string InventWord(std::mt19937& random) {
    constexpr std::string_view consonants = "bdfghklmnprstvwST", vowels = "aeiouaeEO";
    std::string word;
    for (int syllables = 1 + static_cast<int>(random() % 3); syllables > 0; --syllables) {
        word += consonants[random() % consonants.size()];
        word += vowels[random() % vowels.size()];
        if (random() % 3 == 0) word += consonants[random() % consonants.size()];
    }
    return word;
}

} // namespace

void AddVoice(Signal& signal, float start, const Utterance& utterance, float gain, std::mt19937& random) {
    Throat throat;
    float drift = 0;
    const size_t first = SamplesIn(start), count = SamplesIn(utterance.envelope.length);
    for (size_t i = 0; i < count && first + i < signal.size(); ++i) {
        const float time = static_cast<float>(i) / SampleRate, progress = time / utterance.envelope.length;
        // Holds for i = 0 too, so the throat has its shape before the first sample.
        if (i % StepSamples == 0) {
            throat.Shape(MouthAt(utterance.vowels, progress), utterance.size);
            drift = drift * 0.95f + Chance(random, -1, 1) * utterance.rough * 0.7f;
        }
        const float pitch = std::lerp(utterance.pitch, utterance.endPitch, progress) * (1 + drift);
        signal[first + i] += throat.Next(pitch, 1 - utterance.breath, utterance.breath * 0.4f, 0.7f) * gain *
                             utterance.envelope.At(time);
    }
}

Signal Speak(const SpokenText& said, std::mt19937& random) {
    constexpr float commaPause = 0.14f, sentencePause = 0.3f;
    Sentence sentence(said.speaker, random);
    std::string word;
    // Held back until the next word begins to be added, so marks at the end of the text leave no
    // pause behind.
    float pause = 0;
    const auto finishWord = [&] {
        if (word.empty()) return;
        if (pause > 0) sentence.Pause(std::exchange(pause, 0));
        sentence.Add(std::exchange(word, {}));
    };
    for (char c : said.text) {
        if (std::isalpha(static_cast<unsigned char>(c)) || c == '\'') {
            // An apostrophe is dropped without ending the word: "don't" is said as "dont".
            if (c != '\'') word += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
            continue;
        }
        finishWord();
        if (c == ',' || c == ':') pause = commaPause;
        if (c != '.' && c != '?' && c != '!') continue;
        // Comes after finishWord, because End bends only what is already there. The pause that
        // follows counts towards the next sentence.
        sentence.End(c == '?');
        pause = sentencePause;
    }
    finishWord();
    if (sentence.moments.empty()) return {};
    sentence.Pause(Closing);
    // Only ever shortens, closing included: 3 seconds where 2 are allowed are multiplied by 2/3.
    if (sentence.Length() > said.longest) sentence.Stretch(said.longest / sentence.Length());
    return Say(sentence.moments, said.speaker, random);
}

void AddTalk(Signal& signal, float start, float length, const Speaker& speaker, float gain, std::mt19937& random) {
    Sentence sentence(speaker, random);
    for (int words = 1; sentence.Length() < length * 0.95f; ++words) {
        sentence.Add(InventWord(random));
        if (words % 6 != 0) continue;
        sentence.End(random() % 5 == 0);
        sentence.Pause(0.25f);
    }
    // Must come before Stretch, because it draws out the last sounds. Stretch then meets the
    // length: 2.4 seconds where 2 are wanted shrink by 0.83. The closing comes on top, so the talk
    // runs about 0.05 seconds beyond length.
    sentence.End(false);
    sentence.Stretch(length / sentence.Length());
    sentence.Pause(Closing);
    const Signal talk = Say(sentence.moments, speaker, random);
    const size_t first = SamplesIn(start);
    for (size_t i = 0; i < talk.size() && first + i < signal.size(); ++i)
        signal[first + i] += talk[i] * gain;
}
