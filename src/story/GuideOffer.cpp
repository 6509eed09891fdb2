/*
 * Runs the guide's bargain with the player, from the introduction through offer and answer to
 * payment and open doors. Greet finds the stage from the story flags for paid, met and made, and
 * once the offer is made it acts on the answer that the player has given. Price and tone depend on
 * fault and on a count kept in the relation's talkStep, which MakeOffer starts and TakeOffence
 * raises. Meet answers hostility with calm and shots with ducking.
 */
#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/Blame.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "story/chapters/Chapters.h"
#include "story/DoorOrders.h"
#include "story/PlayerWords.h"
#include "story/StoryTalk.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/RelationTable.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

#include <fmt/format.h>

using namespace Saying;

// Guide Merrow introduces herself, offers to open a door, names her price and takes it. Who has insulted
// her pays more.

namespace {

constexpr uint8_t ManyInsults = 3;
constexpr int32_t Reproached = RelationFlag::SecondMark;

bool IsGuide(const Character& speaker, const Character& listener) {
    return speaker.person == Person::Merrow && listener.isPlayer;
}

// Since his offer, which counts as one itself.
uint8_t& Insults(const StoryTalk& talk) {
    // Needs a relation: Greet turns back without one before the methods that count are reached.
    // The result is a reference, so MakeOffer can write the count through it.
    return talk.relation->talkStep;
}

} // namespace

void ChapterWithGuide::OpenHisDoor() const {
    // Chapter 2 gives guide_lock_2. The call can be repeated, because OpenLock takes the label off
    // and an opened door no longer answers to it.
    std::string label = fmt::format("guide_lock_{}", offer.chapter);
    for (Entity* door : EntitiesWithLabel(label))
        OpenLock(*door);
}

void ChapterWithGuide::MakeOffer(const StoryTalk& talk) const {
    uint8_t& insults = Insults(talk);
    if (insults != 0) talk.Say(MerrowAsksAgain);
    else if (talk.IsAtFault()) talk.Say(MerrowWantsTwenty);
    else talk.Say(MerrowOffersHelp);
    // A count of 0 means that none was begun. Beginning at 2 for a player already at fault doubles
    // the price at once, and one more insult triples it.
    if (insults == 0) insults = talk.IsAtFault() ? 2 : 1;
    talk.Set(offer.made);
    talk.Ask(offer.question);
}

void ChapterWithGuide::TakeMoney(const StoryTalk& talk) const {
    constexpr int32_t price = 10;
    // 10 without fault, whatever the count; at fault 20 for a count up to 2, and 30 from 3 on.
    int32_t asked = !talk.IsAtFault() ? price : Insults(talk) < ManyInsults ? 2 * price : 3 * price;
    int32_t& money = Player()->Record().carried.money;
    // Nothing is set or taken here, so the offer stands and the player can come back with more.
    if (money < asked) return talk.Say(MerrowSeesEmptyPurse);
    money -= asked;
    talk.speaker.money += asked;
    talk.Set(offer.paid);
    talk.Say(MerrowOpensDoors);
    OpenHisDoor();
}

// One of these lines is the question itself.
void ChapterWithGuide::Chat(const StoryTalk& talk) const {
    if (talk.IsAtFault() && !talk.HasRelationFlag(Reproached)) {
        talk.relation->flags |= Reproached;
        return talk.Say(Insults(talk) < ManyInsults ? MerrowWantsTwenty : MerrowWantsThirty);
    }
    talk.Say(MerrowWaits);
    if (StoryTalk::WasSaidWithin(MerrowSpeaksOfHisTrade, 0)) talk.Ask(offer.question);
}

bool ChapterWithGuide::Greet(Character& speaker, Character& listener) {
    if (!IsGuide(speaker, listener)) return false;
    StoryTalk talk(speaker);
    const bool isInAbbey = offer.chapter == BirchChapter::Number; // where he has less to say
    if (!talk.relation) return false;
    // Asked first, since payment doesn't clear the flags of the earlier stages.
    if (talk.Has(offer.paid)) {
        OpenHisDoor(); // again, where the level has begun anew since
        talk.Say(talk.IsAtFault() && !isInAbbey ? MerrowIsReserved : MerrowSpeaksOfDoors);
    } else if (talk.SayOnce(offer.met, offer.introduction)) {
        return true;
    } else if (!talk.Has(offer.made)) {
        MakeOffer(talk);
    } else {
        TalkAnswer answer = talk.TakeAnswer();
        if (answer == TalkAnswer::Yes) TakeMoney(talk);
        else if (answer == TalkAnswer::No) talk.Say(isInAbbey ? MerrowIsReserved : MerrowIsRefused);
        else Chat(talk);
    }
    return true;
}

bool ChapterWithGuide::FaceOffender(Character& speaker, Character& listener) {
    return ChapterWithGuide::Greet(speaker, listener);
}

void ChapterWithGuide::HearAnswer(Character& character, Question question, TalkAnswer answer) {
    PlayerWords words(character);
    if (question != offer.question || words.Has(offer.paid)) return;
    if (answer == TalkAnswer::Yes) {
        words.ShowYes();
        words.Say(PlayerAgrees);
    } else if (answer == TalkAnswer::No) {
        words.ShowNo();
        words.Say(PlayerDeclines);
    }
    // A yes is passed on even with an empty purse; it is TakeMoney that looks at the money.
    words.Answer(answer);
}

void ChapterWithGuide::TakeOffence(Character& character, Relation& relation) {
    if (character.person != Person::Merrow) return;
    // Done before the count rises. At 2 the mark is cleared, the count becomes 3 and the next Chat
    // asks for thirty; from 3 on the mark stays, so that reproach isn't repeated.
    if (relation.talkStep < ManyInsults) relation.flags &= ~Reproached;
    if (Player()->storyFlags & offer.made) ++relation.talkStep;
}

// He can be spoken to wherever he hides. Nobody harms him, but he ducks, and doesn't forget who hit him.
void ChapterWithGuide::Prepare(Character& character) {
    if (character.person != Person::Merrow) return;
    character.isImmune = character.dialogue.isHeardThroughWalls = true;
    HideWeapons(character);
}

bool ChapterWithGuide::Meet(Character& character, Character& other, Relation& relation) {
    if (!IsGuide(character, other)) return false;
    if (relation.state == RelationState::Hostile) StoryTalk(character).CalmDown();
    if (!WasHeardShooting(other, 1)) return true;
    constexpr float frightTime = 4;
    CrouchFor(character, frightTime);
    // Ducking takes only the shot; the joke also takes blame and a player who faces the guide.
    const bool isThreatened = BlamesPlayer(character) && IsFacingTarget(other, character);
    constexpr float pause = 45; // a joke is good once
    if (isThreatened && !StoryTalk::WasSaidWithin(MerrowIsShotAt, pause))
        VoiceLines().Say(character, &other, MerrowIsShotAt);
    return true;
}
