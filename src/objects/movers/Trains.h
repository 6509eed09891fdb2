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
    void PlanLeg(const Entity& point, bool isFirst) override;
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
    Vector3 PlaceFor(const Entity& point) const override { return point.position; }
    void PlanLeg(const Entity& point, bool isFirst) override;
    void Resume() override;
    void StartLeg() override;
    void Halt() override;
    void RestAtPoint() override;

    bool isFirstLeg = false;
    Vector3 lastPoint;
    Vector3 endAngles;    // of the leg
    Vector3 haltedTurn;   // goes on when somebody uses it again
    float timeToTurn = 0; // on a leg that leads nowhere
};

// The sound of a train, which comes from its middle.
class MoverSoundEmitter : public Entity {
public:
    explicit MoverSoundEmitter(int32_t kind) { kindId = kind; }
    void AttachTo(Entity& mover, const SoundEventId& event);
    void Think();
};
