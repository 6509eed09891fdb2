/*
 * Chooses the lines that the numbered characters say when they greet or are offended, along with
 * the gifts, questions and quarrels that follow. Greet and FaceOffender pick a helper by the
 * speaker's number; their result tells the caller whether the matter is dealt with. What the
 * player has done is kept in story flags, while the turn within one acquaintance is kept in the
 * relation, in its tag or its flags. A question put with Ask is answered in a later talk, where
 * TakeAnswer fetches the reply. Several helpers share a flag or a tag, so their values have to fit
 * together.
 */
#include "characters/decisions/Hostility.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "foundation/GameMath.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

// Who says what to whom in the first chapter.

namespace {

constexpr int32_t AskForItem = 1, AskTrader = 2, AskForCoin = 3; // questions of TalkPieces.cpp

// 33 wants item 29 back and opens the trade room for it.
void OpenTradeRoom() {
    Entity* door = World().FindNextByLabel(2, "trade_lock");
    // A door in any other state of its lock is left alone.
    if (!door || door->lockCode != Entity::LockedWithoutKey) return;
    door->lockCode = 0;
    // Without its label the door can't be found by this name again, so a second call does nothing.
    door->label.clear();
}

bool TalkOfBeggar33(const StoryTalk& talk) {
    constexpr int32_t hasItem = 0x200000, asked = 0x20000000, askedAgain = 0x400000, wanted = 29;
    // The same bit is read from the speaker's own flags here and from the player's in the test
    // below. If only the speaker has it, both rounds of asking are skipped.
    bool isPromised = talk.speaker.storyFlags & hasItem;
    if (talk.Has(hasItem)) {
        talk.Say(33, 14, 2);
    } else if (!isPromised && (!talk.Has(asked) || !talk.Has(askedAgain))) {
        talk.Say(33, 8, 2);
        // The first talk sets asked and the second askedAgain. Only from the third on is an answer
        // taken.
        talk.Set(talk.Has(asked) ? askedAgain : asked);
        talk.Ask(AskForItem);
    } else if (TalkAnswer answer = talk.TakeAnswer(); answer == TalkAnswer::Yes) {
        talk.Say(33, 4, 2);
        talk.Carried(wanted) = 0;
        // From now on the first branch catches every talk, so the item is taken and the door
        // opened once.
        talk.Set(hasItem);
        OpenTradeRoom();
    } else if (answer == TalkAnswer::No) {
        talk.Say(33, 10, 2);
    } else if (!StoryTalk::WasSaidWithin(22, 4, 3) && !StoryTalk::WasSaidWithin(22, 9, 4)) {
        talk.Say(33, 8, 2);
        talk.Ask(AskForItem);
    } else {
        talk.Say(33, 12, 2);
    }
    return true;
}

bool TalkOfBeggar34(const StoryTalk& talk) {
    constexpr int32_t first = 0x4000, second = 0x80000, third = 0x100000;
    if (talk.ReplyOnce(0x4000000, 32, 6) || talk.ReplyOnce(first, 32, 0)) return true;
    if (!talk.Has(second) || !talk.Has(third)) {
        talk.Say(32, talk.Has(second) ? 3 : 1, 2);
        talk.Set(talk.Has(second) ? third : second);
        return true;
    }
    talk.Reply(32, 5);
    talk.Forget(first | second | third); // and from the beginning
    return true;
}

// 27 makes a key of item 28.
void TalkOfWork(const StoryTalk& talk) {
    constexpr int32_t blank = 28, key = 31, hasBlank = 0x2000, knowsHim = 0x200;
    constexpr uint8_t offered = 199;
    // The tag also serves TalkWithoutWork, which counts from 0 to 5 in it. The mark 199 lies
    // outside that range and can't be taken for one of its turns. The caller has made sure that
    // there is a relation.
    uint8_t& step = talk.relation->tag;
    // Without the key the first talk makes the offer and leaves the mark, and the next one does
    // the exchange.
    if (!talk.HasItem(key) && step != offered) {
        talk.Reply(31, talk.Has(knowsHim) ? 1 : 0);
        talk.PaceSpeech(talk.Has(knowsHim) ? -7.5f : -4.5f);
        step = offered;
    } else if (!talk.HasItem(key)) {
        talk.Carried(blank) = 0;
        // The blank is gone after this. The flag is what still leads TalkOfTrader27 here and not
        // to TalkWithoutWork.
        talk.Set(hasBlank);
        talk.Reply(31, 2);
        talk.Give(key, 1);
        step = 0;
    } else if (step == 0) {
        talk.Reply(31, 14);
        step = 1;
    } else if (step == 1) {
        talk.Say(31, 14, 2);
        step = 2;
    } else if (step == 2) {
        talk.Reply(31, 13);
        talk.speaker.speechEndTime += 5;
        step = 3;
    } else {
        talk.Say(31, 10, 3);
        // Once the key is made, the step runs 0, 1, 2, 3, 4 and then back to 1. The remark at step
        // 0 is therefore heard once.
        step = step >= 4 ? 1 : step + 1;
    }
}

void TalkWithoutWork(const StoryTalk& talk) {
    constexpr int32_t knowsHim = 0x200;
    constexpr float longSilence = 15;
    uint8_t& step = talk.relation->tag;
    if (!talk.Has(knowsHim)) {
        struct Beginning {
            int32_t line;
            float pace;
        };
        constexpr Beginning beginnings[] = {{3, -4}, {17, -7}, {4, -6}};
        const Beginning& beginning = beginnings[std::min<int32_t>(step, 2)];
        talk.Reply(31, beginning.line);
        talk.PaceSpeech(beginning.pace);
        // After the third beginning he counts as known, and the count starts again for the
        // branches below.
        if (step >= 2) talk.Set(knowsHim);
        step = step < 2 ? step + 1 : 0;
    } else if (talk.speaker.speechEndTime < Level().levelTime - longSilence) {
        talk.Say(31, 22, 3);
    } else if (step > 4) {
        talk.Reply(31, 13);
        talk.speaker.speechEndTime += 3;
        step = 0;
    } else {
        talk.Say(31, 4, 9);
        ++step;
    }
}

bool TalkOfTrader27(const StoryTalk& talk) {
    constexpr int32_t blank = 28, hadBlank = 0x2000, refused = 2;
    // Both helpers write into the relation without testing it, so this has to come first.
    if (!talk.relation) return false;
    talk.speaker.actorState.flags |= ActorFlag::KeepsGesturing;
    Entity& player = *Player();
    if (talk.HasItem(blank) || talk.Has(hadBlank)) {
        TalkOfWork(talk);
    } else if (player.storyPartner == &talk.speaker && player.storyExchangeKind == refused) {
        talk.Say(31, 17, 3);
        player.storyPartner = nullptr;
        talk.Forgive();
        return false;
    } else {
        TalkWithoutWork(talk);
    }
    talk.Ask(AskTrader);
    return true;
}

// 26 looks after 25, and says nothing when nobody asks.
bool TalkOfKeeper26(const StoryTalk& talk, bool isOffended) {
    constexpr int32_t knowsOfHim = 0x2000000, peaceful = 0x1000, knowsTrader = 0x200;
    // A reference, so the changes below reach the actor's own state.
    int32_t& flags = talk.speaker.actorState.flags;
    const Entity* ward = Story().FindCharacter(25);
    if (ward) talk.Set(knowsOfHim);
    // Cleared on entry and set again at the end. Only an accepted apology returns in between and
    // leaves it cleared.
    flags &= ~ActorFlag::Startled;
    if (isOffended) {
        bool apologizes = talk.Apologizes();
        if (apologizes) talk.Forgive();
        talk.Say(98, apologizes ? 0 : 15, apologizes ? 8 : 5);
        if (apologizes) return true;
    } else if (!ward) {
        if (talk.Has(knowsTrader) || Random().RandomInt(2) == 0) talk.Say(98, 13, 2);
        else talk.Say(98, 0, 4);
    } else if (!talk.Has(peaceful)) {
        talk.Say(98, 0, 8);
    } else if (!talk.Has(knowsTrader)) {
        talk.Say(98, 10, 3);
    } else {
        talk.Say(98, 4, 6);
    }
    flags |= ActorFlag::Startled;
    return true;
}

// 3 gives item 42 for a coin.
bool TalkOfFriend3(const StoryTalk& talk) {
    constexpr int32_t asked = 0x1, gave = 0x20, gift = 42;
    if (talk.Has(gave)) {
        talk.Say(26, 0, 4);
    } else if (!talk.Has(asked)) {
        talk.Reply(22, 4);
        talk.Set(asked);
        talk.Ask(AskForCoin);
    } else if (TalkAnswer answer = talk.TakeAnswer(); answer == TalkAnswer::Yes) {
        talk.Reply(22, 7);
        talk.Give(gift, 1);
        // Leads all later talks into the first branch, so the gift is given once.
        talk.Set(gave);
    } else if (answer == TalkAnswer::No) {
        talk.Reply(22, 8);
    } else if (!StoryTalk::WasSaidWithin(22, 4, 30) && !StoryTalk::WasSaidWithin(22, 9, 40)) {
        talk.Reply(22, 9);
        talk.Ask(AskForCoin);
    } else {
        talk.Say(26, 0, 4);
    }
    return true;
}

// 16 has had enough of 15 after the third time.
bool Quarrel(const StoryTalk& talk) {
    constexpr int32_t lines[] = {7, 16, 11};
    if (!talk.relation) return false;
    size_t turn = talk.relation->tag++;
    if (turn >= std::size(lines)) {
        talk.Reply(6, 14);
        Quarrels().MakeHostile(talk.speaker, talk.listener);
    } else {
        talk.Reply(6, lines[turn]);
        // 15 counts as speaking for 2 more, which holds back his own words meanwhile.
        talk.listener.speechEndTime = Level().levelTime + 2;
    }
    return true;
}

bool TalkOfLamplighter2(const StoryTalk& talk) {
    constexpr int32_t hasToken = 0x10;
    if (talk.Has(hasToken)) talk.Say(96, 4, 3);
    else talk.Say(96, 0, 6);
    return true;
}

bool TalkOfDockhand4(const StoryTalk& talk) {
    constexpr int32_t pistol = 43, knowsWay = 0x8;
    // The absence of 11 comes before everything else, even before the item the player carries.
    if (!Story().FindCharacter(11)) talk.Reply(98, 13);
    else if (talk.HasItem(pistol)) talk.Say(95, 5, 3);
    else talk.Say(95, talk.Has(knowsWay) ? 2 : 0, talk.Has(knowsWay) ? 6 : 8);
    return true;
}

// 13 and 14 mend their nets and don't want to be disturbed. 14 speaks for both.
bool DisturbNetmakers(const StoryTalk& talk) {
    constexpr int32_t annoyed = RelationFlag::Confronted, warned = 0x20, lastWord = 0x10;
    Entity* second = Story().FindCharacter(14);
    if (!Story().FindCharacter(13) || !second) return false;
    // Whichever of the two was disturbed, his own speech ends now to leave the word to 14.
    talk.speaker.speechEndTime = Level().levelTime;
    // The talk is opened anew with 14 as the speaker. So his relation keeps the count, and it goes
    // on whether the player bothers 13 or 14.
    StoryTalk words(*second, talk.listener);
    if (!words.relation) return false;
    int32_t& state = words.relation->flags;
    float pause = 3;
    // With no flag set at first, the disturbances go like this: the first sets annoyed with a
    // pause of 3, the second warned with 6, the third lastWord with 13. The next one makes 14
    // hostile, but only if the player is facing the speaker; otherwise the third is repeated.
    if ((state & lastWord) && IsFacingTarget(talk.listener, talk.speaker)) {
        words.Say(22, 16, 2);
        if (Entity* partner = talk.speaker.actorState.talkPartner) Quarrels().MakeHostile(*second, *partner);
    } else if (state & warned) {
        state |= lastWord;
        bool isNew = VoiceLines().GetLastPlayed(22, 15) == 0;
        if (isNew) words.Reply(22, 15);
        else words.Say(22, 12, 3);
        pause += 10;
    } else {
        words.Say(22, 12, 3);
        if (state & annoyed) pause += 3;
        state |= state & annoyed ? warned : annoyed;
    }
    VoiceLines().exchangeTime = Level().levelTime + pause;
    // 14 is turned only if the player isn't in front of him already. Otherwise a standing man gets
    // an idle move.
    if (!IsInFront(*second, talk.listener)) second->DodgeShot(&talk.listener, true);
    else if (PlaysRole(*second, MoveRole::Stand)) second->PickIdleMove();
    return true;
}

} // namespace

bool Chapter1::Greet(const StoryTalk& talk) {
    constexpr int32_t peaceful = 0x1000;
    int32_t speaker = talk.speaker.characterId;
    // 25 says nothing, but true ends the matter here.
    if (speaker == 25) return true;
    if (speaker == 14 && talk.listener.characterId == 13) {
        talk.Say(24, 0, 11);
        return true;
    }
    // This pair, like the one above, must be tested before the next line, which sends away all
    // listeners but the player.
    if (speaker == 16 && talk.listener.characterId == 15) return Quarrel(talk);
    if (!talk.listener.isPlayer) return false;
    if (Level().fallbackWeaponMap) talk.Set(peaceful);
    switch (speaker) {
    case 2: return TalkOfLamplighter2(talk);
    case 3: return TalkOfFriend3(talk);
    case 4: return TalkOfDockhand4(talk);
    case 26: return TalkOfKeeper26(talk, false);
    case 27: return TalkOfTrader27(talk);
    case 33: return TalkOfBeggar33(talk);
    case 34: return TalkOfBeggar34(talk);
    case 56: talk.Say(33, 0, 4); return true;
    default: return false;
    }
}

bool Chapter1::FaceOffender(const StoryTalk& talk) {
    if (talk.speaker.characterId == 25) return true;
    if (!talk.listener.isPlayer) return false;
    switch (talk.speaker.characterId) {
    case 2:
        if (Random().RandomInt(100) > 75) talk.Say(92, 0, 3);
        else talk.Reply(96, 7);
        return true;
    case 3:
        if (talk.Apologizes()) {
            talk.Forgive();
            talk.Say(26, 0, 4);
        } else if (Random().RandomInt(10) < 4) {
            talk.Reply(22, 29);
        } else {
            talk.Say(22, 23, 2);
        }
        return true;
    case 13:
    case 14: return DisturbNetmakers(talk);
    case 26: return TalkOfKeeper26(talk, true);
    case 27:
        talk.Say(31, 17, 3);
        // Cleared so that TalkOfTrader27 doesn't answer the same refusal a second time.
        Player()->storyPartner = nullptr;
        talk.Forgive();
        return false;
    case 33:
    case 34:
        if (talk.Apologizes()) talk.Forgive();
        if (talk.speaker.characterId == 33) talk.Say(33, 12, 2);
        else if (!talk.ReplyOnce(0x4000000, 32, 6)) talk.Say(33, 0, 3);
        return true;
    case 56: talk.Say(33, 0, 4); return true;
    default: return false;
    }
}
