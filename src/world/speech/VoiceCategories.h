#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

// Lines that answer one line, counted from the first one that the answering character may say.
struct VoiceAnswers {
    int32_t line;
    std::vector<int32_t> lines;
};

// What characters can say on one occasion. A line has its sound in the catalogue and a text by its numbers.
struct VoiceCategory {
    int32_t id = 0;
    int32_t icon = 0; // the speaker's picture
    std::vector<int32_t> sounds = {};
    std::vector<std::pair<int32_t, int32_t>> otherIcons = {}; // of single lines
    float range = 0;                                          // 0: the usual one
    int32_t answeredBy = 0;                                   // another category, or 0
    int32_t answersLike = 0;                                  // what follows is as in that category
    std::vector<VoiceAnswers> answers = {};
    std::vector<int32_t> answersOnly = {}; // lines that nobody says without being asked

    int32_t Count() const { return static_cast<int32_t>(sounds.size()); }
    int32_t IconOf(int32_t line) const;
    std::span<const int32_t> AnswersTo(int32_t line) const;
    bool IsAnswerOnly(int32_t line) const;
};

// The categories that everybody uses; most others are words of the story.
namespace Saying {
enum : int32_t {
    Greeting = 1,
    SecondGreeting = 2,
    PlayerIsKind = 3,
    Chat = 4,
    ToStranger = 5,
    ToPest = 6,
    LastWarning = 7,
    PlayerIsRude = 8,
    PlayerInsults = 9,
    PlayerThreatens = 10,
    PlayerCalls = 11,
    PlayerTellsToWait = 13,
    PlayerSendsAhead = 14,
    CompanionFights = 15,
    CompanionIsHit = 16,
    CompanionIsHurt = 17,
    HirePrices = 18,
    PlayerPoints = 19,
    HireAnswers = 20,
    Attack = 21,
    Challenge = 22,
    WeaponWarning = 23,
    Pain = 27,
    Strike = 30,
    OfBystanders = 33,
    // In the last chapter
    LastChat = 63,
    LastRoughChat = 106,
    LastRoughPain = 113,
    OfVolunteers = 76,
    // Of rough voices
    RoughGreeting = 82,
    RoughChat = 85,
    RoughToStranger = 86,
    RoughToPest = 87,
    RoughLastWarning = 88,
    RoughAttack = 92,
    RoughChallenge = 93,
    RoughWarning = 94,
    RoughPain = 97,
    RoughStrike = 99,
    RoughHire = 101,
    // Of single people
    OfKrell = 37,
    OfHagen = 39,
    OfQuint = 40,
    OfDunn = 43,
    OfMalk = 46,
    OfKesh = 49,
    OfLune = 53,
    OfIld = 54,
    OfVoss = 81,
    OfKade = 116,
};
} // namespace Saying

inline constexpr int32_t LastVoiceCategory = 117; // the first is 1
// None for a number without a category.
const VoiceCategory* FindVoiceCategory(int32_t id);
