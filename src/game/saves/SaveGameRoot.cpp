#include "game/saves/SaveGameRoot.h"

#include "entities/GameState.h"
#include "game/flow/GameFlowController.h"

#include <ctime>
#include <fmt/chrono.h>

SaveGameRoot::SaveGameRoot(std::string name, int32_t flags, int32_t mapCount, const PlayerEntity& playerEntity,
                           int32_t skillLevel)
    : mapName(std::move(name)), progressFlags(flags), skill(skillLevel), player(playerEntity), levels(mapCount),
      summary(SaveSummary::CurrentKind) {}

SaveSummary::SaveSummary(int32_t saveKind)
    : mapName(Flow().GetCurrentMapName()), skill(Game().skill),
      dateText(fmt::format("{:%Y-%m-%d %H:%M}", fmt::localtime(std::time(nullptr)))), kind(saveKind) {}
