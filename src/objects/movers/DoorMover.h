#pragma once

#include "objects/movers/Mover.h"

namespace DoorOption {
inline constexpr int32_t StartsOpen = 0x1; // and is shut at its far end
inline constexpr int32_t Crusher = 0x4;    // sliding doors: pushes on when blocked
inline constexpr int32_t FriendsOnly = 0x8;
inline constexpr int32_t Forceful = 0x10; // shoves everything, and swings the same way whoever opens it
inline constexpr int32_t Toggle = 0x20;   // stays until it is used again
} // namespace DoorOption

// Which sounds it makes; 0: those of wood.
namespace DoorSound {
inline constexpr int32_t Silent = 1, Iron = 3, Stone = 4, Gate = 5, Steam = 6, Rail = 7, Lift = 8, Creaking = 9,
                         Glass = 10;
} // namespace DoorSound

// What all doors share: they open when somebody uses them, wait, and close again. Doors of one team move together and
// answer through their leader; those without a label have a field around them that opens them to whoever comes near.
class DoorMover : public Mover {
public:
    DoorMover() = default;
    DoorMover(const MapKeys& keys) : Mover(keys) {}

    bool IsDoor() const override { return true; }
    bool StopsAtLargeThings() const override { return !(spawnOptions & DoorOption::Forceful); }
    bool OpensByHand() const override { return true; }
    // On a hinge; others slide.
    virtual bool IsRotating() const { return false; }
    bool IsShut() const;
    // Nothing can be seen or heard through it.
    bool HidesView() const;
    void SetAreaPortals(bool open);

    void Use(Entity* other, Entity* activator) override;
    void Blocked(Entity* other) override;
    void Die(const Hit& hit) override;

    void Open(Entity* activator);
    void Close();
    virtual void ForceClosed();

    // Thinks
    void SpawnTriggerField();
    void SyncTeamSpeeds();
    void AngularMoveBegin();
    void AngularMoveFinal();
    void AngularMoveDone();

    void MoveFinished() override;
    void OnFreed() override;
    // Who comes back to the level finds the door as it would be by now.
    void ResumeAtLevelStart() override;
    // The key that a saved one had used up; 0: none.
    static int32_t KeyUsedOn(const SaveRecordGroup& door);
    void ListSaved(SavedFields& saved) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

protected:
    void SelectSounds(int32_t soundSet);
    void ReachedOpen();
    void ReachedClosed();

private:
    bool ClosesByItself() const { return movePlan.wait >= 0 && !(spawnOptions & DoorOption::Toggle); }
    bool AcceptsUser(const Entity& activator) const;
    void ReportButtonUse(Entity& player);
    void StartOpeningMove();
    void StartAngularMove(FinishAction action);
    void ChooseSwingSide();
    Vector3 RemainingTurn() const;
    void PlayMoveSounds(SoundEventId once, SoundEventId moving);
    void SoundWhileItMoves();
    void ClearWayForCharacters(Entity& blocker);
    void ReleaseClearanceMarker();
    void CreateTriggerField();

    EntityRef opener;          // from whom a hinged one swings away
    EntityRef clearanceMarker; // where characters in its way are sent to
    bool triggerFieldSpawned = false;
};
