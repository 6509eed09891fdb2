/*
 * Runs a repeating call that draws two characters to a point on the floor and lets them go again.
 * The thinks form a ring: Rearm waits for the delay, StartCall creates the sounds, CallCharacters
 * repeats until the call's end, and ReleaseCharacters leads back to Rearm after the rest.
 * CallSounds is an entity with thinks of its own that frees itself after its last stage, so
 * MeetingPoint saves how far it has come and creates it anew after loading.
 */
#include "story/MeetingPoint.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "characters/markers/RoutePoint.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "world/EntityWorld.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

namespace {

template <class Visit> void ForEachCalled(const Visit& visit) {
    for (int32_t person : {Person::Dace, Person::Lodd})
        if (Character* character = Story().FindCharacter(person)) visit(*character);
}

struct Stage {
    int32_t sound;
    float seconds;
};
constexpr Stage Stages[] = {
    {ThingSound::Alarm, 1}, {ThingSound::Shaking, 6}, {ThingSound::Shaking, 6}, {ThingSound::Breakdown, 2}};

} // namespace

MeetingPoint::MeetingPoint(const MapKeys& keys) : FloorPoint(Kind, keys), restTime(keys.Float("speed")) {
    stateFlags |= StateFlag::KeepsWalkers | StateFlag::DrawsRunners;
    Rearm();
}

void MeetingPoint::ResumeAtLevelStart() {
    constexpr int32_t backgroundSound = ThingSound::MachineHum;
    SetLoopSound(*this, {});
    SetLoopSound(*this, SoundEventCatalogue::Entry(backgroundSound));
}

void MeetingPoint::Rearm() {
    ScheduleThink<&MeetingPoint::StartCall>(delay);
    // Reads thinkDueTime, so the think has to be scheduled first. The wait thus counts from the
    // start of the call, not from now.
    callEndTime = thinkDueTime + waitTime;
}

void MeetingPoint::StartCall() {
    soundStages = World().Create<CallSounds>();
    if (soundStages) soundStages->position = position;
    CallCharacters();
}

void MeetingPoint::CallCharacters() {
    constexpr float callRange = 1024;
    ForEachCalled([this](Character& character) {
        bool isFree = !character.enemy && (!character.walk.target || IsRoutePoint(*character.walk.target));
        if (!isFree || Distance(character.position, position) >= callRange) return;
        character.walk.target = this;
        character.dialogue.isOpen = false;
    });
    // Looked at only every 3 seconds, so a call can overrun: with a wait of 10 the thinks come at
    // 0, 3, 6, 9 and 12, and the release at about 12.1.
    if (Level().levelTime > callEndTime) ScheduleThink<&MeetingPoint::ReleaseCharacters>(0.1f);
    else ScheduleThink<&MeetingPoint::CallCharacters>(3);
}

void MeetingPoint::ReleaseCharacters() {
    ForEachCalled([this](Character& character) {
        character.dialogue.isOpen = true;
        // Whoever has another target by now keeps it and takes no rest.
        if (character.walk.target != this) return;
        character.walk.target = nullptr;
        if (!character.enemy) character.gait.pauseUntil = Level().levelTime + restTime;
    });
    ScheduleThink<&MeetingPoint::Rearm>(restTime);
}

void MeetingPoint::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    const auto* stages = static_cast<const CallSounds*>(soundStages.Get());
    bool plays = stages && stages->isActive;
    // Load and RestoreLinks read these by position, so their order matters. A stage of -1 says
    // that no sounds were playing.
    group.AddRecord(
        {.id = Kind,
         .ints = {NumberOfThink(think), plays ? stages->NextStage() : -1, plays ? stages->GetTimelinePosition() : -1},
         .floats = {thinkDueTime, callEndTime, plays ? stages->thinkDueTime : -1}});
}

void MeetingPoint::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(Kind);
    think = ThinkOfNumber(record.Int(0));
    thinkDueTime = record.Float(0);
    callEndTime = record.Float(1);
}

void MeetingPoint::RestoreLinks(const SaveRecordGroup& group) {
    Entity::RestoreLinks(group);
    ResumeAtLevelStart();
    const EntitySaveRecord& record = group.FindRecord(Kind);
    if (record.Int(1) < 0) return;
    soundStages = World().Create<CallSounds>();
    if (!soundStages) return;
    soundStages->position = position;
    static_cast<CallSounds&>(*soundStages).ResumeAt(record.Int(1), record.Float(2), record.Int(2));
}

// --- CallSounds

CallSounds::CallSounds() {
    kindId = Kind;
    ScheduleThink<&CallSounds::Think>(0.1f);
}

void CallSounds::Think() {
    if (sound) sound->Stop();
    if (stage >= static_cast<int32_t>(std::size(Stages))) return World().Free(*this);
    PlayStage();
    // Takes the seconds of the stage just begun and then moves on, so while a sound plays, stage
    // is already the next one. The four last 1, 6, 6 and 2 seconds.
    ScheduleThink<&CallSounds::Think>(Stages[stage++].seconds);
}

void CallSounds::PlayStage() {
    constexpr float range = 120;
    sound = Sound().Play(Stages[stage].sound, this, {.distance = range, .throughWalls = true});
}

int32_t CallSounds::GetTimelinePosition() const {
    return sound ? sound->GetTimelinePosition() : -1;
}

void CallSounds::ResumeAt(int32_t next, float nextTime, int32_t milliseconds) {
    // A next of 0 was saved before the first sound; the constructor's schedule then stands and the
    // stages begin from the start. With 4 the last stage is taken up again.
    if (next < 1 || next > static_cast<int32_t>(std::size(Stages))) return;
    stage = next - 1;
    PlayStage();
    if (sound && milliseconds >= 0) sound->SetTimelinePosition(milliseconds);
    stage = next;
    // Replaces the constructor's 0.1 seconds, which would cut the resumed stage short.
    thinkDueTime = nextTime;
}
