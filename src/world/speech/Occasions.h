#pragma once

#include "world/speech/VoiceCategories.h"

#include <optional>

class Character;

// Lines of a category, one of which is said. A count of 0: just the first.
struct Lines {
    int32_t category = 0;
    int32_t first = 0;
    int32_t count = 0;

    constexpr Lines Line(int32_t place) const { return {category, first + place}; }
};

// What people say on an occasion, by the voice they have.
struct VoicedLines {
    Lines plain, rough;
};

namespace Occasion {
// Among friends
inline constexpr VoicedLines Chat{{Saying::Chat, 0, 20}, {Saying::RoughChat, 0, 16}};
inline constexpr VoicedLines Greeting{{Saying::Greeting, 0, 16}, {Saying::RoughGreeting, 0, 16}};
inline constexpr VoicedLines SecondGreeting{{Saying::SecondGreeting, 0, 2}, {Saying::RoughToStranger, 0, 5}};
inline constexpr VoicedLines IsWounded{{Saying::CompanionIsHurt, 0, 2}, {}};
inline constexpr VoicedLines ToCulprit{{Saying::Challenge, 18, 4}, {Saying::Challenge, 18, 4}};
inline constexpr VoicedLines Rumour{{Saying::Challenge, 26, 2}, {Saying::Challenge, 26, 2}};
inline constexpr VoicedLines SeesFight{{Saying::OfBystanders, 0}, {Saying::OfBystanders, 0}};
inline constexpr VoicedLines HitByFriend{{Saying::CompanionIsHit, 0, 2}, {Saying::RoughPain, 0, 4}};
// To a stranger of another side, the more often he has annoyed people
inline constexpr VoicedLines Challenge{{Saying::Challenge, 0}, {Saying::RoughChallenge, 0, 4}};
inline constexpr VoicedLines ToStranger{{Saying::ToStranger, 0, 11}, {Saying::RoughToStranger, 0, 5}};
inline constexpr VoicedLines ToPest{{Saying::ToPest, 0, 17}, {Saying::RoughToPest, 0, 4}};
inline constexpr VoicedLines LastWarning{{Saying::LastWarning, 0, 2}, {Saying::RoughLastWarning, 0, 3}};
// To one who comes too close, or with a weapon in his hand
inline constexpr VoicedLines Trespass{{Saying::ToStranger, 0, 2}, {Saying::RoughChallenge, 0, 2}};
inline constexpr VoicedLines SendsAway{{Saying::ToStranger, 0, 2}, {Saying::RoughToStranger, 0, 4}};
inline constexpr VoicedLines WeaponInHand{{Saying::WeaponWarning, 0, 3}, {Saying::RoughWarning, 0, 3}};
inline constexpr VoicedLines WeaponStillInHand{{Saying::Ultimatum, 0, 4}, {Saying::Ultimatum, 0, 4}};
inline constexpr VoicedLines Plea{{Saying::Plea, 0, 6}, {Saying::Plea, 0, 6}}; // of who won't fight
inline constexpr VoicedLines SeesEmptyHands{{Saying::Challenge, 22, 1}, {Saying::Challenge, 22, 1}};
inline constexpr VoicedLines ArmedIntruder{{Saying::Attack, 0, 10}, {Saying::RoughLastWarning, 0, 3}};
inline constexpr VoicedLines Intruder{{Saying::Attack, 9, 1}, {Saying::RoughAttack, 1, 1}};
// Hears a shot
inline constexpr VoicedLines Alert{{Saying::Challenge, 0, 2}, {Saying::RoughWarning, 3}};
// In a fight
inline constexpr VoicedLines Attack{{Saying::Attack, 0, 10}, {Saying::RoughAttack, 0, 8}};
inline constexpr VoicedLines AttackBesidePlayer{{Saying::CompanionFights, 0, 5}, {Saying::RoughAttack, 0, 8}};
inline constexpr VoicedLines Strike{{Saying::Strike, 0, 5}, {Saying::RoughStrike, 0, 5}};
inline constexpr VoicedLines StrikeBesidePlayer{{Saying::CompanionFights, 0, 5}, {Saying::RoughStrike, 0, 5}};
inline constexpr VoicedLines CallForHelp{{Saying::Challenge, 25, 1}, {Saying::Challenge, 25, 1}};
inline constexpr VoicedLines OnFire{{Saying::Pain, 10, 2}, {Saying::RoughPain, 6, 2}};
inline constexpr VoicedLines Death{{Saying::Pain, 8, 2}, {Saying::RoughPain, 4, 2}};
inline constexpr Lines RoughCries{Saying::RoughPain, 1, 4}; // each louder than the one before
// While the player hires somebody
inline constexpr VoicedLines NotForHire{{Saying::HirePrices, 19, 4}, {Saying::RoughGreeting, 0, 6}};
inline constexpr VoicedLines EnoughPeople{{Saying::HireAnswers, 6, 2}, {Saying::RoughHire, 6, 2}};
inline constexpr VoicedLines PurseTooLight{{Saying::HireAnswers, 11, 3}, {Saying::RoughHire, 3}};
inline constexpr VoicedLines CantPayAnyMore{{Saying::HireAnswers, 3}, {Saying::RoughHire, 3}};
inline constexpr VoicedLines PayFirst{{Saying::HireAnswers, 0, 2}, {Saying::RoughHire, 0, 2}};
inline constexpr VoicedLines Declined{{Saying::HireAnswers, 4, 2}, {Saying::RoughHire, 4, 2}};
inline constexpr VoicedLines ChangedHisMind{{Saying::HireAnswers, 2}, {Saying::RoughHire, 2}};
inline constexpr VoicedLines Hired{{Saying::HireAnswers, 8, 3}, {Saying::RoughHire, 8, 3}};
// Of the player
inline constexpr Lines PlayerIsKind{Saying::PlayerIsKind, 0, 25};
inline constexpr Lines PlayerIsRude{Saying::PlayerIsRude, 0, 11};
inline constexpr Lines PlayerInsults{Saying::PlayerInsults, 0, 17};
inline constexpr Lines PlayerThreatens{Saying::PlayerThreatens, 0, 2};
inline constexpr Lines PlayerCalls{Saying::PlayerCalls, 0, 5};
inline constexpr Lines PlayerTellsToWait{Saying::PlayerTellsToWait, 0, 5};
inline constexpr Lines PlayerSendsAhead{Saying::PlayerSendsAhead, 0, 5};
inline constexpr Lines PlayerPoints{Saying::PlayerPoints, 0, 5};
inline constexpr Lines PlayerKeepsWeaponAway{Saying::Refusal, 2};
} // namespace Occasion

// Nothing for those without a voice.
Lines LinesOf(const Character& speaker, const VoicedLines& occasion);

// Some people have words of their own, all in one category.
struct OwnWords {
    struct Some {
        int32_t first = -1; // -1: he says what everybody says
        int32_t count = 0;
    };

    int32_t person;
    int32_t category;
    Some attack, pain, death, challenge, atWeapon;
};

std::optional<Lines> OwnLinesOf(const Character& speaker, OwnWords::Some OwnWords::*occasion);
// His own ones, or else the usual ones.
Lines LinesOf(const Character& speaker, const VoicedLines& usual, OwnWords::Some OwnWords::*occasion);
