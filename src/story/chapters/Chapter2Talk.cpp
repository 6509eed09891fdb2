#include "characters/decisions/Hostility.h"
#include "characters/decisions/MonsterReactions.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"
#include "world/speech/VoiceLineBank.h"

// The abbey: the abbot wants the traveller's passport as a proof, novice Aldous owes money to the bellringers.

namespace {

bool IsBellringer(int32_t person) {
    return person == Person::Odo || person == Person::Maud;
}

void MeetAbbot(const StoryTalk& talk) {
    for (int32_t flag : {Chapter2Flag::MetAbbot, Chapter2Flag::HeardOfBellHouse, Chapter2Flag::HeardOfTraveller,
                         Chapter2Flag::AbbotWantsProof})
        talk.Set(flag);
}

bool TalkOfAbbot(const StoryTalk& talk) {
    if (talk.Has(Chapter2Flag::FoundPassport)) MeetAbbot(talk); // and needs no introduction
    if (talk.ReplyOnce(Chapter2Flag::MetAbbot, Saying::OfMirren, 0) ||
        talk.ReplyOnce(Chapter2Flag::HeardOfBellHouse, Saying::OfMirren, 1) ||
        talk.ReplyOnce(Chapter2Flag::HeardOfTraveller, Saying::OfMirren, 3) ||
        talk.ReplyOnce(Chapter2Flag::AbbotWantsProof, Saying::OfMirren, 18))
        return true;
    if (talk.Has(Chapter2Flag::GaveAbbotPassport)) {
        if (talk.ReplyOnce(Chapter2Flag::AbbotGaveKey, Saying::OfMirren, 16)) talk.Give(ItemIndex::CellarKey, 1);
        talk.Reply(Saying::OfMirren, 12);
    } else if (talk.HasItem(ItemIndex::Passport) && talk.Has(Chapter2Flag::FoundPassport)) {
        talk.Reply(Saying::OfMirren, 15);
        talk.Set(Chapter2Flag::GaveAbbotPassport);
        talk.Carried(ItemIndex::Passport) = 0;
    } else if (talk.ReplyOnce(Chapter2Flag::AbbotWantsPassport, Saying::OfMirren, 4) ||
               talk.ReplyOnce(Chapter2Flag::HeardOfBellringers, Saying::OfMirren, 13) ||
               talk.ReplyOnce(Chapter2Flag::AbbotFearsWorst, Saying::OfMirren, 14)) {
        return true;
    } else if (talk.ReplyOnce(Chapter2Flag::AbbotAskedForPassport, Saying::OfMirren, 19)) {
        talk.Ask(Question::Passport);
    } else {
        talk.Say(Saying::OfMirren, 9, 5);
    }
    return true;
}

// He asks for the money again whenever he happens to speak of it.
void AskForMoney(const StoryTalk& talk) {
    if (talk.Has(Chapter2Flag::PaidNovice)) return talk.Say(Saying::OfAldous, 0, 3);
    if (!talk.ReplyOnce(Chapter2Flag::NoviceAskedForMoney, Saying::OfAldous, 6)) {
        talk.Say(Saying::OfAldous, 8, 2);
        auto isSaidNow = [](int32_t line) {
            return VoiceLines().GetLastPlayed(Saying::OfAldous, line) == Level().levelTime;
        };
        if (!isSaidNow(8) && !isSaidNow(9)) return;
    }
    talk.Ask(Question::Debt);
}

bool TalkOfNovice(const StoryTalk& talk) {
    bool isPlayer = talk.listener.isPlayer;
    bool isWatched = Story().FindCharacter(Person::Maud) && Story().FindCharacter(Person::Odo);
    if (isPlayer && talk.Has(Chapter2Flag::HasCompanion) && isWatched) AskForMoney(talk);
    else talk.Say(Saying::OfAldous, isPlayer ? 0 : 12, 5);
    return true;
}

// They chase whoever comes near in their own place, and take no notice of others.
bool GuardPlace(Entity& bellringer, Entity& player) {
    constexpr float armsLength = 200;
    if (!bellringer.enemy) {
        bool isTheirPlace = player.zoneNumber == bellringer.team;
        if (!isTheirPlace || Distance(bellringer.position, player.position) > armsLength) return true;
        Quarrels().MakeHostile(bellringer, player);
        Reactions().StartChase(bellringer, player);
    }
    bellringer.walkTarget = nullptr;
    return false;
}

} // namespace

bool Chapter2::Greet(const StoryTalk& talk) {
    int32_t speaker = talk.speaker.characterId;
    if (IsBellringer(speaker) && talk.listener.characterId == Person::Aldous) {
        talk.Say(Saying::Grumbling, 0, 10);
        return true;
    }
    if (speaker == Person::Aldous) return TalkOfNovice(talk);
    return speaker == Person::Mirren && talk.listener.isPlayer && TalkOfAbbot(talk);
}

bool Chapter2::FaceOffender(const StoryTalk& talk) {
    if (!talk.listener.isPlayer) return false;
    bool apologizes = talk.Apologizes();
    switch (talk.speaker.characterId) {
    case Person::Mirren:
        if (talk.Has(Chapter2Flag::FoundPassport)) MeetAbbot(talk);
        talk.Say(Saying::OfMirren, apologizes && !talk.Has(Chapter2Flag::FoundPassport) ? 9 : 6, 3);
        if (apologizes || talk.Has(Chapter2Flag::FoundPassport)) talk.Forgive();
        return true;
    case Person::Aldous:
        talk.speaker.actorState.flags &= ~ActorFlag::SaysNothing;
        talk.Say(Saying::OfAldous, apologizes ? 0 : 17, apologizes ? 2 : 8);
        if (apologizes) talk.Forgive();
        else talk.speaker.actorState.flags |= ActorFlag::SaysNothing; // and says no more
        return true;
    default: return false;
    }
}

bool Chapter2::MeetPair(Entity& character, Entity& other, const ActorRelation& relation) {
    if (!other.isPlayer) return false;
    OpenWithoutOpeners(other);
    int32_t person = character.characterId;
    if (IsBellringer(person)) return GuardPlace(character, other);
    bool isUnarmed = !other.Client().persistent.weapon;
    if (person == Person::Aldous && relation.state == RelationState::Hostile && isUnarmed)
        StoryTalk(character, other).CalmDown();
    return false;
}
