/*
 * Runs one fixed step of the current level. RunLevelStep clears away released entities, advances
 * the clock, updates awareness and then takes the entities in slot order, each between the start
 * and the end of its snapshot. The player has a step of his own; the others run through the entity
 * world. EndStep then brings view, sound and saved profile up to date. A pending level exit cuts
 * this short at the start of a step or right after the player.
 */
#include "game/GameStep.h"

#include "characters/quarrels/Fighting.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/ProfileRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/RenderSnapshots.h"
#include "game/saves/ProfileFile.h"
#include "game/saves/SaveFiles.h"
#include "game/Wounds.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/LyingBody.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <utility>

// Commands find the player's ground, but several steps can run between two of them: a lift would leave him behind.
static void KeepPlayerGrounded(PlayerCharacter& player) {
    // Moves the player's box a quarter of a unit down, ignoring himself.
    const TraceResult below = Collision().Trace(player.position, player.boundsMin, player.boundsMax,
                                                player.position - Vector3{0, 0, 0.25f}, &player, player.contentMask);
    // Nothing below, or a slope too steep to stand on, leaves him without ground. A trace that
    // starts inside something counts in spite of its slope.
    if (below.fraction >= 1 || (below.plane.normal.z < FloorSlope && !below.startSolid)) return;
    player.StandOn(*below.entity);
}

// Whoever's ground has moved, or is gone, has to find out what is below now.
static void CheckStandingOn(Entity& entity) {
    const Entity* ground = entity.standingOn;
    if (!ground) return;
    const bool isThere = ground->isActive && ground->collisionKind != CollisionKind::None;
    // The ground's link count is compared with the one remembered from it. Bodies that lie for
    // good ignore a change and let go only when the ground is gone.
    if (isThere && (LiesForGood(entity) || ground->linkCount == entity.standingOnLinkCount)) return;
    // Cleared before the search, so whoever finds nothing below stays without ground.
    entity.standingOn = nullptr;
    if (LiesForGood(entity)) LetFall(entity);
    if (PlayerCharacter* player = entity.AsPlayer()) KeepPlayerGrounded(*player);
    else if (entity.IsActor() && !(entity.stateFlags & (StateFlag::Flying | StateFlag::Swimming))) CheckGround(entity);
}

// People also come into another light where they stand, when a door opens.
static void SampleLights(Entity& entity) {
    constexpr float sampleDistance = 64;
    constexpr int32_t stepsBetweenLooks = 30;
    const bool usesLight =
        entity.drawn.flags & (DrawFlag::LitByLamps | DrawFlag::OnlyLitByLamps) || entity.drawn.pulses;
    if (!usesLight || entity.worldFlags & WorldFlag::Hidden) return;
    // The slot number spreads the work over the steps: slot 0 looks in step 30, slot 1 already in
    // step 29. Things that aren't actors look again only after moving.
    const bool isDue = entity.IsActor() && (Level().stepCount + entity.slotIndex) % stepsBetweenLooks == 0;
    if (!isDue && Distance(entity.lighting.sampledAt, entity.position) <= sampleDistance) return;
    Lights().AssignEntityLights(entity);
    // The next distance is measured from here, so slow movement adds up until it passes the limit.
    entity.lighting.sampledAt = entity.position;
}

static void ReloadAfterDeath(PlayerEntity& player) {
    // The request is used up even when it comes too early, so it has to be made again after the
    // respawn time.
    const bool isAsked = std::exchange(Game().reloadRequested, false);
    if (!isAsked || Level().levelTime <= player.Record().respawnTime) return;
    const std::vector<std::string> saves = SaveFiles::ListNewestFirst(Game().saveSlot);
    // Stops at the first save that loads; when the newest fails, the next older one is tried.
    const bool isLoaded = std::ranges::any_of(saves, [](const std::string& save) { return Flow().LoadFromSlot(save); });
    if (isLoaded) player.Record().latchedButtons = 0;
}

static void BeginPlayerStep(PlayerEntity& player) {
    // Done before the return below, so a dead target is forgotten during films and in shops too.
    if (player.orders.pointedEnemy && !player.orders.pointedEnemy->IsAlive()) player.orders.pointedEnemy = nullptr;
    if (IsFilmRunning() || Level().isShop) return;
    player.StepWeapon();
    if (player.deathState != DeathState::Alive) ReloadAfterDeath(player);
}

static void StepEntity(Entity& entity) {
    Game().currentEntity = &entity;
    BeginSnapshot(entity);
    if (Character* character = entity.AsCharacter()) StepWounds(*character);
    CheckStandingOn(entity);
    if (entity.isPlayer) {
        BeginPlayerStep(static_cast<PlayerEntity&>(entity));
        // Skips light, snapshot and effects; RunLevelStep sees the same flag and ends the level.
        if (Game().progress.levelExitPending) return;
    } else {
        World().RunEntity(entity);
    }
    SampleLights(entity);
    FinishSnapshot(entity);
    Effects().SpawnEntityEffects(entity);
}

// Needs a local player. FinishLevelExit calls it too, so the last step of a level also ends in
// full.
static void EndStep() {
    PlayerEntity& player = *LocalPlayer();
    player.UpdateView();
    Sound().FollowEntities();
    World().PlayStep(player);
    // The flag is taken down before saving, so one request writes the profile once.
    if (std::exchange(Profile().mustBeSaved, false)) SaveProfile(Profile());
}

static void FinishLevelExit() {
    EndStep();
    LevelRecord& level = Level();
    level.talkReadyTime = 0;
    level.fadeEndTime = 0;
    level.fadeDuration = 0;
    level.journalSignBrightness = 0;
    // Left standing, the flag would send every later step straight back here.
    Game().progress.levelExitPending = false;
    if (level.KeepsWeaponsAway()) Commands().PutWeaponAway(*LocalPlayer());
}

void RunLevelStep() {
    Entities().RemoveReleased(); // nobody holds a plain pointer between two steps
    LevelRecord& level = Level();
    ++level.stepCount;
    // Computed from the count instead of summed up, so rounding errors don't pile up over a long
    // level.
    level.levelTime = static_cast<float>(level.stepCount) * StepSeconds;
    if (Game().progress.levelExitPending) return FinishLevelExit();

    StepAwareness();
    const int32_t count = Entities().count; // what is made in this step begins with the next
    for (int32_t slot = 0; slot < count; ++slot) {
        Entity* entity = World().GetEntity(slot);
        // Slots can be empty, and the player gets his step even while inactive.
        if (!entity || !(entity->isActive || entity->isPlayer)) continue;
        StepEntity(*entity);
        // The slots after the player's get no step any more.
        if (entity->isPlayer && Game().progress.levelExitPending) return FinishLevelExit();
    }
    Game().currentEntity = nullptr;
    VoiceLines().cuePlayer.Advance(StepSeconds);
    EndStep();
}
