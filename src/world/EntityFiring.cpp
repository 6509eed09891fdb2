/*
 * Runs one step of an entity and passes on what entities set off in each other. RunEntity moves an
 * entity and then plays the step sound that its movement left behind. UseTargets frees and uses
 * whatever the user's labels name, and since a target may fire targets of its own, it can be
 * entered again before it returns. The shared chain counts those nested uses and cuts them off
 * when they get out of hand. TouchTriggers walks the triggers around an entity's box.
 */
#include "assets/map/MapFormat.h"
#include "assets/sounds/BodySounds.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "foundation/GameMath.h"
#include "foundation/Log.h"
#include "world/collision/CollisionWorld.h"
#include "world/DelayedUse.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"
#include "world/physics/EntityPhysics.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

#include <utility>
#include <vector>

// What entities do in a step, and what they do to each other.

namespace {

// Touches run any code, other touches too, so each walk has a list of its own. The lists stay, to be used again.
class TouchList {
public:
    // The query needs room for as many entities as there are slots; afterwards the list shrinks to
    // the number found.
    TouchList(const Entity& entity, SectorListKind kind) : found(Take()) {
        found.resize(static_cast<size_t>(
            Collision().QueryEntitiesInBox(entity.absBoundsMin, entity.absBoundsMax, Space(), kind)));
    }
    ~TouchList() { spare.push_back(std::move(found)); }
    TouchList(const TouchList&) = delete;
    TouchList& operator=(const TouchList&) = delete;

    auto begin() const { return found.begin(); }
    auto end() const { return found.end(); }

private:
    static std::vector<Entity*> Take() {
        // Happens on the first walk, and whenever walks are nested deeper than before.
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
    if (Character* character = entity.AsCharacter()) PlayStep(*character);
}

void EntityWorld::PlayStep(Character& character) {
    constexpr int32_t lastEvent = 23;
    using namespace StepSound;
    constexpr int32_t footsteps[] = {Stone, Cloth, Soil, Metal, Grate, SheetMetal, Glass, Wood, Water}; // by surface
    constexpr float runningSpeed = 250, walkingVolume = 0.63f;
    // Taking the event out clears it, so that one step isn't heard again in the next run.
    int32_t event = std::exchange(character.footsteps.event, 0);
    if (event < 0 || event > lastEvent)
        LogError("an entity of kind {} has the unknown event {}", character.kindId, event);
    if (event < StepEvent::Footstep || event > StepEvent::VeryHardLanding) return;
    const bool isLanding = event >= StepEvent::Landing;
    // Footsteps and landings carry the surface in their number: Footstep + 3 gives 3, which is
    // Metal. From HardLanding on the number tells only how hard it was, so the surface comes from
    // the character.
    const int32_t surface = event >= StepEvent::HardLanding
                                ? character.footsteps.surfaceKind
                                : event - (isLanding ? StepEvent::Landing : StepEvent::Footstep);
    auto step = Sound().Play(footsteps[surface], &character);
    if (isLanding) Sound().Play(ThingSound::Topple, &character);
    else if (step && Length(character.velocity) < runningSpeed) step->SetVolume(walkingVolume);
}

// An entity that bears the label twice is freed once, because the second search passes over
// inactive ones.
void EntityWorld::FreeTargets(std::string_view label) {
    for (Entity* entity : EntitiesWithLabel(label))
        Free(*entity);
    for (Entity* entity : EntitiesWithSecondLabel(label))
        Free(*entity);
}

// Relays that fire each other would never come to an end, nor would many that each fire two more.
bool EntityWorld::MayGoOn(const Entity& user) {
    constexpr int32_t deepest = 256, longest = 10000;
    // At depth 0 no use is under way, so this one starts a new chain with fresh counts.
    if (chain.depth == 0) chain = {};
    // Depth catches circles, length catches wide trees: fourteen levels of relays that fire two
    // each make 16383 uses, yet depth stays below 14. Once cut, a chain stays cut until its
    // outermost use is over, and is logged once.
    if (!chain.isCut && (chain.depth >= deepest || ++chain.length > longest)) {
        LogError("the uses of \"{}\" go round in a circle", user.label);
        chain.isCut = true;
    }
    return !chain.isCut;
}

void EntityWorld::UseTargets(Entity& user, Entity* activator) {
    if (user.delay != 0) {
        // The helper does all of it later, messages and freeing included. When no slot is left,
        // the use is dropped.
        if (auto* later = Create<DelayedUse>()) later->Arm(user, activator);
        return;
    }
    if (!MayGoOn(user)) return;

    if (!user.message.empty() && activator && !activator->IsActor()) {
        if (user.sounds.message.IsSet()) Sound().Play(user.sounds.message, activator);
        if (activator->isPlayer) ShowInHud(News::Hint{user.message});
    }
    const std::string removed = user.labels.removed, used = user.labels.target; // a use may change them
    FreeTargets(removed);

    Hint::LabelUsed(used);

    ++chain.depth;
    for (Entity* target : EntitiesWithLabel(used)) {
        // The flag is handed down, so whatever a used entity fires counts as used too.
        if ((user.interaction.flags & InteractFlag::Used) || target->IsDoor())
            target->interaction.flags |= InteractFlag::Used;
        if (target->kindId == Kinds::PortalSwitch && user.IsDoor()) continue; // doors switch their portals themselves
        if (target != &user) target->BeUsed(&user, activator);
        // A target may have freed the user. Leaving by break rather than return still lowers the
        // depth.
        if (!user.isActive || chain.isCut) break;
    }
    --chain.depth;
}

void EntityWorld::TouchTriggers(Entity& entity) {
    bool isDead = (entity.isPlayer || entity.IsActor()) && !entity.IsAlive();
    if (isDead || (entity.worldFlags & WorldFlag::OwnSurface)) return;
    // An earlier touch in this walk may have freed a trigger further down the list.
    for (Entity* trigger : TouchList(entity, SectorListKind::Triggers))
        if (trigger->isActive) trigger->BeTouched(&entity);
}

Vector3 EntityWorld::TakeDirection(Vector3& angles) {
    constexpr Vector3 up{0, -1, 0}, down{0, -2, 0}; // what stands for these in a map
    const Vector3 written = std::exchange(angles, {});
    // These two must be caught before the conversion, which would read them as ordinary turns of
    // -1 and -2 degrees.
    if (written == up) return {0, 0, 1};
    if (written == down) return {0, 0, -1};
    return GameMath::AnglesToAxes(written).forward;
}
