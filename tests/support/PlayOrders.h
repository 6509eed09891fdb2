#pragma once

#include "support/player/ScriptedPlayer.h"
#include "support/PlayNews.h"
#include "support/ShippedGame.h"

#include <cstdint>
#include <functional>
#include <sstream>
#include <string>
#include <string_view>

// What the orders of written plays mean; tests/walks/README.md lists them. They throw std::runtime_error when the
// player fails, and std::invalid_argument when the play itself is wrong, which no second try mends.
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

    // Each knows some of the orders, and answers false when it is another one.
    bool Go(std::string_view order, Words& words);
    bool Meet(std::string_view order, Words& words);
    bool Behave(std::string_view order);
    bool Acquire(std::string_view order, Words& words);
    bool UseMenu(std::string_view order, Words& words);
    bool Check(std::string_view order, Words& words) const;
    bool Try(std::string_view order, Words& words);

    // As the menu begins a game: in the first save slot, where nobody has died yet.
    void BeginAnew(int skill);
    void Defend();
    // Whom he has provoked kills him, and he goes on from his last save.
    void Fall();
    void OpenDisplay();
    // Of a film, as long as it runs.
    void TakePictures(const std::string& name);
    // The eye is on a pole of its own: whoever looks on doesn't move the player.
    void TakePicture(Vector3 eye, Vector2 angles, const std::string& name);

    ShippedGame game;
    PlayNews news{game.log};
    ScriptedPlayer player;
    bool hasDisplay = false;
};
