#pragma once

#include "entities/Entity.h"

#include <memory>
#include <string_view>

class CameraPoint;
class SoundInstance;

namespace FilmOption {
inline constexpr int32_t Unskippable = 1; // whoever misses it loses the thread
} // namespace FilmOption

// Films within a level: the player sees what a chain of camera points sees, hears the recordings that they name, and
// can't move. They start when he touches them or, with a label, when they are used; waiting films only when they are
// used.
class Film : public Entity {
public:
    Film(int32_t kind, const MapKeys& keys);

    // Only of the player: no film begins because a guard stands there.
    void Touch(Entity* other, const Contact& contact) override;
    void Use(Entity* other, Entity* activator) override;
    void Think();

    // Whatever its points say.
    void EndSoon(float seconds);
    bool CanBeSkipped() const;
    // Leaves out the pictures that are left, but not what they bring about themselves.
    void PlayToEnd();
    // Ends it without any consequence, when its level or it itself goes away.
    void Abort();
    void OnFreed() override { Abort(); }

    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

    float fadeSeconds = 0; // from black, at its beginning

private:
    void Start();
    void TakePlayer();
    void ReleasePlayer();
    bool IsRunning() const;

    CameraPoint* Point() const;
    CameraPoint* FindPoint(std::string_view pointLabel) const;
    void EnterPoint(CameraPoint& point, float usualSeconds);
    void StartPointSound();
    void StopPointSound();
    void GoToNextPoint();
    // Somebody still speaks in the last picture.
    bool MustBeHeardOut() const;
    void ShowPlayerTheView(bool jumps) const;
    static void FadeFromBlack(float seconds);

    std::string storyStep; // that is played at its end
    EntityRef shownPoint;
    bool hasBegun = false; // it is shown once
    float pointEndTime = 0;
    std::shared_ptr<SoundInstance> pointSound;
    bool mustRestartSound = false; // after a load
};
