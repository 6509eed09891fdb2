#pragma once

class Entity;

// How characters take notice of the player, of shots and of attacks.
class MonsterReactions {
public:
    // Once a step, before any entity runs.
    void TickAwareness();
    // Whoever sees the shooter, or the shell itself, may take cover.
    void NotifyIncomingProjectile(Entity& source);
    void StartChase(Entity& character, Entity& enemy);
    // Uses the points that a dead character was sent to.
    void FireLinkedPoints(Entity& character);
};
