/*
 * Requests changes of map and passes signals between entities through the bits of
 * progress.mapFlags. FlagSetter adds its spawnOptions to them, FlagWatcher checks at intervals
 * until its own bits are all there, and MapExit clears them when the player leaves a chapter. As
 * the bits live in the game's progress, they outlast the setter, which frees itself at once.
 */
#include "objects/triggers/MapProgress.h"

#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/MapFlags.h"
#include "entities/MapKeys.h"
#include "entities/MapNames.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "world/EntityWorld.h"

namespace {

constexpr std::string_view KillRequest = "death";
constexpr std::string_view ImmediateRequest = "ending_0"; // also when a change of map has begun already

} // namespace

MapExit::MapExit(const MapKeys& keys) : Entity(keys), destination(keys.Text("map")) {
    kindId = Kind;
    if (destination.empty()) {
        World().Free(*this);
        return;
    }
    answersUse = true;
    worldFlags = WorldFlag::Hidden;
}

void MapExit::Use(Entity* other, Entity* activator) {
    if (!activator || !activator->isPlayer || !activator->IsAlive()) return;
    if (destination == KillRequest) {
        // Replaces the mode the player had, even None, before the 2000 damage is dealt.
        activator->damageMode = DamageMode::DrawsAim;
        Damage().ApplyDamage(*activator, {.inflictor = this,
                                          .attacker = this,
                                          .point = other ? other->position : position,
                                          .damage = 2000,
                                          .knockback = 2000,
                                          .flags = DamageFlag::NoProtection,
                                          .cause = DamageCause::Hazard});
        return;
    }
    if (destination == ImmediateRequest) RequestMap(destination);

    GameProgress& game = Game().progress;
    // The first exit wins: while its change of map is pending, a later use neither clears flags
    // nor reaches the request below.
    if (game.levelExitPending) return;
    const bool leavesChapter = destination.find(WithoutCompanionsPrefix) != std::string::npos;
    // Only the bits in MapFlag::All are cleared, and any others in mapFlags stay.
    if (leavesChapter) game.mapFlags &= ~MapFlag::All;
    game.levelExitPending = true;
    RequestMap(destination);
}

FlagSetter::FlagSetter(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    worldFlags = WorldFlag::Hidden;
    answersUse = true;
}

void FlagSetter::Use(Entity*, Entity*) {
    Game().progress.mapFlags |= spawnOptions;
    World().Free(*this);
}

FlagWatcher::FlagWatcher(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    // Here delay is the time between two checks, so 0 becomes one second.
    if (delay == 0) delay = 1;
    worldFlags = WorldFlag::Hidden;
    ScheduleThink<&FlagWatcher::Think>(delay);
}

void FlagWatcher::Think() {
    // All the watcher's bits must be set, not just one. With spawnOptions 6, flags of 2 give 2 and
    // it waits on, while flags of 7 give 6 and it fires. With spawnOptions 0 it fires at the first
    // check.
    if ((Game().progress.mapFlags & MapFlag::All & spawnOptions) != spawnOptions)
        return ScheduleThink<&FlagWatcher::Think>(delay);
    delay = 0; // it has waited long enough
    World().UseTargets(*this, this);
    World().Free(*this);
}

void FlagWatcher::ListSaved(SavedFields& saved) {
    saved.Record(Kind, thinkDueTime);
}
