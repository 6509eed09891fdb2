#pragma once

#include "characters/armed/CharacterKind.h"

#include <cstdint>
#include <span>

struct StrikeDamages {
    int32_t usual, heavy, down;
};

// What those with a pistol or a club differ in. Moves that are 0 the kind doesn't have.
struct SidearmKind {
    CharacterKind character;
    bool hasTwoGuns = false; // one for each hand
    int32_t bulletDamage;
    int32_t magazine;
    StrikeDamages damages;

    // With the gun
    int32_t draw, fire, reload, fireCrouched;
    int32_t steadyFire, lowerGun;           // stands and aims until the enemy is out of its sights
    int32_t stepRight, stepLeft, afterStep; // when the enemy aims at it while it steps to a side
    float steadyWithin;                     // so near it doesn't leave off firing
    int32_t advancing, running;
    int32_t backingFromFire, backing;
    // With the club
    std::span<const int32_t> strikes, crouchedStrikes;
    int32_t heavyStrike, strikeDown, lunge;
    // On its guard
    int32_t turn;
    int32_t ready, readyWhenCalm;
    int32_t restWhenCalm;
};

extern const SidearmKind ThugKind, BruiserKind, ScoutKind;
