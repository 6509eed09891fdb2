#pragma once

#include "support/player/ScriptedPlayer.h"
#include "support/PlayNews.h"
#include "support/ShippedGame.h"

#include <cstdint>
#include <functional>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

// The words of written plays: each has a method here. They throw std::runtime_error when the player fails, and
// std::invalid_argument when the play itself is wrong, which no second try mends.
class PlayOrders {
public:
    PlayOrders(const std::string& map, uint32_t seed);

    void Do(const std::string& line);
    // After a fight and in a new map: takes what lies about, comes back, and loads. False when he finds no way back.
    bool TakeCare(bool hasArrived);
    static bool IsWorthSaving();
    // Whether that order leads him back onto his way when he has fallen off it.
    static bool LeadsBack(const std::string& line);
    void AfterFights(std::function<void()> act);
    bool SaveAs(const std::string& name) { return player.Save(name); }
    bool StartOver(const std::string& save);
    // Unless he is dead or no master of himself.
    void SaveAndLoad();
    bool isCareful = false;

    PlayNews& News() { return news; }

private:
    using Words = std::istringstream;
    // What comes before an order: he goes back to where he stood before he took cover, and before that he gets rid of
    // whoever shoots at him.
    enum class Needs { Nothing, Place, Peace };
    struct Order {
        std::string_view word;
        void (PlayOrders::*run)(Words&);
        Needs needs = Needs::Nothing;
    };
    static const Order Orders[];

    // As the menu begins a game: in the first save slot, where nobody has died yet.
    void BeginAnew(Words& words);
    void Defend();
    void Go(Words& words);
    void Walk(Words& words);
    void Leap(Words& words);
    void Swim(Words& words);
    void Crawl(Words& words);
    void Travel(Words& words);
    void Use(Words& words);
    void Strike(Words& words);
    void Talk(Words& words);
    void Fight(Words&);
    void Attack(Words& words);
    void Watch(Words& words);
    void Skip(Words&);
    void Wait(Words& words);
    void Look(Words& words);
    void Shoot(Words& words);
    void Say(Words& words);
    void Save(Words&);
    void Load(Words&);
    void Completed(Words& words);
    void Achieved(Words& words);
    void BeCareful(Words&);
    // Whom he has provoked kills him, and he goes on from his last save.
    void Fall(Words&);
    void Peaceful(Words&);
    void Ready(Words&);
    void BeQuiet(Words&);
    void BeAverageShot(Words&);
    // Puts his weapon away, whatever he holds.
    void Disarm(Words&);
    void Invulnerable(Words&);
    // From now on nobody else is in this map.
    void BeAlone(Words&);
    void PutAt(Words& words);
    void Fire(Words& words);
    void Give(Words& words);
    void Buy(Words& words);
    void LeaveShop(Words&);
    void TakeThing(Words& words);
    void Gather(Words&);
    void Carries(Words& words);
    void Tasks(Words& words);
    // For whoever writes a play.
    void Tell(Words&);
    void TellPeople(Words& words);
    void OpenDisplay();
    // The eye is on a pole of its own: whoever looks on doesn't move the player.
    void Picture(Words& words);

    ShippedGame game;
    PlayNews news{game.log};
    ScriptedPlayer player;
    bool hasDisplay = false;
};
