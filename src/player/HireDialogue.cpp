/*
 * Takes what the player says to a friendly character through price, payment and orders.
 * TalkToFriend lets deeds and the story answer first; then a companion gets an order, while for
 * others Negotiate goes on one stage and, if it ends in hiring, the same tone becomes the first
 * order. The flags in the pair's relation carry the bargain from one talk to the next. Answer
 * speaks for the character, GiveOrder mostly for the player.
 */
#include "characters/base/Actor.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/quarrels/Blame.h"
#include "entities/Achievement.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

// Hiring a friendly character, and the orders that a follower takes. Every talk leads on by one stage, which the pair's
// relation remembers.

namespace {

// Two lines for each price band.
Lines PriceLines(const Character& character, int32_t price) {
    constexpr int32_t priceBand = 25;
    const bool isPlain = character.voice.set == VoiceSet::Plain;
    const int32_t band = std::min(price / priceBand, isPlain ? 8 : 5);
    return {isPlain ? Saying::HirePrices : Saying::RoughHire, 2 * band, 2};
}

// Who knows his price is asked twice: he takes the money only after a second yes.
const VoicedLines& AnswerToBid(Relation& relation, Tone tone, bool canPay) {
    const bool isOffered = relation.flags & RelationFlag::HireOffered;
    // Want of money leaves an offer standing, so who comes back with enough needs just one more
    // yes; a refusal below withdraws it.
    if (!canPay) return isOffered ? Occasion::CantPayAnyMore : Occasion::PurseTooLight;
    if (tone == Tone::Friendly) {
        relation.flags |= RelationFlag::HireOffered;
        return Occasion::PayFirst;
    }
    relation.flags &= ~RelationFlag::HireOffered;
    return isOffered ? Occasion::ChangedHisMind : Occasion::Declined;
}

} // namespace

void PlayerCommands::TalkToFriend(PlayerEntity& player, Character& character, Tone tone) {
    float now = Level().levelTime;
    player.orders.last = {tone, now};
    // A follower skips this, so talk of deeds doesn't hold up his orders.
    if (character.leader != &player && SpeakOfDeeds(character)) return character.PickIdleMove();
    if (Story().Now().AnswerPlayer(character)) {
        if (character.voice.spokeUntil == now) character.PickIdleMove();
        return;
    }
    // Looked up after the story has had its say. Negotiate relies on this check, since it follows
    // the pointer without one of its own.
    if (!Relations().FindRelation(character, player)) return; // the story has taken it away
    if (IsCompanion(character)) {
        GiveOrder(player, character, tone, false);
    } else if (tone != Tone::Order && Negotiate(player, character, tone)) {
        GiveOrder(player, character, tone, true);
    }
}

// True when the character has just been hired.
bool PlayerCommands::Negotiate(PlayerEntity& player, Character& character, Tone tone) {
    PlayerBelongings& carried = player.Record().carried;
    Relation& relation = *Relations().FindRelation(character, player);
    // The sign plays no part in the price: -50 and 50 both ask for 50.
    const int32_t price = std::abs(character.money);
    const bool canPay = carried.money >= price;

    const auto reply = [&](const VoicedLines& lines) { Answer(player, character, LinesOf(character, lines)); };
    if (CountCompanions() >= LargestParty) {
        reply(Occasion::EnoughPeople);
        return false;
    }
    if (price == 0) {
        reply(tone == Tone::Rude ? Occasion::SecondGreeting : Occasion::NotForHire);
        return false;
    }
    VoiceLineBank::ShowTalkSign(player, tone == Tone::Friendly ? TalkSign::Yes : TalkSign::No);
    // The first talk just names the price, whatever the tone. A hiring so takes at least three:
    // the price, a yes that gets PayFirst, and the yes that pays.
    if (!(relation.flags & RelationFlag::PriceQuoted)) {
        relation.flags |= RelationFlag::PriceQuoted;
        Answer(player, character, PriceLines(character, price));
        return false;
    }
    if (!canPay || tone == Tone::Rude || !(relation.flags & RelationFlag::HireOffered)) {
        reply(AnswerToBid(relation, tone, canPay));
        return false;
    }
    JoinPlayer(character);
    // Taken here because Hire clears the character's money but takes nothing from the purse.
    carried.money -= price;
    Hire(character);
    return true;
}

void PlayerCommands::Hire(Character& character) {
    // Nothing is left to ask for, nor to find: Gaze::SeesLoot passes over a body without money.
    character.money = 0;
    Story().Unlock(Achievement::FirstHire);
    StartRole(character, MoveRole::Agree);
    character.gait.staysWhenFacing = true;
    Story().Now().NoteCompanion(character);
}

// What he said just now he doesn't repeat.
void PlayerCommands::Answer(PlayerEntity& player, Character& character, const Lines& lines) {
    constexpr float repeatPause = 2;
    const float justNow = Level().levelTime - repeatPause;
    const float said = VoiceLines().GetLastPlayed(lines); // 0: never
    // At 100, a reply last played at 99 is left out if this character spoke until 99.5. His own
    // time counts too, since somebody else may have said the line.
    const bool isRepeated = said > 0 && said >= justNow && character.voice.spokeUntil >= justNow;
    if (!isRepeated) VoiceLines().Say(character, &player, lines);
    character.PickIdleMove();
}

// Follow, wait here, or go and attack.
void PlayerCommands::GiveOrder(PlayerEntity& player, Character& character, Tone tone, bool justHired) {
    constexpr float linePause = 0.5f;
    // Returns before anything changes, so in an inn the order he already has stays in force.
    if (tone == Tone::Order && Level().isInn) return;
    float now = Level().levelTime;
    character.spawnOptions &= ~CharacterOption::HostileWhenTriggered;
    character.money = 0;
    character.leader = &player;
    // Earlier orders are cleared first, so that the switch sets just what holds now; with neither
    // attacking nor waiting set, he has a leader and no other order.
    character.gait.staysWhenFacing = character.orders.isToAttack = character.orders.isToWait = false;
    if (character.orders.waitMarker) World().Free(*character.orders.waitMarker);
    // The marker has just been freed, so the pointer must not outlive it.
    character.orders.waitMarker = nullptr;

    // At 5, with 300 left over from another level, the plain difference of -295 would keep the
    // player silent; its size of 295 lets him speak.
    const bool maySpeak = std::abs(now - lastPlayerLineTime) > linePause; // another level's time may be later
    auto say = [&](const Lines& lines) {
        if (maySpeak) VoiceLines().Say(player, &character, lines);
    };
    switch (tone) {
    case Tone::None: return;
    case Tone::Order: {
        bool isStoryOrder = Story().Now().TakesDoorOrders(character);
        // Both are marked, the one who goes and the one who sent him.
        for (Orders* orders : {&character.orders, &player.orders})
            (isStoryOrder ? orders->isForStory : orders->isToAttack) = true;
        if (!isStoryOrder) player.orders.pointedEnemy = nullptr;
        say(Occasion::PlayerSendsAhead);
        break;
    }
    case Tone::Rude:
        say(Occasion::PlayerTellsToWait);
        character.orders.isToWait = character.gait.staysWhenFacing = true;
        // If no marker comes back he still waits, just without a marked place.
        if (Entity* marker = World().Create<WaitMarker>()) {
            marker->position = character.position;
            character.orders.waitMarker = marker;
        }
        break;
    case Tone::Friendly:
        // The newly hired one speaks himself and isn't held back by the pause.
        if (justHired) VoiceLines().Say(character, &player, Occasion::Hired);
        else say(Occasion::PlayerCalls);
        if (character.hunt.takesCover) character.hunt.takesCover = character.hunt.staysInCover = false;
        break;
    }
    // Left alone after a silent order, so quick repeats don't stretch the pause: spoken at 10,
    // silent at 10.4, spoken again at 10.6.
    if (maySpeak) lastPlayerLineTime = now;
}
