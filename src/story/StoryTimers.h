#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/FloorPoint.h"

// What the story and the player's words bring about a little later. Saves leave all but the first two out.

// Hears the player fire at the wrong side of a boundary while a prisoner is there, and rouses those whom its `target`
// names.
class ShotWatcher : public FloorPoint {
public:
    static constexpr int32_t Kind = Kinds::ShotWatcher;

    ShotWatcher(const MapKeys& keys);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    static void Rouse(Character& guard, Character& player);
};

// Stoker Hagen has something to say about the death of his foreman.
class LastWords : public Entity {
public:
    static constexpr int32_t Kind = 241;

    LastWords();
    void Think();
};

// Keeps the sign for a new step of the story on the HUD for half a minute.
class JournalSign : public Entity {
public:
    static constexpr int32_t Kind = 251;

    JournalSign();
    void Think();

private:
    int32_t thinksLeft = 315;
};

// Pilot Ansel gets up and goes to its goal.
class PilotRise : public Entity {
public:
    static constexpr int32_t Kind = 274;

    PilotRise();
    void Think();
};

// Its owner gets a goal.
class DelayedGoal : public Entity {
public:
    static constexpr int32_t Kind = 275;

    DelayedGoal();
    void Think();
};

// Whoever has threatened people calms down.
class CalmingTimer : public Entity {
public:
    static constexpr int32_t Kind = Kinds::CalmingTimer;

    CalmingTimer();
    void Think();
};
