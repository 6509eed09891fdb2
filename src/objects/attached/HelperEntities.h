#pragma once

#include "entities/Entity.h"

// Entities without body or picture that services make to carry one piece of work.

// Looks for a goal for its character once that has none.
class EntityKind240 : public Entity {
public:
    EntityKind240() { kindId = 240; }

    void Start(Entity& character, float delay);
    void Think();
};

// Character 54 has something to say about the death of character 53.
class EntityKind241 : public Entity {
public:
    EntityKind241();
    void Think();
};

// Sends its character to the points of its chase label, after the character's delay.
class EntityKind242 : public Entity {
public:
    EntityKind242() { kindId = 242; }

    void Start(Entity& character);
    void Think();
};

// Turns a member of a group against the group's enemy a little later than the others.
class EntityKind243 : public Entity {
public:
    EntityKind243();

    void Start(Entity& member, Entity& groupEnemy, float delay);
    void Think();
};

// Turns a character against whom it has noticed, when it has got over the surprise.
class EntityKind244 : public Entity {
public:
    EntityKind244() { kindId = 244; }

    void Start(Entity& character, Entity& noticed);
    void Think();
};

// A point that a character walks to, out of the way of a mover. It goes after three seconds.
class EntityKind245 : public Entity {
public:
    EntityKind245() { kindId = 245; }

    void Start(Entity* owner, Vector3 point);
    void Think() { Release(); }
    // Frees it; whoever was on the way to it forgets it.
    void Release();
};

// A point from which a character may see its enemy again.
class EntityKind248 : public Entity {
public:
    EntityKind248();
    void Start(Vector3 point) { position = point; }
};

// Where a companion was told to wait.
class EntityKind249 : public Entity {
public:
    EntityKind249() { kindId = 249; }
    void Start(Vector3 point) { position = point; }
};
