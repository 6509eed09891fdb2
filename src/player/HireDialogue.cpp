#include "characters/base/Actor.h"
#include "characters/markers/HelperEntities.h"
#include "entities/Achievement.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceCategories.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <cstdlib>

// Hiring a friendly character, and the orders that a follower takes. Every talk leads on by one stage, which the pair's
// relation remembers.

namespace {

// Voice categories of the character: one for each set of voices, except that the plain one keeps its prices apart.
struct HireLines {
    explicit HireLines(const Character& character) : isPlain(character.voiceSet == VoiceSet::Plain) {}

    int32_t Prices() const { return isPlain ? Saying::HirePrices : Saying::RoughHire; }
    int32_t Answers() const { return isPlain ? Saying::HireAnswers : Saying::RoughHire; }

    bool isPlain;
};

// What people say while one bargains with them. What they said just now they don't repeat.
struct HireReply {
    int32_t reaction;
    int32_t line, count; // of HireLines::Answers
};

constexpr HireReply PayFirst{2, 0, 2}, Declines{3, 4, 2}, PurseTooLight{4, 11, 3}, NoMoney{4, 3, 1},
    ChangedHisMind{5, 2, 1}, CantPayAnyMore{6, 3, 1}, EnoughPeople{6, 6, 2};

// Lines stand in pairs, one pair for each price band; the one not heard for longer comes.
int32_t PriceLine(int32_t price, HireLines lines) {
    constexpr int32_t priceBand = 25;
    int32_t line = 2 * std::min(price / priceBand, lines.isPlain ? 8 : 5);
    bool isOther =
        VoiceLines().GetLastPlayed(lines.Prices(), line) > VoiceLines().GetLastPlayed(lines.Prices(), line + 1);
    return isOther ? line + 1 : line;
}

} // namespace

void PlayerCommands::TalkToFriend(PlayerEntity& player, Character& character, Tone tone) {
    float now = Level().levelTime;
    player.order = tone;
    player.orderTime = now;
    if (Relations().FindRelation(character, player)->flags & RelationFlag::SawCrime) {
        VoiceLines().Say(character, &player, Occasion::ToCulprit);
        return character.PickIdleMove();
    }
    if (Story().Now().AnswerPlayer(character)) {
        if (character.speechEndTime == now) character.PickIdleMove();
        return;
    }
    const Relation* relation = Relations().FindRelation(character, player);
    if (!relation) return; // the story has taken it away
    if (relation->flags & RelationFlag::FollowsPlayer) {
        GiveOrder(player, character, tone, false);
    } else if (tone != Tone::Order && Negotiate(player, character, tone)) {
        GiveOrder(player, character, tone, true);
    }
}

// True when the character has just been hired.
bool PlayerCommands::Negotiate(PlayerEntity& player, Character& character, Tone tone) {
    PlayerBelongings& carried = player.Record().carried;
    Relation& relation = *Relations().FindRelation(character, player);
    HireLines lines(character);
    int32_t price = std::abs(character.money);
    bool canPay = carried.money >= price;

    const auto reply = [&](const HireReply& said) {
        Answer(player, character, said.reaction, lines.Answers(), said.line, said.count);
    };
    if (carried.followerCount >= LargestParty) {
        reply(EnoughPeople);
        return false;
    }
    if (price == 0) {
        Greet(player, character);
        return false;
    }
    if (tone == Tone::Friendly) VoiceLineBank::ShowTalkSign(player, TalkSign::Yes);
    if (tone == Tone::Rude) VoiceLineBank::ShowTalkSign(player, TalkSign::No);

    if (!(relation.flags & RelationFlag::PriceQuoted)) {
        relation.flags |= RelationFlag::PriceQuoted;
        Answer(player, character, 1, lines.Prices(), PriceLine(price, lines), 1);
    } else if (!(relation.flags & RelationFlag::HireOffered)) {
        if (!canPay) {
            reply(lines.isPlain ? PurseTooLight : NoMoney);
        } else if (tone == Tone::Friendly) {
            relation.flags |= RelationFlag::HireOffered;
            reply(PayFirst);
        } else if (tone == Tone::Rude) {
            reply(Declines);
        }
    } else if (!canPay) {
        reply(CantPayAnyMore);
    } else if (tone == Tone::Rude) {
        relation.flags &= ~RelationFlag::HireOffered;
        reply(ChangedHisMind);
    } else if (tone == Tone::Friendly) {
        relation.flags |= RelationFlag::FollowsPlayer;
        carried.money -= price;
        ++carried.followerCount;
        Hire(character);
        return true;
    }
    return false;
}

void PlayerCommands::Hire(Character& character) {
    character.money = 0;
    Story().Unlock(Achievement::FirstHire);
    StartRole(character, MoveRole::Agree);
    character.actorFlags |= ActorFlag::HoldPosition;
    Story().Now().NoteCompanion(character);
}

// One of `count` lines, unless the character said the same thing just now.
void PlayerCommands::Answer(PlayerEntity& player, Character& character, int32_t reaction, int32_t category,
                            int32_t line, int32_t count) {
    constexpr float repeatPause = 2;
    bool isRepeated = character.speechEndTime >= Level().levelTime - repeatPause && lastReactionCode == reaction;
    if (!isRepeated && count == 1) VoiceLines().SayReply(character, &player, category, line);
    if (!isRepeated && count > 1) VoiceLines().SayLine(character, &player, category, line, count);
    character.PickIdleMove();
    lastReactionCode = reaction;
}

// Characters who aren't for hire.
void PlayerCommands::Greet(PlayerEntity& player, Character& character) {
    constexpr float greetingPause = 2;
    if (character.voiceSet == VoiceSet::Plain) return Answer(player, character, 10, Saying::HirePrices, 19, 4);
    if (character.speechEndTime < Level().levelTime - greetingPause) {
        VoiceLines().SayLine(character, &player, Saying::RoughGreeting, 0, 6);
    }
    character.PickIdleMove();
}

// Follow, wait here, or go and attack.
void PlayerCommands::GiveOrder(PlayerEntity& player, Character& character, Tone tone, bool justHired) {
    constexpr float linePause = 0.5f;
    if (tone == Tone::Order && Level().isInn) return;
    float now = Level().levelTime;
    int32_t& flags = character.actorFlags;
    character.spawnOptions &= ~CharacterOption::HostileWhenTriggered;
    character.money = 0;
    character.leader = &player;
    flags &= ~(ActorFlag::HoldPosition | ActorFlag::AttackOrder | ActorFlag::WaitOrder);
    if (character.waitMarker) World().Free(*character.waitMarker);
    character.waitMarker = nullptr;

    lastPlayerLineTime = std::min(lastPlayerLineTime, now); // it may be from another level
    bool maySpeak = now > lastPlayerLineTime + linePause;
    auto say = [&](int32_t category) {
        if (maySpeak) VoiceLines().SayLine(player, &character, category, 0, 5);
    };
    switch (tone) {
    case Tone::None: return;
    case Tone::Order: {
        bool isStoryOrder = Story().Now().TakesDoorOrders(character);
        int32_t order = isStoryOrder ? ActorFlag::StoryOrder : ActorFlag::AttackOrder;
        flags |= order;
        player.actorFlags |= order;
        if (!isStoryOrder) player.pointedEnemy = nullptr;
        say(Saying::PlayerSendsAhead);
        break;
    }
    case Tone::Rude:
        say(Saying::PlayerTellsToWait);
        flags |= ActorFlag::WaitOrder | ActorFlag::HoldPosition;
        if (Entity* marker = World().Create<WaitMarker>()) {
            marker->position = character.position;
            character.waitMarker = marker;
        }
        break;
    case Tone::Friendly:
        if (!justHired) {
            say(Saying::PlayerCalls);
        } else if (character.voiceSet == VoiceSet::Rough) {
            VoiceLines().SayLine(character, &player, Saying::RoughHire, 8, 3);
        } else {
            VoiceLines().SayReply(character, &player, Saying::HireAnswers, 8 + Random().RandomInt(3));
        }
        if (flags & ActorFlag::TakesCover) flags &= ~(ActorFlag::TakesCover | ActorFlag::StaysInCover);
        break;
    }
    const int32_t word = player.Record().WordAt(now);
    if (player.Record().talkTime != now + 2 && word != TalkSign::Yes && word != TalkSign::No)
        VoiceLineBank::ShowTalkSign(player, TalkSign::Other);
    if (maySpeak) lastPlayerLineTime = now;
}
