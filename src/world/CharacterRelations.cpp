/*
 * Keeps what characters think of one another in a table of places, and answers from it who follows
 * or hunts the player. Register comes first, since it gives a character the relationPlace by which
 * its cells are found. A record runs one way: what A thinks of B and what B thinks of A are two
 * cells. The player has place 0, the others start at 1. The free functions at the end reach the
 * same table through Relations().
 */
#include "world/CharacterRelations.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/Senses.h"

#include <algorithm>

// Characters keep their old relationPlace, so they have to register again.
void CharacterRelations::Clear() {
    *table = {};
}

// A place that somebody left is empty, but what was thought there, and of it, isn't the next one's.
bool CharacterRelations::Register(Character& entity) {
    if (entity.isPlayer) {
        table->participants[0] = &entity;
        table->participantCount = std::max(table->participantCount, 1);
        entity.relationPlace = 0;
        return true;
    }
    int32_t place = 1;
    // One who is already in keeps his place and relations. Otherwise the first empty place is
    // taken: with a count of 5 and place 2 empty it is 2; with none empty it is 5, and the count
    // becomes 6. A full table gives false and changes nothing.
    while (place < table->participantCount && table->participants[place] != &entity)
        ++place;
    if (place >= table->participantCount) {
        place = 1;
        while (place < table->participantCount && table->participants[place])
            ++place;
        if (place >= RelationTable::Size) return false;
        table->ErasePlace(place);
        table->participants[place] = &entity;
    }
    table->participantCount = std::max(table->participantCount, place + 1);
    entity.relationPlace = place;
    return true;
}

// The count and the cells stay, so loops over the places can meet empty ones.
void CharacterRelations::RemoveParticipant(Character& entity) {
    for (CharacterRef& participant : table->participants)
        if (participant == &entity) participant = nullptr;
    entity.relationPlace = -1;
}

void CharacterRelations::ForgetEntity(Character& entity) {
    int32_t place = entity.relationPlace;
    if (!entity.IsActor() || entity.isPlayer || !RelationTable::IsPlace(place)) return;
    // What this one thinks of others goes entirely, but what the player or a dead character thinks
    // of it stays.
    for (int32_t other = 0; other < table->participantCount; ++other) {
        table->Erase(place, other);
        const Entity* participant = table->participants[other];
        if (participant && !participant->isPlayer && participant->deathState != DeathState::Dead)
            table->Erase(other, place);
    }
}

// One way only: those who are hostile to this one remain so.
void CharacterRelations::ForgetEnemies(const Character& entity) {
    for (int32_t other = 0; other < table->participantCount; ++other) {
        const Relation* relation = table->Cell(entity.relationPlace, other);
        if (relation && relation->state == RelationState::Hostile) table->Erase(entity.relationPlace, other);
    }
}

bool CharacterRelations::HasPlaces(const Character& a, const Character& b) const {
    return table && &a != &b && RelationTable::IsPlace(a.relationPlace) && RelationTable::IsPlace(b.relationPlace);
}

// Replaces a record that is already there, and needs HasPlaces to hold for the two. None is tested
// before the sides are compared, or two characters without a side would count as allied.
Relation& CharacterRelations::CreateRecord(const Character& from, const Character& to) {
    bool isNeutral = from.side == Side::None || to.side == Side::None;
    RelationState state = isNeutral              ? RelationState::Neutral
                          : from.side == to.side ? RelationState::Allied
                                                 : RelationState::Hostile;
    table->Set(from.relationPlace, to.relationPlace, {.otherSlot = to.slotIndex, .state = state});
    return *FindRelation(from, to);
}

void CharacterRelations::SetRelationState(Relation& relation, RelationState state) const {
    relation.state = state;
    relation.stateTime = Level().levelTime;
}

bool IsCompanion(const Character& character) {
    return Player() && Relations().HasFlag(character, *Player(), RelationFlag::FollowsPlayer);
}

int32_t CountCompanions() {
    int32_t count = 0;
    Relations().ForEachParticipant([&](const Character& character) { count += IsCompanion(character); });
    return count;
}

// Without a record, and without the places to make one, nothing happens.
void JoinPlayer(const Character& character) {
    Relation* bond = Relations().FindRelation(character, *Player());
    if (!bond && Relations().HasPlaces(character, *Player())) bond = &Relations().CreateRecord(character, *Player());
    if (bond) bond->flags |= RelationFlag::FollowsPlayer | RelationFlag::PriceQuoted | RelationFlag::HireOffered;
}

void LeavePlayer(Character& companion) {
    // Only the following ends; PriceQuoted and HireOffered stay set.
    if (IsCompanion(companion)) Relations().FindRelation(companion, *Player())->flags &= ~RelationFlag::FollowsPlayer;
    companion.leader = nullptr;
}

// Someone without a side who can fight still counts as harmless, as long as he isn't bold and
// painUntil is 0.
bool IsHarmless(const Character& entity) {
    if (entity.side != Side::None) return false;
    return !entity.CanFight() || (!entity.IsBold() && entity.vitals.painUntil == 0);
}

static bool Hunts(const Character& hunter, const Character& player, float reach = 1000) {
    // A close attacker who takes cover isn't counted as hunting.
    const bool hides = hunter.attack.isClose && hunter.hunt.takesCover;
    return hunter.enemy == &player && hunter.IsAlive() && !IsHarmless(hunter) && !hides &&
           Distance(hunter.position, player.position) < reach;
}

bool IsHunted(const Character& player, float reach) {
    return Relations().HasParticipant([&](const Character& hunter) { return Hunts(hunter, player, reach); });
}

// One and the same character has to be hunting and have been heard shooting.
bool IsUnderFire(const Character& player) {
    constexpr float justNow = 3;
    return Relations().HasParticipant(
        [&](const Character& hunter) { return Hunts(hunter, player) && WasHeardShooting(hunter, justNow); });
}

static bool IsRecentHunt(float time, float seconds) {
    // The limit itself still counts: at level time 100, a hunt at 90 is recent for 10 seconds.
    return Level().levelTime - time <= seconds;
}

// A side that has no entry gives false.
bool WasHuntedBy(int32_t side, float seconds) {
    const auto& hunts = Relations().GetTable()->huntsForPlayer;
    const auto hunt = hunts.find(side);
    return hunt != hunts.end() && IsRecentHunt(hunt->second, seconds);
}

bool WasHuntedByOthersThan(int32_t side, float seconds) {
    return std::ranges::any_of(Relations().GetTable()->huntsForPlayer, [&](const auto& hunt) {
        return hunt.first != side && IsRecentHunt(hunt.second, seconds);
    });
}
