#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

namespace RotatingBrushOption {
inline constexpr int32_t RunsAtOnce = 1;
inline constexpr int32_t Reverse = 2;
inline constexpr int32_t RollAxis = 4;
inline constexpr int32_t PitchAxis = 8;
inline constexpr int32_t ByTouchToo = 0x10;
inline constexpr int32_t Stops = 0x20;
} // namespace RotatingBrushOption

// Turns about one axis while it is switched on, and makes characters step back.
class RotatingBrush : public Entity {
public:
    static constexpr int32_t Kind = Kinds::RotatingBrush;

    RotatingBrush(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    void Touch(Entity* other, const Contact& contact) override;
    void Blocked(Entity* other) override;
    void ResumeAtLevelStart() override;

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void SoundWhileItTurns();

    Vector3 turn; // degrees a second
};
