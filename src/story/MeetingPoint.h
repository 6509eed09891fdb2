#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/FloorPoint.h"

#include <memory>

class SoundInstance;

// Calls the smugglers, Dace and Lodd, to itself from time to time, while sounds play there. Its delay is how long it
// waits first, its wait how long they stay, its speed how long they rest afterwards.
class MeetingPoint : public FloorPoint {
public:
    static constexpr int32_t Kind = Kinds::MeetingPoint;

    MeetingPoint(const MapKeys& keys);
    // Thinks
    void StartCall();
    void CallCharacters();
    void ReleaseCharacters();
    void Rearm();

    void ResumeAtLevelStart() override;
    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

private:
    float restTime = 0; // between two calls
    float callEndTime = 0;
    EntityRef soundStages;
};

// The sounds of one call, one after the other.
class CallSounds : public Entity {
public:
    static constexpr int32_t Kind = 267;

    CallSounds();
    void Think();

    int32_t NextStage() const { return stage; }
    int32_t GetTimelinePosition() const;
    void ResumeAt(int32_t next, float nextTime, int32_t milliseconds);

private:
    void PlayStage();

    int32_t stage = 0; // the next one
    std::shared_ptr<SoundInstance> sound;
};
