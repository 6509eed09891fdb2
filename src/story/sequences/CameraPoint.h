#pragma once

#include "entities/Kinds.h"

// A place from which a sequence is seen (kind 63). It may travel, turn or follow somebody with its view, and names the
// next one.
class CameraPoint : public Entity {
public:
    static constexpr int32_t Kind = Kinds::CameraPoint;

    CameraPoint(const PairListMap& keys, SpawnKeyScratch& scratch);

    void Enter();
    // A step of its way.
    void Advance();
    void PutBack();
    float SecondsShown(float usual) const;

private:
    void ChangeSpeed();
    void FaceLookTarget();
    void ShowView() const;
};
