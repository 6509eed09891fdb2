/*
 * Chooses whom an idle character turns to and talks with, and keeps the choice as its dialogue
 * partner. FindTalkPartner passes one Candidate through ordered steps: the present partner, then
 * the player, who may replace it, and then, only while nobody is chosen and at most once every two
 * seconds, the characters around. It gives up at once for a character with an enemy or on its way
 * to a target.
 */
#include "characters/decisions/Talk.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// With whom idle characters talk.

namespace {

constexpr float Earshot = 500;

struct Candidate {
    Character* entity = nullptr;
    // Starts at the limit, so the strict comparisons below also rule out anyone 500 or more away.
    float distance = Earshot;
};

// A dead partner, or one without a relation to the character, is forgotten here. One that is
// merely inattentive or too far off stays stored but isn't proposed.
void KeepPartner(Character& character, Candidate& candidate) {
    CharacterRef& partner = character.dialogue.partner;
    if (!partner) return;
    const Relation* relation = partner->IsAlive() ? Relations().FindRelation(character, *partner) : nullptr;
    if (!relation) {
        partner = nullptr;
        return;
    }
    float distance = Distance(partner->position, character.position);
    bool isAttentive = relation->stateTime > Level().levelTime - 1 && IsInFront(*partner, character);
    if (isAttentive && distance < candidate.distance) candidate = {partner, distance};
}

// The player comes first, when he has been about lately and looks at the character. A companion just turns to him.
void ConsiderPlayer(Character& character, Candidate& candidate) {
    constexpr float nearPlayer = 300;
    float now = Level().levelTime;
    Character* player = Player();
    const Relation* relation = player && player->IsAlive() ? Relations().FindRelation(character, *player) : nullptr;
    if (!relation || relation->distance >= nearPlayer || relation->stateTime <= now - 3) return;
    // A leader needn't look at the character, but must have been quiet for more than four seconds:
    // with spokeUntil at 10, this holds from just after 14.
    bool isLeader = player == character.leader && now - 4 > player->voice.spokeUntil;
    // The distance stays as it was, which does no harm: ListenAround runs only while no entity is
    // chosen.
    if (isLeader || IsFacingTarget(*player, character)) candidate.entity = player;
}

void ListenAround(Character& character, RelationState state, Candidate& candidate) {
    Relations().ForEachRelation(character, state, [&](const Relation& relation) {
        Character* other = World().GetCharacter(relation.otherSlot);
        if (!other || relation.stateTime <= Level().levelTime - 1) return;
        if (!other->dialogue.isOpen || other->voice.isSilent) return;
        float distance = Distance(other->position, character.position);
        if (distance < candidate.distance && IsInFront(*other, character)) candidate = {other, distance};
    });
}

} // namespace

bool FindTalkPartner(Character& character) {
    constexpr float searchPause = 2;
    const bool isOnItsWay = character.walk.target && character.travel.pathWaitUntil < Level().levelTime;
    if (isOnItsWay || character.enemy) return false;
    Candidate candidate;
    KeepPartner(character, candidate);
    ConsiderPlayer(character, candidate);
    float now = Level().levelTime;
    if (character.dialogue.searchTime <= now - searchPause) {
        if (!candidate.entity) ListenAround(character, RelationState::Allied, candidate);
        if (!candidate.entity) {
            // Both searches share the candidate, so a hostile one at 200 replaces a neutral one at
            // 300.
            ListenAround(character, RelationState::Neutral, candidate);
            ListenAround(character, RelationState::Hostile, candidate);
        }
        character.dialogue.searchTime = now;
    }
    if (!candidate.entity) return false;
    if (!IsFacingTarget(character, *candidate.entity)) {
        WantToFace(character, candidate.entity->position);
        if (candidate.entity->isPlayer) KeepFacing(character, *candidate.entity); // who may stand behind it
    }
    if (HasRole(character, MoveRole::GoalWalk) && !IsFacingTarget(character, *candidate.entity)) {
        StartRole(character, MoveRole::GoalWalk);
        // Lets ListenAround find this character when others search.
        character.dialogue.isOpen = true;
        character.PickIdleMove();
    }
    character.dialogue.partner = candidate.entity;
    return true;
}
