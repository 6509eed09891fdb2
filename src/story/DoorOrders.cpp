/*
 * Turns the player's pointing into a companion's walk to a locked door, and holds the steps that
 * follow: telling when he has arrived, opening the lock, using a labelled thing. SendToDoor goes
 * through the openers in their listed order and gives the walk to the first who is under orders.
 * An order is a pair of flags, one on the player and one on the companion, which are dropped
 * together.
 */
#include "story/DoorOrders.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Storyteller.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// The player says "go" to a companion and points at a locked door. The door's target is where its opener goes.

namespace {

void EndOrder(Character& companion) {
    Player()->orders.isForStory = false;
    companion.orders.isForStory = false;
}

bool CanGoTo(const Character& companion, const Entity& place) {
    constexpr float farthest = 384;
    // An enemy alone or a walk alone doesn't hold him back, only both together.
    bool isBusy = companion.walk.target && companion.enemy;
    return !isBusy && HasClearLineBetweenEyes(companion, place) &&
           Distance(companion.position, place.position) < farthest;
}

} // namespace

// Pointing at anything without a name takes the order back.
void SendToDoor(const Entity& pointedAt, std::string_view label, std::span<const DoorOpener> openers) {
    if (pointedAt.label.empty()) {
        for (const DoorOpener& opener : openers)
            if (Character* companion = Story().FindCharacter(opener.person)) EndOrder(*companion);
        return;
    }
    if (pointedAt.label != label || pointedAt.interaction.lockCode != Interaction::LockedWithoutKey) return;
    Entity* place = World().FindByLabel(pointedAt.labels.target);
    if (!place) return;
    for (const DoorOpener& opener : openers) {
        Character* companion = Story().FindCharacter(opener.person);
        if (!companion || !companion->orders.isForStory) continue;
        // He keeps his order, so the player can point again; the openers after him aren't tried.
        if (!CanGoTo(*companion, *place)) return;
        companion->walk.target = place;
        EndOrder(*companion);
        StartRole(*companion, MoveRole::StoryWalk);
        if (opener.hidesWeapons) HideWeapons(*companion);
        return;
    }
}

bool HasArrived(const Character& character) {
    constexpr float nearEnough = 32;
    return character.walk.target && Distance(character.position, character.walk.target->position) < nearEnough;
}

void OpenLock(Entity& door) {
    if (door.interaction.lockCode != Interaction::LockedWithoutKey) return;
    door.interaction.lockCode = 0;
    // Without its label the door no longer matches in SendToDoor, and pointing at it counts as
    // pointing at something nameless.
    door.label.clear();
}

void UseByLabel(std::string_view label, Entity& user) {
    Entity* found = World().FindByLabel(label);
    if (found && found->answersUse) found->BeUsed(&user, &user);
}
