/*
 * Starts one of two scenes when a character comes near a spot. ScriptedStart picks the first think
 * by the kind, and each Think then repeats every 0.1 seconds until the character is close enough.
 * The bell scene goes on through steps kept in count, with a later think for its last runner. The
 * foreman's scene does its work in one go and schedules nothing more.
 */
#include "story/StandingFigures.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "characters/decisions/Hostility.h"
#include "entities/SavedFields.h"
#include "entities/StoryHooks.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryScripts.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundSystem.h"

StandingFigure::StandingFigure(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch)
    : FloorPoint(kind, keys, scratch) {
    // Set after the base constructor has run, because the bell scene has to begin at Waiting,
    // which is 0.
    count = 0;
}

void StandingFigure::ScriptedStart() {
    actorState.flags |= ActorFlag::TakenAsGoal;
    if (kindId == 56) ScheduleThink(ThinkId::BellSpotThink, 2);
    if (kindId == 57) ScheduleThink(ThinkId::ForemanSpotThink, 0.1f);
}

void StandingFigure::ListSaved(SavedFields& saved) {
    saved.Record(kindId, count, actorState.flags, thinkHandler, thinkDueTime);
}

// --- 56

void BellSpot::Think() {
    constexpr float beginningDistance = 128;
    constexpr int32_t speech = 209;
    constexpr int32_t listening = 74; // move of character 36
    enum Step { Waiting, Speaking, FirstComes, AllCome };
    Entity* speaker = Story().FindCharacter(36);
    if (!speaker || count == AllCome) return;
    if (count == Waiting) {
        count = Speaking;
        Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(speech), speaker, 2, 55);
        Objectives().ShowStandingFigureLine(*this);
    }
    // Checked again before the second runner is sent, so a speaker who has moved off holds the
    // scene up.
    if (Distance(speaker->position, position) >= beginningDistance) return ScheduleThink(ThinkId::BellSpotThink, 0.1f);

    Entity* first = Story().FindCharacter(40);
    Entity* second = Story().FindCharacter(39);
    if (count == Speaking) {
        speaker->SetMove(listening);
        speaker->actorState.flags &= ~ActorFlag::Talks;
        // Nothing is scheduled on this way out: without the first runner the scene stops with
        // count at Speaking.
        if (!first) return;
        SendHere(*first, *this);
        count = FirstComes;
        ScheduleThink(ThinkId::BellSpotThink, 2);
    } else if (second) {
        // The second follows the first, or runs to the speaker if the first is gone.
        SendHere(*second, first ? *first : *speaker);
        count = AllCome;
    }
}

void BellSpot::SendHere(Entity& character, Entity& target) const {
    character.walkTarget = &target;
    character.actorState.flags &= ~ActorFlag::Talks;
    character.actorState.talkPartner = nullptr;
    StartRole(character, MoveRole::Run);
}

// --- 57

void ForemanSpot::Think() {
    constexpr float beginningDistance = 256;
    constexpr int32_t cowering = 90; // move of character 53
    Entity* victim = Story().FindCharacter(53);
    if (!victim) return;
    if (Distance(victim->position, position) >= beginningDistance)
        return ScheduleThink(ThinkId::ForemanSpotThink, 0.1f);
    victim->SetMove(cowering);
    victim->actorState.flags &= ~ActorFlag::Talks;
    for (int32_t number : {54, 55})
        if (Entity* attacker = Story().FindCharacter(number)) Quarrels().MakeHostile(*attacker, *victim);
}
