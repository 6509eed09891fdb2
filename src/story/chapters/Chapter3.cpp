/*
 * Runs the talks at the works and decides who joins the player there. The foreman keeps two
 * ladders of flags, one for rudeness and one for friendliness, and the first step on either wipes
 * the other. The people who can be used answer with a line and false until their condition is met,
 * then join or hand over an item and return true. Deaths noted in RememberDead feed back into
 * this, since character 64 joins only after such a loss or along with 62.
 */
#include "characters/decisions/Hostility.h"
#include "characters/markers/HelperEntities.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StandingFigures.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

// The works: nobody works before character 62 has got item 23, a message. The foreman (53) lets nobody through and has
// two helpers, 54 and 55.

namespace {

constexpr int32_t FoundMessage = 0x4, MessageItem = 23;
constexpr int32_t HasGreeted = 0x20; // of the foreman's relation

// Whoever is rude to him three times is sent on his way: he goes aside himself, and into a trap.
void SendAway(const StoryTalk& talk) {
    // The quarrel mask 0x70000 is the sum of the three steps in Provoke, and first, second and
    // third together make its sendingAway mask 0x380000. The values in both functions must be
    // changed together.
    constexpr int32_t first = 0x80000, second = 0x100000, third = 0x200000, quarrel = 0x70000;
    constexpr int32_t isGone = 0x8000000, placeKind = 57;
    if (!talk.Has(first)) {
        // A new round of rudeness starts, so the steps of friendliness are forgotten.
        talk.Forget(quarrel);
        talk.Set(first);
        talk.Set(0x40000000);
        talk.Reply(38, 5);
    } else if (!talk.ReplyOnce(second, 38, 6) && !talk.ReplyOnce(third, 38, 7)) {
        // Without a spot isGone stays unset and he stays where he is, so a later call tries again.
        if (auto* place = static_cast<ForemanSpot*>(World().FindNextByKind(0, placeKind))) {
            talk.speaker.walkTarget = place;
            talk.speaker.actorState.flags &= ~ActorFlag::Talks;
            place->ScriptedStart();
            talk.Set(isGone);
        }
    }
    // Holds for every way through the function, also when nothing was said.
    VoiceLines().exchangeTime = Level().levelTime + 2;
}

// Friendly words make him angry.
void Provoke(const StoryTalk& talk) {
    constexpr int32_t steps[] = {0x10000, 0x20000, 0x40000}, sendingAway = 0x380000;
    talk.Forgive();
    const int32_t* step = std::ranges::find_if(steps, [&](int32_t flag) { return !talk.Has(flag); });
    if (step == std::begin(steps)) talk.Forget(sendingAway);
    if (step != std::end(steps)) {
        talk.Set(*step);
        return talk.Say(38, 1, 4);
    }
    talk.Reply(38, 8);
    // The anger goes to his talk partner, which is kept on the actor, and not to the listener of
    // this talk. Without a partner nobody turns hostile.
    Entity* victim = talk.speaker.actorState.talkPartner;
    if (!victim) return;
    Quarrels().MakeHostile(talk.speaker, *victim);
    for (int32_t number : {54, 55})
        if (Entity* helper = Story().FindCharacter(number)) Quarrels().MakeHostile(*helper, *victim);
}

bool GoOnWithForeman(const StoryTalk& talk) {
    constexpr int32_t isGone = 0x8000000;
    if (talk.Has(isGone)) return false;
    // FaceOffender clears HasGreeted before it comes here, so an offence without an apology ends
    // in SendAway. After a greeting the flag is set and the way leads to Provoke.
    if (talk.Apologizes() || talk.HasRelationFlag(HasGreeted)) Provoke(talk);
    else SendAway(talk);
    return true;
}

bool TalkOfForeman(const StoryTalk& talk) {
    constexpr int32_t met = 0x8000;
    // HasGreeted is kept in the relation, so without one the greeting counts as answered and
    // nothing is said.
    if (!talk.relation) return true;
    bool isNew = talk.ReplyOnce(met, 38, 0);
    // After an offence he ignores greetings, still returning true, until the player apologizes.
    if (!isNew && !talk.Apologizes() && !talk.HasRelationFlag(HasGreeted)) return true;
    talk.relation->flags |= HasGreeted;
    return isNew || GoOnWithForeman(talk);
}

void Advise(const StoryTalk& talk) {
    if (!talk.Has(FoundMessage)) talk.Say(40, 3, 6);
    else if (!talk.ReplyOnce(0x20000000, 40, 12)) talk.Say(40, 9, 7);
}

void TalkOfPaymaster(const StoryTalk& talk) {
    constexpr float earshot = 192;
    if (Distance(talk.speaker.position, talk.listener.position) > earshot) return talk.Reply(40, 22);
    if (talk.ReplyOnce(0x2, 40, 0) || talk.ReplyOnce(0x1000, 40, 1)) return;
    // This line is only for a player who is alone; with company it stays unsaid and the advice
    // comes at once.
    if (StoryTalk::PartySize() == 0 && talk.ReplyOnce(0x1, 40, 2)) return;
    Advise(talk);
}

// 65 and 58 say what comes to their minds.
bool SmallTalk(const StoryTalk& talk) {
    int32_t number = talk.speaker.characterId;
    if (number != 65 && number != 58) return false;
    talk.Say(number == 65 ? 43 : 44, 0, 5);
    return true;
}

// 62 gets his message, and later gives item 35 and sends 64 along.
bool UseLeader(const StoryTalk& talk) {
    // Before the message is found and after the key the use is simply allowed. In between, the
    // first use takes the message and returns false, and only the next one goes on to the key.
    constexpr int32_t hasMessage = 0x2000000, gaveKey = 0x400000, friendJoined = 0x4000000, key = 35;
    if (talk.Has(gaveKey) || !talk.Has(FoundMessage)) return true;
    if (talk.ReplyOnce(hasMessage, 43, 5)) {
        talk.Carried(MessageItem) = 0;
        return false;
    }
    talk.ReplyOnce(gaveKey, 43, 6);
    if (StoryTalk::PartySize() >= StoryTalk::LargestParty) return true;
    Entity* companion = Story().FindCharacter(64);
    // The party is counted before 62 adds himself, so he doesn't stand in the way of his own
    // companion. The friendJoined bit is the one UseFriend reads as joined, so 64 then has nothing
    // more to ask.
    if (StoryTalk::PartySize() == 0 && companion) {
        StoryTalk(*companion, talk.listener).Join();
        talk.Set(friendJoined);
    }
    talk.CountAsFollower();
    talk.Give(key, 1);
    return true;
}

bool UseRigger(const StoryTalk& talk) {
    constexpr int32_t joined = 0x2000, key = 36;
    // Two uses are spent on talk; the third can let him join. If the party is full, nothing is set
    // and the player may come back later.
    if (talk.ReplyOnce(0x800, 42, 0) || talk.ReplyOnce(0x4000, 42, 2)) return false;
    if (talk.Has(joined)) return true;
    if (StoryTalk::PartySize() >= StoryTalk::LargestParty) {
        talk.Say(42, 0, 2);
        return false;
    }
    talk.Set(joined);
    talk.Join();
    talk.Give(key, 1);
    return true;
}

// Always false, so whoever only complains can't be won by use. Character 92 has no other answer.
bool Complain(const StoryTalk& talk) {
    bool isGood = talk.Has(FoundMessage);
    if (!talk.ReplyOnce(0x80, 45, 3)) talk.Say(45, isGood ? 3 : 0, isGood ? 2 : 3);
    return false;
}

// She comes when one of her friends has died.
bool UseFriend(const StoryTalk& talk) {
    // The mask friendDied joins 0x800000 and 0x1000000, which RememberDead sets for 62 and 63. One
    // of the two is enough.
    constexpr int32_t joined = 0x4000000, leaderGaveKey = 0x400000, friendDied = 0x1800000;
    if (talk.Has(joined)) return true;
    if (!talk.Has(leaderGaveKey)) return Complain(talk);
    if (!talk.Has(friendDied) || StoryTalk::PartySize() >= StoryTalk::LargestParty) {
        talk.Say(45, 0, 2);
        return false;
    }
    talk.Join();
    talk.Set(joined);
    return true;
}

} // namespace

bool Chapter3::Greet(const StoryTalk& talk) {
    if (!talk.listener.isPlayer) return false;
    if (talk.speaker.characterId == 53) return TalkOfForeman(talk);
    if (talk.speaker.characterId != 57) return SmallTalk(talk);
    TalkOfPaymaster(talk);
    return true;
}

bool Chapter3::FaceOffender(const StoryTalk& talk) {
    if (!talk.listener.isPlayer) return false;
    if (talk.speaker.characterId == 53) {
        // Cleared before GoOnWithForeman reads it; otherwise an insult after a greeting would be
        // taken for friendliness.
        if (talk.relation) talk.relation->flags &= ~HasGreeted;
        return GoOnWithForeman(talk);
    }
    if (talk.speaker.characterId != 57) return SmallTalk(talk);
    if (talk.Apologizes()) {
        talk.Forgive();
        Advise(talk);
    } else {
        talk.Say(40, 16, 3);
    }
    return true;
}

bool Chapter3::MeetPair(Entity& character, Entity& other, const ActorRelation& relation) {
    bool isAngry = character.characterId == 57 && other.isPlayer && relation.state == RelationState::Hostile;
    // He calms down only when the player has no weapon in hand. The result is false in any case.
    if (isAngry && !other.Client().persistent.weapon) StoryTalk(character, other).CalmDown();
    return false;
}

bool Chapter3::UseCharacter(const StoryTalk& talk) {
    switch (talk.speaker.characterId) {
    case 62: return UseLeader(talk);
    case 63: return UseRigger(talk);
    case 64: return UseFriend(talk);
    case 92: return Complain(talk);
    default: return true;
    }
}

void Chapter3::RememberDead(const Entity& victim) {
    switch (victim.characterId) {
    case 53:
        // The last words need a helper to hear them: with 54 gone, nothing is created.
        if (Story().FindCharacter(54)) World().Create<LastWords>();
        break;
    case 62: return Story().SetStoryFlag(*Player(), 0x800000);
    case 63: return Story().SetStoryFlag(*Player(), 0x1000000);
    case 86: return Story().SetStoryFlag(*Player(), 0x10);
    default: break;
    }
}
