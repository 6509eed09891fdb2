#include "assets/map/MapFormat.h"
#include "assets/sounds/ItemSounds.h"
#include "assets/sounds/ThingSounds.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "objects/movers/DoorKinds.h"
#include "objects/movers/WallSwitch.h"
#include "player/Gaze.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"
#include "world/sound/SoundMarkers.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <utility>

// What the use button does when no character is being looked at.

namespace {

constexpr float OrderReach = 2048;

bool TakesUseButton(const Entity& entity) {
    return (entity.interaction.flags & InteractFlag::TakesUseButton) &&
           (entity.label.empty() || entity.interaction.lockCode == Interaction::LockedWithoutKey);
}

// Doors of a team move as their leader does.
Entity& LeaderOf(Entity& entity) {
    bool isTeamMover = entity.IsDoor();
    return isTeamMover && !entity.team.label.empty() && entity.team.leader ? *entity.team.leader.Get() : entity;
}

bool IsInViewCone(Vector3 angles, Vector3 eye, Vector3 point, float cone) {
    Vector3 direction = point - eye;
    GameMath::NormalizeInPlace(direction);
    return Dot(direction, GameMath::AnglesToAxes(angles).forward) > cone;
}

// Whoever stands right before a switch looks over its upper edge.
bool IsBeforeNose(const Gaze& gaze, const Entity& entity) {
    constexpr float closeBy = 48;
    constexpr float wideCone = 0.85f; // some 32 degrees to each side
    if (entity.kindId != WallSwitch::Kind) return false;
    const Vector3 nearest = gaze.NearestOn(entity);
    return Distance(gaze.eye, nearest) < closeBy &&
           IsInViewCone(gaze.player.Record().viewState.viewAngles, gaze.eye, nearest, wideCone);
}

// Nothing may lie between, neither a grille nor a pane.
bool IsWayFree(const Gaze& gaze, const Entity& entity) {
    const TraceResult way = gaze.LookAt(entity.Middle(), ContentMask::Solid);
    return way.fraction == 1 || way.entity == &entity;
}

bool IsInSight(const Gaze& gaze, const Entity& entity) {
    constexpr float narrowCone = 0.95f; // some 18 degrees to each side
    const bool isAhead = IsInViewCone(gaze.player.Record().lookAngles, gaze.eye, entity.Middle(), narrowCone);
    return (isAhead || IsBeforeNose(gaze, entity)) && IsWayFree(gaze, entity);
}

// Of what his arms reach, the one nearest to where he looks.
Entity* NearestToGaze(const Gaze& gaze) {
    Entity* nearest = nullptr;
    float nearestDistance = 0;
    const Vector3 aimPoint = gaze.eye + gaze.forward * Gaze::Reach;
    for (Entity* entity : EntitiesWithin(gaze.player.position, Gaze::Reach)) {
        if (!TakesUseButton(*entity)) continue;
        const float distance = Distance(entity->Middle(), aimPoint);
        if (!IsInSight(gaze, *entity) || (nearest && distance >= nearestDistance)) continue;
        nearest = entity;
        nearestDistance = distance;
    }
    return nearest;
}

// What the player means: what he looks straight at, else the usable thing nearest to where he looks.
Entity* ChooseUsable(const Gaze& gaze) {
    Entity& ahead = *gaze.Look(Gaze::Reach, ContentMask::Solid).entity;
    return TakesUseButton(ahead) ? &ahead : NearestToGaze(gaze);
}

// The key is used up, and the whole team of the door stays open.
void Unlock(PlayerEntity& player, Entity& locked, int32_t key) {
    for (Entity* member = locked.team.leader; member; member = member->team.next)
        member->interaction.lockCode = 0;
    locked.interaction.lockCode = 0;
    player.Record().carried.inventory[key] = 0;
    if (Entity* sound = World().Create<UnlockSound>()) {
        sound->position = player.position;
        Collision().LinkEntity(*sound);
    }
    Story().OnDeed(Deed::Unlocked, locked, &player, key);
}

// False when it stays locked.
bool OpenLock(PlayerEntity& player, Entity& locked) {
    if (locked.interaction.lockCode == 0) return true;
    const int32_t key = KeyOfLock(locked.interaction.lockCode);
    if (key == 0 && locked.interaction.lockCode > 0) return false;
    if (key != 0 && player.Record().carried.Has(key)) {
        Unlock(player, locked, key);
        return true;
    }
    Sound().Play(ThingSound::Locked, &player);
    Story().OnDeed(Deed::LockTried, locked, &player, key);
    return false;
}

// The money that a dead character carried.
void Loot(PlayerEntity& player, const Gaze& gaze) {
    PlayerRecord& record = player.Record();
    Character* body = gaze.Look(Gaze::Reach, ContentMask::Shot).entity->AsCharacter();
    bool isCrouched = (record.viewState.moveState.flags & PlayerMoveFlag::Crouched) != 0;
    if (!isCrouched || !body || body->money <= 0 || body->IsAlive()) return;

    ItemTable::Find(ItemIndex::LooseChange)->GiveTo(player, std::exchange(body->money, 0));
    Sound().Play(ItemSound::Money, &player);
    ItemTable::Find(ItemIndex::LooseChange)->Announce(player);
}

// Whoever cowers before the player's weapon doesn't talk.
bool FrightensByWeapon(const Gaze& gaze) {
    const Character* person = gaze.Look(Gaze::TalkingDistance, ContentMask::Shot).entity->AsActor();
    return person && person->IsAlive() && person->enemy == &gaze.player && IsHarmless(*person) &&
           IsArmedPlayer(gaze.player);
}

void UseChosen(PlayerEntity& player, const Gaze& gaze, Entity* chosen) {
    constexpr float doorPause = 1; // a quick second press doesn't turn a door round
    if (!chosen && FrightensByWeapon(gaze)) return ShowInHud(News::Hint{"HINT_FRIGHTENED"});
    if (!chosen) return Hint::TellAgain(player);
    Entity& used = LeaderOf(*chosen);
    float& readyTime = Level().doorReadyTime;
    if (readyTime > Level().levelTime && used.OpensByHand()) return;
    readyTime = Level().levelTime + doorPause;
    if (!OpenLock(player, used)) return Hint::TellAgain(player);
    used.interaction.flags |= InteractFlag::Used;
    if (used.answersUse) used.BeUsed(&player, &player);
}

// After an order to go or attack, the next press says where or whom.
void PointFollowers(PlayerEntity& player, const Gaze& gaze) {
    bool isStoryOrder = player.orders.isForStory;
    bool isOrder = player.orders.isToAttack && CountCompanions() > 0;
    if (!isStoryOrder && !isOrder) return;

    TraceResult aim = gaze.Look(OrderReach, ContentMask::Shot);
    Character* target = aim.entity->AsActor();
    if (target && target->IsAlive() && target->side != player.side) {
        if (player.orders.last.tone != Tone::Order) return; // he has called them back since, or loaded
        player.orders.pointedEnemy = target;
        Character* listener = nullptr;
        // Whoever could be sent to a door goes for an enemy, too.
        Relations().ForEachParticipant([&](Character& follower) {
            bool hears = follower.IsAlive() && Follows(follower, player) && follower.orders.IsSent();
            if (!hears) return;
            if (!listener) listener = &follower;
            MakeHostile(follower, *target);
            follower.enemy = target;
        });
        if (listener) VoiceLines().Say(player, listener, Occasion::PlayerPoints);
    } else if (isStoryOrder) {
        Story().Now().PointAt(*aim.entity);
    }
}

} // namespace

// Whoever slides past a lever presses a moment too late, while its prompt still fades.
static bool IsJustPassed(const Gaze& gaze, const Entity& entity, float seenTime) {
    constexpr float memory = 0.25f, reach = Gaze::Reach + 24;
    const float age = Level().levelTime - seenTime; // below 0 after a load
    return age >= 0 && age <= memory && Distance(gaze.eye, entity.Middle()) <= reach && IsWayFree(gaze, entity);
}

void PlayerCommands::LookForUsable(const PlayerEntity& player) {
    const Gaze gaze(player);
    if (Entity* ahead = ChooseUsable(gaze)) usable = {EntityRef(ahead), Level().levelTime};
    else if (usable.entity && !IsJustPassed(gaze, *usable.entity, usable.time)) usable.entity = nullptr;
}

Entity* PlayerCommands::Usable() const {
    Entity* entity = usable.entity;
    return entity && TakesUseButton(*entity) ? entity : nullptr;
}

void PlayerCommands::UseNearby(PlayerEntity& player) {
    if (player.moveKind == MoveKind::NoClip) return;
    const Gaze gaze(player);
    Loot(player, gaze);
    LookForUsable(player);
    UseChosen(player, gaze, Usable());
    PointFollowers(player, gaze);
}
