#include "characters/decisions/PlayerWeapon.h"
#include "combat/damage/DamageTypes.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/RunFolder.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fmt/format.h>
#include <vector>

// How fair the fights of the shipped levels are: fight_table [SKILL] [RUNS] [MAP...], from the project's folder. In
// each a scripted player, who takes no cover, seeks out one guard after the other and walks about in the level. Between
// fights he puts his weapon away, and fetches the first aid that lies there when he needs it.

namespace {

struct Fight {
    const char* map;
    const char* weapon;
    const char* rounds;
};

constexpr Fight Fights[] = {
    {"amber_0", "pipe", "bandage"},       {"amber_1", "pistol", "bullets"},     {"amber_2", "pistol", "bullets"},
    {"amber_3", "pistol", "bullets"},     {"amber_7", "pistol", "bullets"},     {"amber_8", "shotgun", "shells"},
    {"birch_0", "shotgun", "shells"},     {"birch_1", "shotgun", "shells"},     {"birch_2", "shotgun", "shells"},
    {"birch_3", "shotgun", "shells"},     {"copper_0", "shotgun", "shells"},    {"copper_1", "shotgun", "shells"},
    {"copper_2", "shotgun", "shells"},    {"copper_3", "rifle", "cartridges"},  {"dune_0", "rifle", "cartridges"},
    {"dune_1", "rifle", "cartridges"},    {"dune_2", "rifle", "cartridges"},    {"dune_3", "rifle", "cartridges"},
    {"dune_4", "rifle", "cartridges"},    {"dune_6", "rifle", "cartridges"},    {"ember_0", "rifle", "cartridges"},
    {"ember_1", "rifle", "cartridges"},   {"ember_2", "rifle", "cartridges"},   {"ember_3", "rifle", "cartridges"},
    {"ember_4", "rifle", "cartridges"},   {"fjord_0", "rifle", "cartridges"},   {"fjord_1", "rifle", "cartridges"},
    {"fjord_2", "rifle", "cartridges"},   {"fjord_3", "rifle", "cartridges"},   {"fjord_4", "rifle", "cartridges"},
    {"fjord_5", "rifle", "cartridges"},   {"granite_0", "rifle", "cartridges"}, {"granite_1", "rifle", "cartridges"},
    {"granite_2", "rifle", "cartridges"},
};

struct Outcome {
    bool lives = false;
    float health = 0, seconds = 0;
    int felled = 0;
};

template <class Fits> std::vector<EntityRef> FindNearestFirst(Fits fits) {
    std::vector<EntityRef> found;
    for (Entity* entity : ActiveEntities())
        if (fits(*entity)) found.emplace_back(entity);
    const Vector3 here = ScriptedPlayer::Body().position;
    std::ranges::sort(found, {}, [&](const EntityRef& entity) { return Distance(entity->position, here); });
    return found;
}

bool IsGuard(const Entity& entity) {
    return entity.IsActor() && entity.side > Side::Player && entity.IsAlive() &&
           !(entity.worldFlags & WorldFlag::Hidden);
}

bool IsFirstAid(const Entity& entity) {
    return entity.item && entity.item->behaviour == ItemBehaviour::Health;
}

// He is clumsier than people are: what he walks into doesn't count.
bool HadAnAccident(const Character& body) {
    const auto cause = static_cast<DamageCause>(body.deathCause);
    return (cause >= DamageCause::Drowning && cause <= DamageCause::Falling) || cause == DamageCause::Hazard;
}

class Walker {
public:
    Walker(ScriptedPlayer& player, std::string map) : player(player), map(std::move(map)) {}

    int felled = 0;

    void SeekGuards() {
        constexpr float distance = 300;
        const auto guards = FindNearestFirst(IsGuard);
        for (const EntityRef& guard : guards) {
            if (!GoesOn()) break;
            if (!IsThere(guard)) continue;
            player.GoTo(guard->position, Patience, distance);
            if (GoesOn() && !IsArmedPlayer(ScriptedPlayer::Body())) player.Order(CommandWord::Holster); // to draw it
            player.LookAt(guard->position);
            player.Shoot(0.2f);
            Rest();
        }
        felled += static_cast<int>(guards.size() - std::ranges::count_if(guards, IsThere));
    }
    // To the place that is farthest from all he has seen. More guards come on the way.
    void GoOn() {
        constexpr float wayOut = 300;
        seen.push_back(ScriptedPlayer::Body().position);
        const auto exits = FindNearestFirst([](const Entity& entity) { return entity.kindId == Kinds::MapExit; });
        Vector3 next = seen.back();
        float farthest = 0;
        for (const NavNode& node : Navigation().GetNodes()->nodes) {
            const auto isNear = [&](const EntityRef& exit) { return Distance(exit->position, node.position) < wayOut; };
            if (std::ranges::any_of(exits, isNear)) continue;
            float distance = Distance(node.position, seen[0]);
            for (const Vector3& place : seen)
                distance = std::min(distance, Distance(node.position, place));
            if (distance <= farthest) continue;
            farthest = distance;
            next = node.position;
        }
        seen.push_back(next);
        if (!GoesOn()) return;
        player.GoTo(next, Patience);
        Rest();
    }

private:
    static constexpr float Patience = 20;

    static bool IsThere(const EntityRef& guard) { return guard->isActive && guard->IsAlive(); }

    bool GoesOn() const {
        return ScriptedPlayer::IsPlaying() && ScriptedPlayer::Body().IsAlive() && Level().mapName == map;
    }
    // Fights to the end, sees to his wounds and puts the weapon away.
    void Rest() {
        player.SitThroughFilms(Patience, true);
        player.FightOn(Patience);
        constexpr float wounded = 60, atHand = 700, touching = 8;
        for (const EntityRef& aid : FindNearestFirst(IsFirstAid)) {
            const PlayerEntity& body = ScriptedPlayer::Body();
            if (!GoesOn() || body.health > wounded || Distance(aid->position, body.position) > atHand) break;
            player.GoTo(aid->position, Patience, touching);
        }
        if (GoesOn() && IsArmedPlayer(ScriptedPlayer::Body())) player.Order(CommandWord::Holster);
    }

    ScriptedPlayer& player;
    const std::string map;
    std::vector<Vector3> seen;
};

Outcome Run(const Fight& fight, int32_t skill, uint32_t seed) {
    constexpr float patience = 20;
    constexpr int32_t plenty = 90;
    ShippedGame game(fight.map);
    if (!game.WaitFor(fight.map)) return {};
    Random() = GameMath(seed);
    Game().SetSkill(skill);
    ScriptedPlayer player(game, seed);
    PlayerEntity& body = ScriptedPlayer::Body();
    ItemTable::Find(fight.weapon)->GiveTo(body, 1);
    ItemTable::Find(fight.rounds)->GiveTo(body, plenty);
    player.Order(fmt::format("wield {}", fight.weapon));
    player.Wait(1);
    player.SitThroughFilms(patience, true);
    body.health = body.maxHealth = 100;
    player.Order(CommandWord::Holster);
    Outcome outcome;
    const float start = Level().levelTime;
    Walker walker(player, fight.map);
    constexpr int places = 8;
    for (int place = 0; place < places; ++place) {
        walker.SeekGuards();
        walker.GoOn();
    }
    outcome.lives = body.IsAlive() || HadAnAccident(body);
    outcome.health = std::max(body.health, 0.0f);
    outcome.seconds = Level().levelTime - start;
    outcome.felled = walker.felled;
    return outcome;
}

} // namespace

int main(int count, char** arguments) {
    const RunFolder folder;
    constexpr int32_t usualSkill = 2;
    const int32_t skill = count > 1 ? std::atoi(arguments[1]) : usualSkill;
    const int runs = count > 2 ? std::atoi(arguments[2]) : 8;
    for (const Fight& fight : Fights) {
        if (count > 3 && std::find(arguments + 3, arguments + count, std::string_view(fight.map)) == arguments + count)
            continue;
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
