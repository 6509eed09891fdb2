#pragma once

#include "entities/Kinds.h"
#include "objects/movers/Mover.h"

namespace LiftOption {
inline constexpr int32_t Running = 1; // from the start, and then whenever it is under way
inline constexpr int32_t Toggle = 2;  // a use stops it
inline constexpr int32_t Harmless = 4;
inline constexpr int32_t LetsShotsThrough = 8; // trains
} // namespace LiftOption

class Marker;

// A lift or platform that travels from path point to path point. Each point names the next one, says how long to wait
// there, and may have targets that are used on arrival.
class Lift : public Mover {
public:
    static constexpr int32_t Kind = Kinds::Lift;

    Lift(const MapKeys& keys) : Lift(Kind, keys) {}

    void Use(Entity* other, Entity* activator) override;
    void Blocked(Entity* other) override;
    // Thinks
    void FindFirstPoint();
    void GoToNextPoint();

    void MoveFinished() override;
    void BringAlong() override;
    void ResumeAtLevelStart() override;
    void ListSaved(SavedFields& saved) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

protected:
    Lift(int32_t kind, const MapKeys& keys);

    // Its lower corner comes to the point.
    virtual Vector3 PlaceFor(const Marker& point) const;
    // The next leg leads to this point; the first one is where it stands at the start.
    virtual void PlanLeg(const Marker& /*point*/, bool /*isFirst*/) {}
    virtual void Resume();
    // Toward movePlan.endPosition.
    virtual void StartLeg();
    virtual void Halt();
    // For a while, or until it is used.
    virtual void RestAtPoint() {}

private:
    Marker* Goal() const;
    Marker* TakeNextPoint(bool isFirst = false);
    void PlaceAt(const Marker& point);
    void PointReached();
    void PlayMovingSound(const SoundEventId& event);
    void PushIn(Entity& leaning) const;
    // How high the switches stand that ride along with it.
    void MeasureRiders();

    EntityRef goal; // the point that it travels to or stands on
    float usedTime = -1;
    float nextHurtTime = 0;
};
