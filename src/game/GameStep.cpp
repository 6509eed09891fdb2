#include "game/GameStep.h"

#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "characters/decisions/MonsterReactions.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/HitPartPool.h"
#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponSystem.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/ProfileRecord.h"
#include "foundation/Numbers.h"
#include "game/flow/GameFlowController.h"
#include "game/saves/ProfileFile.h"
#include "game/saves/SaveFiles.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "render/PictureDice.h"
#include "render/WorldRenderer.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <cmath>
#include <utility>

static constexpr float FireUnit = 1.0f / 6; // what a step takes off a burn; six steps are one unit

static void BeginSnapshot(Entity& entity) {
    EntityRenderSnapshot& snapshot = entity.renderSnapshot;
    entity.previousPosition = entity.position;
    snapshot.origin = entity.position;
    snapshot.frame = entity.frame;
    snapshot.angles = entity.eulerAngles;
    if (!entity.isPlayer) return;
    const PlayerViewState& view = entity.Client().viewState;
    snapshot.angles = view.viewAngles;
    snapshot.kickAngles = view.kickAngles;
    snapshot.viewOffset = view.viewOffset;
    snapshot.gunAngles = view.gunAngles;
    snapshot.viewModelFrame = view.gunFrame;
}

static void HurtByFire(Character& entity) {
    Entity* burner = entity.burner;
    if (entity.deathState != DeathState::Alive || !burner) return;
    const float amount = entity.isPlayer || Options().general.classicRules ? 2 : 16;
    Damage().ApplyDamage(entity, {.inflictor = burner,
                                  .attacker = burner,
                                  .point = entity.position,
                                  .damage = amount * FireUnit,
                                  .flags = DamageFlags::NoKnockback,
                                  .cause = DamageCause::Fire});
    if (entity.health >= 1) entity.ForgetEnemy();
}

static void Burn(Character& entity) {
    constexpr float bodyBurnsFor = 20;
    const bool wasBurning = entity.burnTime > 0;
    if (entity.liquidLevel >= 2 || entity.burnTime < 0) entity.burnTime = 0;
    if (entity.burnTime == 0) {
        if (!wasBurning) return;
        entity.burner = nullptr;
        if (!entity.isPlayer && entity.health >= 1) HideWeapons(entity, false);
        return;
    }

    if (!entity.isPlayer) {
        if (entity.burnEffectDelay > 0) entity.burnEffectDelay -= engine::Time::DeltaTime();
        else ShowFlamesOn(entity);
    }
    HurtByFire(entity);

    entity.burnTime -= FireUnit;
    if (entity.burnTime <= 0) {
        entity.burnTime = 0;
        entity.burner = nullptr;
    }
    // The flames hide what it holds.
    if (!entity.isPlayer) HideWeapons(entity, entity.health < 1 || entity.burnTime > 0);
    if (entity.health < 1) {
        entity.burnTime = std::min(entity.burnTime, bodyBurnsFor);
    }
}

static void DripBlood(Entity& entity) {
    if (Options().general.debrisLevel == 0 || entity.deathState != DeathState::Alive ||
        entity.health >= entity.maxHealth || entity.worldFlags & WorldFlag::OwnSurface)
        return;
    Vector3 start = entity.position;
    start.x += static_cast<float>(Dice().RandomBits15(15) - 8);
    start.y += static_cast<float>(Dice().RandomBits15(15) - 8);
    const TraceResult floor =
        Collision().Trace(start, {}, {}, start - Vector3{0, 0, 256}, &entity, ContentMask::DeadPlayer);
    if (floor.fraction >= 1) return;
    const int32_t size = ToInt32((0.2f + Dice().RandomScaled(1.5f)) * 16);
    Damage().PlaceDecal(MarkOf::Blood, size, floor);
}

static void RegainHealth(Entity& entity) {
    constexpr int32_t stepsBetween = 32;
    if (entity.deathState != DeathState::Alive || entity.health >= entity.maxHealth) return;
    if (++entity.regenCounter < stepsBetween) return;
    entity.regenCounter = 0;
    entity.health = std::min(entity.health + 1, entity.maxHealth);
}

// Commands find the player's ground, but several steps can run between two of them: a lift would leave him behind.
static void KeepPlayerGrounded(Character& player) {
    const TraceResult below = Collision().Trace(player.position, player.boundsMin, player.boundsMax,
                                                player.position - Vector3{0, 0, 0.25f}, &player, player.contentMask);
    if (below.fraction >= 1 || (below.plane.normal.z < FloorSlope && !below.startSolid)) return;
    player.standingOn = below.entity;
    player.standingOnLinkCount = below.entity->linkCount;
}

// Whoever's ground has moved, or is gone, has to find out what is below now.
static void CheckStandingOn(Entity& entity) {
    const Entity* ground = entity.standingOn;
    if (!ground) return;
    const bool isThere = ground->isActive && ground->collisionKind != CollisionKind::None;
    if (isThere && ground->linkCount == entity.standingOnLinkCount) return;
    entity.standingOn = nullptr;
    if (Character* player = entity.AsPlayer()) KeepPlayerGrounded(*player);
    else if (entity.IsActor() && !(entity.stateFlags & (StateFlag::Flying | StateFlag::Swimming)))
        Movement().CheckGround(entity);
}

static void SampleLights(Entity& entity) {
    constexpr float sampleDistance = 64;
    const bool usesLight = entity.renderFlags & (RenderFlag::LitByLamps | RenderFlag::OnlyLitByLamps) ||
                           entity.drawFlags & DrawFlag::Pulses;
    if (!usesLight || entity.worldFlags & WorldFlag::Hidden) return;
    if (Distance(entity.lightSamplePosition, entity.position) <= sampleDistance) return;
    Lights().AssignEntityLights(entity);
    entity.lightSamplePosition = entity.position;
}

static bool HasTeleported(const Entity& entity) {
    constexpr float longestStep = 512;
    const Vector3 way = entity.position - entity.renderSnapshot.origin;
    return std::abs(way.x) > longestStep || std::abs(way.y) > longestStep || std::abs(way.z) > longestStep;
}

static bool HasFrames(const Entity& entity) {
    return entity.model || entity.modelSlotCount > 0;
}

static void FinishSnapshot(Entity& entity) {
    EntityRenderSnapshot& snapshot = entity.renderSnapshot;
    const float now = Level().levelTime;
    if (HasTeleported(entity)) {
        BeginSnapshot(entity);
        snapshot.blendFromOrigin = snapshot.origin;
        snapshot.blendFromAngles = snapshot.angles;
        snapshot.blendFromFrame = snapshot.frame;
    }

    const bool hasMoved = entity.position != snapshot.origin || entity.eulerAngles != snapshot.angles;
    if (hasMoved || !entity.IsActor() || now > snapshot.placeBlendStart + EntityRenderSnapshot::BlendSeconds) {
        // Characters walk once in a tenth of a second, but fall and ride in every step, as all else moves.
        const bool movesOn = !entity.IsActor() || now < snapshot.placeBlendStart + 1.5f * StepSeconds;
        snapshot.placeBlendSeconds = movesOn ? StepSeconds : EntityRenderSnapshot::BlendSeconds;
        snapshot.blendFromOrigin = snapshot.origin;
        snapshot.blendFromAngles = snapshot.angles;
        snapshot.placeBlendStart = now;
    }

    if (!HasFrames(entity)) return;
    if (entity.frame != snapshot.frame || entity.frame != snapshot.blendToFrame) {
        snapshot.blendFromFrame = snapshot.frame;
        snapshot.blendToFrame = entity.frame;
        snapshot.frameBlendStart = now;
    } else if (now > snapshot.frameBlendStart + EntityRenderSnapshot::BlendSeconds) {
        snapshot.blendFromFrame = entity.frame;
        snapshot.frameBlendStart = now;
    }
}

static void ReloadAfterDeath(PlayerEntity& player) {
    const bool isAsked = std::exchange(Game().reloadRequested, false);
    if (!isAsked || Level().levelTime <= player.Client().respawnTime) return;
    const std::vector<std::string> saves = SaveFiles::ListNewestFirst(Game().saveSlot);
    const bool isLoaded = std::ranges::any_of(saves, [](const std::string& save) { return Flow().LoadFromSlot(save); });
    if (isLoaded) player.Client().latchedButtons = 0;
}

// A press while the weapon comes up, or just before its last shot is over, fires as soon as it can. Earlier ones are
// forgotten, for he may look elsewhere by then.
static bool WaitsForWeapon(const PlayerClient& client) {
    constexpr float justBefore = 0.4f;
    const ItemDef* weapon = client.persistent.weapon;
    if (!weapon || Level().isInn) return false;
    const bool firesWhileHeld = weapon->index == ItemIndex::MachinePistol || weapon->index == ItemIndex::Flamethrower;
    const auto state = static_cast<WeaponState>(client.weaponState);
    if (state == WeaponState::Activating || state == WeaponState::Ready) return true;
    return state == WeaponState::Firing && !firesWhileHeld && Level().levelTime - client.attackPressTime < justBefore;
}

static void BeginPlayerFrame(PlayerEntity& player) {
    PlayerClient& client = player.Client();
    const MapDescriptor& record = Level();
    if (player.engagedCharacter && player.engagedCharacter->health < 1) player.engagedCharacter = nullptr;
    if (IsFilmRunning() || record.isShop) return;

    player.storyFlags |= client.persistent.storyFlags;
    client.persistent.storyFlags = player.storyFlags;

    const bool weaponIsDue = client.weaponThinkDone || client.nextWeaponThink <= record.levelTime;
    if (!client.weaponThinkDone) Weapons().ThinkWeapon(player);
    client.weaponThinkDone = false;

    if (player.deathState != DeathState::Alive) ReloadAfterDeath(player);
    else client.latchedButtons &= weaponIsDue && !WaitsForWeapon(client) ? 0 : UserButton::Attack;
}

static void StepEntity(Entity& entity) {
    Game().currentEntity = &entity;
    BeginSnapshot(entity);
    if (Character* character = entity.AsCharacter()) Burn(*character);
    if (entity.IsActor()) {
        DripBlood(entity);
        RegainHealth(entity);
    }
    CheckStandingOn(entity);
    if (entity.isPlayer) {
        BeginPlayerFrame(static_cast<PlayerEntity&>(entity));
        if (Game().progress.levelExitPending) return;
    } else {
        World().RunEntity(entity);
    }
    SampleLights(entity);
    FinishSnapshot(entity);
    Effects().SpawnEntityEffects(entity);
}

static void EndFrameUpdate() {
    PlayerEntity& player = *LocalPlayer();
    player.UpdateView();
    Sound().FollowEntities();
    World().PlayEntityEvent(player);
    if (std::exchange(Profile().mustBeSaved, false)) SaveProfile(Profile());
}

static void FinishLevelExit() {
    EndFrameUpdate();
    MapDescriptor& record = Level();
    record.talkReadyTime = 0;
    record.fadeEndTime = 0;
    record.fadeDuration = 0;
    record.journalSignBrightness = 0;
    Game().progress.levelExitPending = false;
    if (record.isInn) Commands().PutWeaponAway(*LocalPlayer());
}

void RunLevelStep() {
    World().GetTable()->RemoveReleased(); // nobody holds a plain pointer between two steps
    MapDescriptor& record = Level();
    ++record.stepCount;
    record.levelTime = static_cast<float>(record.stepCount) * StepSeconds;
    if (Game().progress.levelExitPending) return FinishLevelExit();

    Reactions().TickAwareness();
    const int32_t count = World().GetEntityCount(); // what is made in this step begins with the next
    for (int32_t slot = 0; slot < count; ++slot) {
        Entity* entity = World().GetEntity(slot);
        if (!entity || !(entity->isActive || entity->isPlayer)) continue;
        StepEntity(*entity);
        if (entity->isPlayer && Game().progress.levelExitPending) return FinishLevelExit();
    }
    Game().currentEntity = nullptr;
    VoiceLines().cuePlayer.Advance(StepSeconds);
    EndFrameUpdate();
}
