#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <utility>

class Entity;
class PlayersHands;
class PlayersWays;
struct ItemDef;

// What the scripted player picks up and buys.
class PlayersSupplies {
public:
    PlayersSupplies(PlayersHands& hands, PlayersWays& ways) : hands(hands), ways(ways) {}

    static Entity* Find(const ItemDef& item);
    // False when it still lies there at the end.
    bool Take(Entity& thing, float seconds);
    // Takes what lies in sight on this floor, but leaves first aid for when he needs it.
    void Gather();
    // Goes back for that when he is hurt.
    void HealUp();
    // Fetches the guns of the dead when he is short of rounds, from round the corner too.
    void Loot();
    // After a load he may get at what was out of reach.
    void TryAgain() { outOfReach.clear(); }

    // At a trader's: the offer at that place of a category, both counted from 1; and out again.
    void Buy(int category, int place);
    // What the harder skills ask for: the long barrel, and rounds.
    void StockUp();
    bool LeaveShop();

private:
    bool LeavesForLater(const Entity& thing);

    PlayersHands& hands;
    PlayersWays& ways;
    std::set<std::pair<std::string, int32_t>> firstAid, outOfReach; // by map and slot, what he has left
};
