#include "characters/decisions/Hostility.h"
#include "characters/decisions/MonsterReactions.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"
#include "world/speech/VoiceLineBank.h"

// The abbey: the abbot (5) wants item 26 as a proof, the novice (36) owes money to the bellringers (39 and 40).

namespace {

constexpr int32_t FoundProof = 0x4, GaveProof = 0x8;

void MeetAbbot(const StoryTalk& talk) {
    for (int32_t flag : {0x1, 0x80000, 0x100000, 0x400000})
        talk.Set(flag);
}

bool TalkOfAbbot(const StoryTalk& talk) {
    constexpr int32_t proof = 26, key = 33, errand = 5;
    if (talk.Has(FoundProof)) MeetAbbot(talk); // and needs no introduction
    if (talk.ReplyOnce(0x1, 36, 0) || talk.ReplyOnce(0x80000, 36, 1) || talk.ReplyOnce(0x100000, 36, 3) ||
        talk.ReplyOnce(0x400000, 36, 18))
        return true;
    if (talk.Has(GaveProof)) {
        if (talk.ReplyOnce(0x800000, 36, 16)) talk.Give(key, 1);
        talk.Reply(36, 12);
    } else if (talk.HasItem(proof) && talk.Has(FoundProof)) {
        talk.Reply(36, 15);
        talk.Set(GaveProof);
        talk.Carried(proof) = 0;
    } else if (talk.ReplyOnce(0x8000, 36, 4) || talk.ReplyOnce(0x10000, 36, 13) || talk.ReplyOnce(0x200000, 36, 14)) {
        return true;
    } else if (talk.ReplyOnce(0x20000, 36, 19)) {
        talk.Ask(errand);
    } else {
        talk.Say(36, 9, 5);
    }
    return true;
}

// He asks for the money again whenever he happens to speak of it.
void AskForMoney(const StoryTalk& talk) {
    constexpr int32_t hasPaid = 0x400, asked = 0x800, loan = 6;
    if (talk.Has(hasPaid)) return talk.Say(100, 0, 3);
    if (!talk.ReplyOnce(asked, 100, 6)) {
        talk.Say(100, 8, 2);
        auto isSaidNow = [](int32_t line) { return VoiceLines().GetLastPlayed(100, line) == Level().levelTime; };
        if (!isSaidNow(8) && !isSaidNow(9)) return;
    }
    talk.Ask(loan);
}

bool TalkOfNovice(const StoryTalk& talk) {
    constexpr int32_t hasCompanion = 0x10;
    bool isPlayer = talk.listener.isPlayer;
    if (isPlayer && talk.Has(hasCompanion) && Story().FindCharacter(40) && Story().FindCharacter(39)) AskForMoney(talk);
    else talk.Say(100, isPlayer ? 0 : 12, 5);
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
    constexpr int32_t novice = 36;
    int32_t speaker = talk.speaker.characterId;
    if ((speaker == 39 || speaker == 40) && talk.listener.characterId == novice) {
        talk.Say(24, 0, 10);
        return true;
    }
    if (speaker == novice) return TalkOfNovice(talk);
    return speaker == 5 && talk.listener.isPlayer && TalkOfAbbot(talk);
}

bool Chapter2::FaceOffender(const StoryTalk& talk) {
    if (!talk.listener.isPlayer) return false;
    bool apologizes = talk.Apologizes();
    switch (talk.speaker.characterId) {
    case 5:
        if (talk.Has(FoundProof)) MeetAbbot(talk);
        talk.Say(36, apologizes && !talk.Has(FoundProof) ? 9 : 6, 3);
        if (apologizes || talk.Has(FoundProof)) talk.Forgive();
        return true;
    case 36:
        talk.speaker.actorState.flags &= ~ActorFlag::Startled;
        talk.Say(100, apologizes ? 0 : 17, apologizes ? 2 : 8);
        if (apologizes) talk.Forgive();
        else talk.speaker.actorState.flags |= ActorFlag::Startled; // and says no more
        return true;
    default: return false;
    }
}

bool Chapter2::MeetPair(Entity& character, Entity& other, const ActorRelation& relation) {
    if (!other.isPlayer) return false;
    int32_t number = character.characterId;
    if (number == 39 || number == 40) return GuardPlace(character, other);
    bool isUnarmed = !other.Client().persistent.weapon;
    if (number == 36 && relation.state == RelationState::Hostile && isUnarmed) StoryTalk(character, other).CalmDown();
    return false;
}
