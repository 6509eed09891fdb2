#pragma once

#include "objects/movers/PathMover36.h"

// A train: its points also say how it speeds up or brakes behind them.
class GroupMover37 : public PathMover36 {
public:
    GroupMover37(const PairListMap& keys, SpawnKeyScratch& scratch);

private:
    void PlanLeg(const Entity& point, bool isFirst) override;
};

// One that turns on its way. What a point says is about the leg that leaves it: how fast, or how long it takes, and by
// how many degrees it turns. Its origin travels from point to point.
class GroupMover39 : public PathMover36 {
public:
    GroupMover39(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);

    void ListSaved(SavedFields& saved) override;

private:
    Vector3 PlaceFor(const Entity& point) const override { return point.position; }
    void PlanLeg(const Entity& point, bool isFirst) override;
    void Resume() override;
    void Halt() override;
    void RestAtPoint() override;
};

// Kinds 262 and 264: the sound of such a mover, which comes from its middle.
class MoverSoundEmitter : public Entity {
public:
    explicit MoverSoundEmitter(int32_t kind) { kindId = kind; }
    void AttachTo(Entity& mover);
    void Think();
};
