#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Entities without body or picture that services make to carry one piece of work.

// Looks for a goal for its character once that has none.
class GoalSearch : public Entity {
public:
    static constexpr int32_t Kind = Kinds::GoalSearch;

    GoalSearch() { kindId = Kind; }

    void Start(Character& character, float delay);
    void Think();
};

// Sends its character to its combat point, after the character's delay.
class PointErrand : public Entity {
public:
    static constexpr int32_t Kind = Kinds::PointErrand;

    PointErrand() { kindId = Kind; }

    void Start(Character& character);
    void Think();
};

// Turns a member of a group against the group's enemy a little later than the others.
class QuarrelJoiner : public Entity {
public:
    static constexpr int32_t Kind = Kinds::QuarrelJoiner;

    QuarrelJoiner();

    void Start(Entity& newMember, Entity& enemy, float delay);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    EntityRef member, groupEnemy;
    float secondsLeft = 0;
};

// Turns a character against whom it has noticed, when it has got over the surprise.
class Surprise : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Surprise;

    Surprise();

    void Start(Character& character, Character& other);
    void Think();

    void ListSaved(SavedFields& saved) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

private:
    EntityRef noticed;
    float endTime = 0;
};

// A point that a character walks to, out of the way of a mover. It goes after three seconds.
class PlaceAside : public Entity {
public:
    static constexpr int32_t Kind = Kinds::PlaceAside;

    PlaceAside();

    void Start(Entity* owner, Vector3 point);
    void Think() { Release(); }
    // Frees it; whoever was on the way to it forgets it.
    void Release();
};

// A point from which a character may see its enemy again.
class Outlook : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Outlook;

    Outlook();
    void Start(Vector3 point) { position = point; }
};

// Where a companion was told to wait.
class WaitMarker : public Entity {
public:
    static constexpr int32_t Kind = Kinds::WaitMarker;

    WaitMarker() { kindId = Kind; }
    void Start(Vector3 point) { position = point; }
};
