#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/FloorPoint.h"

// Where the story sends somebody, and a scene begins when he comes near. By itself it only remembers that it is taken.
class ErrandSpot : public FloorPoint {
public:
    static constexpr int32_t Kind = Kinds::ErrandSpot;

    ErrandSpot(int32_t kind, const MapKeys& keys);
    // Sends him here.
    virtual void Expect(Character& visitor);

    void ListSaved(SavedFields& saved) override;

protected:
    int32_t step = 0; // of its scene
};

// Novice Aldous has the money; the bellringers come for it, Maud first.
class BellSpot : public ErrandSpot {
public:
    static constexpr int32_t Kind = 56;

    BellSpot(const MapKeys& keys) : ErrandSpot(Kind, keys) {}
    void Expect(Character& visitor) override;
    void Think();

private:
    void SendHere(Character& character, Entity& target) const;
};

// Foreman Brandt is attacked by his two helpers.
class ForemanSpot : public ErrandSpot {
public:
    static constexpr int32_t Kind = 57;

    ForemanSpot(const MapKeys& keys) : ErrandSpot(Kind, keys) {}
    void Expect(Character& visitor) override;
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    int32_t secondsEndured = 0; // since he has seen that he is betrayed
};
