/*
 * Takes a snapshot of the running game as plain values: the level's name and time, the number of
 * active entities, and the player's place, health and belongings as text. The player and the level
 * are read only after the check that a game is on; otherwise the struct's defaults come back as
 * they are.
 */
#include "app/RunFigures.h"

#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <fmt/format.h>

static std::string ListCarried(const PlayerRecord& record) {
    std::string list;
    for (const ItemDef& item : ItemTable::items) {
        const int32_t amount = record.carried.inventory[item.index];
        if (amount == 0) continue;
        if (!list.empty()) list += ", ";
        // One of a kind goes without its number, so a single pistol holding 8 and 30 bullets read
        // "pistol with 8, 30 bullets".
        if (amount > 1) list += fmt::format("{} ", amount);
        list += item.name;
        if (item.magazineSize > 0) list += fmt::format(" with {}", record.carried.magazine[item.magazineSlot]);
    }
    return list.empty() ? "nothing" : list;
}

RunFigures GetRunFigures() {
    RunFigures figures;
    if (!IsPlaying()) return figures;
    const PlayerEntity& player = *LocalPlayer();
    figures.map = Level().mapName;
    figures.levelTime = Level().levelTime;
    figures.entities = static_cast<int>(
        std::ranges::count_if(Entities().slots, [](const Entity* entity) { return entity && entity->isActive; }));
    figures.playerPosition = player.position;
    figures.playerHealth = static_cast<int>(player.health);
    figures.carried = ListCarried(player.Record());
    return figures;
}
