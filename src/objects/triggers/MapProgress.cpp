#include "objects/triggers/MapProgress.h"

#include "combat/damage/DamageSystem.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "game/flow/GameFlowController.h"
#include "game/MapDescriptor.h"
#include "player/PlayerClient.h"

namespace {

constexpr std::string_view KillRequest = "death";
constexpr std::string_view ImmediateRequest = "ending_0"; // also when a change of map has begun already
constexpr char LeavesUnit = '!';
constexpr int32_t UnitFlags = 0xFF; // of GameProgress::carriedValue

} // namespace

MapExit165::MapExit165(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 165;
    if (targetMapName.empty()) {
        World().Free(*this);
        return;
    }
    useHandler = UseId::MapExit165Use;
    worldFlags = WorldFlag::Hidden;
}

void MapExit165::Use(Entity* other, Entity* activator) {
    if (!activator || !activator->isPlayer || activator->health < 1) return;
    if (targetMapName == KillRequest) {
        activator->damageMode = 2;
        Damage().ApplyDamage(*activator, {.inflictor = this,
                                          .attacker = this,
                                          .point = other ? other->position : position,
                                          .damage = 2000,
                                          .knockback = 2000,
                                          .flags = DamageFlags::NoProtection,
                                          .cause = DamageCause::Hazard});
        return;
    }
    if (targetMapName == ImmediateRequest) Flow().GoToMap(targetMapName);

    GameProgress& game = Game().progress;
    if (game.levelExitPending) return;
    if (targetMapName.find(LeavesUnit) != std::string::npos) game.carriedValue &= ~UnitFlags;
    activator->Client().persistent.storyFlags |= activator->storyFlags;
    game.levelExitPending = true;
    Flow().GoToMap(targetMapName);
}

UnitFlagSetter166::UnitFlagSetter166(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 166;
    worldFlags = WorldFlag::Hidden;
    useHandler = UseId::UnitFlagSetter166Use;
}

void UnitFlagSetter166::Use(Entity*, Entity*) {
    Game().progress.carriedValue |= spawnOptions;
    World().Free(*this);
}

UnitFlagWatcher167::UnitFlagWatcher167(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 167;
    if (delay == 0) delay = 1;
    worldFlags = WorldFlag::Hidden;
    ScheduleThink(ThinkId::UnitFlagWatcher167Think, delay);
}

void UnitFlagWatcher167::Think() {
    if ((Game().progress.carriedValue & UnitFlags & spawnOptions) != spawnOptions)
        return ScheduleThink(ThinkId::UnitFlagWatcher167Think, delay);
    delay = 0; // it has waited long enough
    World().UseTargets(*this, this);
    World().Free(*this);
}

void UnitFlagWatcher167::ListSaved(SavedFields& saved) {
    saved.Record(167, thinkDueTime);
}
