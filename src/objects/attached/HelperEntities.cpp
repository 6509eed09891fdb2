/*
 * Runs small entities that wait, do one thing to the characters they point to and free themselves.
 * Start or the constructor schedules the first think, and Think checks its pointers and the
 * characters' state again, since much can change during the wait. Freeing comes last, as nothing
 * of the entity may be used after it.
 */
#include "objects/attached/HelperEntities.h"

#include "audio/VoiceLineBank.h"
#include "characters/decisions/EntityPairTable.h"
#include "characters/decisions/MonsterAi.h"
#include "characters/decisions/MonsterReactions.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "objects/story/StoryScripts.h"

void EntityKind240::Start(Entity& character, float delay) {
    ownerEntity = &character;
    ScheduleThink(ThinkId::EntityKind240Think, delay);
}

// Looks again every second while a living character still has a goal. Once the goal is gone, the
// character is sent to its enemy; one that died with a goal left gets nothing.
void EntityKind240::Think() {
    Entity* character = ownerEntity;
    if (character && character->navGoal && character->health >= 1) return ScheduleThink(ThinkId::EntityKind240Think, 1);
    constexpr int32_t isOnRequest = ActorFlag::GoingToGoal | ActorFlag::RequestedGoal;
    // Both flags must be set to leave the character alone; with just one of them it is still sent.
    if (character && !character->navGoal && (character->actorState.flags & isOnRequest) != isOnRequest)
        Decisions().SetNavigationGoal(*character, character->enemy, true);
    World().Free(*this);
}

EntityKind241::EntityKind241() {
    kindId = 241;
    ScheduleThink(ThinkId::EntityKind241Think, 1.5f);
}

void EntityKind241::Think() {
    if (Entity* speaker = Story().FindCharacter(54)) VoiceLines().SayReply(*speaker, Player(), 39, 0);
    World().Free(*this);
}

void EntityKind242::Start(Entity& character) {
    ownerEntity = &character;
    // The delay is read once, so changing it later doesn't move the moment.
    ScheduleThink(ThinkId::EntityKind242Think, character.delay);
}

void EntityKind242::Think() {
    if (ownerEntity && ownerEntity->health >= 1) Reactions().FireLinkedPoints(*ownerEntity);
    World().Free(*this);
}

static constexpr float CountdownStep = 0.1f;

// The first think is scheduled here and not in Start, which only sets the time to wait and must be
// called before that think comes.
EntityKind243::EntityKind243() {
    kindId = 243;
    ScheduleThink(ThinkId::EntityKind243Think, CountdownStep);
}

void EntityKind243::Start(Entity& member, Entity& groupEnemy, float delay) {
    attachedEntity = &member;
    linkedEntity = &groupEnemy;
    interval = delay;
}

void EntityKind243::Think() {
    // Counts down in steps, so the wait is rounded up: 0.25 goes to 0.15, 0.05 and -0.05, and ends
    // at the third think, after about 0.3 seconds.
    interval -= CountdownStep;
    if (interval > 0) return ScheduleThink(ThinkId::EntityKind243Think, CountdownStep);
    Entity* member = attachedEntity;
    Entity* groupEnemy = linkedEntity;
    if (member && groupEnemy && member->deathState == 0 && groupEnemy->deathState == 0) {
        const ActorRelation* relation = Pairs().FindRelation(*member, *groupEnemy);
        // A pair already made hostile is left as it is.
        if (!relation || !(relation->flags & RelationFlag::MadeHostile)) Pairs().MakeHostile(*member, *groupEnemy);
    }
    World().Free(*this);
}

void EntityKind244::Start(Entity& character, Entity& noticed) {
    ownerEntity = &character;
    enemy = &noticed;
    ScheduleThink(ThinkId::EntityKind244Think, character.reactionDelay);
}

void EntityKind244::Think() {
    if (ownerEntity && enemy) {
        Pairs().MakeHostile(*ownerEntity, *enemy);
        // Cleared only along with the hostility; if either of the two is gone, the flag stays.
        ownerEntity->actorState.flags &= ~ActorFlag::ReactionPending;
    }
    World().Free(*this);
}

void EntityKind245::Start(Entity* owner, Vector3 point) {
    constexpr float lifetime = 3;
    ownerEntity = owner;
    position = point;
    effectRadius = 0;
    ScheduleThink(ThinkId::EntityKind245Think, lifetime);
}

// Goes through the entities to clear each walkTarget that points here before freeing, or they
// would keep walking to an entity that is gone.
void EntityKind245::Release() {
    EntityWorld& world = World();
    for (int32_t slot = 1; slot < world.GetEntityCount(); ++slot)
        if (Entity* entity = world.GetEntity(slot); entity && entity->walkTarget == this) entity->walkTarget = nullptr;
    world.Free(*this);
}

EntityKind248::EntityKind248() {
    constexpr float lifetime = 5;
    kindId = 248;
    // Replaces the whole set of flags, so it is marked as taken from the start.
    actorState.flags = ActorFlag::TakenAsGoal;
    ScheduleThink(ThinkId::FreeSelf, lifetime);
}
