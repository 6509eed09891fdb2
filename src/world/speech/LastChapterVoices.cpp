/*
 * Exchanges the category of what somebody says for the one used in the last chapter. The speaker
 * decides whether anything is exchanged and by which table, and Translate then looks the category
 * up. Only the category changes, not the line, so both categories of a pair need their lines in
 * the same order.
 */
#include "world/speech/LastChapterVoices.h"

#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/speech/VoiceCategories.h"

#include <algorithm>
#include <array>

using namespace Saying;

namespace {

// What isn't listed nobody says there.
using CategoryPair = std::array<int32_t, 2>;

// The first of a pair is what is asked for, the second what is said. Plea and Ultimatum stand for
// themselves, since without a pair they would turn into 0.
constexpr CategoryPair PlainVoices[] = {{Greeting, FjordGreeting},
                                        {SecondGreeting, FjordSecondGreeting},
                                        {PlayerIsKind, FjordReply},
                                        {Chat, FjordChat},
                                        {Grumbling, FjordGrumbling},
                                        {ToStranger, FjordToStranger},
                                        {ToPest, FjordToPest},
                                        {LastWarning, FjordLastWarning},
                                        {CompanionFights, FjordCompanionFights},
                                        {CompanionIsHit, FjordCompanionIsHit},
                                        {CompanionIsHurt, FjordCompanionIsHurt},
                                        {Attack, FjordAttack},
                                        {Challenge, FjordChallenge},
                                        {WeaponWarning, FjordWeaponWarning},
                                        {Pain, FjordPain},
                                        {Strike, FjordStrike},
                                        {Plea, Plea},
                                        {Ultimatum, Ultimatum}};
// Challenge belongs here too, because occasions such as Rumour and CallForHelp use it for rough
// voices as well.
constexpr CategoryPair RoughVoices[] = {{Challenge, FjordChallenge},
                                        {RoughGreeting, FjordRoughGreeting},
                                        {RoughSecondGreeting, FjordRoughSecondGreeting},
                                        {RoughReply, FjordRoughReply},
                                        {RoughChat, FjordRoughChat},
                                        {RoughToStranger, FjordRoughToStranger},
                                        {RoughToPest, FjordRoughToPest},
                                        {ToPest, FjordToPest},
                                        {RoughLastWarning, FjordRoughLastWarning},
                                        {RoughAttack, FjordRoughAttack},
                                        {RoughChallenge, FjordRoughChallenge},
                                        {RoughWarning, FjordRoughWarning},
                                        {RoughPain, FjordRoughPain},
                                        {RoughStrike, FjordRoughStrike},
                                        {Plea, Plea},
                                        {Ultimatum, Ultimatum}};

// Chat among the plain pairs gives FjordChat, while HirePrices has no pair and gives 0.
template <size_t N> int32_t Translate(const CategoryPair (&pairs)[N], int32_t category) {
    const auto* found = std::ranges::find(pairs, category, [](const CategoryPair& pair) { return pair[0]; });
    return found == std::end(pairs) ? 0 : (*found)[1];
}

} // namespace

int32_t CategoryInLastChapter(const Character& speaker, int32_t category) {
    constexpr int32_t withOwnVoice[] = {Person::Merrow, Person::Voss, Person::Kade, Person::Ild,
                                        Person::Brisk,  Person::Jute, Person::Sten, Person::Gale};
    bool keepsVoice = std::ranges::count(withOwnVoice, speaker.person) > 0;
    constexpr int32_t lastChapter = 6;
    // These speakers keep even categories that no table lists. Anybody else whom a table reaches
    // falls silent with a category of his own, such as OfKrell.
    if (speaker.isPlayer || Level().chapter != lastChapter || keepsVoice) return category;
    if (speaker.voice.set == VoiceSet::Rough) return Translate(RoughVoices, category);
    // Unlike the rough ones, plain speakers on the player's side keep their usual words, and so
    // does whoever says OfVolunteers.
    bool isPlain = speaker.voice.set == VoiceSet::Plain && speaker.side != Side::Player && category != OfVolunteers;
    return isPlain ? Translate(PlainVoices, category) : category;
}
