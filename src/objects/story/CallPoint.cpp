/*
 * Calls characters 24 and 8 to a point on the map again and again, while a sequence of sounds
 * plays there. Rearm waits for the delay, StartCall creates the sequence and makes the first call,
 * CallCharacters repeats itself until timeStamp has passed, and ReleaseCharacters lets them go and
 * leads back to Rearm. The sequence (267) runs on its own clock and frees itself after its last
 * stage. Saves keep the pending think, both times and the stage reached, from which RestoreLinks
 * builds a new sequence.
 */
#include "objects/story/CallPoint.h"

#include "audio/SoundEventCatalogue.h"
#include "audio/SoundInstance.h"
#include "audio/SoundSystem.h"
#include "entities/EntityWorld.h"
#include "game/MapDescriptor.h"
#include "objects/story/StoryScripts.h"
#include "objects/triggers/RoutePoint.h"
#include "persistence/SaveRecords.h"

namespace {

template <class Visit> void ForEachCalled(const Visit& visit) {
    for (int32_t number : {24, 8})
        if (Entity* character = Story().FindCharacter(number)) visit(*character);
}

struct Stage {
    int32_t sound;
    float seconds;
};
// Played in this order, 1 + 6 + 6 + 2 = 15 seconds in all.
constexpr Stage Stages[] = {{1329, 1}, {1327, 6}, {1327, 6}, {1326, 2}};

} // namespace

TimedSoundObject65::TimedSoundObject65(const PairListMap& keys, SpawnKeyScratch& scratch)
    : FloorPoint(65, keys, scratch) {
    constexpr int32_t backgroundSound = 1328;
    actorState.flags |= ActorFlag::KeptGoal | ActorFlag::TakenAsGoal;
    SetLoopSound(SoundEventCatalogue::Entry(backgroundSound));
    Rearm();
}

void TimedSoundObject65::Rearm() {
    ScheduleThink(ThinkId::TimedSoundObject65StartCall, delay);
    // Counts from the due time that ScheduleThink has just set, so it must come second: the
    // calling lasts waitTime from the first call, not from now.
    timeStamp = thinkDueTime + waitTime;
}

void TimedSoundObject65::StartCall() {
    soundStages = World().CreateAttachedEntity(267);
    if (soundStages) soundStages->position = position;
    CallCharacters();
}

void TimedSoundObject65::CallCharacters() {
    constexpr float callRange = 1024;
    ForEachCalled([this](Entity& character) {
        // Whoever has an enemy or some goal other than a route point is left alone.
        bool isFree = !character.enemy && (!character.walkTarget || IsRoutePoint(*character.walkTarget));
        if (!isFree || Distance(character.position, position) >= callRange) return;
        character.walkTarget = this;
        character.actorState.flags &= ~ActorFlag::Talks;
    });
    // Looking again every 3 seconds also catches those who come into range or become free later.
    // The end is noticed only at such a look: with calls at 160, 163 and so on and a timeStamp of
    // 180, the one at 181 is the last.
    if (Level().levelTime > timeStamp) ScheduleThink(ThinkId::TimedSoundObject65ReleaseCharacters, 0.1f);
    else ScheduleThink(ThinkId::TimedSoundObject65CallCharacters, 3);
}

void TimedSoundObject65::ReleaseCharacters() {
    ForEachCalled([this](Entity& character) {
        // Both get this flag back, even one who has taken another goal since. Only those still
        // bound for this point lose their goal and pause.
        character.actorState.flags |= ActorFlag::Talks;
        if (character.walkTarget != this) return;
        character.walkTarget = nullptr;
        if (!character.enemy) character.actorState.pauseUntil = Level().levelTime + moveSpeed;
    });
    ScheduleThink(ThinkId::TimedSoundObject65Rearm, moveSpeed);
}

void TimedSoundObject65::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    const auto* stages = static_cast<const SoundSequence267*>(soundStages.Get());
    bool plays = stages && stages->isActive;
    // Here -1 stands for no running sequence. The count is that of the stages begun, not the index
    // of the one playing.
    group.AddRecord({.id = 65,
                     .ints = {static_cast<int32_t>(thinkHandler), plays ? stages->count : -1,
                              plays ? stages->GetTimelinePosition() : -1},
                     .floats = {thinkDueTime, timeStamp, plays ? stages->thinkDueTime : -1}});
}

void TimedSoundObject65::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(65);
    thinkHandler = static_cast<ThinkId>(record.Int(0));
    thinkDueTime = record.Float(0);
    timeStamp = record.Float(1);
}

void TimedSoundObject65::RestoreLinks(const SaveRecordGroup& group) {
    Entity::RestoreLinks(group);
    const EntitySaveRecord& record = group.FindRecord(65);
    // A count of 0 passes: ResumeAt then refuses it, and the new sequence simply starts from its
    // first stage.
    if (record.Int(1) < 0) return;
    soundStages = World().CreateAttachedEntity(267);
    if (!soundStages) return;
    soundStages->position = position;
    static_cast<SoundSequence267&>(*soundStages).ResumeAt(record.Int(1), record.Float(2), record.Int(2));
}

// --- 267

SoundSequence267::SoundSequence267() {
    kindId = 267;
    ScheduleThink(ThinkId::SoundSequence267Think, 0.1f);
}

void SoundSequence267::Think() {
    if (sound) sound->Stop();
    // Comes after the stop, so that the last sound ends before the entity goes.
    if (count >= static_cast<int32_t>(std::size(Stages))) return World().Free(*this);
    PlayStage();
    ScheduleThink(ThinkId::SoundSequence267Think, Stages[count++].seconds);
}

void SoundSequence267::PlayStage() {
    constexpr float range = 120;
    sound = Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(Stages[count].sound), this,
                                       SoundChannel::NoHearingTest, range);
}

int32_t SoundSequence267::GetTimelinePosition() const {
    return sound ? sound->GetTimelinePosition() : -1;
}

// Takes the count as saved: 2 means that the second stage was playing, so Stages[1] starts again
// at its old position and the count returns to 2. The saved time replaces the 0.1 seconds set by
// the constructor.
void SoundSequence267::ResumeAt(int32_t stage, float nextTime, int32_t milliseconds) {
    if (stage < 1 || stage > static_cast<int32_t>(std::size(Stages))) return;
    count = stage - 1;
    PlayStage();
    if (sound && milliseconds >= 0) sound->SetTimelinePosition(milliseconds);
    count = stage;
    thinkDueTime = nextTime;
}
