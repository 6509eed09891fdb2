#pragma once

// How characters take notice of the player, of shots and of attacks.
class MonsterReactions {
public:
    // Once a step, before any entity runs.
    void TickAwareness();
};
