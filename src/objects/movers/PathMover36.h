#pragma once

#include "objects/movers/Mover.h"

// A lift or platform that travels from path point to path point. Each point names the next one, says how long to wait
// there, and may have targets that are used on arrival.
class PathMover36 : public Mover {
public:
    PathMover36(const PairListMap& keys, SpawnKeyScratch& scratch);

    void Use(Entity* other, Entity* activator);
    void Blocked(Entity* other);
    // Thinks
    void FindFirstPoint();
    void GoToNextPoint();

    void MoveFinished() override;
    void ResumeAtLevelStart() override;
    void Save(SaveRecordGroup& group) const override;
    void Load(const SaveRecordGroup& group) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

private:
    void Init(std::string_view soundName);
    Entity* TakeNextPoint();
    void PlaceAt(const Entity& point);
    void Resume();
    void PointReached();
    void Halt();
    void PlayMovingSound(const SoundEventId& event);
    // How high the switches stand that ride along with it.
    void MeasureRiders();
};
