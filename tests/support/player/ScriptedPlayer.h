#pragma once

#include "support/player/PlayersFights.h"
#include "support/player/PlayersHands.h"
#include "support/player/PlayersSupplies.h"
#include "support/player/PlayersWays.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

class Character;
class ShippedGame;

// Somebody who plays the shipped game by the keys that people use.
class ScriptedPlayer {
public:
    explicit ScriptedPlayer(ShippedGame& game, uint32_t seed = 1) : hands(game, seed) {}

    PlayersHands hands;
    PlayersFights fights{hands};
    PlayersWays ways{hands, fights};
    PlayersSupplies supplies{hands, ways};

    // False when the game doesn't let him.
    bool Save(const std::string& name);
    // Goes on from that save, dead or alive. False when it can't be loaded.
    bool StartOver(const std::string& save);
    // Sees films to their end, or skips them.
    bool SitThroughFilms(float seconds, bool skips);
    // To where he stood before he took cover.
    void ComeBack();
    // Seeks out somebody of that name, and fights him whether he wants it or not.
    bool Attack(std::string_view name, float seconds);
    // Goes to somebody of that name and says one of the command words for talking to him.
    bool Talk(std::string_view name, std::string_view word);
    // Walks up to the place and strikes it for two seconds, with the weapon in his hand or with a pipe where that is
    // enough.
    void Strike(Vector3 place);
    // The nearest thing of that item, if need be from somebody who bears it.
    bool Take(int32_t item);

private:
    bool Attack(Character& somebody, float seconds);

    std::map<std::string, std::optional<Vector3>> posts; // that he had left for cover, by save
};
