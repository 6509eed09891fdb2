/*
 * Holds the constructors for the parts of a saved game. The one of SaveGameRoot fills its members
 * straight from its arguments, while the others report to Unbuilt by name.
 */
#include "persistence/SaveGameRoot.h"

#include "foundation/Unbuilt.h"
#include "persistence/SaveSummary.h"

PlayerStateSnapshot::PlayerStateSnapshot(const PlayerEntity&) {
    Unbuilt("PlayerStateSnapshot::PlayerStateSnapshot");
}
WorldStateSnapshot::WorldStateSnapshot(LevelInstance&) {
    Unbuilt("WorldStateSnapshot::WorldStateSnapshot");
}
// The name comes by value and is moved into place, so a temporary needs no copy.
SaveGameRoot::SaveGameRoot(std::string name, int32_t flags, int32_t mapCount, const PlayerEntity& playerEntity,
                           int32_t skillLevel)
    : mapName(std::move(name)), progressFlags(flags), skill(skillLevel), player(playerEntity), levels(mapCount) {}
SaveSummary::SaveSummary(int32_t saveKind) : kind(saveKind) {
    Unbuilt("SaveSummary::SaveSummary");
}
