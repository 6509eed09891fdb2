/*
 * Takes a new save's contents from the running game and the player, with one default-made level
 * snapshot for each map.
 */
#include "game/saves/SaveGameRoot.h"

#include "entities/GameState.h"

#include <ctime>
#include <fmt/chrono.h>

// Members are built in the order the header declares them, and the summary copies mapName and
// skill, so it must stay declared after both.
SaveGameRoot::SaveGameRoot(std::string name, int32_t mapCount, const PlayerEntity& playerEntity)
    : mapName(std::move(name)), progressFlags(Game().progress.mapFlags), skill(Game().skill), player(playerEntity),
      levels(mapCount), summary{.mapName = mapName,
                                .skill = skill,
                                .dateText = fmt::format("{:%Y-%m-%d %H:%M}", fmt::localtime(std::time(nullptr))),
                                .kind = SaveSummary::CurrentKind} {}
