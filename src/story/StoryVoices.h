#pragma once

#include "world/speech/VoiceCategories.h"

// What only the story's people say, besides the words that everybody uses. A talk names the voice and the line: line 3
// of OfReeve has the text "voice_31_3", and `Say (voice, 4, 9)` takes one of the nine lines from the fourth on.
namespace Saying {
inline constexpr int32_t Grumbling = 24; // that others answer
inline constexpr int32_t OfMerrow = 25;
inline constexpr int32_t OfCrake = 26; // once he has got his coin; before that he uses Challenge
inline constexpr int32_t ToReeve = 28;
inline constexpr int32_t OfKolb = 29;
inline constexpr int32_t OfReeve = 31;
inline constexpr int32_t OfIvo = 32; // Tom and Orr use OfBystanders
inline constexpr int32_t PlayerAgrees = 34;
inline constexpr int32_t PlayerDeclines = 35;
inline constexpr int32_t OfMirren = 36;
inline constexpr int32_t OfBrandt = 38;
inline constexpr int32_t OfTove = 42;
inline constexpr int32_t OfJann = 44;
inline constexpr int32_t OfBess = 45; // and of Loke
inline constexpr int32_t OfSabo = 47;
inline constexpr int32_t OfRiva = 48;
inline constexpr int32_t OfDiggers = 50;
inline constexpr int32_t OfNoor = 51;
inline constexpr int32_t OfBez = 52;
inline constexpr int32_t OfFarid = 55;
inline constexpr int32_t OfSim = 56;
inline constexpr int32_t OfYusra = 57;
inline constexpr int32_t OfDalia = 58;
inline constexpr int32_t OfSten = 59;
inline constexpr int32_t OfBrisk = 74;
inline constexpr int32_t OfJute = 75;
inline constexpr int32_t ToTom = 79;
inline constexpr int32_t ToSten = 80;
inline constexpr int32_t OfWick = 95;
inline constexpr int32_t OfHale = 96;
inline constexpr int32_t OfThane = 98;
inline constexpr int32_t OfAldous = 100;
inline constexpr int32_t OfAbbeyPeople = 102;
inline constexpr int32_t OfGale = 115;
inline constexpr int32_t OfNadir = 117; // at home
} // namespace Saying
