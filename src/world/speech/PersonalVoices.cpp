/*
 * Gives each speaker a playing speed: listed people by their pitch, others by a number that stays
 * theirs.
 */
#include "world/speech/PersonalVoices.h"

#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/Sides.h"

float VoiceSpeed(const Character& speaker, float recorded) {
    constexpr float deepest = 0.86f, step = 0.03f, slowest = 0.75f, fastest = 1.35f;
    constexpr int32_t voices = 11, toNext = 4;
    if (const PersonalVoice* own = FindPersonalVoice(speaker.isPlayer ? Person::Traveller : speaker.person))
        return std::clamp(own->pitch / recorded, slowest, fastest);
    if (speaker.voice.set == VoiceSet::None) return 1;
    const bool hasName = speaker.person != Person::Stranger; // and is the same man in every map
    const int32_t number = hasName ? speaker.person : speaker.slotIndex;
    // Steps of 4 modulo 11 keep neighbours apart: numbers 1, 2 and 3 get places 4, 8 and 1, for
    // men 0.98, 1.10 and 0.89.
    const auto place = static_cast<float>(number * toNext % voices);
    const bool isWoman = speaker.kindId == Kinds::Scout;
    return isWoman ? 1.15f + 0.02f * place : deepest + step * place;
}
