#pragma once

#include "engine/Routine.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class Character;
namespace News {
struct Hurt;
}

// What somebody has done to the player with one hit.
struct Wound {
    std::string map;
    float time = 0, health = 0;
    int32_t slot = 0; // of who has dealt it
    std::string who;
    Vector3 from, place;

    // Now, and without its health.
    static Wound By(const Character& attacker);
};

// `guard with shotgun (late_watch), slot 80, from (664 283 8) to (669 274 -8), 77 away`
std::string Describe(const Wound& wound);
std::string Describe(Vector3 place);

// Lets the player of the running game go without armour, counts what people and beasts do to him, and heals it at once:
// so each fight costs what it costs. What he walks into is his own affair, for he is clumsier than people are.
class WoundCounter {
public:
    void Start();
    // Since the last time, without those that a load has taken back.
    std::vector<Wound> TakeWounds();

private:
    engine::Routine Watch();
    void Note(const News::Hurt& hurt);
    void Heal();

    std::vector<Wound> wounds;
    std::optional<float> healthBefore; // the last wound, until that is healed
    float lent = 0;                    // to him, so that he lives through it
};
