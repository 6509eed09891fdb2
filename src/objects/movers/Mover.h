#pragma once

#include "entities/Entity.h"
#include "objects/movers/MovePlan.h"

// A brush of the map that travels from place to place: the base of doors, switches and lifts. A kind fills movePlan
// and starts moves; physics carries the mover, and all who ride on it, by its velocity, which thinks a tenth of a
// second apart keep up. Once it stands on its destination MoveFinished runs.
//
// With speed, acceleration and deceleration all alike it travels at that speed from the start, else it speeds up and
// brakes.
class Mover : public Entity {
public:
    Mover() = default;
    Mover(const MapKeys& keys) : Entity(keys) {}

    MovePlan movePlan;
    Vector3 destination;
    EntityRef firedBy; // who has set it going

    bool IsAtFarEnd() const override { return movePlan.state == MoverState::FarEnd; }

    void StartMove(Vector3 target, FinishAction action);
    // Thinks. CalcMove also ends a move early, within one think.
    void BeginConstantMove();
    void AccelStepThink();
    void CalcMove();
    void FinishMove();
    // It stands on its destination.
    virtual void MoveFinished() = 0;

    void ListSaved(SavedFields& saved) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

protected:
    bool IsTeamFollower() const { return (stateFlags & StateFlag::TeamFollower) != 0; }
    // A mover that starts during its own step, or a follower during its leader's, needn't wait for the next think.
    bool IsRunningNow() const;
    // What takes the use button ignores the player's mere contact.
    bool AcceptsPlayer() const {
        return !(interaction.flags & InteractFlag::TakesUseButton) || (interaction.flags & InteractFlag::Used);
    }
    // As the map says, or else at this speed, and with this rest at the far end.
    void PlanSpeed(const MapKeys& keys, float usualSpeed, float usualWait);
    // What doors and switches do alike: from where they stand by their own depth.
    void SetEndsByDepth(Vector3 direction, int32_t inset);

    // Destroys what is in the way, unless it lives: then the answer is false.
    bool CrushObject(Entity& other);
    void HurtBlocker(Entity& other);

private:
    Vector3 FinalVelocity() const { return (destination - position) * 10; }

    bool isArriving = false;
};
