/*
 * Acts out short scenes by turning, moving, animating and removing characters. PlayStep receives
 * the name of a step and passes it to the helper that plays it. Each helper looks up the others it
 * needs by number at that moment, and leaves out whoever isn't there. The remaining functions
 * start single events: going to a dead man, handing in an item, and getting up to walk to a goal.
 */
#include "characters/decisions/Hostility.h"
#include "combat/damage/DamageTypes.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "story/chapters/Chapters.h"
#include "story/StoryScripts.h"
#include "story/StoryTimers.h"
#include "world/EntityPairTable.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

// What characters act out in the first chapter, step by step, when they reach a point or the camera does.

namespace {

float Now() {
    return Level().levelTime;
}

void Notice(Entity& character, Entity& other) {
    Quarrels().EvaluatePair(character, other, Distance(character.position, other.position));
}

void LookAt(Entity& character, Entity& other) {
    Notice(character, other);
    character.DodgeShot(&other, true);
    character.actorState.talkPartner = &other;
}

// 15 begins, and 16 with all his friends turn to him.
void BeginQuarrel(Entity& character) {
    Entity* other = Story().FindCharacter(16);
    if (!other) return;
    character.enemy = other;
    Notice(character, *other);
    StartRole(character, MoveRole::BackOff);
}

// 16 turns to 15 first, then the friends are gone through. A friend must be on his team and nearer
// to him than 256; at exactly 256 he no longer hears.
void JoinQuarrel(Entity& character) {
    constexpr float earshot = 256;
    Entity* other = Story().FindCharacter(15);
    if (!other) return;
    LookAt(character, *other);
    Pairs().ForEachParticipant([&](Entity& friendOfHis) {
        bool hears = Distance(friendOfHis.position, character.position) < earshot;
        if (&friendOfHis == &character || friendOfHis.team != character.team || !hears) return;
        LookAt(friendOfHis, *other);
        // The friends are made silent towards 15, but 16 is not, since he still has his lines to
        // say in Quarrel.
        if (ActorRelation* relation = Pairs().FindRelation(friendOfHis, *other))
            relation->flags |= RelationFlag::Silent;
    });
}

// At time 100 he counts as speaking until 102 and pauses until 107. TakeSecondClerkAlong comes
// with a step of its own.
void WaitForSecondClerk(Entity& character) {
    character.speechEndTime = Now() + 2;
    character.PickIdleMove();
    character.actorState.pauseUntil = Now() + 7;
}

void TakeSecondClerkAlong(Entity& character) {
    constexpr float briskly = 140;
    Entity* second = Story().FindCharacter(22);
    // Set before the test for 22, so he turns faster even if he goes alone.
    character.turnSpeed = briskly;
    if (!second) return;
    second->speechEndTime = second->actorState.pauseUntil = Now() + 2;
    second->PickIdleMove();
    second->turnSpeed = briskly;
    second->followTarget = &character;
}

void PlayMove(Entity& character, int32_t move) {
    character.SetMove(move);
    // Must follow SetMove, because the first frame is read from the move that is current by then.
    character.frame = character.actorState.currentMove.firstFrame;
}

// 23 is beaten up.
void BeatPilot(Entity& pilot) {
    constexpr int32_t getsBeaten = 79;
    pilot.turnSpeed = 160;
    pilot.eulerAngles.y += 20;
    // SendPilotOff takes these 3 units back. Change one and the other has to change with it, or he
    // ends up above or below his old height.
    pilot.position.z += 3;
    PlayMove(pilot, getsBeaten);
    (*pilot.modelSlots)[3].hiddenMeshMask = 0xFF;
    for (size_t part : {HitPart::Head, HitPart::Torso}) {
        ModelSlotLayer& skin = (*pilot.modelSlots)[part].layers[0];
        skin.currentState = 1;
        skin.blendWeight = 1;
    }
}

void SendPilotOff(Entity& pilot) {
    pilot.position.z -= 3;
    World().Create<PilotRise>();
}

// The film that shows it ends soon afterwards.
void Collapse(Entity& character) {
    constexpr int32_t collapses = 80;
    character.turnSpeed = 240;
    PlayMove(character, collapses);
    // The box is lowered along with the body, or it would go on standing at full height over the
    // one who lies there.
    character.boundsMax.z = CrouchedHeight;
    constexpr int32_t film = 62;
    // The kind alone doesn't settle it: only those that think as a scripted sequence are films to
    // be ended, 2 after now.
    for (Entity* found : EntitiesOfKind(film))
        if (found->thinkHandler == ThinkId::ScriptedSequenceThink) found->waitTime = Now() + 2;
}

void Remove(int32_t number) {
    if (Entity* character = Story().FindCharacter(number)) World().Free(*character);
}

// 24 and 8 leave the fire for their post.
void LeaveFire() {
    constexpr int32_t postKind = 58, fire = 65;
    // Without the post both stay as they are. With it both walk there, but only 24 gets it as his
    // home, and their old combat point and target label are dropped so as not to compete with the
    // new goal.
    if (Entity* post = World().FindNextByKind(2, postKind)) {
        for (int32_t number : {24, 8}) {
            Entity* character = Story().FindCharacter(number);
            if (!character) continue;
            if (number == 24) character->homeMarker = post;
            character->walkTarget = post;
            character->combatPoint = nullptr;
            character->targetLabel.clear();
        }
    }
    // Removed even if no post was found.
    if (Entity* callPoint = World().FindNextByKind(2, fire)) World().Free(*callPoint);
}

} // namespace

void Chapter1::PlayStep(Entity& character, std::string_view step) {
    int32_t number = character.characterId;
    // The first four steps belong to one character each. If 15 comes with step2, no line matches
    // and nothing happens.
    if (number == 15 && step == "step1") return BeginQuarrel(character);
    if (number == 16 && step == "step2") return JoinQuarrel(character);
    if (number == 21 && step == "step3") return WaitForSecondClerk(character);
    if (number == 21 && step == "step4") return TakeSecondClerkAlong(character);
    if (step == "step7") {
        Remove(21);
        Remove(22);
    }
    if (step == "step8") Collapse(character);
    if (step == "step10") LeaveFire();
    // Looked up only here, since the return without him would otherwise cut off the steps above,
    // which don't need him.
    Entity* pilot = Story().FindCharacter(23);
    if (!pilot) return;
    if (step == "step5") BeatPilot(*pilot);
    if (step == "step6") SendPilotOff(*pilot);
    if (step == "step9") World().Free(*pilot);
}

// Who is told that 5 has died goes and looks.
bool Chapter1::GoToTheDead(Entity& character, Entity* other) {
    constexpr int32_t abbot = 5;
    // Health of 1 still counts as alive, 0 or less as dead.
    if (!other || other->characterId != abbot || other->health >= 1) return false;
    character.walkTarget = other;
    character.targetLabel.clear();
    other->actorState.flags |= ActorFlag::TakenAsGoal;
    return true;
}

// Item 15 is handed in here, and a scene of its own answers.
bool StoryScripts::HandIn(Entity& player, Entity& volume) {
    constexpr size_t message = 15;
    constexpr int32_t knowsPlace = 0x8000000, handedIn = 1 << 31, lacksMessage = 0x4;
    constexpr int32_t scenery = 85;
    // Set before the item is looked for, so coming here with empty hands counts as knowing the
    // place.
    SetStoryFlag(player, knowsPlace);
    // A reference, so that setting it to 0 below empties the player's own inventory.
    int32_t& carried = player.Client().persistent.inventory[message];
    if (carried == 0) {
        SetStoryFlag(player, lacksMessage);
        // Nothing has been used or removed yet, and he can come back with the item.
        return false;
    }
    carried = 0;
    SetStoryFlag(player, handedIn);
    World().UseTargets(volume, &player);
    if (Entity* prop = World().FindNextByKind(2, scenery)) World().Free(*prop);
    World().Create<AmberScene>();
    return true;
}

// Rises, and has somewhere to go then.
void StoryScripts::SendToGoal(Entity& character) {
    (*character.modelSlots)[3].hiddenMeshMask = 0;
    StartRole(character, MoveRole::StandUp);
    SetStance(character, false);
    // The goal itself isn't set here. The timer gets the character as its owner and so knows whom
    // it concerns.
    if (Entity* timer = World().Create<DelayedGoal>()) timer->ownerEntity = &character;
}
