#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

class PlayOrders;

// Where the player of a written play can go on from.
class KeptSaves {
public:
    explicit KeptSaves(PlayOrders& play) : play(play) {}

    void Add(size_t nextLine);
    // On the harder skills he would rather fight again than go on so hurt, but each try makes him more modest.
    bool IsRegretted() const;
    // Loads the last one, and answers the line that comes next.
    std::optional<size_t> TryAgain();
    // The same when he has died or got nowhere. A save may be hopeless: the more often he fails at a line, the farther
    // back he begins.
    std::optional<size_t> GoBack(size_t failedLine, bool isStuck);

private:
    struct Save {
        size_t nextLine = 0;
        std::string name;
        int32_t slot = 0;
        float health = 0, armour = 0;
        int tries = 0;
    };
    PlayOrders& play;
    std::vector<Save> saves;
    std::map<size_t, int> failures; // by line
};
