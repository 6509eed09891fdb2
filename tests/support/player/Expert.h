#pragma once

#include "support/player/Foes.h"
#include "support/player/Stands.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

class Character;
class PlayersHands;

// How the scripted player fights with a gun on the harder skills, where a second in the open costs half a life. Like
// somebody who has died there before he knows where his foes are. He lets them come, fires from the edge of a corner or
// over a crate, loads out of their sight, and spends no round that won't hit.
class Expert {
public:
    explicit Expert(PlayersHands& hands) : hands(hands) {}

    // One frame of it. False when there is nobody to fight or to wait for. `victim` is a foe whatever he does.
    bool Fight(const Entity* victim);
    // For any of the guns that he fights with.
    static bool HasRounds();
    // After a load, or a fight.
    void Forget();

private:
    void LookAround(const Entity* victim);
    void ChooseTarget();
    bool IsInVain();
    void TendGun(bool hasMark);
    Resolve MakeUpMind();
    void Aim(std::optional<Vector3> mark);
    void Move() const;

    PlayersHands& hands;
    int frame = 0;

    std::vector<Foe> foes;
    std::map<int32_t, Vector3> lastPlaces; // by slot, of all who have been after him
    const Character* target = nullptr;
    float targetsHealth = 0;
    Stand stand;
    float danger = 0;                                                  // where he is
    int fightsUntil = 0, boldUntil = 0, restsUntil = 0, firesFrom = 0; // frames
    int lastShot = 0, lastHit = 0;
    Vector2 tremor;
};
