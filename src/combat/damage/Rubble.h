#pragma once

#include "entities/Entity.h"

#include <string_view>

// What flies off when something breaks, is shot or fires: it bounces, and most of it fades after some seconds. Saves
// leave it out.
class Rubble : public Entity {
public:
    void Think();
    // Shot at, it vanishes at once, if it can be hurt at all.
    void Die(const Hit& hit) override;

protected:
    Rubble();

    void TakeModel(std::string_view name);
    // So many thinks, a tenth of a second each. It fades in the last of them.
    void LastFor(int32_t thinks, int32_t fading);
    // With each of them.
    virtual void Age() {}

    int32_t thinksLeft = 0;

private:
    int32_t fadingThinks = 0;
};
