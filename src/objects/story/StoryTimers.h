#pragma once

#include "objects/triggers/FloorPoint.h"

// What the story and the player's words bring about a little later. Saves leave all but the first out.

// Hears the player fire at the wrong side of a boundary (kind 159) while 87 or 88 is there.
class StoryWatcher160 : public FloorPoint {
public:
    StoryWatcher160(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Think();

    void ListSaved(SavedFields& saved) override;
};

// Keeps the sign for a new step of the story on the HUD for half a minute.
class EntityKind251 : public Entity {
public:
    EntityKind251();
    void Think();
};

// Character 23 gets up and goes to its goal.
class RuntimeEntity274 : public Entity {
public:
    RuntimeEntity274();
    void Think();
};

// Its owner gets a goal.
class RuntimeEntity275 : public Entity {
public:
    RuntimeEntity275();
    void Think();
};

// A scene made of five models, which plays once at its place in amber.
class RuntimeEntity276 : public Entity {
public:
    RuntimeEntity276();
    void Think();
};

// Lets the player calm down.
class RuntimeEntity287 : public Entity {
public:
    RuntimeEntity287();
    void Think();
};
