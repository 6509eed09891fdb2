/*
 * Leads the talks in the desert and decides how its people behave towards the player. Greet and
 * FaceOffender first try TalkInAnyCase, where the merchant, the runaway and the diggers are
 * handled, and only then the remaining speakers. The talk functions use story flags as steps, some
 * of which are cleared so that the talk starts over. MeetPair keeps the sawWeapon flag of a
 * relation up to date and calms those who never fight, while RunAway clears the same flag when
 * there is nowhere to go.
 */
#include "characters/decisions/Hostility.h"
#include "entities/PlayerClient.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

// The desert: 81 misses her scout (80), 70 hides in a tent, 71 to 78 dig.

namespace {

constexpr int32_t Hidden = 0x100000; // 70 has run away

bool IsDigger(int32_t number) {
    return number >= 71 && number <= 78;
}

void TalkOfCamelHand(const StoryTalk& talk) {
    constexpr int32_t first = 0x10, second = 0x20;
    if (talk.ReplyOnce(first, 52, 0)) return talk.Set(0x8000);
    if (talk.ReplyOnce(second, 52, 1)) return;
    talk.Say(52, 2, 4);
    talk.Forget(first | second); // and from the beginning
}

void TalkOfWellkeeper(const StoryTalk& talk) {
    constexpr int32_t turn = 0x20000;
    if (talk.ReplyOnce(turn, 51, 0)) return talk.Set(0x10000);
    talk.Say(51, 4, 3);
    talk.Forget(turn);
}

// Whoever has found her scout, dead or alive, gets item 39.
void TalkOfMerchant(const StoryTalk& talk) {
    constexpr int32_t scoutDied = 0x100, scoutWasMet = 0x200, scoutTrusts = 0x800, met = 0x2000, gaveKey = 0x1000;
    constexpr int32_t key = 39;
    // An open offence comes before everything else, so no key is given until the player has
    // apologized and been forgiven.
    if (talk.IsAtFault()) {
        if (!talk.Apologizes()) return talk.Say(58, 7, 3);
        talk.Forgive();
        if (talk.Has(scoutDied | scoutWasMet)) talk.Say(58, 4, 3);
        else if (talk.Has(0x8)) talk.Say(58, 1, 3);
    } else if (talk.Has(gaveKey)) {
        talk.Say(58, 12, 3);
    } else if (talk.Has(scoutDied | scoutTrusts)) {
        talk.ReplyOnce(gaveKey, 58, talk.Has(scoutDied) ? 11 : 10);
        talk.Give(key, 1);
    } else if (!talk.ReplyOnce(met, 58, 0)) {
        talk.Say(58, 4, 3);
    }
}

// He doesn't want to be found. Threatened, he runs to the locked door and lets himself out.
bool TalkOfRunaway(const StoryTalk& talk) {
    constexpr int32_t goesToDoor = 90;
    if (!talk.IsAtFault()) {
        // The first harmless greeting gets a warning, the next one makes him hostile.
        if (!talk.ReplyOnce(0x40, 57, 1)) Quarrels().MakeHostile(talk.speaker, talk.listener);
        return true;
    }
    if (talk.Has(Hidden)) {
        Quarrels().MakeHostile(talk.speaker, talk.listener);
        return false;
    }
    talk.Reply(57, 0);
    const Entity* door = World().FindNextByLabel(2, "order_door");
    // He runs only while the door is still locked. If it is there but no longer locked that way,
    // he has nothing to run to and fights; without any door he leaves it at the spoken line.
    if (door && door->lockCode == Entity::LockedWithoutKey) {
        // Not the door itself but the entity that the door's target label names.
        talk.speaker.walkTarget = World().FindNextByLabel(2, door->targetLabel);
        talk.speaker.SetMove(goesToDoor);
        HideWeapons(talk.speaker, true);
    } else if (door) {
        Quarrels().MakeHostile(talk.speaker, talk.listener);
    }
    return false;
}

// To the farthest shelter that isn't near.
void RunAway(const StoryTalk& talk) {
    constexpr int32_t shelter = 61, mostCandidates = 8;
    Entity& digger = talk.speaker;
    Entity* farthest = nullptr;
    // Starts at the least distance, so a shelter at 384 units or nearer can never be chosen. With
    // shelters at 300, 500 and 450 the first is passed over, the second taken, and the third
    // counts as a candidate but doesn't replace it.
    float best = 384;
    int32_t candidates = 0;
    for (Entity* place : EntitiesOfKind(shelter)) {
        // The search ends after eight shelters that are far enough, so it is the farthest of those
        // and not of the whole map.
        if (candidates == mostCandidates) break;
        float away = Distance(place->position, digger.position);
        if (away > 384) ++candidates;
        if (away <= best) continue;
        best = away;
        farthest = place;
    }
    if (!farthest) {
        constexpr int32_t sawWeapon = 0x40;
        // With no shelter to run to, he forgets the weapon he saw. MeetPair sets the flag again if
        // the player still shows one.
        if (talk.relation) talk.relation->flags &= ~sawWeapon;
        return;
    }
    // One who isn't standing on anything can't start running; a later talk chooses again.
    if (!digger.standingOn) return;
    // Tested before the flag is set below, so he calls out only for a shelter that wasn't a goal
    // yet.
    if (!(farthest->actorState.flags & ActorFlag::TakenAsGoal)) talk.Reply(22, 25);
    farthest->actorState.flags |= ActorFlag::TakenAsGoal;
    digger.walkTarget = farthest;
    digger.actorState.flags |= ActorFlag::Hurries | ActorFlag::HasGoal;
    StartRole(digger, MoveRole::Run);
}

void TalkOfDigger(const StoryTalk& talk) {
    constexpr int32_t isScared = 0x8; // of his own flags
    if (talk.IsAtFault()) talk.Say(50, 8, 4);
    // The fault belongs to this talk, but the fear is in the digger's own story flags, so a scared
    // one runs even from a polite player, and without a word about an offence.
    if (talk.IsAtFault() || (talk.speaker.storyFlags & isScared)) return RunAway(talk);
    if (!talk.ReplyOnce(0x40000, 50, 6) && !talk.ReplyOnce(0x80000, 50, 3)) talk.Say(50, 0, 8);
}

// True for those who answer a greeting and an offence alike.
bool TalkInAnyCase(const StoryTalk& talk, bool& isAnswered) {
    int32_t number = talk.speaker.characterId;
    // Set first because merchant and diggers count as answered whatever they do. Only the runaway
    // brings his own result.
    isAnswered = true;
    if (number == 81) TalkOfMerchant(talk);
    else if (number == 70) isAnswered = TalkOfRunaway(talk);
    else if (IsDigger(number)) TalkOfDigger(talk);
    else return false;
    return true;
}

} // namespace

bool Chapter4::Greet(const StoryTalk& talk) {
    bool isAnswered = false;
    if (!talk.listener.isPlayer) return false;
    if (TalkInAnyCase(talk, isAnswered)) return isAnswered;
    switch (talk.speaker.characterId) {
    case 82: TalkOfWellkeeper(talk); return true;
    case 83: TalkOfCamelHand(talk); return true;
    case 84: talk.Say(56, 0, 4); return true;
    default: return false;
    }
}

bool Chapter4::FaceOffender(const StoryTalk& talk) {
    bool isAnswered = false;
    if (!talk.listener.isPlayer) return false;
    if (TalkInAnyCase(talk, isAnswered)) return isAnswered;
    int32_t number = talk.speaker.characterId;
    if (number == 84) {
        talk.Say(56, 4, 4);
        return true;
    }
    if (number != 82 && number != 83) return false;
    bool apologizes = talk.Apologizes();
    if (apologizes) talk.Forgive();
    if (number == 82) talk.Say(51, apologizes ? 4 : 1, 3);
    else talk.Say(52, apologizes ? 2 : 6, apologizes ? 4 : 3);
    return true;
}

bool Chapter4::MeetPair(Entity& character, Entity& other, ActorRelation& relation) {
    constexpr int32_t sawWeapon = 0x40, metRaider = 0x1000000;
    int32_t number = character.characterId;
    // Among themselves only 84 gets true. All that follows reads the player's client and flags.
    if (!other.isPlayer) return number == 84;
    StoryTalk talk(character, other);
    // Remembered here, before CalmDown can change the relation; the steps below go by how the two
    // met.
    bool isHostile = relation.state == RelationState::Hostile;
    if (number == 85) talk.Set(metRaider);
    if (number == 80 && isHostile) HideWeapons(character, false);
    if (IsDigger(number)) {
        bool isHolstered = other.Client().persistent.holsteredWeapon;
        if (isHolstered) character.actorState.flags &= ~ActorFlag::Startled;
        // Follows the player's weapon at each meeting, in both directions: put away it clears the
        // flag, otherwise it sets it.
        relation.flags = isHolstered ? relation.flags & ~sawWeapon : relation.flags | sawWeapon;
    }
    bool neverFights = number == 84 || number == 70 || IsDigger(number);
    if (neverFights && isHostile) talk.CalmDown();
    if (number == 70 && isHostile) relation.flags |= RelationFlag::Confronted;
    // Runaway 70 is the exception: once Hidden is set and he isn't hostile, the result is false.
    // If he is hostile it is true, as for the others who never fight.
    return neverFights && (number != 70 || isHostile || !talk.Has(Hidden));
}
