#pragma once

#include "entities/Character.h"
#include "foundation/Service.h"
#include "world/RelationTable.h"

#include <cstdint>

// What the characters of the current level think of each other and of the player. Whom it hands out may change it:
// participants are walked by number, and counts are read anew.
class CharacterRelations {
public:
    void SetTable(RelationTable* newTable) { table = newTable; }
    RelationTable* GetTable() const { return table; }
    void Clear();

    // False when the level has no place for another character. The first place is the player's.
    bool Register(Character& entity);
    // It has no place any more.
    void RemoveParticipant(Character& entity);
    // When a character dies or leaves, and still has its place: nobody but the player remembers it.
    void ForgetEntity(Character& entity);
    // It meets all whom it is angry with as if for the first time.
    void ForgetEnemies(const Character& entity);

    // What `from` thinks of `to`; none when they never met.
    Relation* FindRelation(const Character& from, const Character& to) const {
        return table ? table->Cell(from.relationPlace, to.relationPlace) : nullptr;
    }
    // Whether that has one of these RelationFlags.
    bool HasFlag(const Character& from, const Character& to, int32_t flags) const {
        const Relation* relation = FindRelation(from, to);
        return relation && (relation->flags & flags);
    }
    // They think of each other as their sides do.
    Relation& CreateRecord(const Character& from, const Character& to);
    void SetRelationState(Relation& relation, RelationState state) const;
    // Every character but the player.
    template <class Visit> void ForEachParticipant(const Visit& visit) const {
        for (int32_t i = 1; table && i < table->participantCount; ++i)
            if (Character* character = table->participants[i]) visit(*character);
    }
    template <class Matches> bool HasParticipant(const Matches& matches) const {
        for (int32_t i = 1; table && i < table->participantCount; ++i) {
            const Character* character = table->participants[i];
            if (character && matches(*character)) return true;
        }
        return false;
    }
    // All whom the character regards like that.
    template <class Visit> void ForEachRelation(const Character& from, RelationState state, const Visit& visit) const {
        for (int32_t i = 0; table && i < table->participantCount; ++i)
            if (Relation* relation = table->Cell(from.relationPlace, i); relation && relation->state == state)
                visit(*relation);
    }
    bool HasPlaces(const Character& a, const Character& b) const;

private:
    RelationTable* table = nullptr;
};

inline CharacterRelations& Relations() {
    return The<CharacterRelations>();
}

// Whoever goes along with the player takes orders, and counts among those who may.
bool IsCompanion(const Character& character);
int32_t CountCompanions();
void JoinPlayer(const Character& character);
void LeavePlayer(Character& companion);

// People of no side who aren't bold do nothing until they are hurt, whatever they feel, and bystanders not even then.
bool IsHarmless(const Character& entity);
// Somebody fights the player from no farther than that.
bool IsHunted(const Character& player, float reach = 1000);
// And has just fired.
bool IsUnderFire(const Character& player);
// Somebody of the side was near the player to fight him, within so many seconds.
bool WasHuntedBy(int32_t side, float seconds);
bool WasHuntedByOthersThan(int32_t side, float seconds);
