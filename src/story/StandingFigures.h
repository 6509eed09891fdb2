#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/FloorPoint.h"

// Where the story sends somebody, and a scene begins when he comes near. By itself it only remembers that it is taken.
class StandingFigure : public FloorPoint {
public:
    static constexpr int32_t Kind = Kinds::StandingFigure;

    StandingFigure(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    // Somebody is on his way.
    void ScriptedStart();

    void ListSaved(SavedFields& saved) override;
};

// Novice Aldous promises to pay; then the bellringers come, Maud first.
class BellSpot : public StandingFigure {
public:
    static constexpr int32_t Kind = Kinds::BellSpot;

    BellSpot(const PairListMap& keys, SpawnKeyScratch& scratch) : StandingFigure(56, keys, scratch) {}
    void Think();

private:
    void SendHere(Entity& character, Entity& target) const;
};

// Foreman Brandt is attacked by his two helpers.
class ForemanSpot : public StandingFigure {
public:
    static constexpr int32_t Kind = Kinds::ForemanSpot;

    ForemanSpot(const PairListMap& keys, SpawnKeyScratch& scratch) : StandingFigure(57, keys, scratch) {}
    void Think();
};
