#pragma once

#include "entities/Chapter.h"
#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>

enum class RelationState : int32_t { Allied = 0, Neutral = 1, Hostile = 2 };

namespace RelationFlag {
inline constexpr int32_t MadeHostile = 0x4; // by something that happened, not by their sides alone
inline constexpr int32_t Confronted = 0x8;
inline constexpr int32_t FirstMark = 0x10, SecondMark = 0x20; // each talk of the story has its own use for them
inline constexpr int32_t GivenUp = 0x80;                      // he got away
inline constexpr int32_t Warned = 0x100;
inline constexpr int32_t PriceQuoted = 0x200;
inline constexpr int32_t HireOffered = 0x400;
inline constexpr int32_t FollowsPlayer = 0x800;
inline constexpr int32_t Silent = 0x1000; // the two don't talk
inline constexpr int32_t Chasing = 0x2000;
inline constexpr int32_t SawCrime = 0x4000; // the other has hurt people who did him no harm
inline constexpr int32_t HeardOfCrime = 0x8000;
inline constexpr int32_t OnlyForWeapon = 0x10000; // made hostile by the weapon in the player's hand, and nothing else
inline constexpr int32_t SentAway = 0x20000;      // has been told to go
inline constexpr int32_t Greeted = 0x40000, GreetedTwice = 0x80000; // since he came
} // namespace RelationFlag

// What one character thinks of another.
struct Relation {
    static constexpr int32_t Nobody = -1;

    int32_t otherSlot = Nobody;
    Vector3 position = {}; // where the other was last noticed
    int32_t flags = 0;     // RelationFlag
    RelationState state = RelationState::Allied;
    float stateTime = -1; // when it was last noticed, or the state changed
    float distance = 0;
    float graceUntil = 0; // end of the grace after a warning; 0: never warned
    float ignoredUntil = 0;
    uint8_t talkStep = 0; // how far the two have got with each other; each talk of the story counts its own steps
    int16_t otherNode = 0;
    Question question = Question::None; // that waits for the player's next words

    void Notice(Vector3 place, float time) {
        position = place;
        stateTime = time;
    }
};

// The relations of one level: a cell for each pair of characters, and who has which row. A cell is about what the
// character of its row thinks; the other way round it may be something else.
class RelationTable {
public:
    static constexpr int32_t Size = 64;

    // None while the pair hasn't met. The record stays at its place as long as the table.
    Relation* Cell(int32_t from, int32_t to) {
        bool exists = IsPlace(from) && IsPlace(to) && At(from, to).otherSlot != Relation::Nobody;
        return exists ? &At(from, to) : nullptr;
    }
    const Relation* Cell(int32_t from, int32_t to) const { return const_cast<RelationTable*>(this)->Cell(from, to); }
    void Set(int32_t from, int32_t to, const Relation& relation) { At(from, to) = relation; }
    void Erase(int32_t from, int32_t to) { At(from, to) = {}; }
    // All that the character of this place thinks, and all that others think of it.
    void ErasePlace(int32_t place);

    static bool IsPlace(int32_t place) { return place >= 0 && place < Size; }

    std::array<CharacterRef, Size> participants; // the player has the first place
    int32_t participantCount = 0;                // one above the highest place given so far
    std::map<int32_t, float> huntsForPlayer;     // when somebody of a side was last near him to fight him

private:
    Relation& At(int32_t from, int32_t to) { return cells[from * Size + to]; }

    std::array<Relation, static_cast<size_t>(Size* Size)> cells;
};
