#include "combat/items/ItemTable.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "foundation/GameMath.h"
#include "player/PlayerEntity.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fmt/format.h>
#include <string>
#include <string_view>

// How fair the fights of the shipped levels are: fight_table [SKILL] [RUNS], from the project's folder. In each a
// scripted player, who takes no cover, goes to a place and fights whoever attacks him.

namespace {

struct Fight {
    const char* map;
    const char* weapon;
    const char* rounds;
    Vector3 goal;
};

constexpr Fight Fights[] = {
    {"amber_3", "pistol", "bullets", {-190, -190, 280}}, {"birch_3", "shotgun", "shells", {1800, 0, 30}},
    {"copper_2", "shotgun", "shells", {1700, -197, 24}}, {"dune_1", "shotgun", "shells", {900, 0, 30}},
    {"dune_4", "rifle", "cartridges", {640, 376, 200}},  {"ember_0", "rifle", "cartridges", {1184, 1460, -160}},
    {"ember_3", "rifle", "cartridges", {560, -80, 30}},  {"fjord_5", "rifle", "cartridges", {-190, 190, 400}},
    {"granite_1", "rifle", "cartridges", {1000, 0, 30}},
};

struct Outcome {
    bool lives = false;
    float health = 0, seconds = 0;
};

Outcome Run(const Fight& fight, int32_t skill, uint32_t seed) {
    constexpr float patience = 60;
    constexpr int32_t plenty = 60;
    ShippedGame game(fight.map);
    if (!game.WaitFor(fight.map)) return {};
    Random() = GameMath(seed);
    Game().SetSkill(skill);
    ScriptedPlayer player(game, seed);
    PlayerEntity& body = ScriptedPlayer::Body();
    ItemTable::FindByPickupName(fight.weapon)->Pickup(body, false, 1);
    ItemTable::FindByPickupName(fight.rounds)->Pickup(body, false, plenty);
    player.Order(fmt::format("wield {}", fight.weapon));
    player.SitThroughFilms(patience, true);
    body.health = body.maxHealth = 100;
    const float start = Level().levelTime;
    player.GoTo(fight.goal, patience);
    player.FightOn(patience);
    return {body.health >= 1, std::max(body.health, 0.0f), Level().levelTime - start};
}

} // namespace

int main(int count, char** arguments) {
    constexpr int32_t usualSkill = 2;
    const int32_t skill = count > 1 ? std::atoi(arguments[1]) : usualSkill;
    const int runs = count > 2 ? std::atoi(arguments[2]) : 8;
    for (const Fight& fight : Fights) {
        int lives = 0;
        float health = 0, seconds = 0;
        for (int run = 1; run <= runs; ++run) {
            const Outcome outcome = Run(fight, skill, static_cast<uint32_t>(run));
            lives += outcome.lives;
            health += outcome.health;
            seconds += outcome.seconds;
        }
        fmt::print("{:10} {:8} {} of {} live, {:3.0f} health left, {:3.0f} s\n", fight.map, fight.weapon, lives, runs,
                   health / static_cast<float>(runs), seconds / static_cast<float>(runs));
        std::fflush(stdout);
    }
}
