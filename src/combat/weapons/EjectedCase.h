#pragma once

#include "entities/Entity.h"

// The small pieces that fly out of the player's weapons. They bounce, fade and are gone after 4 s.
class EjectedCase : public Entity {
public:
    explicit EjectedCase(int32_t kind);
    void Launch(const PlayerCharacter& player);
    void Think();

private:
    int32_t thinksLeft = 40;
};
