#pragma once

#include "soundwriter/Signal.h"

#include <random>
#include <string>
#include <string_view>

// A cry: a throat that goes through the shapes of a mouth.
struct Utterance {
    std::string_view vowels; // a e i o u m, one after the other
    float pitch = 120, endPitch = 110;
    float breath = 0.1f; // air beside the buzz
    float rough = 0.01f; // how unsteady the pitch is
    float size = 1;      // below 1 for small heads
    Envelope envelope{};
};

void AddVoice(Signal& signal, float start, const Utterance& utterance, float gain, std::mt19937& random);

struct Speaker {
    float pitch = 120;
    float size = 0;     // of the head; 0: small for a high voice
    float force = 0.3f; // 0 calm, 1 shouting
};

struct SpokenText {
    std::string text;
    Speaker speaker;
    float longest = 10; // seconds
    float start = 0;    // in its recording
};

// Mumbles the words of a text, as they are written: nobody understands them, but they have its length and its tone.
// Whoever has more to say than he has time hurries.
Signal Speak(const SpokenText& said, std::mt19937& random);
// The same for any length, of words that mean nothing.
void AddTalk(Signal& signal, float start, float length, const Speaker& speaker, float gain, std::mt19937& random);
