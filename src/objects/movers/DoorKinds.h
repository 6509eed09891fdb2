#pragma once

#include "objects/movers/DoorMover.h"

// A sliding door.
class DoorMover34 : public DoorMover {
public:
    DoorMover34(const PairListMap& keys, SpawnKeyScratch& scratch);

    void ListSaved(SavedFields& saved) override;

private:
    void Init(int32_t inset);
};

// A door that turns on a hinge, away from whoever opens it.
class DoorMover35 : public DoorMover {
public:
    DoorMover35(const PairListMap& keys, SpawnKeyScratch& scratch);

    void ForceClosed() override;

private:
    void Init(int32_t degrees);
};

// A bridge or a hatch: slides slowly, and each use sends it to its other end.
class BrushEntity38 : public DoorMover {
public:
    BrushEntity38(const PairListMap& keys, SpawnKeyScratch& scratch);

private:
    void Init(int32_t inset);
};
