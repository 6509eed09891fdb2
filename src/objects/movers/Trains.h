#pragma once

#include "entities/Kinds.h"
#include "objects/movers/Lift.h"

// A train: its points also say how it speeds up or brakes behind them.
class Train : public Lift {
public:
    static constexpr int32_t Kind = Kinds::Train;

    Train(const MapKeys& keys);
    void RestoreLinks(const SaveRecordGroup& group) override;

private:
    void PlanLeg(const Marker& point, bool isFirst) override;

    float nextAcceleration = 0, nextDeceleration = 0; // behind the point that it travels to
};

// One that turns on its way. What a point says is about the leg that leaves it: how fast, or how long it takes, and by
// how many degrees it turns. Its origin travels from point to point.
class TurningTrain : public Lift {
public:
    static constexpr int32_t Kind = Kinds::TurningTrain;

    TurningTrain(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

    void ListSaved(SavedFields& saved) override;

private:
    Vector3 PlaceFor(const Marker& point) const override;
    void PlanLeg(const Marker& point, bool isFirst) override;
    void Resume() override;
    void StartLeg() override;
    void Halt() override;
    void RestAtPoint() override;

    bool isFirstLeg = false;
    float legSpeed = 0, legSeconds = 0; // behind the point that it travels to
    Vector3 legTurn;
    Vector3 lastPoint;
    Vector3 endAngles;    // of the leg
    Vector3 haltedTurn;   // goes on when somebody uses it again
    float timeToTurn = 0; // on a leg that leads nowhere
};

// The sound of a train, which comes from its middle.
class MoverSoundEmitter : public Entity {
public:
    static constexpr int32_t OfTurningTrain = 262, OfTrain = 264; // its kinds

    explicit MoverSoundEmitter(int32_t kind) { kindId = kind; }
    void AttachTo(Entity& newMover, const SoundEventId& newSound, float pauseBetween);
    void Think();

private:
    EntityRef mover;
    SoundEventId sound;
    float pause = 0; // after each start
    float nextStart = 0;
};
