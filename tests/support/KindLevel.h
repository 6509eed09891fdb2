#pragma once

#include "support/BoxLevel.h"

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

// An entity as a map would place it. With a size it is made of a brush of that size, whose lower side lies at the
// origin.
struct PlacedKind {
    int32_t kind = 0;
    std::vector<std::pair<std::string, std::string>> keys = {};
    Vector3 size = {};
    Vector3 origin = {};
};

// The room of BoxLevel, populated from the text of its map like any level of the game.
class KindLevel : public BoxLevel {
public:
    KindLevel(std::initializer_list<PlacedKind> kinds);

    // The next one of the kind behind another.
    Entity* Find(int32_t kind, const Entity* behind = nullptr) const;
    // One more, of the first brush model if it has a size of 0.
    Entity* Spawn(const PlacedKind& placed);
    void RunSeconds(float seconds);
    // Puts all entities through a save; those from before are gone then.
    void SaveAndLoad();

private:
    static MapSource Source(std::initializer_list<PlacedKind> kinds);
};
