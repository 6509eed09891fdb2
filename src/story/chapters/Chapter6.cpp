#include "entities/GameState.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"

// The fjord: character 93 sells item 38. Two prisoners, 87 and 88, want their three guards gone without a shot, or
// money.

namespace {

constexpr int32_t PrisonersJoined = 0x2000;

void OfferKey(const StoryTalk& talk) {
    constexpr int32_t met = 0x80000, offered = 0x20000, offeredAgain = 0x10000, bought = 0x40000, talked = 0x200000;
    constexpr int32_t key = 38, price = 50, question = 10;
    if (!talk.Has(met)) {
        talk.Set(met);
        talk.Say(59, 0, 2);
    } else if (!talk.Has(offered) || !talk.Has(offeredAgain)) {
        talk.Set(talk.Has(offered) ? offeredAgain : offered);
        talk.Say(59, 0, 2);
        talk.Ask(question);
    } else if (TalkAnswer answer = talk.TakeAnswer(); answer == TalkAnswer::Yes) {
        Player()->Client().persistent.money -= price;
        talk.Say(59, 2, 2);
        talk.Give(key, 1);
        talk.Set(bought);
        talk.Set(talked);
    } else if (answer == TalkAnswer::No) {
        talk.Say(59, 4, 3);
    } else if (!StoryTalk::WasSaidWithin(22, 0, 3) && !StoryTalk::WasSaidWithin(22, 1, 4)) {
        talk.Say(59, 0, 2);
        talk.Ask(question);
    } else if (!talk.ReplyOnce(talked, 59, 6)) {
        talk.Say(59, 6, 3);
    }
}

bool TalkOfRanger(const StoryTalk& talk, bool isOffended) {
    constexpr int32_t bought = 0x40000, turn = 0x1000000;
    if (talk.Has(bought)) {
        if (talk.Has(turn)) {
            talk.Reply(59, 3);
            talk.Forget(turn);
        } else {
            talk.Set(turn);
            talk.Say(59, 6, 3);
        }
    } else if (!isOffended) {
        OfferKey(talk);
    } else {
        bool apologizes = talk.Apologizes();
        if (apologizes) talk.Forgive();
        talk.Say(59, apologizes ? 6 : 9, 3);
    }
    return true;
}

bool TalkOfPrisoner96(const StoryTalk& talk) {
    constexpr int32_t turn = 0x100000, met = 0x400000;
    if (talk.ReplyOnce(turn, 115, 0)) {
        talk.Set(met);
    } else {
        talk.Say(115, 1, 3);
        talk.Forget(turn);
    }
    return true;
}

// 87 and 88 speak with one voice each and leave together.
class Prisoner {
public:
    explicit Prisoner(const StoryTalk& talk) : talk(talk), voice(talk.speaker.characterId == 87 ? 74 : 75) {}

    bool Use() const {
        constexpr int32_t wantsMoney = 0x4000, complained = 0x8000, heardShot = 0x20;
        constexpr int32_t guardsDead = 0x1C00, freedQuietly = 0x40000000;
        if (talk.Has(PrisonersJoined)) return true;
        if (talk.Has(wantsMoney)) return TakeMoney();
        if (talk.Has(complained)) {
            talk.ReplyOnce(wantsMoney, voice, 12);
        } else if (talk.Has(heardShot)) {
            talk.Set(complained);
            talk.Say(voice, 7, 2);
        } else if ((Player()->storyFlags & guardsDead) == guardsDead) {
            talk.Set(freedQuietly);
            talk.Say(voice, 9, 2);
            return Leave();
        } else {
            Explain();
        }
        return false;
    }

private:
    bool TakeMoney() const {
        constexpr int32_t price = 500, refusing = 2;
        int32_t& money = Player()->Client().persistent.money;
        if (money < price || Player()->orderMode == refusing) {
            talk.Reply(voice, 12);
            return false;
        }
        money -= price;
        return Leave();
    }

    bool Leave() const {
        talk.Set(PrisonersJoined);
        if (Entity* partner = Story().FindCharacter(87 + 88 - talk.speaker.characterId))
            StoryTalk(*partner, talk.listener).Join();
        talk.CountAsFollower();
        return true;
    }

    void Explain() const {
        constexpr int32_t met = 0x80, first = 0x100, second = 0x200;
        if (!talk.Has(met)) {
            talk.Set(met);
            talk.Say(voice, 0, 3);
        } else if (!talk.ReplyOnce(first, voice, 3) && !talk.ReplyOnce(second, voice, 4)) {
            talk.Forget(first | second);
            talk.Reply(voice, 11);
        }
    }

    const StoryTalk& talk;
    int32_t voice;
};

// The others come along as soon as the two are free.
bool UseVillager(const StoryTalk& talk) {
    constexpr int32_t wasRefused = 0x800000;
    if (!talk.Has(PrisonersJoined)) {
        if (talk.speaker.bodyKind != 1) return false;
        bool isNew = !talk.Has(wasRefused);
        talk.Set(wasRefused);
        talk.Say(76, isNew ? 6 : 4, isNew ? 2 : 6);
        return false;
    }
    if (!talk.relation) return true;
    if (StoryTalk::PartySize() >= StoryTalk::LargestParty) {
        talk.Reply(18, 10);
        return false;
    }
    talk.CountAsFollower();
    talk.Say(76, 0, 4);
    return true;
}

} // namespace

bool Chapter6::Greet(const StoryTalk& talk) {
    if (!talk.listener.isPlayer) return false;
    if (talk.speaker.characterId == 93) return TalkOfRanger(talk, false);
    return talk.speaker.characterId == 96 && TalkOfPrisoner96(talk);
}

bool Chapter6::FaceOffender(const StoryTalk& talk) {
    if (!talk.listener.isPlayer) return false;
    if (talk.speaker.characterId == 93) return TalkOfRanger(talk, true);
    if (talk.speaker.characterId != 96) return false;
    if (talk.Apologizes()) {
        talk.Forgive();
        return TalkOfPrisoner96(talk);
    }
    talk.Say(115, 4, 3);
    return true;
}

bool Chapter6::MeetPair(Entity& character, Entity& other, const ActorRelation& relation) {
    if (!other.isPlayer) return false;
    StoryTalk talk(character, other);
    if (character.characterId == 93) talk.Forgive();
    bool isAngry = character.characterId == 96 && relation.state == RelationState::Hostile;
    if (isAngry && !other.Client().persistent.weapon) talk.CalmDown();
    return character.characterId == 93;
}

bool Chapter6::UseCharacter(const StoryTalk& talk) {
    int32_t number = talk.speaker.characterId;
    if (talk.FollowsPlayer()) return true;
    return number == 87 || number == 88 ? Prisoner(talk).Use() : UseVillager(talk);
}

void Chapter6::RememberDead(const Entity& victim) {
    constexpr int32_t firstGuard = 89, lastGuard = 91;
    constexpr int32_t silentCause = 42;
    int32_t guard = victim.characterId - firstGuard;
    if (guard < 0 || victim.characterId > lastGuard) return;
    Story().SetStoryFlag(*Player(), 0x400 << guard);
    if (victim.deathCause == silentCause) Story().SetStoryFlag(*Player(), 0x4000000 << guard);
}
