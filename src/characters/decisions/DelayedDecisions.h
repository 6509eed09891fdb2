#pragma once

#include "entities/Entity.h"

// What characters decide only after a while. Each waits as an entity of its own, without body or picture, since a save
// has to keep it.

// Looks for a goal for its character once that has none.
class GoalSearch : public Entity {
public:
    static constexpr int32_t Kind = 240;

    GoalSearch() { kindId = Kind; }

    void Start(Character& character, float delay);
    void Think();
};

// Sends its character to its combat point, after the character's delay.
class PointErrand : public Entity {
public:
    static constexpr int32_t Kind = 242;

    PointErrand() { kindId = Kind; }

    void Start(Character& character);
    void Think();
};

// Turns a member of a group against the group's enemy a little later than the others.
class QuarrelJoiner : public Entity {
public:
    static constexpr int32_t Kind = 243;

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
    static constexpr int32_t Kind = 244;

    Surprise();

    void Start(Character& character, Character& other);
    void Think();

    void ListSaved(SavedFields& saved) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

private:
    EntityRef noticed;
    float endTime = 0;
};
