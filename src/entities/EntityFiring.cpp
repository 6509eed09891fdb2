/*
 * Runs entities in a step and carries what one does to others: event sounds, uses, touches, kills
 * and explosions. UseTargets is the centre: it puts off a delayed use, shows the message, frees
 * what is to be removed and then uses each target, which may come back into UseTargets. useDepth
 * and chainEnded are shared by all levels of such a chain. Since a use or touch can free entities
 * or change labels, the walks copy what they need and test again as they go.
 */
#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Entity.h"
#include "entities/EntityWorld.h"
#include "foundation/GameMath.h"
#include "foundation/Log.h"
#include "game/Services.h"
#include "objects/props/Debris.h"
#include "objects/triggers/DelayedUseEntity.h"
#include "render/effects/EffectEvent.h"
#include "ui/HudController.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapFormat.h"
#include "world/physics/EntityPhysics.h"

#include <utility>
#include <vector>

// What entities do in a step, and what they do to each other.

namespace {

constexpr int32_t DelayedUse = 250;
constexpr int32_t PortalSwitch = 28;
constexpr int32_t PassedDown = 2; // bit of Entity::interactFlags that goes down a chain of uses

bool IsDoor(const Entity& entity) {
    return entity.kindId == 34 || entity.kindId == 35 || entity.kindId == 38;
}

// Touches run any code, other touches too, so each walk has a list of its own. The lists stay, to be used again.
class TouchList {
public:
    // Takes a spare list, lets the query fill it at full length, then cuts it to the number found.
    TouchList(const Entity& entity, SectorListKind kind) : found(Take()) {
        found.resize(static_cast<size_t>(
            Collision().QueryEntitiesInBox(entity.absBoundsMin, entity.absBoundsMax, Space(), kind)));
    }
    // Goes back with its memory kept. While a walk lasts its list is not among the spare ones, so
    // a touch within a touch gets another.
    ~TouchList() { spare.push_back(std::move(found)); }
    TouchList(const TouchList&) = delete;
    TouchList& operator=(const TouchList&) = delete;

    auto begin() const { return found.begin(); }
    auto end() const { return found.end(); }

private:
    static std::vector<Entity*> Take() {
        if (spare.empty()) return {};
        std::vector<Entity*> list = std::move(spare.back());
        spare.pop_back();
        return list;
    }
    std::span<Entity*> Space() {
        found.resize(EntityTable::SlotCount);
        return found;
    }

    static inline std::vector<std::vector<Entity*>> spare;
    std::vector<Entity*> found;
};

} // namespace

void EntityWorld::RunEntity(Entity& entity) {
    Physics().Run(entity);
    PlayEntityEvent(entity);
}

void EntityWorld::PlayEntityEvent(Entity& entity) {
    constexpr int32_t sounds[] = {839, 843, 831, 835, 837, 845, 833, 853, 849}; // of events 2 to 10
    // Cleared as it is read, so an event sounds once.
    int32_t event = std::exchange(entity.eventNumber, 0);
    if (event < 0 || event > 23) LogError("an entity of kind {} has the unknown event {}", entity.kindId, event);
    // Event 2 takes the first entry, 839, and event 10 the last, 849. Others up to 23 are valid
    // but make no sound here.
    if (event >= 2 && event <= 10)
        Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(sounds[event - 2]), &entity, 4, 55);
}

void EntityWorld::FreeTargets(std::string_view label) {
    // Starts at slot 2, so the world and the player are never freed by label. The second walk does
    // the same for the other label.
    for (Entity* entity = FindNextByLabel(2, label); entity; entity = FindNextByLabel(entity->slotIndex + 1, label))
        Free(*entity);
    for (Entity* entity = FindNextByAltLabel(2, label); entity;
         entity = FindNextByAltLabel(entity->slotIndex + 1, label))
        Free(*entity);
}

void EntityWorld::UseTargets(Entity& user, Entity* activator) {
    // The helper that carries out a delayed use is exempt, or it would make another helper instead
    // of using the targets.
    if (user.delay != 0 && user.kindId != DelayedUse) {
        if (auto* later = dynamic_cast<DelayedUseEntity*>(CreateRuntimeEntity(DelayedUse))) later->Arm(user, activator);
        return;
    }
    // Relays that fire each other would never come to an end.
    constexpr int32_t deepestChain = 256;
    // Only the outermost use clears this. Once the chain is 256 deep it stays set, and every level
    // on the way back stops at its next check instead of starting new branches.
    if (useDepth == 0) chainEnded = false;
    if (useDepth >= deepestChain) {
        LogError("the uses of \"{}\" go round in a circle", user.label);
        chainEnded = true;
    }
    if (chainEnded) return;

    if (!user.message.empty() && activator && !activator->IsActor()) {
        if (user.fireSoundEvent.IsSet()) Sound().StartSoundAtEntity(user.fireSoundEvent, activator, 0, 55);
        if (activator->isPlayer) HudWidgets().controlHint.Show(user.message);
    }
    const std::string removed = user.removeLabel, used = user.targetLabel; // a use may change them
    FreeTargets(removed);

    ++useDepth;
    int32_t next = 2;
    while (Entity* target = FindNextByLabel(next, used)) {
        // Noted before the use, which may free the target.
        next = target->slotIndex + 1;
        // Marks the target before it is used, so that it passes the bit on when it uses targets of
        // its own.
        if ((user.interactFlags & PassedDown) || IsDoor(*target)) target->interactFlags |= PassedDown;
        if (target->kindId == PortalSwitch && IsDoor(user)) continue; // doors switch their portals themselves
        if (target != &user && target->useHandler != UseId::None) target->DispatchUse(&user, activator);
        // The use may have freed the user itself.
        if (!user.isActive || chainEnded) break;
    }
    --useDepth;
}

void EntityWorld::TouchTriggers(Entity& entity) {
    // Health counts only for the player and actors: other things may have none at all and still
    // set off triggers.
    bool isDead = (entity.isPlayer || entity.IsActor()) && entity.health < 1;
    if (isDead || (entity.worldFlags & WorldFlag::OwnSurface)) return;
    for (Entity* trigger : TouchList(entity, SectorListKind::Triggers))
        if (trigger->isActive && trigger->touchHandler != TouchId::None)
            trigger->DispatchTouch(&entity, nullptr, nullptr);
}

// True once only the world is left in the entity's box, false as soon as an occupant withstands
// the damage.
bool EntityWorld::KillBoxOccupants(Entity& entity) {
    constexpr int32_t mask = ContentMask::Player;
    while (true) {
        // Start and end are the same, so this tests the box where it stands. It finds one occupant
        // at a time, hence the loop.
        TraceResult trace =
            Collision().Trace(entity.position, entity.boundsMin, entity.boundsMax, entity.position, nullptr, mask);
        Entity& occupant = *trace.entity;
        if (&occupant == GetWorldEntity()) return true;
        Damage().ApplyDamage(occupant, {.inflictor = &entity,
                                        .attacker = &entity,
                                        .point = entity.position,
                                        .damage = 100000,
                                        .flags = DamageFlags::NoProtection,
                                        .cause = DamageCause::KillBox});
        // Whoever is still solid would be found again each time, and the loop would not end. One
        // who is freed or no longer solid makes way for the next.
        if (occupant.isActive && occupant.collisionKind != CollisionKind::None) return false;
    }
}

void EntityWorld::ExplodeAndFree(Entity& entity) {
    constexpr int32_t walkingCreature = 89;
    if (entity.kindId == walkingCreature) {
        // This kind goes through its death handler and is not freed here.
        entity.DispatchDeath(nullptr, nullptr, 0, {}, 0, 0);
        return;
    }
    ShowExplosion(entity, EffectKind::BigExplosion, entity.position);
    Free(entity);
}

void EntityWorld::SetMoveDirection(Vector3& angles, Vector3& moveDirection) {
    constexpr Vector3 up{0, -1, 0}, down{0, -2, 0}; // what stands for these in a map
    // Compared before the angles are converted: as real angles, yaw -1 and -2 would give almost
    // the same level direction.
    if (angles == up) moveDirection = {0, 0, 1};
    else if (angles == down) moveDirection = {0, 0, -1};
    else moveDirection = GameMath::AnglesToAxes(angles).forward;
    // The angles are used up. A second call would read zeros and lose the direction.
    angles = {};
}
