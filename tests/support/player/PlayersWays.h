#pragma once

#include "foundation/Vector.h"

#include <string>

class Entity;
class PlayersFights;
class PlayersHands;
struct NavNode;

// How the scripted player gets from place to place: he knows the ways of characters, opens doors, sends for lifts, goes
// round whoever stands there, and fights whoever attacks him.
class PlayersWays {
public:
    PlayersWays(PlayersHands& hands, PlayersFights& fights) : hands(hands), fights(fights) {}

    // The nearest one in sight to which no pit and no fire lies in between, if there is any.
    static const NavNode* NodeAt(Vector3 place, bool isWalkedTo = false);
    // Whether people walk there from where he is.
    static bool HasWayTo(Vector3 place);

    // False when he dies on the way, leaves the map or doesn't get there in time.
    bool GoTo(Vector3 place, float seconds, float near = 40);
    // Straight on, without looking for a way; swims where he must. Arrives at the latest when a film or an exit takes
    // him.
    bool WalkStraight(Vector2 place, float seconds);
    // The same, and off each edge with a leap. False when he falls short.
    bool LeapTo(Vector3 place, float seconds);
    // Through water, and out of it where the place is above.
    bool SwimTo(Vector3 place, float seconds);
    // On hands and knees, straight on.
    bool CrawlTo(Vector3 place, float seconds);
    // To the exit that leads to that map (`amber_0$from_cistern`: to that start of it), and through it.
    bool TravelTo(const std::string& map, float seconds);
    // Walks up to the place, looks at it and uses what is there.
    bool Use(Vector3 place);

private:
    void SetOut(Vector3 place);
    bool IsKeptByFight();
    void Steer();
    void ChooseNext(Vector3 here);
    int FindSideRound() const;
    bool WaitsForLift();
    void SendLift(const Entity& lift);
    void HelpHimself();
    bool UseAhead(Vector3 place);

    PlayersHands& hands;
    PlayersFights& fights;

    Vector3 goal;
    const NavNode *next = nullptr, *last = nullptr, *lastNext = nullptr;
    Vector3 lastPlace;
    int idleSeconds = 0, secondsToNext = 0, detours = 0;
    bool leaps = false, skipsNode = false;
    bool isInAir = false;
    bool sendsLift = false;
};
