#include "combat/items/ItemTable.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "player/PlayerEntity.h"
#include "support/RunFolder.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fmt/format.h>
#include <vector>

// How fair the fights of the shipped levels are: fight_table [SKILL] [RUNS], from the project's folder. In each a
// scripted player, who takes no cover, seeks out one guard after the other.

namespace {

struct Fight {
    const char* map;
    const char* weapon;
    const char* rounds;
};

constexpr Fight Fights[] = {
    {"amber_3", "pistol", "bullets"},   {"amber_7", "pistol", "bullets"},   {"birch_1", "shotgun", "shells"},
    {"birch_3", "shotgun", "shells"},   {"copper_2", "shotgun", "shells"},  {"dune_1", "shotgun", "shells"},
    {"dune_4", "rifle", "cartridges"},  {"ember_0", "rifle", "cartridges"}, {"ember_3", "rifle", "cartridges"},
    {"fjord_3", "rifle", "cartridges"}, {"fjord_5", "rifle", "cartridges"}, {"granite_1", "rifle", "cartridges"},
};

struct Outcome {
    bool lives = false;
    float health = 0, seconds = 0;
    int felled = 0;
};

std::vector<EntityRef> FindGuards() {
    std::vector<EntityRef> guards;
    for (int32_t slot = 2; slot < World().GetEntityCount(); ++slot) {
        Entity* entity = World().GetEntity(slot);
        const bool isGuard = entity && entity->isActive && entity->IsActor() && entity->team > Team::Player;
        if (isGuard && entity->health >= 1 && !(entity->worldFlags & WorldFlag::Hidden)) guards.emplace_back(entity);
    }
    std::ranges::sort(
        guards, {}, [](const EntityRef& guard) { return Distance(guard->position, ScriptedPlayer::Body().position); });
    return guards;
}

Outcome Run(const Fight& fight, int32_t skill, uint32_t seed) {
    constexpr float patience = 20;
    constexpr int32_t plenty = 90;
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
    Outcome outcome;
    const float start = Level().levelTime;
    for (const EntityRef& guard : FindGuards()) {
        if (body.health < 1 || !ScriptedPlayer::IsPlaying() || Level().mapName != fight.map) break;
        if (guard->isActive && guard->health >= 1) player.GoTo(guard->position, patience);
        player.FightOn(patience);
        outcome.felled += !guard->isActive || guard->health < 1;
    }
    outcome.lives = body.health >= 1;
    outcome.health = std::max(body.health, 0.0f);
    outcome.seconds = Level().levelTime - start;
    return outcome;
}

} // namespace

int main(int count, char** arguments) {
    const RunFolder folder;
    constexpr int32_t usualSkill = 2;
    const int32_t skill = count > 1 ? std::atoi(arguments[1]) : usualSkill;
    const int runs = count > 2 ? std::atoi(arguments[2]) : 8;
    for (const Fight& fight : Fights) {
        int lives = 0;
        float health = 0, seconds = 0, felled = 0;
        for (int run = 1; run <= runs; ++run) {
            const Outcome outcome = Run(fight, skill, static_cast<uint32_t>(run));
            lives += outcome.lives;
            health += outcome.health;
            seconds += outcome.seconds;
            felled += static_cast<float>(outcome.felled);
        }
        const auto all = static_cast<float>(runs);
        fmt::print("{:10} {:8} {} of {} live, {:3.0f} health left, {:3.1f} guards felled in {:3.0f} s\n", fight.map,
                   fight.weapon, lives, runs, health / all, felled / all, seconds / all);
        std::fflush(stdout);
    }
}
