/*
 * Builds one finished sound out of spoken texts and lines that each describe a part. MakeSound
 * lays down the speech, reckons how long the whole will be, and lets Apply work through the lines
 * in order on one shared signal. Noises, tones, blows, grains and notes are added to what is
 * there, and what would fall beyond its end is dropped. Room, loudspeaker, drive and dull rework
 * all that has gathered so far, so the order of the lines counts. At last the ends are joined or
 * faded, and Level sets the loudness. One random generator runs through all of it, so one draw
 * more or less changes everything that comes after.
 */
#include "soundwriter/SoundMaker.h"

#include "foundation/TextHash.h"
#include "soundwriter/VoiceMaker.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <random>
#include <string>

namespace {

using Random = std::mt19937;

constexpr float LoopOverlap = 0.4f; // seconds in which a loop's end and beginning mix

// No two steps sound the same.
float Vary(Random& random, float value, float part = 0.06f) {
    // The default part of 0.06 gives 0.94 to 1.06 times the value; a value of 0 stays 0.
    return value * Chance(random, 1 - part, 1 + part);
}

// A line without `fall` stays steady until Envelope's short end, as a fall of 0 means no sinking
// at all.
Envelope EnvelopeOf(const SourceLine& line, float length) {
    return {.length = length,
            .rise = line.Value("rise", 0.002f),
            .hold = line.Value("hold", 0),
            .fall = line.Value("fall", 0)};
}

// --- Air, water, fire and everything that scratches: `noise AT LENGTH from=HZ to=HZ`; `hiss` above, `rumble` below.

void AddNoise(Signal& signal, const SourceLine& line, Random& random) {
    const std::string& kind = line.Word(0);
    const float start = line.Number(1), length = line.Number(2), gain = line.Value("gain", 1);
    // Only the beginning varies. `to` is left exact, since 0 there means that the frequency
    // doesn't glide.
    const float from = Vary(random, line.Value("from", 1000)), to = line.Value("to", 0);
    const float quality = line.Value("q", 0.7f);
    // The start of the sway is drawn even if nothing sways, so that the noise itself stays the
    // same when `sway` is added to a line.
    const float sway = line.Value("sway", 0), depth = line.Value("depth", 0.5f), swayStart = Chance(random, 0, 6);
    const Envelope envelope = EnvelopeOf(line, length);
    Filter filter, second;
    const size_t first = SamplesIn(start);
    for (size_t i = 0; i < SamplesIn(length) && first + i < signal.size(); ++i) {
        const float time = static_cast<float>(i) / SampleRate;
        // Two waves that never meet again seem like chance.
        const float wave = sway > 0 ? 0.5f * std::sin(FullTurn * sway * time + swayStart) +
                                          0.5f * std::sin(FullTurn * sway * 0.618f * time + 2 * swayStart)
                                    : 0;
        // Tuning needs a tangent, so it is done once in 32 samples, about 0.7 ms. The first sample
        // is among them, so the filters are tuned before they are fed.
        if (i % StepSamples == 0) {
            // Glides by equal ratios, as the ear hears pitch: from 1000 to 4000 Hz it is at 2000
            // Hz after half the time.
            const float frequency = to > 0 ? from * std::pow(to / from, time / length) : from;
            filter.Tune(frequency * (1 + 0.3f * depth * wave), quality);
            second.Tune(frequency * (1 + 0.3f * depth * wave), 0.7f);
        }
        filter.Feed(Chance(random, -1, 1));
        // A plain `noise` keeps what lies around the frequency. A rumble goes through two low
        // filters in a row, which takes away the high part twice as steeply as one.
        float sample = filter.band;
        if (kind == "hiss") sample = filter.high;
        if (kind == "rumble") {
            second.Feed(filter.low);
            sample = second.low * 2;
        }
        // The same wave moves loudness and frequency together, but the frequency less: with a
        // depth of 0.5 by up to 15 percent against 50.
        signal[first + i] += sample * gain * envelope.At(time) * (1 + depth * wave);
    }
}

// --- What swings: `tone AT LENGTH from=HZ to=HZ bright=0..1`.

constexpr int WaveSteps = 2048;
using WaveTable = std::array<float, WaveSteps + 1>; // with the first step again at the end, to read between two

// One swing with overtones; 0 is a pure tone, 1 a saw.
WaveTable Wave(float bright) {
    WaveTable wave{};
    for (int partial = 1; partial <= 24; ++partial) {
        // Even overtones are weaker by 0.7 than their place would make them. The sum isn't scaled
        // down, so a bright wave rises above 1; Level sees to the loudness in the end.
        const float strength = partial == 1 ? 1 : bright / static_cast<float>(partial) * (partial % 2 ? 1 : 0.7f);
        for (size_t i = 0; i < wave.size(); ++i)
            wave[i] += strength * std::sin(FullTurn * static_cast<float>(partial) * static_cast<float>(i) / WaveSteps);
    }
    return wave;
}

// The pitch is `from` at the start and reaches `to` at the envelope's end. `from` must be above 0,
// as AddTone divides by it; equal values give a steady tone.
struct Tone {
    float from = 440, to = 440;
    float wobble = 0, depth = 0; // of the pitch
    Envelope envelope{};
};

// Reads the table at a place that moves on with the pitch. The phase counts whole swings, from 0
// to 1, so that 0.75 is step 1536 of 2048.
void AddTone(Signal& signal, float start, const Tone& tone, const WaveTable& wave, float gain, float phase) {
    const size_t first = SamplesIn(start);
    const float ratio = tone.to / tone.from;
    float pitch = tone.from;
    for (size_t i = 0; i < SamplesIn(tone.envelope.length) && first + i < signal.size(); ++i) {
        const float time = static_cast<float>(i) / SampleRate;
        if (i % StepSamples == 0)
            pitch = tone.from * std::pow(ratio, time / tone.envelope.length) *
                    (1 + tone.depth * std::sin(FullTurn * tone.wobble * time));
        // The phase is summed up rather than reckoned from the time, so that the wave goes on
        // without a jump when the pitch changes. At 440 Hz it grows by about 0.01 with each
        // sample.
        phase += pitch / SampleRate;
        // Keeps the phase below 1, so the index is 2047 at most and the step after it is still in
        // the table.
        phase -= std::floor(phase);
        const float place = phase * WaveSteps;
        const auto index = static_cast<size_t>(place);
        signal[first + i] +=
            std::lerp(wave[index], wave[index + 1], place - static_cast<float>(index)) * gain * tone.envelope.At(time);
    }
}

void AddTones(Signal& signal, const SourceLine& line, Random& random) {
    const float part = line.Value("vary", 0.03f), from = Vary(random, line.Value("from", 440), part);
    // Without `to` the end is the varied beginning itself, not another draw, so the tone holds its
    // pitch.
    const float to = line.Value("to", 0) > 0 ? Vary(random, line.Value("to", 0), part) : from;
    AddTone(signal, line.Number(1),
            {from, to, line.Value("wobble", 0), line.Value("depth", 0.02f), EnvelopeOf(line, line.Number(2))},
            Wave(line.Value("bright", 0)), line.Value("gain", 1), Chance(random, 0, 1));
}

// A moment of noise about a frequency.
void AddBurst(Signal& signal, float start, const Envelope& envelope, float frequency, float quality, float gain,
              Random& random) {
    // A filter of its own for each burst starts at rest, so nothing of an earlier burst rings into
    // this one.
    Filter filter;
    filter.Tune(frequency, quality);
    const size_t first = SamplesIn(start);
    for (size_t i = 0; i < SamplesIn(envelope.length) && first + i < signal.size(); ++i) {
        filter.Feed(Chance(random, -1, 1));
        signal[first + i] += filter.band * gain * envelope.At(static_cast<float>(i) / SampleRate);
    }
}

// --- Struck things ring in several tones at once: `strike AT HZ HZ ... fall=SECONDS`.

void AddStrike(Signal& signal, const SourceLine& line, float start, float size, Random& random) {
    // Built at the first blow and shared by all later ones, as a single strike reads it for
    // sixteen tones and more.
    static const auto wave = Wave(0);
    // The first frequency in the line is taken as the lowest; the others are measured against it.
    const float fall = line.Value("fall", 0.05f), gain = line.Value("gain", 1), lowest = line.Number(2) * size;
    const auto ring = [&](float frequency, float ownFall, float ownGain) {
        // After six times its fall a tone is down to about 0.0025, so its end isn't heard.
        // LengthOf reckons with the same six.
        const Envelope envelope{.length = ownFall * 6, .rise = 0.0008f, .fall = ownFall};
        AddTone(signal, start, {.from = frequency, .to = frequency, .envelope = envelope}, wave, ownGain,
                Chance(random, 0, 1));
    };
    float highest = lowest;
    for (size_t i = 2; i < line.WordCount(); ++i) {
        const float frequency = Vary(random, line.Number(i) * size, 0.01f);
        highest = std::max(highest, frequency);
        // Higher tones die sooner: one four times as high as the lowest lasts half as long. The
        // frequencies begin at the third word, so the first gets a half of the gain, the second a
        // third, and so on.
        ring(frequency, fall * std::sqrt(lowest / frequency), Vary(random, gain / static_cast<float>(i), 0.4f));
    }
    // Beside those tones every thing has countless others, which die sooner, and the blow itself.
    constexpr int others = 16;
    constexpr float blow = 0.006f;
    for (int i = 0; i < others; ++i) {
        // Spreads them by ratio up to three times the highest tone. With 400 and 1600 Hz they lie
        // between about 580 and 4800 Hz.
        const float frequency = lowest * std::pow(3 * highest / lowest, Chance(random, 0.15f, 1));
        ring(frequency, fall * 0.35f * std::sqrt(lowest / frequency), gain * Chance(random, 0.02f, 0.12f));
    }
    AddBurst(signal, start, {.length = blow, .rise = 0.0003f, .fall = blow / 4}, highest, 0.8f, gain * 0.5f, random);
}

void AddStrikes(Signal& signal, const SourceLine& line, Random& random) {
    // The size is drawn once for all blows of the line, so that the same thing seems to be struck
    // again; AddStrike still varies its single tones a little.
    const float size = Vary(random, 1, 0.05f), step = line.Value("step", 0);
    for (int i = 0; i < static_cast<int>(line.Value("times", 1)); ++i)
        AddStrike(signal, line, line.Number(1) + step * static_cast<float>(i), size, random);
}

// --- Many small ones by chance: `grains AT LENGTH rate=COUNT from=HZ to=HZ fall=SECONDS`; `drops` ring.
// They grow fewer, but not in a loop.

void AddGrains(Signal& signal, const SourceLine& line, bool loops, Random& random) {
    // Grains are strewn evenly over the whole length. What fades is their strength, through the
    // envelope of the whole.
    static const auto wave = Wave(0);
    const bool rings = line.Word(0) == "drops";
    const float start = line.Number(1), length = line.Number(2), gain = line.Value("gain", 1);
    const float from = line.Value("from", 500), to = line.Value("to", 4000), fall = line.Value("fall", 0.01f);
    // A third of the length as fall leaves about a twentieth of the strength at the end. A loop
    // stays level, since its end has to go over into its beginning.
    const Envelope whole{
        .length = length, .rise = line.Value("rise", 0.002f), .fall = line.Value("fade", loops ? 0 : length / 3)};
    const Envelope grain{.length = fall * 5, .rise = 0.0005f, .fall = fall};
    const int count = static_cast<int>(line.Value("rate", 20) * length);
    for (int n = 0; n < count; ++n) {
        // The frequency is spread by ratio too: halfway between 500 and 4000 Hz is about 1414 Hz.
        const float time = Chance(random, 0, length), frequency = from * std::pow(to / from, Chance(random, 0, 1));
        // Squaring the draw makes many faint grains and few strong ones: 0.5 becomes 0.25.
        const float strength = gain * whole.At(time) * std::pow(Chance(random, 0, 1), 2.0f);
        if (rings) {
            const float bend = line.Value("bend", 1);
            AddTone(signal, start + time, {.from = frequency, .to = frequency * bend, .envelope = grain}, wave,
                    strength, 0);
            // A drop is a tone that may bend while it rings; any other grain goes on to the burst
            // of noise below.
            continue;
        }
        AddBurst(signal, start + time, grain, frequency, line.Value("q", 2), strength, random);
    }
}

// --- Throats: `cry AT LENGTH VOWELS pitch=HZ end=HZ` and `talk AT LENGTH pitch=HZ`.

void AddCry(Signal& signal, const SourceLine& line, Random& random) {
    const float pitch = Vary(random, line.Value("pitch", 130));
    // The end is varied apart from the beginning. Without `end` it starts from the pitch already
    // varied, so even a plain cry rises or sinks slightly.
    AddVoice(signal, line.Number(1),
             {.vowels = line.Word(3),
              .pitch = pitch,
              .endPitch = Vary(random, line.Value("end", pitch)),
              .breath = line.Value("breath", 0.15f),
              .rough = line.Value("rough", 0.02f),
              .size = line.Value("size", 1),
              .envelope = EnvelopeOf(line, line.Number(2))},
             line.Value("gain", 1), random);
}

void AddSpeech(Signal& signal, const SourceLine& line, Random& random) {
    // Varies more than other parts do, by a tenth unless the line says otherwise: 120 Hz becomes
    // 108 to 132.
    const float pitch = Vary(random, line.Value("pitch", 120), line.Value("vary", 0.1f));
    const Speaker speaker{.pitch = pitch, .size = line.Value("size", 0), .force = line.Value("force", 0.3f)};
    AddTalk(signal, line.Number(1), line.Number(2), speaker, line.Value("gain", 1), random);
}

// --- Music: `notes AT TIMES A2+E3 . C4 ...`, each of `step` seconds; a point is a rest, a minus holds the last one.

float FrequencyOf(const SourceLine& line, std::string_view note) {
    // Semitones above the A before the note.
    constexpr std::array<int, 7> steps{0, 2, 3, 5, 7, 8, 10}; // of A to G
    // The size is tested first, so that the characters may be read at all.
    if (note.size() < 2 || note[0] < 'A' || note[0] > 'G' || note.back() < '0' || note.back() > '9')
        line.Fail(std::string(note) + " is no note");
    int semitones = steps[static_cast<size_t>(note[0] - 'A')] + (note[1] == '#');
    // A number counts from C, but the reckoning from A, so C to G belong to the A one lower. C4 is
    // 3 semitones and 3 octaves above 27.5 Hz, which makes about 261.6 Hz; A2 is 110 Hz.
    const int octave = note.back() - '0' - (note[0] >= 'C' ? 1 : 0); // octaves begin with C
    return 27.5f * std::exp2(static_cast<float>(octave) + static_cast<float>(semitones) / 12);
}

// Its third is a minor one, whatever the chord.
void AddBell(Signal& signal, const Envelope& body, float time, float frequency, float gain, Random& random) {
    struct Partial {
        float ratio, strength, fall; // of the note's own
    };
    // Ratio 1.2 is the minor third and 0.5 the octave below the note, which rings longest; the
    // high ones die first.
    constexpr Partial partials[] = {{0.5f, 0.3f, 1.2f}, {1, 0.6f, 1},         {1.2f, 0.25f, 0.7f}, {1.5f, 0.15f, 0.5f},
                                    {2, 0.5f, 0.5f},    {2.67f, 0.15f, 0.3f}, {4.1f, 0.1f, 0.15f}};
    for (const auto& [ratio, strength, fall] : partials) {
        Envelope envelope = body;
        // A body without a fall keeps 0 here, and then all partials stay steady.
        envelope.fall *= fall;
        AddTone(signal, time, {.from = frequency * ratio, .to = frequency * ratio, .envelope = envelope}, Wave(0),
                gain * strength, Chance(random, 0, 1));
    }
}

// Its skin is tighter while it is struck.
void AddDrum(Signal& signal, const Envelope& body, float time, float frequency, float gain, Random& random) {
    // Sinks from 1.7 to 0.8 times the note: 60 Hz goes from 102 to 48. The phase starts at 0, so
    // that the blow begins without a click.
    AddTone(signal, time, {.from = frequency * 1.7f, .to = frequency * 0.8f, .envelope = body}, Wave(0), gain, 0);
    AddBurst(signal, time, {.length = 0.05f, .rise = 0.0005f, .fall = 0.012f}, 9 * frequency, 0.8f, gain * 0.7f,
             random);
}

// A string that is struck rings on, and soon has only its lowest tone left; a bowed one keeps all of them.
void AddNote(Signal& signal, const SourceLine& line, float time, float length, float frequency, Random& random) {
    const float gain = Vary(random, line.Value("gain", 1), 0.15f), wobble = line.Value("wobble", 0);
    const float depth = line.Value("depth", 0.003f);
    Envelope body = EnvelopeOf(line, length);
    // A struck note outlasts its step until it is down to about 0.02: with a step of 0.5 and a
    // fall of 0.4 it lasts 1.6 seconds, over the notes that follow. Without a fall the length
    // stays as it is.
    body.length = std::max(length, body.fall * 4);
    if (line.Value("bell", 0) != 0) return AddBell(signal, body, time, frequency, gain, random);
    if (line.Value("drum", 0) != 0) return AddDrum(signal, body, time, frequency, gain, random);
    // The bright tone gets half the fall of the pure one, which is therefore left alone at the
    // end. A fall of 0 remains 0, and both are held.
    Envelope edge = body;
    edge.fall *= 0.5f;
    if (body.fall > 0) // the hammer or the finger
        AddBurst(signal, time, {.length = 0.02f, .rise = 0.001f, .fall = 0.004f}, 5 * frequency, 1, gain * 0.5f,
                 random);
    // The two drift against each other slowly: at 440 Hz by 0.66 Hz, one swell in about one and a
    // half seconds.
    const float other = frequency * 1.0015f; // two strings are never quite alike
    AddTone(signal, time, {frequency, frequency, wobble, depth, body}, Wave(0), gain * 0.4f, Chance(random, 0, 1));
    AddTone(signal, time, {other, other, wobble, depth, edge}, Wave(0.5f + line.Value("bright", 0.3f)), gain * 0.6f,
            Chance(random, 0, 1));
}

void AddNotes(Signal& signal, const SourceLine& line, Random& random) {
    constexpr float haste = 0.008f; // nobody plays like a clock
    const float step = line.Value("step", 0.5f);
    const int times = static_cast<int>(line.Number(2));
    // Runs on through all rounds, so that one follows the other without a gap.
    float time = line.Number(1);
    for (int round = 0; round < times; ++round) {
        for (size_t i = 3; i < line.WordCount(); ++i, time += step) {
            std::string_view chord = line.Word(i);
            // The step in the loop's head still moves the time on. A minus needs nothing more, as
            // the note before it has already counted it.
            if (chord == "." || chord == "-") continue;
            // Counts the note and each minus right after it: `C4 - -` is three steps, with a step
            // of 0.5 that is 1.5 seconds. A hold ends with the line and doesn't reach into the
            // next round.
            int steps = 1;
            while (i + static_cast<size_t>(steps) < line.WordCount() &&
                   line.Word(i + static_cast<size_t>(steps)) == "-")
                ++steps;
            const float length = step * static_cast<float>(steps) * line.Value("legato", 1);
            while (!chord.empty()) {
                // Without a plus the rest of the word is the last note. `A2+E3` gives A2, then
                // drops three characters and gives E3.
                const size_t end = std::min(chord.find('+'), chord.size());
                const float frequency = Vary(random, FrequencyOf(line, chord.substr(0, end)), 0.001f);
                // The delay belongs to this note alone and isn't added to the time, so the beat
                // doesn't drift; the notes of a chord are drawn apart a little.
                AddNote(signal, line, time + Chance(random, 0, haste), length, frequency, random);
                chord.remove_prefix(std::min(end + 1, chord.size()));
            }
        }
    }
}

// --- What happens to all that stands above.

// Walls throw the sound back and forth, each in its own time; then all of it blurs.
void AddRoom(Signal& signal, const SourceLine& line) {
    const float seconds = line.Number(1), gain = line.Value("gain", 0.3f);
    Signal echo(signal.size(), 0);
    // Six echoes side by side, each fed with the dry signal and summed up. Their delays differ, so
    // that their repeats seldom fall together.
    for (float delay : {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0553f, 0.0613f}) {
        const size_t length = SamplesIn(delay);
        // Chosen so that the echo sinks to a thousandth in the given seconds: for 1.5 seconds and
        // 0.0297 it is about 0.87 at each return.
        const float back = std::pow(0.001f, delay / seconds);
        Signal way(length, 0);
        float dull = 0;
        for (size_t i = 0; i < signal.size(); ++i) {
            float& place = way[i % length];
            // The ring holds what was written one delay ago, so it must be read before the new
            // sample takes its place.
            echo[i] += place;
            // Trails behind the echo and so loses the high tones first, more with every return, as
            // soft walls would have it.
            dull += (place - dull) * 0.55f;
            place = signal[i] + dull * back;
        }
    }
    // These run one after the other over the same echo. They pass all frequencies equally loud and
    // only smear them in time.
    for (float delay : {0.0051f, 0.0126f, 0.0017f}) {
        constexpr float strength = 0.65f;
        const size_t length = SamplesIn(delay);
        Signal way(length, 0);
        for (size_t i = 0; i < echo.size(); ++i) {
            float& place = way[i % length];
            // Must be reckoned before the echo is overwritten, as both results need the old value.
            const float in = echo[i] + place * strength;
            echo[i] = place - in * strength;
            place = in;
        }
    }
    for (size_t i = 0; i < signal.size(); ++i)
        signal[i] += echo[i] * gain * 0.4f;
}

void Drive(Signal& signal, float strength) {
    for (float& sample : signal)
        sample = std::tanh(sample * strength);
}

void Dull(Signal& signal, float frequency) {
    Filter filter;
    filter.Tune(frequency, 0.7f);
    for (float& sample : signal) {
        filter.Feed(sample);
        sample = filter.low;
    }
}

void SendThroughLoudspeaker(Signal& signal, const SourceLine& line) {
    // The order matters: driving makes new overtones, which the low filter then takes off, and the
    // room answers the loudspeaker's sound, not the voice before it. AddRoom reads its seconds and
    // gain from this same line.
    Drive(signal, 2);
    Dull(signal, 2600);
    AddRoom(signal, line);
}

void Apply(Signal& signal, const SourceLine& line, bool loops, Random& random) {
    const std::string& kind = line.Word(0);
    // A new kind must be known to LengthOf as well, unless its first two numbers are a start and a
    // length.
    if (kind == "noise" || kind == "hiss" || kind == "rumble") AddNoise(signal, line, random);
    else if (kind == "tone") AddTones(signal, line, random);
    else if (kind == "strike") AddStrikes(signal, line, random);
    else if (kind == "grains" || kind == "drops") AddGrains(signal, line, loops, random);
    else if (kind == "cry") AddCry(signal, line, random);
    else if (kind == "talk") AddSpeech(signal, line, random);
    else if (kind == "notes") AddNotes(signal, line, random);
    else if (kind == "room") AddRoom(signal, line);
    else if (kind == "loudspeaker") SendThroughLoudspeaker(signal, line);
    else if (kind == "drive") Drive(signal, line.Number(1));
    else if (kind == "dull") Dull(signal, line.Number(1));
    else line.Fail("a sound can't have a part " + kind);
}

// One after the other.
Signal Say(std::span<const SpokenText> spoken, Random& random) {
    Signal signal;
    for (const SpokenText& said : spoken) {
        // Fills the time up to the start with silence. Who should start before the last one has
        // ended waits: after a text of 2 seconds, one set at 1.5 begins at 2.
        signal.resize(std::max(signal.size(), SamplesIn(said.start)));
        std::ranges::copy(Speak(said, random), std::back_inserter(signal));
    }
    return signal;
}

// What goes on after all others.
bool Echoes(const SourceLine& line) {
    return line.Word(0) == "room" || line.Word(0) == "loudspeaker";
}

// Where the last part ends.
float LengthOf(const SourceLine& line) {
    const std::string& kind = line.Word(0);
    // By then the echo has sunk to about a sixtieth.
    if (Echoes(line)) return line.Number(1) * 0.6f;
    if (kind == "drive" || kind == "dull") return 0;
    if (kind == "strike")
        return line.Number(1) + line.Value("step", 0) * (line.Value("times", 1) - 1) + line.Value("fall", 0.05f) * 6;
    // Counts the steps of all rounds, with three words before the notes. What the last note rings
    // beyond its step isn't counted.
    if (kind == "notes")
        return line.Number(1) + line.Number(2) * line.Value("step", 0.5f) * static_cast<float>(line.WordCount() - 3);
    return line.Number(1) + line.Number(2);
}

float LengthOf(std::span<const SourceLine> parts, float spoken) {
    float length = spoken, after = 0;
    for (const SourceLine& line : parts) {
        // The longest echo is added to the longest part, wherever it stands in the list: a noise
        // up to 3 seconds and a room of 1.5 make 3.9.
        float& longest = Echoes(line) ? after : length;
        longest = std::max(longest, LengthOf(line));
    }
    return length + after;
}

void JoinEnds(Signal& signal) {
    // The sound gets shorter by the overlap: 4 seconds become 3.6. A third at most keeps the end
    // that is read apart from the beginning that is written.
    const size_t overlap = std::min(SamplesIn(LoopOverlap), signal.size() / 3), length = signal.size() - overlap;
    for (size_t i = 0; i < overlap; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(overlap);
        // The squares of both shares add up to 1, so that unlike sounds keep their loudness while
        // they mix. The first sample is wholly the one that followed the new last one, so the seam
        // can't be heard.
        signal[i] = signal[i] * std::sqrt(t) + signal[length + i] * std::sqrt(1 - t);
    }
    signal.resize(length);
}

// What still rings at the end must not break off.
void FadeOut(Signal& signal) {
    // Goes backwards from the last sample, which becomes 0.
    const size_t length = std::min(SamplesIn(0.02f), signal.size());
    for (size_t i = 0; i < length; ++i)
        signal[signal.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(length);
}

// Takes away what no ear hears and what only moves the speaker. A loop's end leads into its beginning here, too.
void CutLowest(Signal& signal) {
    Filter filter;
    filter.Tune(35, 0.7f);
    // Feeds the last 0.3 seconds without keeping the result, so that the filter enters a loop's
    // beginning as if it came from the end. At rest it would make a jump at the seam.
    for (size_t i = signal.size() - std::min(signal.size(), SamplesIn(0.3f)); i < signal.size(); ++i)
        filter.Feed(signal[i]);
    for (float& sample : signal) {
        filter.Feed(sample);
        sample = filter.high;
    }
}

// Level holds long sounds below this, so that Bend leaves them as they are.
constexpr float StraightPart = 0.75f;

// Peaks become round instead of being cut.
float Bend(float sample) {
    constexpr float room = 0.96f - StraightPart;
    const float height = std::fabs(sample);
    if (height <= StraightPart) return sample;
    // Goes on from the straight part with the same slope and stays within 0.96: 1.3 becomes about
    // 0.958.
    return std::copysign(StraightPart + room * std::tanh((height - StraightPart) / room), sample);
}

} // namespace

void Level(Signal& signal) {
    constexpr float wanted = 0.2f, highestPeak = 1.3f, longest = 5;
    // Comes before the measuring, since deep swings would raise the peak and so hold down the
    // gain. It also needs the ends already joined.
    CutLowest(signal);
    const size_t window = SamplesIn(0.05f);
    // Only for measuring: what lies below 220 Hz counts less, as the ear hears it less.
    Filter ear;
    ear.Tune(220, 0.7f);
    std::vector<float> squares;
    // Tiny values instead of 0 keep the gain finite for silence.
    float loudest = 1e-9f, sum = 0, peak = 1e-5f;
    for (size_t i = 0; i < signal.size(); ++i) {
        ear.Feed(signal[i]);
        squares.push_back(ear.high * ear.high);
        // Adds the new square and takes off the one that has left the window, so that the sum
        // covers the last 0.05 seconds. A shorter sound is still divided by the whole window and
        // so counts as quieter.
        sum += squares[i] - (i >= window ? squares[i - window] : 0);
        loudest = std::max(loudest, sum / static_cast<float>(window));
        peak = std::max(peak, std::fabs(signal[i]));
    }
    // A short blow may be bent at its peak; in what goes on one would hear it.
    const float highest = signal.size() < SamplesIn(longest) ? highestPeak : StraightPart;
    // The smaller gain wins. If the loudest moment is at 0.1, 0.2 asks for a gain of 2, but a peak
    // of 0.9 allows a short sound 1.44 and a long one 0.83.
    const float gain = std::min(wanted / std::sqrt(loudest), highest / peak);
    for (float& sample : signal)
        sample = Bend(sample * gain);
}

Signal MakeSound(std::span<const SpokenText> spoken, std::span<const SourceLine> parts, std::string_view name,
                 bool loops) {
    // The name is the seed, so the same name with the same lines gives the same chances again.
    Random random(TextHash(name));
    Signal signal = Say(spoken, random);
    // The size must stand before the parts are applied, as they don't make the signal longer. One
    // sample more keeps it from being empty.
    signal.resize(SamplesIn(LengthOf(parts, static_cast<float>(signal.size()) / SampleRate)) + 1);
    for (const SourceLine& line : parts)
        Apply(signal, line, loops, random);
    // After all parts, so that echoes are joined or faded too, and before Level, whose filter
    // carries a loop's end into its beginning.
    if (loops) JoinEnds(signal);
    else FadeOut(signal);
    Level(signal);
    return signal;
}
