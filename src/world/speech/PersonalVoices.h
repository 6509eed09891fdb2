/*
 * Keeps a table of pitches by person and the two ways to ask it. FindPersonalVoice tells by null
 * that somebody isn't listed, while PitchOf puts UsualPitch in that place. VoiceCategories takes
 * the pitch of a named speaker's recordings from here and VoiceSpeed the pitch that a character
 * should have, so a changed figure works on both.
 */
#pragma once

#include "entities/CharacterNames.h"

#include <algorithm>
#include <cstdint>
#include <iterator>

class Character;

// How high the people of the story speak, in Hertz: the same in a talk, a fight and a film.
struct PersonalVoice {
    // One entry for each person, since the search stops at the first.
    int32_t person;
    // VoiceCategories compares these exactly: two people with the same figure share a sound that
    // both their rows name.
    float pitch;
};

inline constexpr PersonalVoice PersonalVoices[] = {
    {Person::Traveller, 112},
    // Amber
    {Person::Bode, 93},
    {Person::Hale, 119},
    {Person::Crake, 91},
    {Person::Wick, 110},
    {Person::Tamsin, 176},
    {Person::Merrow, 178},
    {Person::Ansel, 187},
    {Person::Kolb, 117},
    {Person::Thane, 102},
    {Person::Reeve, 98},
    {Person::OldBirdie, 170},
    {Person::Tom, 129},
    {Person::Ivo, 140},
    {Person::Krell, 88},
    {Person::Varr, 100},
    {Person::Corden, 121},
    {Person::FirstClerk, 108},
    {Person::SecondClerk, 136},
    {Person::FirstSmuggler, 150},
    {Person::SecondSmuggler, 123},
    {Person::Lookout, 160},
    {Person::CopperThief, 126},
    {Person::CustomsMan, 102},
    {Person::DoorVoice, 114},
    // Birch
    {Person::Mirren, 137},
    {Person::Aldous, 152},
    {Person::Maud, 180},
    {Person::Wenna, 174},
    {Person::Finch, 108},
    {Person::FirstMonk, 127},
    {Person::SecondMonk, 94},
    // Copper
    {Person::Brandt, 84},
    {Person::Hagen, 131},
    {Person::Quint, 146},
    {Person::Dunn, 97},
    {Person::YoungerDunn, 115},
    {Person::Tove, 107},
    {Person::Jann, 122},
    {Person::Bess, 172},
    {Person::Malk, 90},
    {Person::Lune, 124},
    // Dune
    {Person::Farid, 139},
    {Person::Dalia, 191},
    {Person::Yusra, 206},
    {Person::Sim, 179},
    {Person::Noor, 101},
    {Person::Tarek, 116},
    {Person::Samir, 96},
    {Person::Hadi, 143},
    {Person::Imra, 188},
    {Person::Bez, 133},
    {Person::Kesh, 93},
    {Person::BridgeVoice, 131},
    {Person::GateVoice, 98},
    // Ember
    {Person::Sabo, 104},
    {Person::Riva, 184},
    {Person::Torr, 89},
    // Fjord
    {Person::Sten, 95},
    {Person::Brisk, 134},
    {Person::PatrolLeader, 92},
    {Person::Patrolman, 130},
    {Person::Jute, 176},
    {Person::Gale, 143},
    {Person::Orla, 182},
    {Person::Moll, 186},
    {Person::Voss, 96},
    {Person::Kade, 142},
    {Person::Ild, 128},
    {Person::Nadir, 104},
    {Person::Loudspeaker, 139},
    {Person::RadioCall, 155},
    {Person::LastCaller, 135},
};

// Of those who aren't listed.
inline constexpr float UsualPitch = 126, RoughPitch = 96;

// The pointer leads into the constant array and stays valid throughout the program. When nobody
// fits, the search ends behind the last entry, which becomes null here.
constexpr const PersonalVoice* FindPersonalVoice(int32_t person) {
    const auto* own = std::ranges::find(PersonalVoices, person, &PersonalVoice::person);
    return own == std::end(PersonalVoices) ? nullptr : own;
}

// Krell gives 88; Clay, who isn't in the table, gives 126.
constexpr float PitchOf(int32_t person) {
    const PersonalVoice* own = FindPersonalVoice(person);
    return own ? own->pitch : UsualPitch;
}

// How fast a recording of this pitch is played, so that it is the speaker's voice. No two neighbours have the same.
float VoiceSpeed(const Character& speaker, float recorded = UsualPitch);
