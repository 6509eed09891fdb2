/*
 * Chooses the lines for an occasion: a person's own ones if the table has them, or else the usual
 * ones for a plain or rough voice. A result of category 0 means that nothing is said.
 */
#include "world/speech/Occasions.h"

#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/Sides.h"

#include <algorithm>

namespace {

constexpr OwnWords People[] = {
    {Person::Krell, Saying::OfKrell, {6, 10}, {2, 4}, {0, 2}, {10}, {6, 10}},
    {Person::Voss, Saying::OfVoss, {6, 10}, {2, 4}, {0, 2}, {10}, {6, 10}},
    {Person::Kade, Saying::OfKade, {6, 10}, {3, 3}, {0, 2}, {10}, {11}},
    {Person::Ild, Saying::OfIld, {6, 10}, {2, 4}, {0, 2}, {10}, {11}},
    {Person::Malk, Saying::OfMalk, {6, 10}, {2, 4}, {0, 2}, {10}, {11}},
    {Person::Kesh, Saying::OfKesh, {6, 10}, {2, 4}, {0, 2}, {10}, {11}},
    {Person::Lune, Saying::OfLune, {6, 11}, {2, 4}, {0, 2}, {10}, {11}},
    {Person::Finch, Saying::OfFinch, {5, 5}, {2, 3}, {0, 2}, {5}, {}},
    {Person::Torr, Saying::OfTorr, {5, 5}, {2, 3}, {0, 2}, {5}, {}},
    {Person::Quint, Saying::OfQuint, {19, 3}, {19, 3}, {19, 3}, {}, {19, 3}},
    {Person::Dunn, Saying::OfDunn, {7, 5}, {}, {}, {}, {}},
    {Person::Kolb, Saying::OfKolb, {}, {}, {}, {}, {10, 2}},
    {Person::CustomsMan, Saying::OfPrisonWatch, {1, 2}, {}, {}, {0}, {0}},
};

} // namespace

Lines LinesOf(const Character& speaker, const VoicedLines& occasion) {
    if (speaker.voice.set == VoiceSet::None) return {};
    return speaker.voice.set == VoiceSet::Rough ? occasion.rough : occasion.plain;
}

std::optional<Lines> OwnLinesOf(const Character& speaker, OwnWords::Some OwnWords::*occasion) {
    const auto* own = std::ranges::find(People, speaker.person, &OwnWords::person);
    // Finch's empty atWeapon has a first of -1 and so leads to the usual lines.
    if (own == std::end(People) || (own->*occasion).first < 0) return std::nullopt;
    return Lines{own->category, (own->*occasion).first, (own->*occasion).count};
}

// Own lines are given even to somebody whose voice set is None.
Lines LinesOf(const Character& speaker, const VoicedLines& usual, OwnWords::Some OwnWords::*occasion) {
    return OwnLinesOf(speaker, occasion).value_or(LinesOf(speaker, usual));
}
