#pragma once

#include "world/speech/PersonalVoices.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Lines that answer one line, counted from the first one that the answering character may say.
struct VoiceAnswers {
    int32_t line;
    std::vector<int32_t> lines;
};

// What the HUD shows of who answers the player.
enum class SpeakerFace : int32_t { Calm, Friendly, Angry };

// What one person can say, or everybody on one occasion.
namespace Saying {
enum : int32_t {
    Greeting = 1,
    SecondGreeting,
    PlayerIsKind,
    Chat,
    ToStranger,
    ToPest,
    LastWarning,
    PlayerIsRude,
    PlayerInsults,
    PlayerThreatens,
    PlayerCalls,
    PlayerHurries,
    PlayerTellsToWait,
    PlayerSendsAhead,
    CompanionFights,
    CompanionIsHit,
    CompanionIsHurt,
    HirePrices,
    PlayerPoints,
    HireAnswers,
    Attack,
    Challenge,
    WeaponWarning,
    Grumbling,
    OfMerrow,
    OfCrake,
    Pain,
    ToReeve,
    OfKolb,
    Strike,
    OfReeve,
    OfIvo,
    OfBystanders,
    Agreement,
    Refusal,
    OfMirren,
    OfKrell,
    OfBrandt,
    OfHagen,
    OfQuint,
    OfTove,
    OfDunn,
    OfJann,
    OfBess,
    OfMalk,
    OfSabo,
    OfRiva,
    OfKesh,
    OfDiggers,
    OfNoor,
    OfBez,
    OfLune,
    OfIld,
    OfFarid,
    OfSim,
    OfYusra,
    OfDalia,
    OfSten,
    FjordGreeting,
    FjordSecondGreeting,
    FjordReply,
    FjordChat,
    FjordGrumbling,
    FjordToStranger,
    FjordToPest,
    FjordLastWarning,
    FjordCompanionFights,
    FjordCompanionIsHit,
    FjordCompanionIsHurt,
    FjordAttack,
    FjordChallenge,
    FjordWeaponWarning,
    OfBrisk,
    OfJute,
    OfVolunteers,
    FjordPain,
    FjordStrike,
    ToTom,
    ToSten,
    OfVoss,
    RoughGreeting,
    RoughSecondGreeting,
    RoughReply,
    RoughChat,
    RoughToStranger,
    RoughToPest,
    RoughLastWarning,
    PlayerCallsRough,
    PlayerHurriesRough,
    PlayerTellsRoughToWait,
    RoughAttack,
    RoughChallenge,
    RoughWarning,
    OfWick,
    OfHale,
    RoughPain,
    OfThane,
    RoughStrike,
    OfAldous,
    RoughHire,
    OfAbbeyPeople,
    FjordRoughGreeting,
    FjordRoughSecondGreeting,
    FjordRoughReply,
    FjordRoughChat,
    FjordRoughToStranger,
    FjordRoughToPest,
    FjordRoughLastWarning,
    FjordRoughAttack,
    FjordRoughChallenge,
    FjordRoughWarning,
    FjordRoughPain,
    FjordRoughStrike,
    OfGale,
    OfKade,
    OfNadir,
    OfMaud,
    OfFinch,
    OfTorr,
    OfBirdie,
    OfOrr,
    OfPrisonWatch,
    OfBode,
    Plea,
    OfTarek,
    Ultimatum,
    OfPim,
    OfSamir,
    OfHadi,
    OfImra,
    Count
};
} // namespace Saying

// One of these, as VoiceCategories.cpp has them.
struct VoiceCategory {
    int32_t id = 0;
    std::string_view name = {};         // of its texts: "reeve_0" and so on
    int32_t speaker = Person::Stranger; // whose words these are, if they are only his
    float pitch = UsualPitch;           // of its recordings; a speaker's is his own
    SpeakerFace face = SpeakerFace::Calm;
    int32_t lines = 0; // more than `sounds`: the others get theirs by themselves
    std::vector<int32_t> sounds = {};
    std::vector<std::pair<int32_t, SpeakerFace>> otherFaces = {}; // of single lines
    float range = 0;                                              // 0: the usual one
    int32_t answeredBy = 0;                                       // another category, or 0
    int32_t answersLike = 0;                                      // what follows is as in that category
    std::vector<VoiceAnswers> answers = {};
    std::vector<VoiceAnswers> roughAnswers = {}; // of people with a rough voice, who greet in other words
    std::vector<int32_t> answersOnly = {};       // lines that nobody says without being asked

    std::string TextKey(int32_t line) const;
    int32_t Count() const { return static_cast<int32_t>(sounds.size()); }
    SpeakerFace FaceOf(int32_t line) const;
    std::span<const int32_t> AnswersTo(int32_t line) const;
    std::span<const int32_t> RoughAnswersTo(int32_t line) const;
    bool IsAnswerOnly(int32_t line) const;
};

std::span<const VoiceCategory> VoiceCategories();
// None for 0.
const VoiceCategory* FindVoiceCategory(int32_t id);
