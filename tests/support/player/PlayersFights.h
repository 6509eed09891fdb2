#pragma once

#include "entities/EntityRef.h"
#include "support/player/Expert.h"

#include <functional>
#include <optional>

class Entity;
class PlayersHands;

// How the scripted player defends himself: he shoots at whoever attacks him, a little beside the mark and a moment
// late, and runs to and fro meanwhile. On the harder skills that costs too much: there he leaves his guns to the
// `Expert`.
class PlayersFights {
public:
    explicit PlayersFights(PlayersHands& hands) : hands(hands), expert(hands) {}

    bool defendsHimself = true;
    bool isAverageShot = false;       // farther beside the mark and later, and from cover on no skill
    bool isQuiet = false;             // keeps the knife in his hand when he is attacked
    std::function<void()> afterFight; // on the harder skills: nobody is left in sight
    CharacterRef victim;              // whom he attacks, though that one may want no fight
    std::optional<Vector3> post;      // that he has left for cover

    bool IsAttacked() const;
    // Holds the trigger.
    void Shoot(float seconds);
    // Lets time pass, and shoots at whoever attacks him from where he stands.
    void HoldOut(float seconds);
    // Stands and fights until nobody attacks him any more, or time is up; false when he dies.
    bool FightOn(float seconds);
    // One frame of it, for somebody who wants to go on. False when nobody keeps him: whom he can't beat he leaves
    // behind for a while.
    bool FightOnTheWay();
    // In another map, or after a load.
    void Forget();

private:
    Entity* FindAttacker() const;
    void DrawGun();
    // One frame of it. False when nobody attacks him.
    bool Fight();
    bool IsExpert() const;
    bool FightAsExpert();
    void EndFight();
    void AimAt(const Entity& target);

    PlayersHands& hands;
    Expert expert;
    const Entity* attacker = nullptr;
    int framesSinceSeen = 0, sidestep = 0, hurriesUntil = 0;
    bool isInGunfight = false, stands = false;
    float missedYaw = 0, missedPitch = 0;
};
