#pragma once

#include "soundwriter/Signal.h"

#include <random>
#include <string_view>

// A throat: a buzz with a pitch that goes through the shapes of a mouth.
struct Utterance {
    std::string_view vowels; // a e i o u m, one after the other
    float pitch = 120, endPitch = 110;
    float breath = 0.1f; // air beside the buzz
    float rough = 0.01f; // how unsteady the pitch is
    float size = 1;      // below 1 for small heads
    Envelope envelope{};
};

void AddVoice(Signal& signal, float start, const Utterance& utterance, float gain, std::mt19937& random);

// Syllables as of somebody who talks in another room: the tone of a sentence without its words.
struct Talk {
    float length = 1;
    float pitch = 120;
    float size = 1;
    float force = 0.3f; // 0 calm, 1 shouting
};

void AddTalk(Signal& signal, float start, const Talk& talk, float gain, std::mt19937& random);
